import { Component, inject, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import { isInAlarm } from '../analyser-model';
import { AnalyserTile } from '../parts/analyser-tile';
import { getStatusString, type IonWardenPara, ionValues } from './ion-warden-model';
import { ionWardensOf } from './ion-warden.provider';

/** The measured ions, and how their analyser is. */
@Component({
  selector: 'app-ion-warden-tile',
  imports: [AnalyserTile],
  template: `
    @for (analyser of records(); track analyser.resourceIndex) {
      <app-analyser-tile
        [analyser]="analyser"
        [status]="status(analyser)"
        [values]="values(analyser, device)"
        [columns]="size()[0]"
        (open)="open()(analyser)"
      />
    }
  `,
  styles: ':host { display: contents; }',
})
export class IonWardenTile {
  readonly records = input<readonly IonWardenPara[]>([]);
  readonly size = input.required<TileInputs<IonWardenPara>['size']>();
  readonly open = input.required<TileInputs<IonWardenPara>['open']>();
  protected readonly device = inject(DEVICE);
  protected readonly status = getStatusString;
  protected readonly values = ionValues;
}

export const ionWardenTile: Tile<IonWardenPara> = {
  view: IonWardenTile,
  source: {
    group: 2,
    every: 10_000,
    resources: ionWardensOf,
    isInAlarm: (analyser, device) => isInAlarm(getStatusString(analyser), ionValues(analyser, device)),
  },
};
