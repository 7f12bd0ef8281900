import { Component, input } from '@angular/core';
import type { Tile, TileInputs } from '@app/feature/tile-kind';
import { SwitchRow } from '../switch-row';
import type { SwitchchannelPara } from '../switch-model';
import { switchProvider } from '../switch.provider';
import { switchesSource } from './switches-source';

/** The switch channels with their states. */
@Component({
  selector: 'app-switches-tile',
  imports: [SwitchRow],
  template: `
    @for (channel of records(); track channel.resourceIndex) {
      <app-switch-row [channel]="channel" (details)="open()({ switchIndex: channel.resourceIndex })" />
    }
  `,
  styles: `
    app-switch-row {
      margin: 0 var(--app-pad);
      border-top: 1px solid var(--app-line);
    }
  `,
})
export class SwitchesTile {
  readonly records = input<readonly SwitchchannelPara[]>([]);
  readonly open = input.required<TileInputs<SwitchchannelPara>['open']>();
}

export const switchesTile: Tile = {
  view: SwitchesTile,
  source: switchesSource,
  manualMode: (device) => switchProvider(device)!.manualMode,
};
