// What the simulated devices do, a line for each feature. A device leaves out what its family lacks.
export { calibration } from './calibration';
export { dosingPumps } from './dosing-pumps';
export { feedPauses } from './feed-pauses';
export { feeders } from './feeders';
export { general } from './general';
export { illumination, variableIllumination } from './illumination';
export { lightbars } from './lightbars';
export { maintenances } from './maintenances';
export { modules } from './modules';
export { reminders } from './reminders';
export { flowSensors } from './flow-sensors';
export { khWarden } from './kh-warden';
export { levelControls } from './level-controls';
export { progLogic } from './prog-logic';
export { pumpTemperature, sensors } from './sensors';
export { stirrers } from './stirrers';
export { switches } from './switches';
export { timers } from './timers';
