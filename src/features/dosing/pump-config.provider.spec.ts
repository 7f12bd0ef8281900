import { DeviceResources } from '@app/feature/device-resources';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { dosingPumps } from '@simulator/features/dosing-pumps';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { pumpConfigTable } from './pump-config.provider';

const { PRODUCTID_VARAREZUVO22_STANDALONE, PRODUCTID_DUVEZEVAVIVEZA_STANDALONE } = PRODUCT_IDS;
const { PRODUCTID_VUDARORUVE3_STANDALONE, PRODUCTID_VUDARORUVE3DUDA_STANDALONE } = PRODUCT_IDS;

it.each([
  ['Roder2', PRODUCTID_VARAREZUVO22_STANDALONE, 3, { STARTNUMBERDOSINGPUMP: 4, USEDPUMPSCOUNT: 2, USEDSTEPPERTYPE: 5 }],
  ['Roder2', PRODUCTID_DUVEZEVAVIVEZA_STANDALONE, 2, { STARTNUMBERDOSINGPUMP: 4 }],
  ['Zuzud3', PRODUCTID_VUDARORUVE3_STANDALONE, 3, { STARTNUMBERDOSINGPUMP: 4, USEDPUMPSCOUNT: 2 }],
  ['Zuzud3', PRODUCTID_VUDARORUVE3DUDA_STANDALONE, 2, { STARTNUMBERDOSINGPUMP: 4 }],
] as const)('numbers the pumps of a %s %i', async (model, productId, pumpCount, expected) => {
  const { device, simulated, outcome } = await connect(model, { productId, features: [dosingPumps] });
  const codeOf = (parameter: string) => codeOfParameter(device.family, parameter as Parameter);
  simulated.set(codeOf('USEDPUMPSCOUNT'), 3);
  const pumps = new DeviceResources(device, pumpConfigTable(device));
  const config = await outcome(pumps.read({ resourceIndex: 0 }, 'all'), 2);
  expect(config).toMatchObject({ startPumpIndex: 1, pumpCount });

  const changes = { startPumpIndex: 5, pumpCount: 2, zuzud3PumpHeadsUpgradePresent: true };
  expect(await outcome(pumps.write(config, changes), 2)).toBe(true);
  const written = simulated.writes.map(({ code, value }) => [code, value]);
  expect(written).toEqual(Object.entries(expected).map(([parameter, value]) => [codeOf(parameter), value]));
});
