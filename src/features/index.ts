import type { Feature } from '@app/feature/feature';
import * as general from './general';
import * as sensors from './sensors';
import * as switches from './switches';
import * as timers from './timers';

/** All device features. Loaded while the link to the device opens. */
export const features: readonly Feature[] = [general, sensors, switches, timers];
