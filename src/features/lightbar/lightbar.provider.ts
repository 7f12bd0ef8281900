import { DeviceResources } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { BUS_LIGHTBAR, CONTROLLER_LIGHTBAR } from './lightbar-codes';

export { LIGHTBAR_TYPE, type LirraLightbarPara } from './lightbar-codes';

/** The lightbar on the controller itself, or the one on its bus. */
export const lightbarOf = (device: QuarvDevice, isOnBus: boolean) =>
  new DeviceResources(device, isOnBus ? BUS_LIGHTBAR : CONTROLLER_LIGHTBAR);
