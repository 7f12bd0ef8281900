// What the simulated devices do, a line for each feature. A device leaves out what its family lacks.
export { dosingPumps } from './dosing-pumps';
export { feedPauses } from './feed-pauses';
export { illumination, variableIllumination } from './illumination';
export { general } from './general';
export { feeders } from './feeders';
export { reminders } from './reminders';
export { pumpTemperature, sensors } from './sensors';
export { switches } from './switches';
export { timers } from './timers';
