// All device features, a line for each. Loaded while the link to the device opens.
export * as analysers from './analysers';
export * as dosing from './dosing';
export * as feeding from './feeding';
export * as flowSensors from './flow-sensors';
export * as general from './general';
export * as illumination from './illumination';
export * as levelControl from './level-control';
export * as lightbar from './lightbar';
export * as maintenance from './maintenance';
export * as progLogic from './prog-logic';
export * as modules from './modules';
export * as mxb from './mxb';
export * as sensors from './sensors';
export * as stirrers from './stirrers';
export * as switches from './switches';
export * as system from './system';
export * as timers from './timers';
