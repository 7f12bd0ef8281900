import { computed, signal } from '@angular/core';
import { hold } from '@app/feature/held-command';
import { perDevice } from '@app/feature/per-device';
import type { SwitchingMode } from '@app/feature/state-row';
import { NotSavedError, TimeoutError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import { finalize, map, type Observable, of, retry, Subscription, switchMap, throwError, timer } from 'rxjs';
import type { StirrerPara } from './stirrer-codes';

const ACTIVATION_DELAY = 2000;
const RENEWAL_PERIOD = 2000;
/** Then the device lets its stirrers run by themselves again. */
const LONGEST_SILENCE = 5000;
interface Choice {
  readonly bit: number;
  readonly on: boolean;
  /** When the device has first heard of it. */
  readonly toldAt?: number;
}

/** Lets the user switch the stirrers of a device by hand, in their list or on the board, while other phones may do the same. */
class ManualMode implements SwitchingMode {
  readonly enabled = signal(false);
  /** A bit for each stirrer that runs, as the device tells it. */
  private readonly running = signal<number | undefined>(undefined);
  /** What the device has yet to show. */
  private readonly choices = signal<readonly Choice[]>([]);
  readonly switchesActivated = computed(() => this.running() !== undefined);

  private readonly mask = computed(() =>
    this.choices().reduce((mask, { bit, on }) => (on ? mask | bit : mask & ~bit), this.running() ?? 0),
  );
  private readonly code: number;
  private holding = Subscription.EMPTY;

  constructor(private readonly quarvdev: QuarvDevice) {
    this.code = codeOfParameter(quarvdev.family, 'STIRRER_ALLSTATES');
  }

  enable(on: boolean): void {
    this.holding.unsubscribe();
    this.enabled.set(on);
    if (!on) return;
    const renewals = hold({ run: this.renew(), every: RENEWAL_PERIOD, longestSilence: LONGEST_SILENCE });
    this.holding = timer(ACTIVATION_DELAY)
      .pipe(
        switchMap(() => renewals.pipe(finalize(() => this.forget()))),
        // The device has left the mode, and its stirrers may do something else by now.
        retry({ delay: (error) => (error instanceof TimeoutError ? of(0) : throwError(() => error)) }),
        this.quarvdev.untilDestroyed(),
      )
      .subscribe({ error: () => this.enable(false) });
  }

  /** Null while that isn't known. */
  isRunning({ resourceIndex, stirrerState }: StirrerPara): boolean | null {
    return this.switchesActivated() ? ((this.mask() >>> resourceIndex) & 1) === 1 : stirrerState;
  }

  /** The device hears of it with the next renewal. */
  choose(index: number, on: boolean): void {
    if (!this.switchesActivated()) return;
    const bit = 1 << index;
    this.choices.update((choices) => [...choices.filter((choice) => choice.bit !== bit), { bit, on }]);
  }

  /** The device takes all stirrers at once: those that nobody touches here go on as they are, also by another phone's choice. */
  private renew(): Observable<unknown> {
    return this.read().pipe(
      switchMap((running) => {
        const now = Date.now();
        this.running.set(running);
        // What another phone has told the device at the same time may have undone it. Later on that is a choice of its own.
        const isOpen = ({ bit, on, toldAt = now }: Choice) =>
          toldAt === now || (((running & bit) !== 0) !== on && now - toldAt < LONGEST_SILENCE);
        this.choices.update((choices) => choices.filter(isOpen).map((choice) => ({ toldAt: now, ...choice })));
        return this.quarvdev.command(this.code, this.mask(), 'start');
      }),
    );
  }

  private forget(): void {
    this.running.set(undefined);
    this.choices.set([]);
  }

  private read(): Observable<number> {
    return this.quarvdev.enqueueCodesForEnquiryAsync([{ code: this.code }], 'now').pipe(
      map(([answer]) => {
        // Without it nothing may be told either.
        if (answer?.data === undefined) throw new NotSavedError(this.code);
        return answer.data;
      }),
    );
  }
}

export const manualModeOf = perDevice((device) => new ManualMode(device));
