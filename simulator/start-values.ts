import type { DeviceOptions, Value } from './device-types';

const FIRMWARE_VERSION = 0;
const PRODUCT_ID = 2;
const SERIAL_NUMBER = 6;
const PIN = 8000;
const HOUR_OFFSET = 8007;
const CLOUD_PROPERTIES = 8019;
const MEMORY_STATE = 8021;
const CLOUD_ID = 19000;

const WIFI_FIRMWARE_VERSION = 10626;
const CHIP_MODEL = 10649;
const BUS_DEVICE_COUNT = 10800;
const FIRST_RESOURCE_COUNT = 10500;
const PORT_COUNT = 10600;
const FIRST_ALARM_MASK = 10700;

/** What a device answers while the app connects to it: who it is, and that it has no resources and no alarms. */
export function startValues(options: DeviceOptions): Record<number, Value> {
  return {
    [FIRMWARE_VERSION]: options.firmwareVersion ?? 753,
    [PRODUCT_ID]: options.productId ?? 23,
    [SERIAL_NUMBER]: options.serialNumber ?? 0,
    [PIN]: 0,
    [HOUR_OFFSET]: 0,
    [CLOUD_ID]: options.cloudId ?? 0,
    [CLOUD_PROPERTIES]: 3,
    [MEMORY_STATE]: 0,
    [WIFI_FIRMWARE_VERSION]: options.wifiFirmwareVersion ?? 7613,
    [CHIP_MODEL]: 1,
    [PORT_COUNT]: 0,
    [BUS_DEVICE_COUNT]: 0,
    ...zeros(FIRST_RESOURCE_COUNT, 18),
    ...zeros(FIRST_ALARM_MASK, 8),
  };
}

function zeros(firstCode: number, count: number): Record<number, Value> {
  return Object.fromEntries(Array.from({ length: count }, (_, i) => [firstCode + i, 0]));
}
