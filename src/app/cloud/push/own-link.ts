import { CONSTANTS } from '@core/model/constants';
import type { ManagedDevice } from '@core/model/managed-device';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { DeviceConnection } from '@app/devices/device-connection';
import { defer, map, type Observable, switchMap, timeout } from 'rxjs';

/**
 * Runs a task on a device, whoever else is connected, over a link of its own: it ends with the task. The device must be heard
 * within the limit (milliseconds).
 */
export function overOwnLink<T>(
  connection: DeviceConnection,
  record: ManagedDevice,
  task: (device: QuarvDevice) => Observable<T>,
  limit: number = CONSTANTS.CONNECTION_LOST_DELAY,
): Observable<T> {
  const taskOnceKnown = (device: QuarvDevice) =>
    device.identify().pipe(
      timeout({ first: limit }),
      map((isKnown) => {
        if (!isKnown) throw new Error('unknown device');
      }),
      switchMap(() => task(device)),
    );
  return defer(() => connection.beside({ ...record }, taskOnceKnown));
}
