import { DeviceResources } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { PROG_LOGIC } from './prog-logic-codes';

export const progLogicOf = (device: QuarvDevice) => new DeviceResources(device, PROG_LOGIC);
