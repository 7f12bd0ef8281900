import type { LoadingController } from '@ionic/angular/loading-controller';
import type { TranslateService } from '@ngx-translate/core';
import { Subscription, takeWhile, timer } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import type { Alerts } from './alerts';
import type { LoggingProvider } from './logging';

export interface Loading {
  /** Milliseconds after which it counts as failed; `true`: the standard limit; absent: never. */
  readonly limit?: number | true;
  /** Markup that takes the place of the overlay's own text. */
  readonly text?: string;
  /** Offered when the time is up. Without it the overlay just closes then. */
  readonly retry?: () => unknown;
}

/** What people can do about something that has failed. */
interface Failure {
  retry(): unknown;
  /** Where they can also go on without it. */
  giveUp?(): unknown;
  /** Markup that tells more of it. */
  readonly more?: string;
}

/** What a loading overlay says, as keys, and what its way out does. */
interface LoadingOverlayOptions {
  readonly text: string;
  readonly timeoutTexts: string;
  timedOut(): void;
  disconnect(): void;
  reconnect(): void;
}

/** Covers the screen while device values are read or saved, and offers a way out when that takes too long. */
export class LoadingOverlay {
  /** Whether the alert shows that the time was up. */
  activeAlert = false;
  private message = '';
  private indicator?: Promise<HTMLIonLoadingElement>;
  private timers = new Subscription();
  /** One alert stands for all that has failed meanwhile. */
  private readonly failures: Failure[] = [];

  constructor(
    private readonly ionic: LoadingController,
    private readonly alerts: Alerts,
    private readonly translate: TranslateService,
    private readonly logging: LoggingProvider,
    private readonly options: LoadingOverlayOptions,
  ) {}

  /**
   * Shows the overlay, or gives the one already shown its new text, limit and retry. The result closes it, unless someone
   * else has asked for it since.
   */
  present({ limit, text = this.translate.instant(this.options.text), retry }: Loading = {}): () => void {
    this.logging.log('appEvents', 'loadingCtrl present');
    this.timers.unsubscribe();
    const timers = (this.timers = new Subscription());
    this.show(text);
    if (limit !== undefined) this.limit(limit, text, retry);
    return () => {
      if (this.timers === timers) this.dismiss();
    };
  }

  dismiss(): void {
    this.timers.unsubscribe();
    const indicator = this.indicator;
    if (!indicator) return;
    this.indicator = undefined;
    this.logging.log('appEvents', 'loadingCtrl dismiss');
    void indicator.then((element) => element.dismiss());
  }

  /** Closes the overlay and tells that what it stood for has failed, if that can be tried again. */
  async showAlert(failure?: Failure): Promise<void> {
    this.dismiss();
    if (!failure) return;
    this.failures.push(failure);
    if (this.activeAlert) return;
    this.activeAlert = true;
    this.options.timedOut();
    const text = (key: string): string => this.translate.instant(key);
    const { giveUp, more } = failure;
    const alert = this.alerts.open({
      header: text(`${this.options.timeoutTexts}.TITLE`),
      message: text(`${this.options.timeoutTexts}.MESSAGE`) + (more ? `<br><br>${more}` : ''),
      cssClass: 'must-answer',
      buttons: [
        { text: text('APP.ALERT_CONNECTION_TIMEOUT.BUTTON'), role: 'disconnect' },
        ...(giveUp ? [{ text: text('SHARED.BUTTONS.CANCEL'), role: 'cancel' }] : []),
        { text: text(`${this.options.timeoutTexts}.BTN_RETRY`), role: 'retry' },
      ],
    });
    const { role } = await alert.answer;
    this.activeAlert = false;
    const failures = this.failures.splice(0);
    if (role === 'disconnect') this.options.disconnect();
    if (role === 'retry') this.options.reconnect();
    // Without an answer the alert has gone together with all that it was about.
    if (role !== 'retry' && role !== 'cancel') return;
    for (const { retry, giveUp } of failures) (role === 'cancel' && giveUp ? giveUp : retry)();
  }

  private limit(limit: number | true, text: string, retry?: () => unknown): void {
    const time = limit === true ? CONSTANTS.TIMEOUT_DELAY : limit;
    if (time > CONSTANTS.TIMEOUT_DELAY) this.countDown(text, Math.ceil(time / 1000));
    const end = timer(Math.max(CONSTANTS.TIMEOUT_DELAY, time - 200));
    this.timers.add(end.subscribe(() => this.showAlert(retry && { retry })));
  }

  private show(message: string): void {
    this.message = message;
    if (this.indicator) {
      void this.indicator.then((element) => (element.message = this.message));
      return;
    }
    // Its styles bring it into view, and only when the device takes its time.
    const indicator = this.ionic.create({ message, animated: false });
    this.indicator = indicator;
    void indicator.then((element) => {
      // Dismissed before it existed.
      if (this.indicator !== indicator) return element.remove();
      element.message = this.message;
      return element.present();
    });
  }

  private countDown(text: string, seconds: number): void {
    const left = timer(0, 1000).pipe(takeWhile((passed) => passed <= seconds));
    const sentence = text.replace(/\.+$/, '');
    const show = (passed: number) =>
      this.show(sentence + this.translate.instant('APP.LOADING_TIME_LEFT', { seconds: seconds - passed }));
    this.timers.add(left.subscribe(show));
  }
}
