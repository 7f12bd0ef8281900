import type { Extent } from '@app/feature/device-resources';
import { NotReadError } from '@core/link/errors';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { sensors } from '@simulator/features/sensors';
import { switches } from '@simulator/features/switches';
import { timers } from '@simulator/features/timers';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { switchChannelsOf } from './switch.provider';

const features = [sensors, timers, switches];
const FUNCTION = CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2;

async function connected(model: 'Medrix4' | 'MedrixMini' = 'Medrix4') {
  const connection = await connect(model, { features });
  const channels = switchChannelsOf(connection.device);
  const read = (resourceIndex: number, extent: Extent) => connection.outcome(channels.read({ resourceIndex }, extent));
  return { ...connection, channels, read };
}

it('reads a channel and follows its state', async () => {
  const { channels, read, simulated, outcome, wait } = await connected();
  expect(await outcome(channels.installed())).toHaveLength(40);
  simulated.set(CODES.CODE_MEDRIX4_SP1_OHM + 1, 247);
  const heater = await read(1, 'all');
  expect(heater).toMatchObject({
    resourceIndex: 1,
    description: 'Heater',
    on: true,
    actualCurrent: 0.16,
    selectedSwitchFunction: 32,
    selectedSwitchSubFunction: 3,
    feedingShutOff: [],
  });

  let shown = heater;
  const following = channels.follow(() => [shown], 'all').subscribe((change) => (shown = { ...shown, ...change }));
  simulated.set(FUNCTION, 61440);
  await wait(1100);
  following.unsubscribe();
  expect(shown).toMatchObject({ on: false, actualCurrent: 0, operationHourMeter: 247 / 60 });
});

it('saves no more than was changed, whatever another phone has changed meanwhile', async () => {
  const { channels, read, simulated, outcome } = await connected();
  const heater = await read(1, 'all');
  const save = async (changes: Partial<typeof heater>) => {
    simulated.writes.length = 0;
    await outcome(channels.write(heater, changes));
    return simulated.writes.map(({ value }) => value);
  };
  simulated.set(FUNCTION, 2048);
  expect(await save({ description: 'Titanium heater' })).toEqual(['Titanium heater']);
  expect(await save({ Inverse: true })).toEqual([2049]);
  expect(await save({ feedingShutOff: [0, 2], operationHourMeter: 247 / 60 })).toEqual([0x5000, 247]);
  // A choice of the heater's functions means nothing to a timer.
  expect(await save({ selectedSwitchSubFunction: 4 })).toEqual([8193]);
});

it.each([FUNCTION, CODES.CODE_MEDRIX4_SWITCHPLUG1_PROPS2 + 2])(
  'offers no settings to edit while the device refuses what else their word holds: code %i',
  async (code) => {
    const { read, simulated } = await connected();
    simulated.faults.refuse.add(code);
    expect(await read(1, 'all')).toBeInstanceOf(NotReadError);
    expect(await read(1, 'overview')).toMatchObject({ description: 'Heater', on: true });
  },
);

it('takes the state of a channel from the words of its own bank', async () => {
  const { read, simulated } = await connected();
  simulated.set(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 1000 + 2 * 6, 59392);
  const channels = await Promise.all([29, 30, 31].map((index) => read(index, 'overview')));
  expect(channels.map(({ on, actualCurrent }) => [on, actualCurrent])).toEqual([
    [false, 0],
    [true, 0.45],
    [false, 0],
  ]);
});

it('knows of the smallest controller only what that has', async () => {
  const { read } = await connected('MedrixMini');
  expect(await read(6, 'all')).toMatchObject({
    on: true,
    description: '',
    actualCurrent: null,
    operationHourMeter: null,
    selectedSwitchFunction: 29,
  });
});

it.each([708, 753])('tells how long a socket has been on, with firmware %i', async (firmwareVersion) => {
  const { device, outcome, wait } = await connect('Medrix4', { firmwareVersion, features, isAlive: true });
  const read = async () =>
    (await outcome(switchChannelsOf(device).read({ resourceIndex: 6 }, 'all', 'fresh'))).operationHourMeter;
  const before = (await read())!;
  await wait(3600_000);
  expect(await read()).toBeCloseTo(before + 1, 1);
});
