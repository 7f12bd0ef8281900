import { computed, signal } from '@angular/core';
import { hold } from '@app/feature/held-command';
import { perDevice } from '@app/feature/per-device';
import type { SwitchingMode } from '@app/feature/state-row';
import { NotReadError, TimeoutError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { QuarvDevice } from '@core/model/quarv-device';
import {
  concat,
  defer,
  EMPTY,
  finalize,
  map,
  type Observable,
  of,
  retry,
  Subscription,
  switchMap,
  tap,
  throwError,
  timer,
} from 'rxjs';
import type { StirrerPara } from './stirrer-codes';

const ACTIVATION_DELAY = 2000;
const RENEWAL_PERIOD = 2000;
/** Then the device lets its stirrers run by themselves again. */
const LONGEST_SILENCE = 5000;

/** Lets the user switch the stirrers of a device by hand, in their list or on the board. */
class ManualMode implements SwitchingMode {
  readonly enabled = signal(false);
  /** A bit for each stirrer, as the device is told to run them. It is shown too, so that no reading can undo a choice. */
  private readonly mask = signal<number | undefined>(undefined);
  readonly switchesActivated = computed(() => this.mask() !== undefined);

  private readonly code: number;
  private holding = Subscription.EMPTY;

  constructor(private readonly quarvdev: QuarvDevice) {
    this.code = codeOfParameter(quarvdev.family, 'STIRRER_ALLSTATES');
  }

  enable(on: boolean): void {
    this.holding.unsubscribe();
    this.enabled.set(on);
    if (!on) return;
    this.holding = timer(ACTIVATION_DELAY)
      .pipe(
        switchMap(() => this.hold()),
        // The device has left the mode, and its stirrers may do something else by now.
        retry({ delay: (error) => (error instanceof TimeoutError ? of(0) : throwError(() => error)) }),
        this.quarvdev.untilDestroyed(),
      )
      .subscribe({ error: () => this.enable(false) });
  }

  /** Null while that isn't known. */
  isRunning({ resourceIndex, stirrerState }: StirrerPara): boolean | null {
    const mask = this.mask();
    return mask === undefined ? stirrerState : ((mask >>> resourceIndex) & 1) === 1;
  }

  /** The device hears of it with the next renewal. */
  choose(index: number, on: boolean): void {
    const bit = 1 << index;
    this.mask.update((mask) => (mask === undefined ? mask : on ? mask | bit : mask & ~bit));
  }

  /** Begins with what runs now: a stirrer that nobody touches goes on as it is. */
  private hold(): Observable<unknown> {
    let heardAt = 0;
    const renewal = defer(() => {
      const mask = this.mask();
      const hasSlept = Date.now() - heardAt >= LONGEST_SILENCE;
      return mask === undefined || hasSlept ? EMPTY : this.quarvdev.command(this.code, mask, 'start');
    });
    return this.read().pipe(
      tap((mask) => this.mask.set(mask)),
      switchMap(() => concat(of(true), hold({ run: renewal, every: RENEWAL_PERIOD, longestSilence: LONGEST_SILENCE }))),
      tap(() => (heardAt = Date.now())),
      finalize(() => this.mask.set(undefined)),
    );
  }

  private read(): Observable<number> {
    return this.quarvdev.enqueueCodesForEnquiryAsync([{ code: this.code }], true).pipe(
      map(([answer]) => {
        if (answer?.data === undefined) throw new NotReadError('STIRRER_ALLSTATES');
        return answer.data;
      }),
    );
  }
}

export const manualModeOf = perDevice((device) => new ManualMode(device));
