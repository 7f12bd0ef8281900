import { DeviceResources } from '@app/feature/device-resources';
import type { ResourceSource } from '@app/feature/resource-lists';
import type { QuarvDevice } from '@core/model/quarv-device';
import { PROG_LOGIC, type ProgLogicPara } from './prog-logic-codes';

export const progLogicOf = (device: QuarvDevice) => new DeviceResources(device, PROG_LOGIC);

/** For lists of other features. */
export const listedProgLogic: ResourceSource<ProgLogicPara> = {
  resources: progLogicOf,
  noun: 'PROG_LOGIC.PROG_LOGIC',
};
