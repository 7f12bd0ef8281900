import type { Feature, Parameter } from '../device-types';

/** Where the device stands, how it tells of alarms, and what hangs on its ports. */
const SETTINGS: Partial<Record<Parameter, number>> = {
  TIMEZONE: 1,
  MESMESZ_CHANGE: 1,
  AUTOTIMESETSOURCE: 0,
  CHANGETIME: 7,
  LOC_LATITUDE: 494,
  LOC_LONGITUDE: 78,
  USERINTERFACE: 5,
  // Half bright, and of another colour when something is wrong.
  RGBLEDSETTINGS: 383,
  ALARMBEEPMODE: 2,
  ALARMBEEPSTARTTIME: 480,
  ALARMBEEPENDTIME: 1320,
  FIRMWAREDATE: 210325,
  MXBADDRESS: 16,
  LINEMON_MODE: 1,
  LINEMON_DIGINPUTINDEX: 2,
  LINEMON_ISPOWERCUT: 0,
  // A slave on the twentieth channel.
  WIRELESS_MODE: 2,
  WIRELESS_ADDRESS_CHANNEL: 5125,
  AMBIENTLIGHT_PROPERTIES: 193,
  MASTERBRIGHTNESS: 1000,
};

/** Two serial ports, the first of which drives lightbars, one for the network and one for Wi-Fi. */
const PORT_TYPES = [0, 0, 1, 2];

export const general: Feature = (device) => {
  for (const [parameter, value] of Object.entries(SETTINGS)) device.set(device.code(parameter as Parameter), value);
  device.set(device.code('COM_PORTCOUNT'), PORT_TYPES.length);
  PORT_TYPES.forEach((type, port) => device.set(device.code('COM1_PORTTYPE', port), type));
  device.set(device.code('LIRRALBSERIALINTERFACESMASK'), 1);
};
