import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Alerts, type OpenAlert } from '@app/services/alerts';
import { LoggingProvider } from '@app/services/logging';
import { OverlaysProvider } from '@app/services/overlays';

/** The question asked before unsaved edits are dropped. */
@Injectable({ providedIn: 'root' })
export class DiscardQuestion {
  private readonly alerts = inject(Alerts);
  private readonly overlays = inject(OverlaysProvider);
  private readonly logging = inject(LoggingProvider);
  private readonly translate = inject(TranslateService);
  private shown?: OpenAlert;

  async ask(): Promise<boolean> {
    if (this.overlays.discardsUnasked()) return true;
    const key = 'APP.CONFIRM_DISCARD_CHANGES';
    this.shown = this.alerts.question({
      header: this.translate.instant(`${key}.TITLE`),
      message: this.translate.instant(`${key}.MESSAGE`),
    });
    const { role } = await this.shown.answer;
    this.shown = undefined;
    if (role === 'yes') this.logging.log('userActions', 'discard changes');
    return role === 'yes';
  }

  /** Answers the open question with no; false when there is none. */
  async close(): Promise<boolean> {
    return (await this.shown?.close('no')) ?? false;
  }
}
