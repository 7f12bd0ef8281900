import type { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { ManagedDevice } from '@core/model/managed-device';
import { type Fleet, fleet } from '@platform/development-server';
import { DEMO_CAMERAS } from './demo-cameras';

type SimulatedDevice = Fleet['devices'][number];

/** A simulated device as an entry of the user's list. */
export const recordOf = (device: SimulatedDevice): ManagedDevice =>
  Object.assign(new ManagedDevice(), {
    DisplayName: device.name,
    DeviceModel: device.deviceModel,
    Host: device.host,
    Port: device.port,
    ConnectionType: device.connectionType,
    CommunicationProtocol: device.communicationProtocol,
    MyQuarvID: device.cloudId,
    SerialNumber: device.serialNumber,
  });

/** Fills the list with the simulated devices; the app connects to the first one, at which there are cameras. */
export async function addDemoDevices(list: QuarvManagedDevicesProvider): Promise<void> {
  const { devices } = await fleet();
  devices.forEach((device, i) =>
    list.addDevice(Object.assign(recordOf(device), i ? {} : { Default: true, WebcamData: DEMO_CAMERAS })),
  );
}
