import type { Feature, Parameter } from '../device-types';

/** Begins of sensor and feeder alarms, sensor alarms that go on, and feeder alarms that are over. */
const EVENTS: Partial<Record<Parameter, number>> = {
  PN_EVENTNEWMASK: 513,
  PN_EVENTONGOINGMASK: 1,
  PN_EVENTOVERMASK: 512,
  PN_REPEATTIME: 30,
};

/** The events that the device reports to the cloud, which sends them to phones. */
export const pushEvents: Feature = (device) => {
  for (const [parameter, value] of Object.entries(EVENTS)) device.set(device.code(parameter as Parameter), value);
};
