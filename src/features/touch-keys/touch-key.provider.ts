import { commandTo } from '@app/feature/command-to';
import { DeviceResources } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { type Observable, switchMap } from 'rxjs';
import { CALIBRATION_MODE, TOUCH_KEYS } from './touch-key-codes';

export const touchKeysOf = (device: QuarvDevice) => new DeviceResources(device, TOUCH_KEYS);

export const calibrationModeOf = (device: QuarvDevice) => new DeviceResources(device, CALIBRATION_MODE);

export function setCalibrationMode(device: QuarvDevice, isOwn: boolean): Observable<true> {
  const mode = calibrationModeOf(device);
  return mode.write(mode.empty, { isOwn });
}

/** Has the device calibrate its keys, and judge them by that from now on. */
export const setCalibrateKeys = (device: QuarvDevice): Observable<true> =>
  setCalibrationMode(device, true).pipe(switchMap(() => commandTo(device, { code: 'CALIBRATECTOUCH' }, 0, 0)));
