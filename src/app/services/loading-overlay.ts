import { signal, untracked } from '@angular/core';
import type { TranslateService } from '@ngx-translate/core';
import { Subscription, takeWhile, timer } from 'rxjs';
import { CONSTANTS } from '@core/model/constants';
import type { Alerts, OpenAlert } from './alerts';
import type { LoggingProvider } from './logging';

export interface Loading {
  /** Milliseconds after which it counts as failed; `true`: the standard limit; absent: never. */
  readonly limit?: number | true;
  /** Takes the place of the overlay's own text. */
  readonly text?: string;
  /** Offered when the time is up. Without it the overlay just closes then. */
  readonly retry?: () => unknown;
}

/** What people can do about something that has failed. */
interface Failure {
  retry(): unknown;
  /** Where they can also go on without it. */
  giveUp?(): unknown;
  /** As long as this holds nobody can go on without it. */
  isStuck?(): boolean;
  /** Tells more of it. */
  readonly more?: string;
  /** The name of its page, when people see another one. */
  readonly page?: string;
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
  /** Tells that the time was up. */
  private alert?: OpenAlert;
  /** It offers no way to do without what has failed, since the device is silent. */
  private isStuck = false;
  /** What it says; undefined while nothing is waited for. */
  readonly message = signal<string | undefined>(undefined);
  private timers = new Subscription();
  /** What all who wait at the moment have it say, the last one at the end. */
  private readonly texts = new Map<Subscription, string>();
  /** One alert stands for all that has failed meanwhile. */
  private readonly failures: Failure[] = [];

  constructor(
    private readonly alerts: Alerts,
    private readonly translate: TranslateService,
    private readonly logging: LoggingProvider,
    private readonly options: LoadingOverlayOptions,
  ) {}

  get activeAlert(): boolean {
    return !!this.alert;
  }

  /**
   * Shows the overlay, or gives the one already shown its new text, limit and retry. The result closes it, unless someone else
   * still waits: what is edited below it would be lost to a read that goes on.
   */
  present({ limit, text = this.translate.instant(this.options.text), retry }: Loading = {}): () => void {
    this.logging.log('appEvents', 'loadingCtrl present');
    this.timers.unsubscribe();
    const timers = (this.timers = new Subscription());
    this.texts.set(timers, text);
    this.message.set(text);
    if (limit !== undefined) this.limit(limit, text, retry);
    return () => {
      if (!this.texts.delete(timers)) return;
      timers.unsubscribe();
      const left = [...this.texts.values()].at(-1);
      if (left === undefined) this.dismiss();
      else this.message.set(left);
    };
  }

  dismiss(): void {
    this.timers.unsubscribe();
    this.texts.clear();
    if (untracked(this.message) === undefined) return;
    this.message.set(undefined);
    this.logging.log('appEvents', 'loadingCtrl dismiss');
  }

  /** Closes the overlay and tells that what it stood for has failed, if that can be tried again. */
  async showAlert(failure?: Failure): Promise<void> {
    this.dismiss();
    if (!failure) return;
    this.failures.push(failure);
    if (this.activeAlert) return;
    this.options.timedOut();
    const text = (key: string): string => this.translate.instant(key);
    const { giveUp, isStuck, more, page } = failure;
    let role: string | undefined;
    do {
      this.isStuck = !!isStuck?.();
      this.alert = this.alerts.open({
        header: text(`${this.options.timeoutTexts}.TITLE`),
        subHeader: page,
        message: text(`${this.options.timeoutTexts}.MESSAGE`) + (more ? `\n\n${more}` : ''),
        cssClass: 'must-answer',
        buttons: [
          { text: text('APP.ALERT_CONNECTION_TIMEOUT.BUTTON'), role: 'disconnect' },
          ...(giveUp && !this.isStuck ? [{ text: text('SHARED.BUTTONS.CANCEL'), role: 'cancel' }] : []),
          { text: text(`${this.options.timeoutTexts}.BTN_RETRY`), role: 'retry' },
        ],
      });
      ({ role } = await this.alert.answer);
    } while (role === 'unstuck');
    this.alert = undefined;
    const failures = this.failures.splice(0);
    if (role === 'disconnect') this.options.disconnect();
    if (role === 'retry') this.options.reconnect();
    // Without an answer the alert has gone together with all that it was about.
    if (!['retry', 'heard', 'cancel'].includes(role ?? '')) return;
    for (const { retry, giveUp } of failures) (role === 'cancel' && giveUp ? giveUp : retry)();
  }

  /** The device is heard again: what has failed is tried again, and nobody has to say so. */
  heard(): void {
    void this.alert?.close('heard');
  }

  /** The device is heard again: people decide whether they still want what has failed. */
  unstuck(): void {
    if (this.isStuck) void this.alert?.close('unstuck');
  }

  private limit(limit: number | true, text: string, retry?: () => unknown): void {
    const time = limit === true ? CONSTANTS.TIMEOUT_DELAY : limit;
    if (time > CONSTANTS.TIMEOUT_DELAY) this.countDown(text, Math.ceil(time / 1000));
    const end = timer(Math.max(CONSTANTS.TIMEOUT_DELAY, time - 200));
    this.timers.add(end.subscribe(() => this.showAlert(retry && { retry })));
  }

  private countDown(text: string, seconds: number): void {
    const left = timer(0, 1000).pipe(takeWhile((passed) => passed <= seconds));
    const sentence = text.replace(/\.+$/, '');
    const show = (passed: number) =>
      this.message.set(sentence + this.translate.instant('APP.LOADING_TIME_LEFT', { seconds: seconds - passed }));
    this.timers.add(left.subscribe(show));
  }
}
