/*
 * Runs the stirrer table and its provider against a simulated device. Each test sets raw words in
 * the simulator or saves changes through the provider, then checks the record read back or the
 * exact writes in their order. The helper connected() bundles reading and saving for the first two
 * tests.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { dosingPumps } from '@simulator/features/dosing-pumps';
import { stirrers } from '@simulator/features/stirrers';
import { switches } from '@simulator/features/switches';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { ActivatedBy, type StirrerPara } from './stirrer-codes';
import { stirrersOf } from './stirrer.provider';

const features = [dosingPumps, stirrers, switches];
const {
  CODE_MEDRIX4_STIRRER1_PROPS: PROPS,
  CODE_MEDRIX4_STIRRER1_LEADTIME: LEADTIME,
  CODE_MEDRIX4_STIRRER1_ASSIGNEDINDEX: ASSIGNEDINDEX,
  CODE_MEDRIX4_DOSINGPUMP1_STATE: PUMP,
} = CODES;
/** From a code of the first stirrer to that of the second. */
const SECOND = 4;

async function connected() {
  const { device, simulated, outcome, ...connection } = await connect('Medrix4', { features });
  const provider = stirrersOf(device);
  const read = (resourceIndex: number) => outcome(provider.read({ resourceIndex }, 'all', 'fresh'));
  const save = async (stirrer: StirrerPara, changes: Partial<StirrerPara>) => {
    // Empties the log first, so that what is returned belongs to this save alone.
    simulated.writes.length = 0;
    expect(await outcome(provider.write(stirrer, changes))).toBe(true);
    return simulated.writes.map(({ code, value }) => [code, value]);
  };
  return { ...connection, provider, simulated, read, save };
}

it('reads what a stirrer runs with, and follows whether it does', async () => {
  const { provider, simulated, wait, read } = await connected();
  let first = await read(0);
  expect(first).toMatchObject({ Speed: 5, CyclesPerDay: 12, activatedBy: ActivatedBy.DosingPump, stirrerState: false });
  // The device still holds the number of a pump.
  expect(await read(1)).toMatchObject({ Speed: 8, activatedBy: ActivatedBy.Nothing, assignedIndex: 0 });
  // Both activation bits, 10 and 11, are set; read() then lets the pump win.
  simulated.set(PROPS, 3 << 10);
  expect(await read(0)).toMatchObject({ activatedBy: ActivatedBy.DosingPump });

  // The getter hands over the latest record each time, and each change is merged into it.
  provider.follow(() => [first], 'overview').subscribe((change) => (first = { ...first, ...change }));
  simulated.set(PUMP, 16);
  // Longer than the 2000 between two readings of the live states, so that at least one falls
  // within.
  await wait(3100);
  expect(first.stirrerState).toBe(true);
});

it('names the pump anew with each other activation, and keeps bits that nobody knows', async () => {
  const { simulated, read, save } = await connected();
  const alone = await read(1);
  // 392 is speed 8 plus 24 cycles shifted by 4; 1024 sets bit 10 for the pump. The index goes out
  // too, though it stays 0, and before the props.
  expect(await save(alone, { activatedBy: ActivatedBy.DosingPump })).toEqual([
    [ASSIGNEDINDEX + SECOND, 0],
    [PROPS + SECOND, 392 + 1024],
  ]);
  // 1221 is speed 5, 12 cycles (192) and the pump bit (1024). Bits 13 to 16 belong to no field and
  // must survive a save.
  simulated.set(PROPS, 1221 + (15 << 13));
  expect(await save(await read(0), { leadTime: 30 })).toEqual([
    [LEADTIME, 30],
    [PROPS, 1221 + (15 << 13)],
  ]);
  // The pump bit goes, leaving 197, and bit 12 for the model joins the four unknown ones: 31 <<
  // 12.
  expect(await save(await read(0), { activatedBy: ActivatedBy.Nothing, Model: 1 })).toEqual([
    [PROPS, 197 + (31 << 12)],
  ]);
});

// With the same layout value a Medrix3 has 16 and a Roder2 has 4, because installed() doesn't ask
// the layout for the former.
it.each([
  ['Medrix4', {}, 16],
  ['Medrix3', { 20889: 262404 }, 16],
  ['Roder2', { 20889: 262404 }, 4],
  ['Zuzud3', { 20889: 0 }, 0],
] as const)('a %s with the layout %j has %i stirrers', async (model, values, count) => {
  const { device, outcome } = await connect(model, { features, values });
  expect(await outcome(stirrersOf(device).installed())).toHaveLength(count);
});
