import { inject, Injectable } from '@angular/core';
import { OverlaysProvider } from '@app/services/overlays';
import { AccountManagementProvider } from './account-management.provider';

/** Runs what the user waits for. */
@Injectable({ providedIn: 'root' })
export class AccountTasks {
  private readonly overlays = inject(OverlaysProvider);
  private readonly account = inject(AccountManagementProvider);
  private endToast?: () => void;

  /** Covers the screen meanwhile, and tells what has gone wrong. True when it is done. */
  async run(task: () => Promise<unknown>): Promise<boolean> {
    this.endToast?.();
    const end = this.overlays.loadingMessage.present();
    try {
      await task();
      return true;
    } catch (error) {
      this.endToast = this.overlays.errorToast(this.account.getErrorText(error));
      return false;
    } finally {
      end();
    }
  }
}
