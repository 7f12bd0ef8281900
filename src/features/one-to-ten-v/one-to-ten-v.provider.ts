import { DeviceResources } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { INTERFACES } from './one-to-ten-v-codes';

export type { OneToTenVInterfacePara } from './one-to-ten-v-codes';

/** The 1-10V interfaces of a controller. */
export const oneToTenVInterfacesOf = (device: QuarvDevice) => new DeviceResources(device, INTERFACES);
