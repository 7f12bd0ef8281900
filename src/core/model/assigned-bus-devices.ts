import { NotReadError } from '@core/link/errors';
import type { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { concatMap, map, type Observable, range, switchMap, toArray } from 'rxjs';
import { codeOfParameter } from './codes/generic-code-map';
import { MXBDeviceInfo } from './mxb-device-info';
import { plausibleCount } from './resource-counts';

/**
 * Reads the devices on the device's bus that are assigned to it, in its order. No answer may be older than the list. Fails when it
 * doesn't tell how many there are. While nobody waits for it, `isPatient` says so.
 */
export function getParasOfAllAssignedMXBDevices(
  device: QuarvDeviceProvider,
  isPatient = () => false,
): Observable<MXBDeviceInfo[]> {
  const code = codeOfParameter(device.family, 'MXB_GETDEVICECOUNT');
  return device.enqueueCodesForEnquiryAsync([{ code }], 'now').pipe(
    switchMap(([count]) => {
      if (count?.dataUnsigned === undefined) throw new NotReadError();
      return range(0, plausibleCount(count.dataUnsigned));
    }),
    concatMap((place) => readAssignedDevice(device, place, isPatient())),
    toArray(),
  );
}

export function readAssignedDevice(
  device: QuarvDeviceProvider,
  deviceIndex: number,
  isPatient = false,
): Observable<MXBDeviceInfo> {
  const code = codeOfParameter(device.family, 'MXB_GETDEVICEINFO');
  const enquiry = { code, isBytesData: true, busDevice: deviceIndex, isPatient };
  return device.enqueueCodesForEnquiryAsync([enquiry], 'now').pipe(
    map(([answer]) => {
      const info = MXBDeviceInfo.deserializeDeviceInfo(answer?.bytesData ?? []);
      return { ...info, deviceIndex, deviceName: MXBDeviceInfo.getDeviceName(info.Type), isAssigned: true };
    }),
  );
}
