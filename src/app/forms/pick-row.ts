import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A value that is picked and not typed: a tap anywhere in the row opens what it is picked from. A picture may stand before it. */
@Component({
  selector: 'app-pick-row',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="row" aria-haspopup="dialog" [disabled]="disabled()" (click)="pick.emit()">
      <span class="name">{{ label() | translate }}</span>
      <ng-content />
      <span class="figure">{{ value() }}</span>
      @if (unit(); as text) {
        <span class="unit">{{ text | translate }}</span>
      }
      @if (hint(); as text) {
        <span class="hint">{{ text }}</span>
      }
    </button>
  `,
})
export class PickRow {
  readonly label = input.required<string>();
  readonly value = input.required<string>();
  readonly unit = input('');
  /** The limits that the value is outside of. */
  readonly hint = input('');
  readonly disabled = input(false);
  readonly pick = output();
}
