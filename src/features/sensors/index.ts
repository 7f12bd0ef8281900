export * as pages from './pages';
export { controllerSensors, providers } from './sensor-providers';
export { tiles } from './tile/tiles';
