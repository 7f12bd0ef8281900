import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { DeviceResources } from '@app/feature/device-resources';
import { digitalInputs } from '@simulator/features/digital-inputs';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { DIGITAL_INPUTS, type DigitalInput } from './digital-input-codes';
import { inputFunctions } from './digital-input-functions';

const FIRST = CODES.CODE_MEDRIX4_DIGITALINPUT1_FUNCTION;

it.each(['Medrix4', 'Medrix3'] as const)('reads and follows all inputs of a %s, and saves one', async (model) => {
  const { device, simulated, wait, outcome } = await connect(model, { features: [digitalInputs], isAlive: true });
  // The second input doesn't tell its function.
  simulated.faults.refuse.add(FIRST + 1);
  const inputs = new DeviceResources(device, DIGITAL_INPUTS);
  const listed = await outcome(inputs.installed());
  expect(listed).toHaveLength(16);
  const records: DigitalInput[] = [];
  for (const one of listed) records.push(await outcome(inputs.read(one, 'all'), 1));
  expect(records.slice(0, 7).map(({ PropsByte }) => PropsByte)).toEqual([2, null, 0, 3, 15, 19, 15]);

  const seen = new Set<string>();
  inputs.follow(() => records, 'all').subscribe(({ resourceIndex, State }) => seen.add(`${resourceIndex} ${State}`));
  await wait(21_000);
  expect([seen.has('2 true'), seen.has('2 false'), seen.has('3 true')]).toEqual([true, true, false]);

  await outcome(inputs.write(records[6]!, { PropsByte: 0x11 }));
  // The inputs lie four to a bank.
  expect(simulated.writes).toEqual([{ code: FIRST + 1002, value: 0x11 }]);
});

it('offers what the controller can start, by the bytes that it knows', async () => {
  const { device } = await connect('Medrix4');
  const offered = inputFunctions(Object.assign(device, { maintenanceCount: 2, feedpauseCount: 0 }));
  expect(offered.map(({ value, number }) => [value, number])).toEqual([
    [15, undefined],
    [0, 1],
    [16, 2],
    [32, 3],
    [48, 4],
    [1, 1],
    [17, 2],
    [3, undefined],
  ]);
});
