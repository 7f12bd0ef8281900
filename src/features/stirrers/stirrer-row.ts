/*
 * Shows one stirrer through the general state row, and turns what that row reports into calls or
 * events. Whether it runs is asked of the device's manual mode, not read from the record directly.
 * A choice of on or off goes to the same mode with the stirrer's index, while a tap for details is
 * only passed on to the parent.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { StateRow } from '@app/feature/state-row';
import { DEVICE } from '@app/services/current-device';
import { manualModeOf } from './manual-mode';
import type { StirrerPara } from './stirrer-codes';

/** A stirrer in the list or on the board. */
@Component({
  selector: 'app-stirrer-row',
  imports: [StateRow, TranslatePipe],
  template: `
    <app-state-row
      [name]="('STIRRERS.STIRRER' | translate) + ' ' + (stirrer().resourceIndex + 1)"
      [description]="stirrer().description"
      [mode]="mode"
      [choices]="['on', 'off']"
      [state]="state()"
      [isRunning]="isRunning()"
      [chevron]="chevron()"
      [disabled]="disabled()"
      (details)="details.emit()"
      (chosen)="mode.choose(stirrer().resourceIndex, $event.detail.value === 'on')"
    />
  `,
  styles: ':host { display: block; }',
})
export class StirrerRow {
  readonly stirrer = input.required<StirrerPara>();
  readonly chevron = input(false, { transform: booleanAttribute });
  readonly disabled = input(false);
  readonly details = output();

  protected readonly mode = manualModeOf(inject(DEVICE));
  protected readonly isRunning = computed(() => this.mode.isRunning(this.stirrer()));
  /**
   * The same words as the choices in the template, where 'on' is also compared to get the boolean
   * for choose().
   */
  protected readonly state = computed(() => (this.isRunning() ? 'on' : 'off'));
}
