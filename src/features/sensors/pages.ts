import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const SensorsPage = page('sensors', () => import('./pages/sensors').then((m) => m.SensorsPage));
export const SensorTabsPage = page('sensor-tabs', () => import('./pages/sensor-tabs').then((m) => m.SensorTabsPage));
export const SensorSwitchPointsModal = page('sensor-switch-points-modal', () =>
  import('./modals/sensor-switch-points-modal').then((m) => m.SensorSwitchPointsModal),
);
export const SensorChangeMeasRangeModal = page('sensor-change-meas-range-modal', () =>
  import('./modals/sensor-change-meas-range-modal').then((m) => m.SensorChangeMeasRangeModal),
);
export const SensorTempCalibrationModal = page('sensor-temp-calibration-modal', () =>
  import('./modals/sensor-temp-calibration-modal').then((m) => m.SensorTempCalibrationModal),
);
