import { DeviceResources } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import type { QuarvDevice } from '@core/model/quarv-device';
import { INTERFACES, type OneToTenVInterfacePara } from './one-to-ten-v-codes';

export type { OneToTenVInterfacePara } from './one-to-ten-v-codes';

/** The 1-10V interfaces of a controller. */
export const oneToTenVInterfacesOf = (device: QuarvDevice) => new DeviceResources(device, INTERFACES);

/** For lists of other features. */
export const listedInterfaces: ResourceSource<OneToTenVInterfacePara> = {
  resources: oneToTenVInterfacesOf,
  noun: '1TO10V_INTERFACES.1TO10V_INTERFACE',
};
