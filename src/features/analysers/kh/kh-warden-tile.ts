import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { isInAlarm } from '../analyser-model';
import { AnalyserTile } from '../parts/analyser-tile';
import { getStatusString, khValue, type KhWardenPagePara } from './kh-warden-model';
import { khWardensOf } from './kh-warden.provider';

/** The carbonate hardness, and how its analyser is. */
@Component({
  selector: 'app-kh-warden-tile',
  imports: [AnalyserTile],
  template: `
    @for (analyser of records(); track analyser.resourceIndex) {
      <app-analyser-tile
        [analyser]="analyser"
        [status]="status(analyser)"
        [values]="[value(analyser)]"
        (open)="open()(analyser)"
      />
    }
  `,
  styles: ':host { display: contents; }',
})
export class KhWardenTile {
  readonly records = input<readonly KhWardenPagePara[]>([]);
  readonly open = input.required<TileInputs<KhWardenPagePara>['open']>();
  protected readonly status = getStatusString;
  protected readonly value = khValue;
}

export const khWardenTile: Tile<KhWardenPagePara> = {
  view: KhWardenTile,
  source: {
    group: 2,
    every: 10_000,
    resources: khWardensOf,
    isInAlarm: (analyser) => isInAlarm(getStatusString(analyser), [khValue(analyser)]),
  },
};
