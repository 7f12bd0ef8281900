/*
 * Tries the maintenances against a simulated device: reading, saving, the codes that each model
 * and firmware takes, starting and stopping, and power cuts. The tests of settings go through
 * read, which connects, fetches one maintenance and offers a save that tells its writes as text.
 * Those of running maintenances subscribe to countdowns.live, change codes in the simulator as if
 * at the device, and wait until that has been asked for again before they look.
 */
import { DeviceResources } from '@app/feature/device-resources';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { nameOfCode } from '@core/model/codes/name-of-code';
import { maintenances } from '@simulator/features/maintenances';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { CHANNELS } from './lirra-kq-maintenance';
import { lightbarColorsCount } from '@core/model/device-abilities';
import type { MaintenancePara } from './maintenance-model';
import { maintenancesOf, runningMaintenancesOf } from './maintenance.provider';

/**
 * Takes 1 in its lowest byte, on or off in the next one, and the index of the maintenance in the
 * third.
 */
const COMMAND = 10406;
const POWER_CUT = 10616;

type Model = Parameters<typeof connect>[0];

/**
 * Gets the whole maintenance with 'all', so that save starts from a complete record.
 */
async function read(model: Model, index = 0, options: Parameters<typeof connect>[1] = {}) {
  const connected = await connect(model, { features: [maintenances], ...options });
  const resources = maintenancesOf(connected.device);
  const record = await connected.outcome(resources.read({ resourceIndex: index }, 'all'));
  const save = async (changes: Partial<MaintenancePara>) => {
    // Checks that the save has succeeded before any writes are compared.
    expect(await connected.outcome(resources.write(record, changes), 30)).toBe(true);
    const { family } = connected.device;
    return connected.simulated.writes.map(({ code, value }) => {
      // Bytes are shown as numbers with spaces between them, so that the expected writes can be
      // plain strings.
      const shown = value instanceof Uint8Array ? [...value].join(' ') : value;
      // Cuts MAINTENANCE_ or MAINTENANCE1_ from the front of the name, to keep the expected lists
      // short.
      return `${nameOfCode(family, code).replace(/^MAINTENANCE1?_/, '')}: ${shown}`;
    });
  };
  return { ...connected, record, save };
}

it('reads what a maintenance does to each output, and how long', async () => {
  const { record } = await read('Medrix4');
  // Compares only the fields named here; others may be there too.
  expect(record).toMatchObject({
    duration: 30,
    description: 'Water change',
    socketUsed1: true,
    socket1: false,
    socketUsed3: true,
    socket3: true,
    socketUsed4: false,
    interfaceUsed0: true,
    interface0: 50,
    interfaceUsed1: false,
    lightUsed0: false,
    light0: 0,
    ActivatedDuringPowercut: false,
  });
});

// The expected numbers mix the change with what is set at the device below. Socket 0 is bit 0, so
// 264 becomes 265 and 266 becomes 267. Interface 1 is the low byte: 60 * 256 + 20 is 15380. A
// light of 130 percent is cut to 100. The luminaire's second maintenance has the high byte: 40 *
// 256 + 0x4a is 10314.
it.each<{ what: string; model?: Model; index?: number; changes: Partial<MaintenancePara>; writes: string[] }>([
  {
    what: 'a socket',
    changes: { socketUsed0: true, socket0: true },
    writes: ['SPSTATEMASK_1_16: 265', 'SPSELMASK_1_16: 267'],
  },
  { what: 'an interface', changes: { interface1: 20 }, writes: ['ONETOTENPERCENT_1_2: 15380'] },
  {
    what: 'a light',
    changes: { lightUsed1: true, light1: 130 },
    writes: ['LIRRALBBRIGHTNESS0TO15: 70 100 255 255'],
  },
  { what: 'how a power cut ends it', changes: { PowercutMode: 1 }, writes: ['POWERCUTPROPS: 4097'] },
  {
    what: 'a channel of a luminaire',
    model: 'KQ7',
    index: 1,
    changes: { channelUsed0: true, channel0: 40 },
    writes: ['ILLUMINATION1_MAINTENANCE12: 10314'],
  },
])('saves $what, and else what another phone has set', async ({ model = 'Medrix4', index, changes, writes }) => {
  const { simulated, save } = await read(model, index);
  const others =
    model === 'KQ7'
      ? { 410: 0xff4a }
      : { 318: 266, 322: 264, 328: 60 * 256 + 255, 345: new Uint8Array([70, 255, 255, 255]), 350: 1 };
  // Set after the record was read, so the record is out of date by now. A save that built its
  // words from the record alone would undo these values and fail.
  for (const [code, value] of Object.entries(others)) simulated.set(Number(code), value);
  expect(await save(changes)).toEqual(writes);
});

