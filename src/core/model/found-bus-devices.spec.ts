// @vitest-environment node

import { NotSavedError, PerhapsTakenError } from '@core/link/errors';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { DeviceBus } from '@simulator/features/bus-devices';
import { NEW_ON_BUS, ON_BUS } from '@simulator/fleet-bus';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { getParasOfAllAttachedMXBDevices, resetMXBDevices, setAssignmentOfAllMXBDevices } from './found-bus-devices';

const { CODE_MEDRIX4_MXB_FINDDEVICES: SEARCH, CODE_MEDRIX4_MXB_ASSIGNDEVICES: ASSIGN } = CODES;
const SEARCHED_AGAIN = 1;

async function start() {
  const bus = new DeviceBus(structuredClone([...ON_BUS]), structuredClone([...NEW_ON_BUS]));
  const joined = await connect('Medrix4', { features: [bus.feature] });
  const { device, outcome } = joined;
  const serialNumbers = () => bus.devices.map(({ serialNumber }) => serialNumber);
  return { ...joined, bus, serialNumbers, search: () => outcome(getParasOfAllAttachedMXBDevices(device), 15) };
}

const all = [...ON_BUS, ...NEW_ON_BUS].map(({ serialNumber }) => serialNumber);

it('finds every device on the bus, also while one of them keeps silent', async () => {
  const { device, simulated, bus, wait, search } = await start();
  bus.devices[0]!.mute = [58103];
  const waiting = device.enqueueCodesForEnquiryAsync([{ code: 58103, busDevice: 0 }]).subscribe();
  await wait(100);
  const found = await search();
  waiting.unsubscribe();
  expect(found.map(({ Serialnumber }) => Serialnumber)).toEqual(all);
  expect(found.map(({ isAssigned }) => isAssigned)).toEqual([...ON_BUS.map(() => true), false, false]);
  expect(found.slice(-2)).toMatchObject([{ deviceName: 'Powerbar 6' }, { deviceName: 'Medrix 4' }]);
  expect(simulated.writes.filter(({ code }) => code === SEARCH)).toHaveLength(SEARCHED_AGAIN);
});

it('tells of no search whose beginning it has not heard of', async () => {
  const { simulated, search } = await start();
  simulated.faults.dropReplies = 1;
  expect(await search()).toBeInstanceOf(PerhapsTakenError);
});

it('takes the chosen devices into use, and leaves alone what it knows nothing of', async () => {
  const { device, simulated, outcome, serialNumbers, search } = await start();
  const found = await search();
  const chosen = found.map((one, place) => {
    if (place === 1) return { ...one, isAssigned: undefined };
    return { ...one, isAssigned: place !== 0 };
  });
  simulated.writes.length = 0;
  expect(await outcome(setAssignmentOfAllMXBDevices(device, chosen), 30)).toBe(true);
  // Not the first one, and not the other controller.
  expect(serialNumbers()).toEqual(all.slice(1, -1));
  expect(simulated.writes.at(-1)).toEqual({ code: ASSIGN, value: 0 });
});

it('assigns nothing when another phone has come between', async () => {
  const { device, simulated, outcome, serialNumbers, search, bus } = await start();
  const found = await search();
  bus.devices.reverse();
  simulated.set(SEARCH, 0);
  const chosen = found.map((one) => ({ ...one, isAssigned: false }));
  const saved = outcome(setAssignmentOfAllMXBDevices(device, chosen), 30);
  expect(await saved).toBeInstanceOf(NotSavedError);
  expect(serialNumbers()).toHaveLength(ON_BUS.length);
});

it('resets the bus only when the device says so', async () => {
  const { device, simulated, outcome } = await start();
  const reset = CODES.CODE_MEDRIX4_MXB_SYSTEMRESET;
  simulated.faults.refuse.add(reset);
  expect(await outcome(resetMXBDevices(device))).toBeInstanceOf(NotSavedError);
  simulated.faults.refuse.clear();
  simulated.faults.dropRequests = 1;
  expect(await outcome(resetMXBDevices(device))).toBe(true);
  expect(simulated.writes).toEqual([{ code: reset, value: 0 }]);
});
