/*
 * Reads a lightbar from a simulated controller, saves changes to it and compares the codes and
 * bytes written with what is expected. Tests that save go through read(), which hands back the
 * lightbar and a save function bound to it. The model and firmware version decide which codes and
 * channels there are.
 */
import { DeviceResources } from '@app/feature/device-resources';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { nameOfCode } from '@core/model/codes/name-of-code';
import { lightbars } from '@simulator/features/lightbars';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { channelsOf } from './lightbar-channels';
import { BUS_LIGHTBAR, CONTROLLER_LIGHTBAR, type LirraLightbarPara } from './lightbar-codes';

type Model = Parameters<typeof connect>[0];

async function read(model: Model, firmwareVersion: number, table = CONTROLLER_LIGHTBAR) {
  const connected = await connect(model, { features: [lightbars], firmwareVersion });
  const { device, simulated, outcome } = connected;
  const resources = new DeviceResources(device, table);
  const lightbar = await outcome(resources.read({ resourceIndex: 0 }, 'all'));
  const save = async (changes: Partial<LirraLightbarPara>) => {
    expect(await outcome(resources.write(lightbar, changes))).toBe(true);
    // Bytes become numbers with blanks between them and LIRRALB is cut from the name, so a write
    // reads like "MXBTYPE: 3".
    return simulated.writes.map(({ code, value }) => {
      const name = nameOfCode(device.family, code).replace('LIRRALB', '');
      return `${name}: ${value instanceof Uint8Array ? [...value].join(' ') : value}`;
    });
  };
  return { ...connected, lightbar, save };
}

it('saves one colour, and else what another phone has set', async () => {
  const { device, simulated, save } = await read('Medrix4', 753);
  // Set after read(), so the lightbar in hand is out of date. The write must still keep 7 and 9
  // and change only the second byte, which is that of assignment1.
  simulated.set(codeOfParameter(device.family, 'LIRRALBCHNASSIGNMENT0TO15'), new Uint8Array([7, 8, 9]));
  expect(await save({ assignment1: 129, factor0: 60 })).toEqual([
    'CHNASSIGNMENT0TO15: 7 129 9',
    'POWERBALANCINGFACTOR0TO15: 60 100 100 100 100 100 100 100 100 100 100 100 100 100 100 100',
  ]);
});

it('fills the gaps of a lightbar that was never set up', async () => {
  const { lightbar, save } = await read('Medrix4', 753, BUS_LIGHTBAR);
  expect(lightbar).toMatchObject({ lirraLightbarType: 0, assignment0: 0, assignment17: 0, factor9: 0 });
  // assignment17 is the second byte of the block that starts at 16, hence "0 1". The zero for
  // assignment3 adds no byte, so the first block ends at 5.
  expect(await save({ lirraLightbarType: 3, assignment2: 5, assignment3: 0, assignment17: 1 })).toEqual([
    'MXBCHNASSIGNMENT0TO15: 0 0 5',
    'MXBCHNASSIGNMENT16TO19: 0 1',
    'MXBTYPE: 3',
  ]);
});

const LONG = ['TYPE', 'MAXOUTPUTPOWER', 'CHNASSIGNMENT0TO15', 'POWERBALANCINGFACTOR0TO15'];
const SHORT = ['MAXOUTPUTPOWER', 'CHNASSIGNMENT0TO15', 'POWERBALANCINGFACTOR0'];

it.each<[Model, firmware: number, colors: number, codes: string[]]>([
  ['Medrix4', 738, 10, LONG],
  ['Medrix4', 739, 18, [...LONG, 'CHNASSIGNMENT16TO19']],
  ['Medrix3', 650, 10, ['TYPE', 'MAXOUTPUTPOWER', 'CHNASSIGNMENT0', 'POWERBALANCINGFACTOR0']],
  ['MedrixMini', 108, 10, SHORT],
  ['MedrixMini', 109, 10, ['TYPE', ...SHORT]],
  ['MedrixMini', 118, 18, ['TYPE', ...SHORT, 'CHNASSIGNMENT16TO19']],
])('writes to a %s with firmware %i only what it has', async (model, firmware, colors, codes) => {
  const { device, lightbar, save } = await read(model, firmware);
  const others = Object.entries(lightbar).filter(([field, value]) => field !== 'resourceIndex' && value !== null);
  // Adding one makes each field differ from what was read, so every code the device has must be
  // written. Fields that are null are left out above.
  const writes = await save(Object.fromEntries(others.map(([field, value]) => [field, Number(value) + 1])));
  expect(new Set(writes.map((write) => write.replace(/:.*/, '')))).toEqual(new Set(codes));
  // A type of null counts like type 1. Only the count for type 3 differs between the rows: 10 or
  // 18.
  const count = (type: number | null) => channelsOf(device, type).length;
  expect([count(0), count(null), count(1), count(2), count(3)]).toEqual([0, 10, 10, 14, colors]);
});

it('leaves out the last place of each output of a splitter', async () => {
  const { device } = await connect('Medrix4');
  // The list skips index 7, which would be [1, 8], so its place 7 holds index 8. Two outputs with
  // 7 channels each give the 14 counted above.
  const outputs = channelsOf(device, 2).slice(6, 8);
  expect(outputs).toEqual([
    { index: 6, splitter: [1, 7] },
    { index: 8, splitter: [2, 1] },
  ]);
});
