import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasSecondInput, type LevelControlPara } from './level-model';

/** The level inputs of a control, by their numbers, and which of them are in the water: "1: √ 2: -". */
@Component({
  selector: 'app-level-marks',
  imports: [TranslatePipe],
  template: `
    @for (input of inputs(); track $index) {
      <span>
        {{ input.number }}:
        @if (input.isWet !== null) {
          <span
            role="img"
            [attr.aria-label]="(input.isWet ? 'LEVEL_CONTROLS.WET' : 'LEVEL_CONTROLS.DRY') | translate"
            >{{ input.isWet ? '√' : '-' }}</span
          >
        }
      </span>
    }
  `,
  styles: `
    :host > span {
      display: inline-block;
      min-width: 2em;
      margin-inline-end: 0.5em;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class LevelMarks {
  readonly control = input.required<LevelControlPara>();
  /** People count from 1. */
  protected readonly inputs = computed(() => {
    const { LevelInput0, LevelInput1, isWet0, isWet1 } = this.control();
    const first = { number: LevelInput0 + 1, isWet: isWet0 };
    return hasSecondInput(this.control()) ? [first, { number: LevelInput1 + 1, isWet: isWet1 }] : [first];
  });
}
