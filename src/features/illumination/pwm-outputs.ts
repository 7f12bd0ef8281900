import { computed, inject, Injectable, signal } from '@angular/core';
import type { HeldCommand } from '@app/feature/held-command';
import { all } from '@app/feature/bound-rows';
import { DEVICE } from '@app/services/current-device';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { catchError, defer, EMPTY, type Observable, of, Subscription, switchMap, timer } from 'rxjs';

/** How many outputs a line of luminaires has, their highest value, and the mode in which they can be set. */
const LINES = {
  kq7: { count: 11, range: 40_000, mode: PRODUCT_IDS.OPMODE_MANUILLUMINATION },
  kq8: { count: 31, range: 4095, mode: PRODUCT_IDS.OPMODE_DIAGNOSTICS },
};

const RENEWAL = 1000;
const RAMP = 200;
/** So long a slider has to stand still. */
const CALM = 300;

/** The raw outputs of a luminaire, which the service sets one by one. The luminaire tells nothing of them: at first all are 0. */
@Injectable()
export class PwmOutputs {
  private readonly device = inject(DEVICE);
  private readonly line = this.device.family === Family.KQ7 ? LINES.kq7 : LINES.kq8;
  readonly range = this.line.range;
  readonly values = signal<readonly number[]>(this.dark());
  readonly selected = signal<readonly boolean[]>(this.values().map(() => false));
  readonly allSelected = computed(() => this.selected().every(Boolean));
  /** By which the selected ones get brighter or darker, in percent of the range. */
  readonly stepPercent = signal(5);

  private readonly first = codeOfParameter(this.device.family, 'PWM0');
  private readonly sliders = new Map<number, Subscription>();

  /** As long as it is held, the luminaire does as it is told here. Then all outputs are dark, and it follows its days again. */
  readonly service: HeldCommand = {
    run: defer(() => this.enter(this.line.mode, 'repeat')),
    every: RENEWAL,
    stop: defer(() => {
      this.sliders.forEach((slider) => slider.unsubscribe());
      this.values.set(this.dark());
      // The mode goes first: a closing page may get no further.
      return all([
        this.enter(PRODUCT_IDS.OPMODE_NORMAL, 'stop'),
        ...this.dark().map((value, index) => this.device.command(this.first + index, value, 'stop')),
      ]);
    }),
  };

  readonly ramp = (direction: 1 | -1): HeldCommand => ({
    every: RAMP,
    run: defer(() => {
      const step = direction * Math.max(1, Math.round((this.range * this.stepPercent()) / 100));
      const indexes = this.values().flatMap((_, index) => (this.selected()[index] ? [index] : []));
      this.values.update((values) =>
        values.map((value, i) => (indexes.includes(i) ? this.limited(value + step) : value)),
      );
      return indexes.length ? this.write(indexes) : of(true);
    }),
  });

  select(index: number, isSelected: boolean): void {
    this.selected.update((selected) => selected.with(index, isSelected));
  }

  selectAll(areSelected: boolean): void {
    this.selected.update((selected) => selected.map(() => areSelected));
  }

  /** What a slider passes on its way isn't written. */
  slide(index: number, value: number): void {
    this.values.update((values) => values.with(index, value));
    this.sliders.get(index)?.unsubscribe();
    const write = timer(CALM).pipe(switchMap(() => this.write([index])));
    this.sliders.set(index, write.subscribe());
  }

  /** Takes what was typed, as far as it is a number. */
  type(index: number, text: string): void {
    const number = parseInt(text, 10);
    if (!Number.isNaN(number)) this.values.update((values) => values.with(index, this.limited(number)));
    this.write([index]).subscribe();
  }

  resetAll(): void {
    this.values.set(this.dark());
    this.write([...this.values().keys()]).subscribe();
  }

  private dark(): readonly number[] {
    return Array<number>(this.line.count).fill(0);
  }

  private limited(value: number): number {
    return Math.min(Math.max(value, 0), this.range);
  }

  private enter(mode: number, kind: 'repeat' | 'stop'): Observable<true> {
    return this.device.command(codeOfParameter(this.device.family, 'OPMODE'), mode, kind);
  }

  /** Nobody waits for it: the next one tells the luminaire anew. */
  private write(indexes: readonly number[]): Observable<unknown> {
    const writes = indexes.map((index) => ({ code: this.first + index, data: this.values()[index]! }));
    return this.device.save(writes).pipe(catchError(() => EMPTY));
  }
}
