// @vitest-environment node

import { NotReadError, NotSavedError } from '@core/link/errors';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { modules } from '@simulator/features/modules';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { kindsOf, moduleIsConfigurable, moduleName } from './module-identifiers';
import { getModuleEntries, pwcOf, sensorModulesOf } from './modules.provider';

const { CODE_MEDRIX4_SENDMODULECMD: COMMAND, CODE_MEDRIX4_WIRELESS_ADDRESS_CHANNEL: RADIO } = CODES;

const start = () => connect('Medrix4', { features: [modules] });

// Slot 2 is missing from the first list, while 45 is listed although it has no name.
it('lists what is plugged in, and fails when it isn’t told how many slots there are', async () => {
  const { device, simulated, outcome } = await start();
  const listed = await outcome(getModuleEntries(device));
  expect(listed.map(({ resourceIndex, Identifier }) => [resourceIndex, Identifier])).toEqual([
    [0, 48],
    [1, 20],
    [3, 45],
  ]);
  // Only the lowest byte is the class.
  simulated.set(CODES.CODE_MEDRIX4_MODUL0STATE, 0x0107);
  // Slot 0 now has class 7, the low byte of 0x0107, and counts as empty. Slot 1 refuses to answer
  // and is left out without failing the list, so slot 3 remains.
  simulated.faults.refuse.add(CODES.CODE_MEDRIX4_MODUL0STATE + 1);
  expect(await outcome(getModuleEntries(device))).toMatchObject([{ resourceIndex: 3, Version: 250 }]);
  // Without the number of slots there is no list at all, unlike with a single slot that refuses.
  simulated.faults.refuse.add(CODES.CODE_MEDRIX4_SLOTCOUNT);
  expect(await outcome(getModuleEntries(device))).toBeInstanceOf(NotReadError);
});

// Each row has the identifier, its name, whether it can be set, and the kinds to choose from.
// Built-in sensors take the name of the plugged-in one: 20 + 32 - 16 is 36, "PH & TEMP". 48 can be
// set without having kinds.
it.each([
  [0, undefined, false, []],
  [2, 'WLAN', false, []],
  [15, 'REDOX & 2LEVEL', true, [14, 15]],
  [20, 'PH & TEMP', true, [20, 28]],
  [22, 'COND S & PH', true, [21, 22, 24, 25]],
  [27, 'PH & REDOX', false, []],
  [36, 'PH & TEMP', false, []],
  [45, undefined, false, []],
  [48, 'PWC', true, []],
])('knows module %i by its name, and what it can be made', (identifier, name, isConfigurable, kinds) => {
  expect([moduleName(identifier), moduleIsConfigurable(identifier), kindsOf(identifier)]).toEqual([
    name,
    isConfigurable,
    kinds,
  ]);
});

it('changes the radio channel and leaves the address alone', async () => {
  const { device, simulated, outcome } = await start();
  const radio = await outcome(pwcOf(device).read({ resourceIndex: 0 }, 'all'));
  expect(radio).toMatchObject({ WirelessAddress: 1, WirelessChannel: 11 });
  // 2847 is 11 * 256 + 31, so the address becomes 31 after the record was read with 1. The write
  // has to give 26 * 256 + 31 = 6687, which shows that it keeps the address in the device and not
  // the one in the record.
  simulated.set(RADIO, 2847);
  expect(await outcome(pwcOf(device).write(radio, { WirelessChannel: 26 }))).toBe(true);
  expect(simulated.get(RADIO)).toBe(6687);
  simulated.faults.refuse.add(RADIO);
  expect(await outcome(pwcOf(device).read({ resourceIndex: 0 }, 'all', 'fresh'))).toBeInstanceOf(NotReadError);
});

it('counts a module as changed once it says so itself', async () => {
  const { device, simulated, outcome } = await start();
  const change = () => {
    const module = { resourceIndex: 1, Identifier: 20 };
    return outcome(sensorModulesOf(device).write(module, { Identifier: 28 }), 12);
  };
  expect(await change()).toBe(true);
  // The command consists of the slot 1, the command 43 for setting an identifier, and the new
  // identifier 28.
  expect(simulated.writes).toEqual([{ code: COMMAND, value: new Uint8Array([1, 43, 28]) }]);
  expect(simulated.get(CODES.CODE_MEDRIX4_MODUL0ID + 1)).toBe(28);
  // When the module no longer tells its identifier, the change can't be confirmed and ends as not
  // saved.
  simulated.faults.refuse.add(CODES.CODE_MEDRIX4_MODUL0ID + 1);
  expect(await change()).toBeInstanceOf(NotSavedError);
});
