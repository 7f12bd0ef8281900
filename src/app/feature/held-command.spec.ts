import type { Feature } from '@simulator/device-types';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { holdOften } from '../../../tests/hold-often';
import { commandTo } from './command-to';
import type { HeldCommand } from './held-command';

const STATE = { code: 'DOSINGPUMP1_STATE', at: 'dosingPumpStateResourceInfo' } as const;
const AMOUNT = { code: 'DOSINGPUMP1_DOSESPECIFICAMOUNT', at: 'dosingPumpStateResourceInfo' } as const;
const PUMP = 2;

/** A pump that knows no end of its own. */
async function connectPump(connectionType?: number) {
  let runs = false;
  const pump: Feature = (simulated) => {
    const taken = (code: number, effect: () => void) => simulated.define(code, () => 0, effect);
    taken(simulated.code(STATE.code, PUMP), () => (runs = true));
    taken(simulated.code(AMOUNT.code, PUMP), () => (runs = false));
  };
  const connected = await connect('Medrix4', { features: [pump], connectionType });
  const dose: HeldCommand = {
    run: commandTo(connected.device, STATE, PUMP, 16),
    every: 500,
    stop: commandTo(connected.device, AMOUNT, PUMP, 0, 'stop'),
  };
  return { ...connected, dose, runs: () => runs };
}

it.each([
  ['the device bus over its WebSocket', 0],
  ['the device bus', 1],
  ['the cloud bus', 2],
  ['the relay', 3],
])('leaves no pump running over %s', async (_, connectionType) => {
  const { dose, runs, ...connected } = await connectPump(connectionType);
  expect(await holdOften(connected, dose, runs)).toBe(0);
});
