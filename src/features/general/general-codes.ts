import type { CodeRow } from '@app/feature/code-row';
import { hasWifiFirmware } from '@core/model/device-abilities';
import { Family } from '@core/model/family';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { GeneralParas } from './general-model';

type Row = CodeRow<GeneralParas>;

const tellsWifiFirmware = (device: QuarvDevice): boolean =>
  hasWifiFirmware(device) && (device.family !== Family.Roder2 || supports(device, 'general', 'ntpMinFirmware'));

export const CLOCK: readonly Row[] = [
  { code: 'TIME', field: 'time_ISO8601', as: 'time' },
  { code: 'DATE', field: 'date_ISO8601', as: 'date' },
];

/** What the device is, and its clock. */
export const IDENTITY: readonly Row[] = [
  {
    code: 'FIRMWAREVERSION',
    fields: ['firmwareVersion'],
    // Some answer 0 later on: the version that they told while connecting stays.
    read: ({ data }) => (data ? { firmwareVersion: data } : {}),
  },
  { code: 'WIFI_FIRMWAREVERSION', field: 'wifiFirmwareVersion', when: tellsWifiFirmware },
  ...CLOCK,
];
