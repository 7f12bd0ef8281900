import type { Resource } from '@app/feature/bound-rows';
import { DeviceResources } from '@app/feature/device-resources';
import { hasWifiFirmware } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';

/** The device's clock: only the time of day in the one counts, and the day in the other. Null stands for what it hasn't told. */
export interface Clock extends Resource {
  time_ISO8601: string | null;
  date_ISO8601: string | null;
}

export const clockOf = (device: QuarvDevice) =>
  new DeviceResources<Clock>(device, {
    empty: { resourceIndex: 0, time_ISO8601: null, date_ISO8601: null },
    rows: [
      { code: 'TIME', overview: true, live: true, field: 'time_ISO8601', as: 'time' },
      { code: 'DATE', overview: true, live: true, field: 'date_ISO8601', as: 'date' },
    ],
  });

/** Times 100. */
export interface Versions extends Resource {
  firmwareVersion: number | null;
  /** That of the Wi-Fi module. */
  wifiFirmwareVersion: number | null;
}

const tellsWifiFirmware = (device: QuarvDevice): boolean =>
  hasWifiFirmware(device) && (device.family !== Family.Roder2 || supports(device, 'general', 'ntpMinFirmware'));

export const versionsOf = (device: QuarvDevice) =>
  new DeviceResources<Versions>(device, {
    // Some answer 0 later on: the version that they told while connecting stays.
    empty: { resourceIndex: 0, firmwareVersion: device.firmwareVersion ?? null, wifiFirmwareVersion: null },
    rows: [
      {
        code: 'FIRMWAREVERSION',
        overview: true,
        fields: ['firmwareVersion'],
        read: ({ data }) => (data ? { firmwareVersion: data } : {}),
      },
      { code: 'WIFI_FIRMWAREVERSION', when: tellsWifiFirmware, overview: true, field: 'wifiFirmwareVersion' },
    ],
  });
