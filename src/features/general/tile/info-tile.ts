import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Tile } from '@app/feature/tile-kind';
import { type Versions, versionsOf } from '../general.provider';

/** The firmware of the device and of its Wi-Fi module. */
@Component({
  selector: 'app-info-tile',
  imports: [TranslatePipe],
  template: `
    @for (general of records(); track $index) {
      <dl>
        <dt>{{ 'APP.ALERT_SYSTEM_REQUIREMENTS_ERROR.FIRMWARE' | translate }}</dt>
        <dd class="figure">{{ version(general) }}</dd>
        @if (paras().showWiFiFirmware) {
          <dt>{{ 'APP.ALERT_SYSTEM_REQUIREMENTS_ERROR.WIFI_FIRMWARE' | translate }}</dt>
          <dd class="figure">{{ general.wifiFirmwareVersion ?? '---' }}</dd>
        }
      </dl>
    }
  `,
  host: { class: 'tile-figures' },
})
export class InfoTile {
  readonly records = input<readonly Versions[]>([]);
  readonly paras = input<{ showWiFiFirmware?: boolean }>({});

  protected readonly version = ({ firmwareVersion }: Versions): string =>
    firmwareVersion === null ? '---' : (firmwareVersion / 100).toFixed(2);
}

export const infoTile: Tile = { view: InfoTile, source: { group: 2, resources: versionsOf } };
