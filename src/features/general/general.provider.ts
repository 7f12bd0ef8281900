/*
 * Offers three views of a device's general data, each a table of rows handed to DeviceResources:
 * the settings, the clock alone and the firmware versions. Only the settings have a write of their
 * own, which keeps time and date back while the clock has a source.
 */
import type { Resource } from '@app/feature/bound-rows';
import { DeviceResources } from '@app/feature/device-resources';
import { hasWifiFirmware } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';
import { GENERAL, type GeneralParas } from './general-codes';

class GeneralSettings extends DeviceResources<GeneralParas> {
  override write(record: GeneralParas, changes: Partial<GeneralParas>): Observable<true> {
    // The changes lie over the record, so the source chosen in this same save decides. From 0 to
    // 2, a time set along with it is dropped; from 2 to 0, it goes out.
    const { autoTimesetSource } = { ...record, ...changes };
    if (!autoTimesetSource) return super.write(record, changes);
    // Such a clock takes its time from its source alone.
    const others = Object.entries(changes).filter(([field]) => field !== 'time' && field !== 'date');
    return super.write(record, Object.fromEntries(others));
  }
}

export const generalOf = (device: QuarvDevice) => new GeneralSettings(device, GENERAL);

export type Clock = Resource & Pick<GeneralParas, 'time' | 'date'>;

/**
 * A table of two rows, so that the clock can be read without the rest of the settings.
 */
export const clockOf = (device: QuarvDevice) =>
  new DeviceResources<Clock>(device, {
    empty: { resourceIndex: 0, time: null, date: null },
    rows: [
      { code: 'TIME', overview: true, live: true, field: 'time', as: 'time' },
      { code: 'DATE', overview: true, live: true, field: 'date', as: 'date' },
    ],
  });

/** Times 100. */
export interface Versions extends Resource {
  firmwareVersion: number | null;
  /** That of the Wi-Fi module. */
  wifiFirmwareVersion: number | null;
}

/**
 * A Roder2 must also have firmware that supports network time; for other families the Wi-Fi
 * firmware is enough.
 */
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
        // An empty object leaves the field as it was. After 753 from connecting, an answer of 0
        // keeps 753 instead of replacing it.
        read: ({ data }) => (data ? { firmwareVersion: data } : {}),
      },
      { code: 'WIFI_FIRMWAREVERSION', when: tellsWifiFirmware, overview: true, field: 'wifiFirmwareVersion' },
    ],
  });
