// @vitest-environment node

import { OtherBusDeviceError } from '@core/link/errors';
import { getParasOfAllAttachedMXBDevices } from '@core/model/found-bus-devices';
import { MXBDeviceInfo } from '@core/model/mxb-device-info';
import { DeviceBus } from '@simulator/features/bus-devices';
import { ON_BUS } from '@simulator/fleet-bus';
import { catchError, defer, EMPTY, type Observable, repeat, retry } from 'rxjs';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import type { ConfigRecord } from './config/config-form';
import { configFormOf, configOf } from './mxb-config.provider';

/**
 * Places in the bus list, which also index configs. They skip 1, so a place is not a running count
 * of the devices tested.
 */
const [BOX, BOX_2, BAR_51, BAR, DOSER, CONTROLLER] = [0, 2, 3, 4, 5, 6];

/**
 * Builds a fresh simulated bus and a connected device for each test. The sample bus is cloned,
 * since the tests rearrange it and saves change it, which would otherwise leak into later tests.
 */
async function start() {
  const bus = new DeviceBus(structuredClone([...ON_BUS]));
  const joined = await connect('Medrix4', { features: [bus.feature] });
  const { device, outcome } = joined;
  // Keeps one entry for each bus device, undefined where it can't be configured, so that a place
  // finds the same device in configs and in bus.devices.
  const configs = device.busDevices.map((on) =>
    MXBDeviceInfo.isConfigurable(on.Type!, on.Firmwareversion!)
      ? configOf(device, configFormOf(device, on), on)
      : undefined,
  );
  const read = (place: number) => outcome(configs[place]!.read({ resourceIndex: 0 }, 'all', 'fresh'), 15);
  /** Changes what was read, and tells what has arrived. */
  const save = async (place: number, record: ConfigRecord, changes: Partial<ConfigRecord>) => {
    // Anything but true, such as an error, is handed back as it is, so a test can check a failure
    // through the same helper.
    const saved = await outcome(configs[place]!.write(record, changes), 15);
    // splice(0) empties the log as it reads it, so the next save shows only its own writes.
    return saved === true ? bus.devices[place]!.writes?.splice(0).map(({ code, value }) => [code, value]) : saved;
  };
  return { ...joined, bus, configs, read, save };
}

// Start numbers are written one lower than shown: startIndex 5 goes out as 4, and 12 as 11.
// Sockets share one word with a bit each: sockets 1, 2 and 3 give 1 + 2 + 4 = 7, and sockets 1, 2
// and 6 give 1 + 2 + 32 = 35. The order of the writes counts too, as the lists are compared with
// toEqual.
it.each<{ place: number; what: string; read: object; changes: Partial<ConfigRecord>; writes: [number, number][] }>([
  {
    ...{ place: BOX, what: 'expansion box' },
    read: { mode_pH: false, mode_Temp: true, mode_CondFS: false, mode_Redox: true, startIndex: 25 },
    changes: { mode_pH: true, startIndex: 5 },
    writes: [
      [58327, 27],
      [58103, 4],
    ],
  },
  {
    ...{ place: BOX_2, what: 'expansion box 2' },
    read: { mode_Temp: true, mode_phRedox: 1, mode_RedoxPh: 0, mode_Cond: 2, startIndex: 33 },
    changes: { mode_phRedox: 2, mode_Cond: 0 },
    writes: [
      [58328, 4],
      [58327, 3],
    ],
  },
  {
    ...{ place: BAR_51, what: 'power bar with a dimmed socket' },
    read: { socket1: true, socket2: false, socket3: true, socket5: false, startIndex: 1, dimmChannelIndex: 3 },
    changes: { dimmChannelEnabled: 0, dimmChannelInitialPercent: 90, dimmChannelIndex: 1, socket2: true },
    writes: [
      [58101, 7],
      [58106, 230],
      [58105, 0],
      [58104, 0],
    ],
  },
  {
    ...{ place: BAR, what: 'power bar' },
    read: { startIndex: 9, socket1: true, socket2: true, socket3: false, socket6: false },
    changes: { startIndex: 12, socket6: true },
    writes: [
      [60010, 11],
      [60011, 35],
    ],
  },
  {
    ...{ place: DOSER, what: 'doser' },
    read: { pumpCount: 4, startPumpIndex: 5, zuzud3PumpHeadsUpgradePresent: false },
    changes: { startPumpIndex: 9, zuzud3PumpHeadsUpgradePresent: true },
    writes: [
      [58152, 8],
      [62002, 5],
    ],
  },
  {
    ...{ place: CONTROLLER, what: 'pump controller' },
    read: { startnumber: 3, fallbackMin1: 30, fallbackMax2: 90, fallbackWaveDuration2: 10 },
    changes: { startnumber: 5, fallbackMin2: 40 },
    writes: [
      [58350, 4],
      [58352, 40],
    ],
  },
])(
  'sets up the $what by its own codes, and changes nothing else',
  async ({ place, read: expected, changes, writes }) => {
    const { read, save } = await start();
    const record = await read(place);
    expect(record).toMatchObject(expected);
    expect(await save(place, record, changes)).toEqual(writes);
    // Reads afresh from the simulated bus, so this checks what has arrived there and not what the
    // form remembers.
    expect(await read(place)).toMatchObject(changes);
  },
);

