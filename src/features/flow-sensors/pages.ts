/*
 * Binds the feature's texts to its page and its two modals and gives each a name; a component's
 * code is imported only when its loader is called.
 */
import { pagesWith } from '@app/navigation/page';
import { texts } from './texts';

const page = pagesWith(texts);

export const FlowSensorsPage = page('flow-sensors', () =>
  import('./pages/flow-sensors').then((m) => m.FlowSensorsPage),
);
export const FlowSensorCalcCalibrationModal = page('flow-sensor-calc-calibration-modal', () =>
  import('./modals/flow-sensor-calc-calibration-modal').then((m) => m.FlowSensorCalcCalibrationModalPage),
);
export const FlowSensorAlarmModal = page('flow-sensor-alarm-modal', () =>
  import('./modals/flow-sensor-alarm-modal').then((m) => m.FlowSensorAlarmModalPage),
);
