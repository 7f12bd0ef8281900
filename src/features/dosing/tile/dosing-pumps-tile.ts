import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import type { DosingPumpPara } from '../dosing-pump-model';
import { dosingPumpsOf } from '../dosing-pump.provider';
import { isLevelInAlarm } from '../pump-level';
import { PumpRow } from '../pump-row';

/** The dosing pumps with what their containers hold. */
@Component({
  selector: 'app-dosing-pumps-tile',
  imports: [PumpRow],
  template: `
    @for (pump of records(); track pump.resourceIndex) {
      <app-pump-row [pump]="pump" (details)="open()(pump)" />
    }
  `,
  host: { class: 'tile-rows' },
})
export class DosingPumpsTile {
  readonly records = input<readonly DosingPumpPara[]>([]);
  readonly open = input.required<TileInputs<DosingPumpPara>['open']>();
}

export const dosingPumpsTile: Tile<DosingPumpPara> = {
  view: DosingPumpsTile,
  source: {
    group: 3,
    resources: dosingPumpsOf,
    noun: 'DOSAGE.DOSING_PUMP',
    isInAlarm: isLevelInAlarm,
    item: ({ description, dosingsPerDay, fillLevel }) => ({
      subName: description,
      visible: !!dosingsPerDay || !!fillLevel || !!description,
    }),
  },
};
