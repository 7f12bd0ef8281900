import { Component, DestroyRef, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Modals } from '@app/navigation/modals';
import { BackKey } from '@platform/back-key';
import { InAppBrowser } from '@platform/in-app-browser';
import { CrashReportModal } from '../pages';
import { Restart } from '../restart';
import type { CrashReport } from './crash-report';
import { GlobalErrorHandler } from './error-handler';

/** Says that something went wrong, and offers the support, the crash report and a restart. */
@Component({
  selector: 'app-error-message',
  imports: [IonButton, IonIcon, TranslatePipe],
  template: `
    <div class="page">
      <ion-icon name="alert-circle" aria-hidden="true" />
      <h2>{{ 'ERROR.HEADING' | translate }}</h2>
      <p>{{ 'ERROR.MESSAGE' | translate }}</p>
      <ion-button expand="block" (click)="restart.restartApp()">{{ 'ERROR.BTN_RESTART' | translate }}</ion-button>
      <ion-button expand="block" fill="outline" (click)="openSupport()">{{
        'ERROR.BTN_SUPPORT' | translate
      }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="showCrashReport()">
        {{ 'ERROR.POPOVER_PLATFORM_NOT_SUPPORTED.CRASH_REPORT' | translate }}
      </ion-button>
    </div>
  `,
  styles: `
    .page {
      max-width: 26rem;
      padding-top: 48px;
      text-align: center;
    }
    ion-icon {
      color: var(--app-alarm);
      font-size: 3rem;
    }
    h2 {
      margin: var(--app-gap) 0;
      font-size: var(--app-text-l);
      font-weight: 600;
    }
    ion-button + ion-button {
      margin-top: var(--app-gap);
    }
    p {
      margin: 0 0 32px;
      color: var(--app-soft);
      line-height: 1.5;
    }
  `,
})
export class ErrorMessage {
  readonly crashReport = input<CrashReport>();
  private readonly report = linkedSignal(this.crashReport);

  protected readonly restart = inject(Restart);
  private readonly errors = inject(GlobalErrorHandler);
  private readonly modals = inject(Modals);
  private readonly browser = inject(InAppBrowser);
  private readonly translate = inject(TranslateService);

  constructor() {
    // There is nothing to go back to; only the crash report can be closed.
    inject(DestroyRef).onDestroy(inject(BackKey).register(() => void this.modals.close()));
  }

  protected openSupport(): void {
    void this.browser.open(this.translate.instant('URLS.QUARV_INFO.SUPPORT'));
  }

  /** Each opening puts the report so far into a new one, which tells the state of the app by now. */
  protected showCrashReport(): void {
    const report = this.errors.createReport(new Error(JSON.stringify(this.report())));
    this.report.set(report);
    void this.modals.open(CrashReportModal, { crashReport: JSON.stringify(report, undefined, '\t') });
  }
}
