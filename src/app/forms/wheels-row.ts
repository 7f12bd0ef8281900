import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { WheelSet } from '@app/widgets/wheel-set';
import { TimeRow } from './time-row';

/** A time with its wheels in the row, for a sheet that asks for nothing but times. */
@Component({
  selector: 'app-wheels-row',
  imports: [TranslatePipe, WheelSet],
  template: `
    @if (!state().hidden()) {
      <div role="group" [attr.aria-label]="label() | translate">
        <span aria-hidden="true">{{ label() | translate }}</span>
        <app-wheel-set
          [format]="format()"
          [value]="time()"
          [min]="limits()?.min"
          [max]="limits()?.max"
          (valueChange)="take($event)"
        />
      </div>
    }
  `,
  styles: `
    span {
      display: block;
      padding: var(--app-gap);
      color: var(--app-soft);
      font-size: var(--app-text-m);
      text-align: center;
    }
  `,
})
export class WheelsRow extends TimeRow {}
