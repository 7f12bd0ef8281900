/*
 * Builds the table of codes and values that a simulated device starts with, from its options and
 * fixed defaults.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { ESPChipModel } from '@core/model/wifi-module';
import type { DeviceOptions, Value } from './device-types';

/** What a device answers while the app connects to it: who it is, and that it has no resources and no alarms. */
export function startValues(options: DeviceOptions): Record<number, Value> {
  // The defaults replace only options that are null or undefined, so a given 0 stays 0.
  return {
    [CODES.CODE_MEDRIX4_FIRMWAREVERSION]: options.firmwareVersion ?? 753,
    [CODES.CODE_MEDRIX4_PRODUCTID]: options.productId ?? 23,
    [CODES.CODE_MEDRIX4_SERIALNUMBER]: options.serialNumber ?? 0,
    [CODES.CODE_MEDRIX4_PIN]: 0,
    [CODES.CODE_MEDRIX4_REALTIMEINCLUDEHOUROFFSET]: 0,
    [CODES.CODE_MEDRIX4_MEMORYSTATE]: 0,
    [CODES.CODE_MEDRIX4_MYQUARV_ID]: options.cloudId ?? 0,
    [CODES.CODE_MEDRIX4_MYQUARV_PROPS]: 3,
    [CODES.CODE_MEDRIX4_WIFI_FIRMWAREVERSION]: options.wifiFirmwareVersion ?? 7613,
    [CODES.CODE_MEDRIX4_WIFI_ESPCHIPMODEL]: ESPChipModel.CHIP_ESP32,
    [CODES.CODE_MEDRIX4_COM_PORTCOUNT]: 0,
    [CODES.CODE_MEDRIX4_MXB_GETDEVICECOUNT]: 0,
    ...zeros(CODES.CODE_MEDRIX4_GETSENSORCOUNT, CODES.CODE_MEDRIX4_GETSTIRRERCOUNT),
    ...zeros(CODES.CODE_MEDRIX4_SENSORALARMMASK, CODES.CODE_MEDRIX4_FEEDERWARNINGMASK),
  };
}

/**
 * Both ends are included: 5 and 7 give zeros for 5, 6 and 7. The calls above name just the first
 * and last code, so whatever number lies between them gets a zero too.
 */
function zeros(first: number, last: number): Record<number, Value> {
  return Object.fromEntries(Array.from({ length: last - first + 1 }, (_, i) => [first + i, 0]));
}
