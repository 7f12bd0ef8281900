export { QuarvDeviceProviderFeeder } from './feeder.provider';