it('keeps the inputs of an expansion box on when only their word can’t be read', async () => {
  const { bus, read, save } = await start();
  // Only the code that holds the inputs is refused. Its fields come back as null while the start
  // index is still read, and saving must then leave the unread word alone.
  bus.devices[BOX]!.refuse = [58327];
  bus.devices[BOX_2]!.refuse = [58328];
  const box = await read(BOX);
  expect(box).toMatchObject({ mode_pH: null, mode_Temp: null, startIndex: 25 });
  expect(await save(BOX, box, { startIndex: 5 })).toEqual([[58103, 4]]);
  const second = await read(BOX_2);
  expect(second).toMatchObject({ mode_Temp: true, mode_phRedox: null, mode_Cond: null });
  expect(await save(BOX_2, second, { mode_Temp: false })).toEqual([[58327, 10]]);
});

it('reads and saves nothing where another phone has put another device', async () => {
  const { bus, read, save, wait } = await start();
  const record = await read(BAR);
  // The power bar moves from place 4 to place 0 and the first three devices shift up by one, so
  // its old place no longer holds it.
  bus.devices = [bus.devices[BAR]!, ...bus.devices.slice(0, 3)];
  expect(await read(BAR)).toBeInstanceOf(OtherBusDeviceError);
  await wait(5000);
  // The record was read before the move, so the write itself has to notice that the device is
  // gone.
  expect(await save(BAR, record, { startIndex: 12 })).toBeInstanceOf(OtherBusDeviceError);
  expect(bus.devices.flatMap(({ writes = [] }) => writes)).toEqual([]);
});

// Saves to five devices over and over while searches, list reads and a polled code use the same
// link, which also drops and delays messages. In the end each number must have reached its own
// device and the rest of the bus must be unchanged.
it('saves everything where it belongs, whatever else the bus is used for and the link loses', async () => {
  const { device, simulated, bus, configs, read, wait } = await start();
  /** Where each keeps the number that is changed again and again. */
  const numbers = [
    [BOX, 'startIndex', 'standardCodes', 103],
    [BOX_2, 'startIndex', 'standardCodes', 103],
    [BAR, 'startIndex', 'specialCodes', 10],
    [DOSER, 'startPumpIndex', 'standardCodes', 152],
    [CONTROLLER, 'startnumber', 'standardCodes', 350],
  ] as const;
  const records: ConfigRecord[] = [];
  for (const [place] of numbers) records.push(await read(place));
  const saved = new Map<number, number>();
  let isOver = false;
  // Starts the next save from the success of the last, so each device has one save under way at a
  // time. Steps of the bus length keep the devices' numbers apart: on a bus of 7, place 4 would
  // get 5, 12, 19, and no other place ever gets these.
  const saveAgain = (place: number, field: string, record: ConfigRecord, number: number) => {
    if (isOver) return;
    // Whoever hears that a save has failed tries again.
    const save = configs[place]!.write(record, { [field]: number }).pipe(retry());
    save.subscribe(() => {
      saved.set(place, number);
      saveAgain(place, field, record, number + ON_BUS.length);
    });
  };
  const uses: Observable<unknown>[] = [
    defer(() => getParasOfAllAttachedMXBDevices(device)),
    defer(() => device.readBusDevices()),
    device.activityStates.registerCodes(() => [{ code: 58101, busDevice: BAR_51 }], 1000),
  ];
  // Each use starts again 15 seconds after it ends; a failure counts as an end, so lost messages
  // don't stop the traffic.
  const others = uses.map((use) =>
    use
      .pipe(
        catchError(() => EMPTY),
        repeat({ delay: 15_000 }),
      )
      .subscribe(),
  );
  numbers.forEach(([place, field], i) => saveAgain(place, field, records[i]!, place + 1));

  for (let second = 0; second < 120; second += 5) {
    // The faults change every five seconds in a repeatable pattern: at second 5 they are 2 dropped
    // replies, 1 dropped request and a delay of 185.
    Object.assign(simulated.faults, { dropReplies: second % 3, dropRequests: second % 2, delay: (second * 37) % 900 });
    await wait(5000);
  }
  // Ends the chains, then clears the faults and waits, so that saves still under way can finish
  // before the bus is compared.
  isOver = true;
  Object.assign(simulated.faults, { dropReplies: 0, dropRequests: 0, delay: undefined });
  await wait(60_000);
  others.forEach((other) => other.unsubscribe());
  const expected = structuredClone([...ON_BUS]);
  // The bus holds the number less one, so the last confirmed number is lowered before it is
  // compared.
  for (const [place, , kind, code] of numbers) expected[place]![kind]![code] = saved.get(place)! - 1;
  expect(bus.devices).toMatchObject(expected);
  // The first number of each device is at most the bus length, so a higher one proves that it was
  // saved more than once.
  expect(Math.min(...saved.values())).toBeGreaterThan(ON_BUS.length);
});
