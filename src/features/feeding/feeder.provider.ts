import { Countdowns } from '@app/feature/countdowns';
import { DeviceResources } from '@app/feature/device-resources';
import { perDevice } from '@app/feature/per-device';
import type { ResourceSource } from '@app/feature/resource-lists';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Observable } from 'rxjs';
import { FEEDERS, type FeederPara } from './feeder-codes';

export const feedersOf = (device: QuarvDevice) => new DeviceResources(device, FEEDERS);

/** For lists of other features. */
export const listedFeeders: ResourceSource<FeederPara> = { resources: feedersOf, noun: 'FEEDING.FEEDER.FEEDER' };

/** Minutes for which a feeder rests after a portion: of several hurried taps the first one counts. */
export const REST = 0.5;

/** Makes the feeders of a device feed at once, and knows which of them rest after that. */
export const feedingsOf = perDevice(
  (device) =>
    new Countdowns(device, {
      name: 'feeder',
      unit: 'seconds',
      texts: { start: {}, stop: {} },
      start: (index) => device.invokeSpecialFunction(DEVICE_DEFS.SF_STARTFEEDING, 0, index),
    }),
);

/** Gives a number to the feeder that awaits one. */
export const configFeeder = (device: QuarvDevice, index: number): Observable<true> =>
  device.invokeSpecialFunction(DEVICE_DEFS.SF_PROGRAMFEEDERINDEX, 0, index, 0, 'repeat');
