import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { Family } from '@core/model/family';
import type { Feature } from '@simulator/device-types';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { holdOften } from '../../../tests/hold-often';
import type { HeldCommand } from './held-command';

const STATE = codeOfParameter(Family.Medrix4, 'DOSINGPUMP1_STATE');
const AMOUNT = codeOfParameter(Family.Medrix4, 'DOSINGPUMP1_DOSESPECIFICAMOUNT');

/** A pump that knows no end of its own. */
async function connectPump(connectionType?: number) {
  let runs = false;
  const pump: Feature = (device) => {
    device.define(
      STATE,
      () => Number(runs),
      () => (runs = true),
    );
    device.define(
      AMOUNT,
      () => 0,
      () => (runs = false),
    );
  };
  const connected = await connect('Medrix4', { features: [pump], connectionType });
  const { device } = connected;
  const dose: HeldCommand = {
    run: device.command(STATE, 16, 'start'),
    every: 500,
    stop: device.command(AMOUNT, 0, 'stop'),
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
