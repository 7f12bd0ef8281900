import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { manualModeOf } from '../manual-mode';
import { SwitchRow } from '../switch-row';
import type { SwitchchannelPara } from '../switch-model';
import { switchChannelsOf } from '../switch.provider';

/** The switch channels with their states. */
@Component({
  selector: 'app-switches-tile',
  imports: [SwitchRow],
  template: `
    @for (channel of records(); track channel.resourceIndex) {
      <app-switch-row [channel]="channel" (details)="open()(channel)" />
    }
  `,
  host: { class: 'tile-rows' },
})
export class SwitchesTile {
  readonly records = input<readonly SwitchchannelPara[]>([]);
  readonly open = input.required<TileInputs<SwitchchannelPara>['open']>();
}

export const switchesTile: Tile<SwitchchannelPara> = {
  view: SwitchesTile,
  source: {
    group: 4,
    resources: switchChannelsOf,
    noun: 'SWITCHES.SWITCH',
    item: ({ description, selectedSwitchFunction }) => ({
      subName: description,
      visible: selectedSwitchFunction !== DEVICE_DEFS.SPF_NOTUSED,
    }),
  },
  manualMode: manualModeOf,
};
