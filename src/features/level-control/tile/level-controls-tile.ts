import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { LevelControlRow } from '../level-control-row';
import { LEVELOPMODE, type LevelControlPara } from '../level-model';
import { levelControlsOf } from '../level.provider';

/** The level controls with their states. */
@Component({
  selector: 'app-level-controls-tile',
  imports: [LevelControlRow],
  template: `
    @for (control of records(); track control.resourceIndex) {
      <app-level-control-row [control]="control" [levels]="size()[0] > 1" (details)="open()(control)" />
    }
  `,
  // Each has its buttons below it.
  styles: ':host { --fit: var(--rows); }',
  host: { class: 'tile-rows' },
})
export class LevelControlsTile {
  readonly records = input<readonly LevelControlPara[]>([]);
  readonly size = input.required<TileInputs<LevelControlPara>['size']>();
  readonly open = input.required<TileInputs<LevelControlPara>['open']>();
}

export const levelControlsTile: Tile<LevelControlPara> = {
  view: LevelControlsTile,
  source: {
    group: 3,
    every: 1000,
    resources: levelControlsOf,
    noun: 'LEVEL_CONTROLS.LEVEL_CONTROL',
    isInAlarm: ({ IsAlarm }) => !!IsAlarm,
    item: ({ description, OpMode }) => ({ subName: description, visible: OpMode !== LEVELOPMODE.DISABLED }),
  },
};
