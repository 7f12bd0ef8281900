import { NotReadError } from '@app/feature/records';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { sensors } from '@simulator/features/sensors';
import { switches } from '@simulator/features/switches';
import { timers } from '@simulator/features/timers';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { switchProvider } from './switch.provider';

const features = [sensors, timers, switches];

async function connected(model: 'Medrix4' | 'MedrixMini' = 'Medrix4') {
  const connection = await connect(model, { features });
  return { ...connection, provider: switchProvider(connection.device)! };
}

it('reads a channel, writes what has changed, and follows its state', async () => {
  const { provider, simulated, outcome, wait } = await connected();
  expect(await outcome(provider.getInstalledResources())).toHaveLength(40);
  simulated.set(CODES.CODE_MEDRIX4_SP1_OHM + 1, 247);
  const heater = await outcome(provider.getParasViewConnector(1));
  expect(heater).toMatchObject({
    resourceIndex: 1,
    description: 'Heater',
    on: true,
    actualCurrent: 0.16,
    selectedSwitchFunction: 32,
    selectedSwitchSubFunction: 3,
    feedingShutOff: [],
  });

  // Another phone changes the function meanwhile: a new name doesn't undo that.
  simulated.set(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2, 2048);
  expect(await outcome(provider.setParasViewConnector(heater, { description: 'Titanium heater' }))).toBe(true);
  expect(simulated.writes).toEqual([{ code: 18065, value: 'Titanium heater' }]);
  simulated.writes.length = 0;
  await outcome(
    provider.setParasViewConnector(heater, { Inverse: true, feedingShutOff: [0, 2], operationHourMeter: 247 / 60 }),
  );
  expect(simulated.writes.map(({ value }) => value)).toEqual([6145, 0x5000, 247]);

  let shown = heater;
  const following = provider
    .connectActivityStates(() => shown)
    .subscribe((change) => (shown = { ...shown, ...change }));
  simulated.set(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2, 61440);
  await wait(1100);
  following.unsubscribe();
  expect(shown).toMatchObject({ on: false, actualCurrent: 0, operationHourMeter: 247 / 60 });
});

it.each([CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2, CODES.CODE_MEDRIX4_SWITCHPLUG1_PROPS2 + 2])(
  'offers no settings to edit while the device refuses what else their word holds: code %i',
  async (code) => {
    const { provider, simulated, outcome } = await connected();
    simulated.faults.refuse.add(code);
    expect(await outcome(provider.getParasViewConnector(1))).toBeInstanceOf(NotReadError);
    expect(await outcome(provider.getParasViewConnector(1, true))).toMatchObject({ description: 'Heater', on: true });
  },
);

it('takes no channel for unused whose function the device refuses to tell', async () => {
  const { provider, simulated, outcome } = await connected();
  const read = () => outcome(provider.loadSwitchchannelAndFunctions(1));
  simulated.faults.refuse.add(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2);
  expect(await read()).toBeInstanceOf(NotReadError);
  simulated.faults.refuse.clear();
  expect(await read()).toMatchObject({ on: true, selectedSwitchFunction: 32 });
});

it('saves a function also when the device no longer tells where it lies', async () => {
  const { provider, simulated, outcome, wait } = await connected();
  const heater = await outcome(provider.getParasViewConnector(1));
  simulated.faults.refuse.add(20000 + CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION);
  // By then the layout is read anew.
  await wait(16 * 60_000);
  expect(await outcome(provider.setParasViewConnector(heater, { Inverse: true }))).toBe(true);
  expect(simulated.writes.map(({ value }) => value)).toEqual([6145]);
});

it('takes the state of a channel from the words of its own bank', async () => {
  const { provider, simulated, outcome } = await connected();
  simulated.set(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 1000 + 2 * 6, 59392);
  const channels = [29, 30, 31].map((index) => outcome(provider.getParasViewConnector(index, true)));
  expect((await Promise.all(channels)).map(({ on, actualCurrent }) => [on, actualCurrent])).toEqual([
    [false, 0],
    [true, 0.45],
    [false, 0],
  ]);
});

it('knows of the smallest controller only what that has', async () => {
  const { provider, outcome } = await connected('MedrixMini');
  expect(await outcome(provider.getParasViewConnector(6))).toMatchObject({
    on: true,
    description: '',
    actualCurrent: null,
    operationHourMeter: null,
    selectedSwitchFunction: 29,
  });
  expect(await outcome(provider.getFeeders())).toEqual([]);
});

it('tells how long a socket has been on', async () => {
  const { device, outcome, wait } = await connect('Medrix4', { features, isAlive: true });
  const read = async () =>
    (await outcome(switchProvider(device)!.getParasViewConnector(6, false, true))).operationHourMeter;
  const before = (await read())!;
  await wait(3600_000);
  expect(await read()).toBeCloseTo(before + 1, 1);
});
