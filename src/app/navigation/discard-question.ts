import { effect, Injectable, inject, Injector } from '@angular/core';
import { Alerts, type OpenAlert } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';

/** The question asked before unsaved edits are dropped. */
@Injectable({ providedIn: 'root' })
export class DiscardQuestion {
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly logging = inject(LoggingProvider);
  private readonly injector = inject(Injector);
  private shown?: OpenAlert;

  /** Whether the page may be left. Once its edits have been saved meanwhile, that needs no answer. */
  async ask(isUnsaved: () => boolean): Promise<boolean> {
    if (this.overlays.discardsUnasked()) return true;
    const question = (this.shown = this.alerts.question({ text: 'APP.CONFIRM_DISCARD_CHANGES.MESSAGE' }));
    const watching = effect(() => void (isUnsaved() || question.close('saved')), { injector: this.injector });
    const { role } = await question.answer;
    watching.destroy();
    this.shown = undefined;
    if (role === 'yes') this.logging.log('userActions', 'discard changes');
    return role === 'yes' || role === 'saved';
  }

  /** Answers the open question with no; false when there is none. */
  async close(): Promise<boolean> {
    return (await this.shown?.close('no')) ?? false;
  }
}
