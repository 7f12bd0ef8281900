import * as pumps from './dodev-sensor.provider';
import * as controllers from './sensor.provider';

export * as pages from './pages';
export { controllerSensors } from './sensor.provider';
export { tiles } from './tile/tiles';

export const providers = { ...controllers.makers, ...pumps.makers };
