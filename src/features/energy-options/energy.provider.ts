import { DeviceResources } from '@app/feature/device-resources';
import { luminaireModel } from '@core/model/luminaires';
import type { QuarvDevice } from '@core/model/quarv-device';
import { ENERGY_OPTIONS, PWM_MODE } from './energy-codes';

export const energyOptionsOf = (device: QuarvDevice) => new DeviceResources(device, ENERGY_OPTIONS);

/** The part of them that the board can choose. */
export const pwmModeOf = (device: QuarvDevice) => new DeviceResources(device, PWM_MODE);

export const hasFan = (device: QuarvDevice): boolean => !luminaireModel(device)?.isZEModel;