/** The sockets and interfaces of a large controller. */
const LARGE = [
  'TIMEOUT',
  'ONETOTENPERCENT_1_2',
  'ONETOTENSELMASK_1_16',
  'ONETOTENSELMASK_17_32',
  'SPSELMASK_1_16',
  'SPSTATEMASK_1_16',
];
const POWER = ['POWERCUTPROPS', 'POWERCUTTIMEOUT'];

// Neighbouring firmwares stand on both sides of a change: 713 has no power cut codes and 714 has
// them. The case with 18 lights needs a further code for those above the first 16.
it.each<[Model, firmware: number, lights: number, codes: string[]]>([
  ['Medrix4', 713, 10, [...LARGE, 'LIRRALBBRIGHTNESS0TO15']],
  ['Medrix4', 714, 10, [...LARGE, 'LIRRALBBRIGHTNESS0TO15', 'LIRRALBMXBBRIGHTNESS', ...POWER]],
  ['Medrix4', 724, 10, [...LARGE, 'LIRRALBBRIGHTNESS0TO15', 'LIRRALBMXBBRIGHTNESS_724', ...POWER]],
  [
    'Medrix4',
    739,
    18,
    [...LARGE, 'LIRRALBBRIGHTNESS0TO15', 'LIRRALBBRIGHTNESS16TO19', 'LIRRALBMXBBRIGHTNESS_724', ...POWER],
  ],
  ['Medrix3', 635, 10, [...LARGE, 'LIRRALBBRIGHTNESS']],
  ['Medrix3', 636, 10, [...LARGE, 'LIRRALBBRIGHTNESS', 'LIRRALBMXBBRIGHTNESS', ...POWER]],
  [
    'MedrixMini',
    117,
    10,
    ['TIMEOUT', 'ONETOTENPERCENT_1_2', 'ONETOTENSELMASK_1_4', 'SPSELMASK_1_4', 'SPSTATEMASK_1_4', 'LIRRALBBRIGHTNESS0'],
  ],
  ['KQ7', 109, 10, ['TIMEOUT', 'ILLUMINATION1_MAINTENANCE34']],
  ['KQ8', 205, 10, ['TIMEOUT', 'ILLUMINATION1_MAINTENANCE34']],
])('writes to a %s with firmware %i only what it has', async (model, firmwareVersion, lights, codes) => {
  const { device, record, save } = await read(model, 2, { firmwareVersion });
  const { resourceIndex, description, ...fields } = record;
  // Gives each field a value that differs from its present one, since an unchanged field might not
  // be written: true becomes false, 1 becomes 2, any other number 1.
  const other = (value: unknown) => (typeof value === 'boolean' ? !value : value === 1 ? 2 : 1);
  // What is null can't be edited into a meaningful value here, so it is left out.
  const changes = Object.entries(fields)
    .filter(([, value]) => value !== null)
    .map(([field, value]) => [field, other(value)]);
  const written = (await save(Object.fromEntries(changes))).map((write) => write.replace(/( of \d+)?: .*/, ''));
  // As sets, so that neither the order of the writes nor a code written twice matters. Names that
  // begin with a digit are left out.
  expect(new Set(written.filter((name) => !/^\d/.test(name)))).toEqual(new Set(codes));
  expect([resourceIndex, description, lightbarColorsCount(device)]).toEqual([2, '', lights]);
});

// 196865 is 0x030101 and 196609 is 0x030001: index 3, then on or off, then 1.
it.each<[Model, start: number, stop: number]>([
  ['Medrix4', 196865, 196609],
  ['KQ7', 196865, 196609],
])('starts and stops the maintenances of a %s, and follows what happens at the device', async (model, start, stop) => {
  const { device, simulated, wait, outcome } = await connect(model, { features: [maintenances] });
  const { countdowns } = runningMaintenancesOf(device);
  countdowns.live.subscribe();
  await wait(100);
  await outcome(countdowns.start(3), 3);
  // It is known to run although no time is known for it.
  expect([countdowns.isActive(3), countdowns.timeLeft(3)]).toEqual([true, undefined]);
  await outcome(countdowns.stop(3), 3);
  expect([countdowns.isActive(3), simulated.writes.slice(0, 2).map(({ value }) => value)]).toEqual([
    false,
    [start, stop],
  ]);

  // Starts the maintenance with index 0 as if by hand at the device. Where COMMAND doesn't apply,
  // the code that the start above was written to serves.
  simulated.set(device.family === 1 ? COMMAND : simulated.writes[0]!.code, 1 | (1 << 8));
  await wait(3000);
  // The device tells whole minutes, cut, so three seconds into 30 minutes it is 29 already.
  expect(Math.ceil(countdowns.timeLeft(0)! / 60_000)).toBe(29);
  // Ends in the last minute, in which the device tells 0 minutes though the maintenance still
  // runs. The next wait goes past its end.
  await wait(29.5 * 60_000);
  expect(countdowns.isActive(0)).toBe(true);
  await wait(60_000);
  expect(countdowns.isActive(0)).toBe(false);
});

