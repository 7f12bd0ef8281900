import { overOwnLink } from '@app/cloud/push/own-link';
import type { DeviceConnection } from '@app/devices/device-connection';
import { CONSTANTS } from '@core/model/constants';
import type { ManagedDevice } from '@core/model/managed-device';
import { loadCommunicationProtocol } from '@core/model/system-information';
import { firstValueFrom, switchMap, timeout } from 'rxjs';
import type { NotificationsPagePara } from '../push-event-model';
import { pushEventsOf } from '../push-event.provider';

/** Brings events into a device, whoever is connected; false when it doesn't take them. */
export function writeEvents(
  connection: DeviceConnection,
  record: ManagedDevice,
  events: NotificationsPagePara,
): Promise<boolean> {
  const saved = overOwnLink(
    connection,
    record,
    (device) =>
      // It also tells whether the cloud may write to it.
      loadCommunicationProtocol(device).pipe(
        switchMap(() => pushEventsOf(device).write(events, events)),
        timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
      ),
    CONSTANTS.CONNECT_TIMEOUT_DELAY,
  );
  return firstValueFrom(saved).catch(() => false);
}
