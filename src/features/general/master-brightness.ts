import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { form } from '@angular/forms/signals';
import { catchError, debounceTime, defer, EMPTY, filter, type Observable, repeat, retry, switchMap, tap } from 'rxjs';
import { editableIf, limitsOf, within } from '@app/forms';
import { whileShown } from '@app/navigation/shown';
import { DEVICE } from '@app/services/current-device';
import { scaleValue } from '@core/link/scale-value';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import { getValidationParas } from '@core/model/limits/validation-paras';
import type { QuarvDevice } from '@core/model/quarv-device';
import { readParameters } from '@core/model/read-parameters';

/** Milliseconds for which the finger rests before the luminaire hears of it, and between two readings. */
const REST = 250;
const PAUSE = 1000;

const isSupported = (device: QuarvDevice): boolean =>
  device.family === Family.KQ8 || supports(device, 'energyOptions', 'extremePerformanceSupportedMinFirmware');

/** The brightness of a luminaire as a whole, which follows a finger at once. It is no setting that waits for "Save". */
@Injectable()
export class MasterBrightness {
  private readonly device = inject(DEVICE);
  private readonly code = codeOfParameter(this.device.family, 'MASTERBRIGHTNESS');
  private readonly slider = signal<{ percent: number | null }>({ percent: null });
  readonly isSupported = isSupported(this.device);
  /** Nobody is to change the light in passing. */
  readonly isLocked = signal(true);
  /** A finger is on the slider. */
  readonly isHeld = signal(false);
  readonly form = form(this.slider, (row) => {
    within(row.percent, () => limitsOf(getValidationParas(this.device).general, 'masterBrightness'));
    editableIf(row, () => !this.isLocked(), [row.percent]);
  });

  /** What the luminaire has, as far as that is known. */
  private percent?: number;
  private isWriting = false;
  private written = 0;

  constructor() {
    if (!this.isSupported) return;
    const readings = defer(() => this.read()).pipe(repeat({ delay: PAUSE }), retry({ delay: PAUSE }));
    readings.pipe(whileShown(), takeUntilDestroyed()).subscribe();
    toObservable(computed(() => ({ ...this.slider(), isHeld: this.isHeld() })))
      .pipe(
        filter(() => this.form().dirty()),
        // What was set just before the page is left goes out too.
        takeUntilDestroyed(),
        debounceTime(REST),
        switchMap(({ percent }) => this.write(percent!)),
      )
      .subscribe();
  }

  /** An answer to a question from before the last write says nothing any more, and none moves a slider that is in use. */
  private read(): Observable<unknown> {
    const { written } = this;
    return readParameters(this.device, { tenths: this.code }, 'fresh').pipe(
      tap(({ tenths }) => {
        if (tenths?.dataUnsigned === undefined || this.isWriting || written !== this.written) return;
        this.percent = tenths.dataUnsigned / 10;
        if (!this.isHeld() && !this.form().dirty()) this.slider.set({ percent: this.percent });
      }),
    );
  }

  private write(percent: number): Observable<unknown> {
    const ended = (percentNow?: number) => {
      this.isWriting = false;
      this.written++;
      this.percent = percentNow;
      // What another phone sets while the finger rests doesn't count: the release is looked at once more.
      if (this.slider().percent === percent && !this.isHeld()) this.form().reset();
    };
    if (percent === this.percent && !this.isWriting) return defer(() => (ended(percent), EMPTY));
    this.isWriting = true;
    return this.device.save([{ code: this.code, data: scaleValue(percent, 1) }]).pipe(
      tap(() => ended(percent)),
      // The slider goes back to what the luminaire tells next.
      catchError(() => (ended(), EMPTY)),
    );
  }
}
