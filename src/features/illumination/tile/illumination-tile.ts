import { Component, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { GaugeGrid } from '@app/feature/gauge-grid';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { DEVICE } from '@app/services/current-device';
import { isLuminaire } from '@core/model/family';
import { IlluminationGauge } from '../illumination-gauge';
import type { IlluminationChannelPara } from '../illumination-model';
import { illuminationOf } from '../illumination.provider';

/** A gauge for each illumination channel. */
@Component({
  selector: 'app-illumination-tile',
  imports: [GaugeGrid, IlluminationGauge],
  template: `
    <app-gauge-grid type="semi" [records]="records()" [awaited]="awaited()" [size]="size()" [open]="open()">
      <ng-template let-channel let-size="size">
        <!-- Of a gauge in a button, only the value is read out. -->
        <span class="spoken">{{ nameOf(channel) }}</span>
        <app-illumination-gauge [channel]="channel" [label]="nameOf(channel)" [size]="size" />
      </ng-template>
    </app-gauge-grid>
  `,
  styles: ':host { display: contents; }',
})
export class IlluminationTile {
  readonly records = input<readonly IlluminationChannelPara[]>([]);
  readonly awaited = input(0);
  readonly size = input.required<TileInputs<IlluminationChannelPara>['size']>();
  readonly open = input.required<TileInputs<IlluminationChannelPara>['open']>();
  private readonly translate = inject(TranslateService);
  private readonly translateDescription = isLuminaire(inject(DEVICE));

  protected nameOf({ description, resourceIndex }: IlluminationChannelPara): string {
    if (description) return this.translateDescription ? this.translate.instant(description) : description;
    return `${this.translate.instant('ILLUMINATION.ILLUMINATION')} ${resourceIndex + 1}`;
  }
}

export const illuminationTile: Tile<IlluminationChannelPara> = {
  view: IlluminationTile,
  source: {
    group: 2,
    resources: illuminationOf,
    noun: 'ILLUMINATION.ILLUMINATION',
    item: ({ description, IlluminationTimes, IsCopyFrom }) => ({
      subName: description,
      visible: IlluminationTimes.length > 0 || IsCopyFrom >= 0,
    }),
  },
};
