/*
 * Draws a stirrer row for each record that the tile is given, and describes to the tile system
 * where the records come from. A tap on a row calls the open function that was handed in.
 */
import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { manualModeOf } from '../manual-mode';
import type { StirrerPara } from '../stirrer-codes';
import { StirrerRow } from '../stirrer-row';
import { stirrersOf } from '../stirrer.provider';

/** The stirrers with their states. */
@Component({
  selector: 'app-stirrers-tile',
  imports: [StirrerRow],
  template: `
    @for (stirrer of records(); track stirrer.resourceIndex) {
      <app-stirrer-row [stirrer]="stirrer" (details)="open()(stirrer)" />
    }
  `,
  host: { class: 'tile-rows' },
})
export class StirrersTile {
  readonly records = input<readonly StirrerPara[]>([]);
  readonly open = input.required<TileInputs<StirrerPara>['open']>();
}

export const stirrersTile: Tile<StirrerPara> = {
  view: StirrersTile,
  source: {
    group: 4,
    every: 2000,
    resources: stirrersOf,
    noun: 'STIRRERS.STIRRER',
    // A stirrer that nothing starts and that has no cycles of its own isn't visible; 12 cycles a
    // day suffice, even with activation 0.
    item: ({ description, activatedBy, CyclesPerDay }) => ({
      subName: description,
      visible: activatedBy > 0 || CyclesPerDay > 0,
    }),
  },
  manualMode: manualModeOf,
};
