import type { DeviceState, Feature, Value } from '../device-types';

/** A device on the device bus of a controller or doser, by what its master tells and passes on. */
export interface BusDevice {
  serialNumber: number;
  address: number;
  /** One of the bus-device types. */
  type: number;
  firmwareVersion: number;
  /** Its parameters, by their numbers inside the bus device. */
  standardCodes?: Record<number, Value>;
  specialCodes?: Record<number, Value>;
}

/** Each takes half a second for a code. */
const CODE_DURATION = 500;

/** Lets the device be the master of these bus devices. One of them at a time can be reached through its windows. */
export const busDevices =
  (busDevices: BusDevice[]): Feature =>
  (device) => {
    const devices = busDevices.map((busDevice) => structuredClone(busDevice));
    let selected = 0;
    device.define(device.code('MXB_GETDEVICECOUNT'), () => devices.length);
    device.define(
      device.code('MXB_CURRENTDEVICEINDEX'),
      () => selected,
      (index) => (selected = Number(index)),
    );
    device.define(device.code('MXB_GETDEVICEINFO'), () => devices[selected] && info(devices[selected]!));
    const codes = (kind: 'standardCodes' | 'specialCodes') => () => devices[selected]?.[kind] ?? {};
    openWindow(device, 'MXB_STANDARDCODES', codes('standardCodes'));
    openWindow(device, 'MXB_SPECIALCODES', codes('specialCodes'));
  };

function openWindow(
  device: DeviceState,
  name: 'MXB_STANDARDCODES' | 'MXB_SPECIALCODES',
  codes: () => Record<number, Value>,
): void {
  const first = device.code(`${name}_START`);
  device.defineRange(
    first,
    device.code(`${name}_END`),
    (code) => codes()[code - first],
    (value, code) => (codes()[code - first] = value),
    CODE_DURATION,
  );
}

function info({ serialNumber, address, type, firmwareVersion }: BusDevice): Uint8Array {
  const bytes = new DataView(new ArrayBuffer(9));
  bytes.setUint32(0, serialNumber, true);
  bytes.setUint8(4, address & 255);
  bytes.setUint8(5, type);
  bytes.setUint16(6, firmwareVersion, true);
  bytes.setUint8(8, address >> 8);
  return new Uint8Array(bytes.buffer);
}
