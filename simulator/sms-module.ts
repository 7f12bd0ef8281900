import type { DeviceState, Value } from './device-types';
import type { BusDevice } from './features/bus-devices';

const DAY = 24 * 60;
/** Where its texts begin. */
const TEXTS = 3000;
const SERVICE_CENTER = TEXTS + 90;

const PLACES = 30;
/** Of a message, and how many codes further on those of the next one lie. */
const [RECIPIENT, MESSAGE, CONDITION, PASSWORD, NEXT] = [TEXTS + 100, TEXTS + 110, 120, TEXTS + 128, 30];
const [TIME, STATUS_REPORT, PATIENCE] = [121, 123, 124];

const SEND_TEST = 2057;
const CLOCK = 2060;
const SENT = 2061;

/** PIN, time from the controller, sending allowed and how often a day; then inputs 1 and 3, no power cut, half full, ready. */
const MODULE = { 8: 1234, 11: 1, 86: 1, 89: 20, 2050: 5, 2051: 0, 2058: 375, 2059: 2, [SENT]: 12 };

const MESSAGES: Readonly<Record<number, Record<number, Value>>> = {
  0: { [RECIPIENT]: '+10005550101', [MESSAGE]: 'Alarm', [CONDITION]: 4 },
  // When the third input is off again.
  3: { [RECIPIENT]: '+10005550102', [MESSAGE]: 'Leak', [CONDITION]: 263 },
  // For a call.
  29: { [RECIPIENT]: '+10005550103', [MESSAGE]: 'Status', [CONDITION]: 2, [PASSWORD]: '7391' },
};
const FREE = {
  ...{ [RECIPIENT]: '', [MESSAGE]: '', [PASSWORD]: '' },
  ...{ [CONDITION]: 0, [TIME]: 0, [STATUS_REPORT]: 0, [PATIENCE]: 5 },
};

/** A module with a SIM card. Its clock runs, and it counts what it sends. */
export function smsModule(on: BusDevice, master: DeviceState): void {
  const codes: Record<number, Value> = (on.specialCodes = { ...MODULE, [SERVICE_CENTER]: '+10005550100' });
  for (let place = 0; place < PLACES; place++) {
    for (const [code, value] of Object.entries({ ...FREE, ...MESSAGES[place] }))
      codes[Number(code) + NEXT * place] = value;
  }
  let ahead = 0;
  const time = () => (Number(master.get(master.code('TIME'))) + ahead + DAY) % DAY;
  Object.defineProperties(codes, {
    [CLOCK]: { get: time, set: (minutes: number) => (ahead += minutes - time()) },
    [SEND_TEST]: { get: () => 0, set: () => (codes[SENT] = Number(codes[SENT]) + 1) },
  });
}
