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
  styles: `
    :host {
      display: grid;
      flex: 1 0 auto;
      align-content: center;
      padding: 0 var(--app-pad) var(--app-gap);
    }
    dl {
      display: grid;
      grid-template-columns: 1fr auto;
      gap: var(--app-gap);
      align-items: baseline;
      margin: 0;
    }
    dt {
      color: var(--app-soft);
      font-size: var(--app-text-m);
    }
    dd {
      margin: 0;
      font-size: var(--app-text-l);
      text-align: end;
    }
  `,
})
export class InfoTile {
  readonly records = input<readonly Versions[]>([]);
  readonly paras = input<{ showWiFiFirmware?: boolean }>({});

  protected readonly version = ({ firmwareVersion }: Versions): string =>
    firmwareVersion === null ? '---' : (firmwareVersion / 100).toFixed(2);
}

export const infoTile: Tile = { view: InfoTile, source: { group: 2, resources: versionsOf } };
