import { Component, inject, input } from '@angular/core';
import { Modals } from '@app/navigation/modals';
import { SheetBar } from './sheet-bar';
import { WheelSet } from './wheel-set';
import type { WheelFormat } from './wheels';

/** A sheet with the wheels of a time, a duration or a date. */
@Component({
  selector: 'app-wheel-picker',
  imports: [SheetBar, WheelSet],
  template: `
    <app-sheet-bar [heading]="heading()" action="SHARED.BUTTONS.DONE" (done)="modals.close(wheels.chosen())" />
    <app-wheel-set #wheels [format]="format()" [value]="value()" [min]="min()" [max]="max()" />
  `,
  host: { class: 'sheet' },
})
export class WheelPicker {
  declare readonly result?: string;
  readonly heading = input('');
  readonly format = input<WheelFormat>('HH:mm');
  /** The text to start with, and its limits, in the format. */
  readonly value = input('');
  readonly min = input<string>();
  readonly max = input<string>();

  protected readonly modals = inject(Modals);
}
