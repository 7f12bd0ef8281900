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
  styles: `
    app-level-control-row {
      margin: 0 var(--app-pad);
      border-top: 1px solid var(--app-line);
    }
  `,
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
    item: ({ description, OpMode }) => ({ subName: description, visible: OpMode !== LEVELOPMODE.DISABLED }),
  },
};
