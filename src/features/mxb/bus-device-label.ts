/*
 * Shows one bus device as a small block of text: its name, or a translated word for unknown if the
 * name is missing or empty, then serial number and firmware. Those two lines are left out while
 * their value is missing or 0.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MXBDeviceInfo } from '@core/model/mxb-device-info';

/** What a bus device is called, with its serial number and firmware as far as they are known. */
@Component({
  selector: 'app-bus-device-label',
  imports: [TranslatePipe],
  template: `
    <strong>{{ device().deviceName || ('SYSTEM.MXB.UNKNOWN' | translate) }}</strong>
    @if (device().Serialnumber; as serial) {
      <span>{{ 'SYSTEM.MXB.SERIALNUMBER' | translate }} {{ serial }}</span>
    }
    @if (device().Firmwareversion; as version) {
      <span>{{ 'SYSTEM.MXB.FIRMWARE' | translate }} {{ (version / 100).toFixed(2) }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 2px;
      padding-block: 12px;
      white-space: normal;
    }
    strong {
      font-weight: 600;
    }
    span {
      color: var(--app-soft);
      font-size: var(--app-text-s);
    }
  `,
})
export class BusDeviceLabel {
  /**
   * The firmware version counts hundredths: 123 is shown as 1.23.
   */
  readonly device = input.required<MXBDeviceInfo>();
}
