// @vitest-environment node

import { describe, expect, it } from 'vitest';
import { MXBDefs } from './mxb-defs';
import { MXBDeviceInfo } from './mxb-device-info';

const types = MXBDefs.DeviceTypes;

describe('MXBDeviceInfo', () => {
  it('reads what the controller tells of a device', () => {
    const bytes = [1, 0, 0, 0x80, 5, 10, 0x6c, 0, 1];
    const device = { Serialnumber: 2147483649, Type: 10, Firmwareversion: 108 };
    expect(MXBDeviceInfo.deserializeDeviceInfo(bytes)).toEqual({ ...device, Address: 261 });
    expect(MXBDeviceInfo.deserializeDeviceInfo(bytes.slice(0, 8))).toEqual({ ...device, Address: 5 });
    expect(MXBDeviceInfo.deserializeDeviceInfo(bytes.slice(0, 5))).toEqual({});
  });

  it('knows what each type is and can do', () => {
    const typeOf = [2312153001, 2312180001, 2312055001, 2312165001].map(MXBDeviceInfo.getDeviceType);
    expect(typeOf).toEqual([22, 44, types.MXB_DEVICETYPE_POWERBAR_6, types.MXB_DEVICETYPE_UNKNOWN]);

    const { isConfigurable, checkDeviceTypeByFilename, isPeripheral, getDeviceName } = MXBDeviceInfo;
    expect([isConfigurable(2, 107), isConfigurable(2, 108), isConfigurable(12, 999)]).toEqual([false, true, false]);
    expect([checkDeviceTypeByFilename(21, 'mxbfile-08'), checkDeviceTypeByFilename(19, 'x')]).toEqual([true, false]);
    expect([types.MXB_DEVICETYPE_MEDRIX_4, types.MXB_DEVICETYPE_SMSMODULE, 255].map(isPeripheral)).toEqual([
      false,
      true,
      false,
    ]);
    expect(getDeviceName(31)).toBe('');
  });
});
