import type { BusDevice } from './features/bus-devices';

/** A carbonate-hardness analyser. */
const KH_WARDEN: BusDevice = { serialNumber: 20088001, address: 265, type: 12, firmwareVersion: 112 };
/** An analyser of ions. */
const ION_WARDEN: BusDevice = { serialNumber: 20091001, address: 266, type: 18, firmwareVersion: 108 };
export const ANALYSERS: readonly BusDevice[] = [KH_WARDEN, ION_WARDEN];

/** A power bar, for which there is newer firmware. */
export const POWER_BAR: BusDevice = {
  ...{ serialNumber: 12054001, address: 264, type: 2, firmwareVersion: 108 },
  specialCodes: { 10: 0, 11: 0 },
};

export const TOUCH_DISPLAY: BusDevice = { serialNumber: 12057001, address: 268, type: 6, firmwareVersion: 105 };

/** What hangs on the bus of the first controller, in the order in which it was assigned. */
export const ON_BUS: readonly BusDevice[] = [
  // An expansion box with a temperature and a redox sensor, and a bit that the app doesn't know.
  {
    ...{ serialNumber: 12053001, address: 257, type: 3, firmwareVersion: 108 },
    standardCodes: { 103: 24, 327: 26 },
    // Where the next device has its pumps, this one holds something else.
    specialCodes: Object.fromEntries(Array.from({ length: 2000 }, (_, code) => [code, 1234])),
  },
  // A controller for pumps of another maker.
  { serialNumber: 12056001, address: 258, type: 5, firmwareVersion: 104 },
  // An expansion box 2: a temperature, a pH and a conductivity sensor.
  {
    ...{ serialNumber: 12083001, address: 259, type: 10, firmwareVersion: 110 },
    standardCodes: { 103: 32, 327: 11, 328: 6 },
  },
  // A power bar with a dimmed socket.
  {
    ...{ serialNumber: 12114001, address: 260, type: 8, firmwareVersion: 105 },
    standardCodes: { 101: 5, 103: 0, 104: 1, 105: 2, 106: 127 },
  },
  // A power bar with six sockets.
  {
    ...{ serialNumber: 12118001, address: 261, type: 17, firmwareVersion: 105 },
    specialCodes: { 10: 8, 11: 3 },
  },
  // A doser with four pumps and the second kind of motors.
  {
    ...{ serialNumber: 12150001, address: 262, type: 21, firmwareVersion: 163, isSilentlyTaking: true },
    standardCodes: { 152: 4, 160: 4 },
    specialCodes: { 2002: 2 },
  },
  // A controller for current pumps.
  {
    ...{ serialNumber: 12098001, address: 263, type: 19, firmwareVersion: 101 },
    standardCodes: { 350: 2, 351: 30, 352: 20, 355: 80, 356: 90, 359: 10, 360: 10 },
  },
  ...ANALYSERS,
  // A module that sends text messages.
  { serialNumber: 12067001, address: 267, type: 4, firmwareVersion: 301 },
  TOUCH_DISPLAY,
];

/** Found on that bus, and not in use yet: a new power bar and a second controller. */
export const NEW_ON_BUS: readonly BusDevice[] = [
  POWER_BAR,
  { serialNumber: 12119002, address: 1, type: 15, firmwareVersion: 753 },
];