it('knows whether a maintenance runs only once the device has told just that', async () => {
  const { device, simulated, wait } = await connect('Medrix4', { features: [maintenances] });
  const { countdowns } = runningMaintenancesOf(device);
  // The remaining time is still answered, and it alone must not be taken for a running or a
  // stopped maintenance.
  simulated.faults.mute = new Set([codeOfParameter(device.family, 'MAINTENANCE_ISACTIVE')]);
  simulated.set(COMMAND, 1 | (1 << 8));
  countdowns.live.subscribe();
  await wait(10_000);
  expect(countdowns.isKnown(0)).toBe(false);
  simulated.faults.mute.clear();
  await wait(10_000);
  expect([countdowns.isKnown(0), countdowns.isActive(0)]).toEqual([true, true]);
});

it('tells during a power cut why a maintenance runs, and afterwards how it ends', async () => {
  const { device, simulated, wait } = await connect('Medrix4', { features: [maintenances], isAlive: true });
  const running = runningMaintenancesOf(device);
  const { countdowns } = running;
  countdowns.live.subscribe();
  simulated.set(COMMAND, 1 | (1 << 8));
  // Starts the one with index 2 as well, which a power cut concerns, while the first one is left
  // alone by it.
  simulated.set(COMMAND, 1 | (1 << 8) | (2 << 16));
  simulated.set(POWER_CUT, 1);
  await wait(5000);
  const shown = () =>
    [0, 2].map((i) => [countdowns.isActive(i), running.isPowercut(i), Math.ceil(countdowns.timeLeft(i)! / 60_000)]);
  // NaN stands for a time that is undefined; null would have given 0 here.
  expect(shown()).toEqual([
    [true, false, 29],
    [true, true, NaN],
  ]);
  simulated.set(POWER_CUT, 0);
  await wait(5000);
  // With the power back, the time of the one with index 2 counts again.
  expect(shown()).toEqual([
    [true, false, 29],
    [true, false, 19],
  ]);

  // The codes of one maintenance lie 1000 after those of the one before, so this is index 2:
  // started by a power cut, ended by hand.
  simulated.set(350 + 2000, 0x1001);
  simulated.set(POWER_CUT, 1);
  // Longer than the 10 seconds after which the power cut settings are asked for again; with a
  // shorter wait the new mode might not be known yet.
  await wait(15_000);
  simulated.set(POWER_CUT, 0);
  await wait(5000);
  // Index 2 goes on without a time until a hand ends it. Index 0 isn't started by power cuts, so
  // it never waits for that.
  expect([countdowns.isActive(2), countdowns.timeLeft(2), running.awaitsHand(2), running.awaitsHand(0)]).toEqual([
    true,
    undefined,
    true,
    false,
  ]);
});

it('saves what the maintenances of an old luminaire do to a channel', async () => {
  const { device, simulated, outcome } = await connect('KQ7', { features: [maintenances], firmwareVersion: 108 });
  const channels = new DeviceResources(device, CHANNELS);
  const channel = await outcome(channels.read({ resourceIndex: 0 }, 'all'));
  expect(channel).toMatchObject({ used1: true, value1: 20, used2: false, used3: false, used4: false });
  const code = codeOfParameter(device.family, 'ILLUMINATION1_MAINTENANCE34');
  // Changed after the channel was read: maintenance 3 is still unused, but 4 now has 0x4b, which
  // is 75 percent.
  simulated.set(code, 0x4bff);
  await outcome(channels.write(channel, { used3: true, value3: 40 }));
  // 40 percent is 0x28 in the low byte, and the 0x4b that was set meanwhile survives. The word of
  // maintenances 1 and 2 is not written, as nothing in it has changed.
  expect(simulated.writes).toEqual([{ code, value: 0x4b28 }]);
});
