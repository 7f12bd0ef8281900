import type { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { concatMap, map, type Observable, range, switchMap, toArray } from 'rxjs';
import { GENERIC_CODES } from './codes/generic-codes';
import { MXBDeviceInfo } from './mxb-device-info';

/**
 * Reads the devices on the device's bus that are assigned to it, in its order. The same codes answer for whichever of them
 * is selected: so each is selected before it is read, one after the other, and no answer may come from the cache.
 */
export function getParasOfAllAssignedMXBDevices(device: QuarvDeviceProvider): Observable<MXBDeviceInfo[]> {
  const code = device.GetDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_MXB_GETDEVICECOUNT);
  return device.EnqueueCodesForEnquiryAsync([{ code }], 0).pipe(
    switchMap(([count]) => range(0, Math.max(0, count?.data ?? 0))),
    concatMap((index) => readAssignedDevice(device, index)),
    toArray(),
  );
}

function readAssignedDevice(device: QuarvDeviceProvider, deviceIndex: number): Observable<MXBDeviceInfo> {
  const code = device.GetDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_MXB_GETDEVICEINFO);
  return requestAssignedSpecificMXBDevice(device, deviceIndex).pipe(
    switchMap(() => device.EnqueueCodesForEnquiryAsync([{ code, isBytesData: true }], 0)),
    map(([answer]) => {
      const info = MXBDeviceInfo.MXB_DeSerializeDeviceInfo(answer?.bytesData ?? []);
      return { ...info, deviceIndex, deviceName: MXBDeviceInfo.GetDeviceName(info.Type), isAssigned: true };
    }),
  );
}

/** Makes the codes of the device's bus reach one of the assigned devices, until another one is selected. */
export function requestAssignedSpecificMXBDevice(device: QuarvDeviceProvider, index: number): Observable<true> {
  const code = device.GetDeviceDependentCode(GENERIC_CODES.CODE_GENERIC_MXB_CURRENTDEVICEINDEX);
  return device.save([{ code, data: index }]);
}
