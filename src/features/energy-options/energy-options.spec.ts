import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { Family } from '@core/model/family';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { nameOfCode } from '@core/model/codes/name-of-code';
import { PRODUCT_IDS } from '@core/model/product-ids';
import { energyOptions } from '@simulator/features/energy-options';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import type { LirraKQEnergyOptionsPara } from './energy-codes';
import { EnergyEditor } from './energy-editor';
import { profilesOf } from './energy-profiles';
import { energyOptionsOf, pwmModeOf } from './energy.provider';

type Model = 'KQ7' | 'KQ8';

async function read(model: Model, firmwareVersion: number) {
  const connected = await connect(model, { features: [energyOptions], firmwareVersion });
  const { device, simulated, outcome } = connected;
  const resources = energyOptionsOf(device);
  const options = await outcome(resources.read({ resourceIndex: 0 }, 'all'));
  const save = async (changes: Partial<LirraKQEnergyOptionsPara>) => {
    expect(await outcome(resources.write(options, changes))).toBe(true);
    return simulated.writes.map(({ code, value }) => {
      return `${nameOfCode(device.family, code)}: ${value instanceof Uint8Array ? [...value].join(' ') : value}`;
    });
  };
  return { ...connected, options, save };
}

it.each<[Model, firmware: number, changes: Partial<LirraKQEnergyOptionsPara>, writes: string[]]>([
  ['KQ7', 108, { PropsLocalGlobal: 1 }, []],
  ['KQ7', 109, { PropsLocalGlobal: 1 }, ['ENERGYOPTIONSPROPERTIES: 1']],
  ['KQ7', 109, { PWMMode: 1 }, ['PWMRANGELEDS: 127']],
  ['KQ7', 109, { PWMMode: 0 }, ['PWMRANGELEDS: 65535']],
  ['KQ7', 110, { PWMMode: 1 }, ['PWMRANGELEDS: 255']],
  ['KQ7', 110, { PWMMode: 0 }, ['PWMRANGELEDS: 40000']],
  ['KQ7', 123, { factor1: 70 }, ['POWERBALANCINGFACTOR0: 100 70 100 100 100 100 100 100 100']],
  ['KQ8', 205, { PWMMode: 1, factor1: 70 }, []],
  ['KQ8', 205, { tempDepLightRed: true }, ['ENERGYOPTIONSPROPERTIES: 7']],
  ['KQ8', 205, { PropsLocalGlobal: 0, maxFanSpeed: 90 }, ['MAXFANSPEED: 90', 'ENERGYOPTIONSPROPERTIES: 4']],
])('saves on a %s with firmware %i only what it has: %o', async (model, firmware, changes, writes) => {
  const { device, simulated, save } = await read(model, firmware);
  // Another phone has made it global, and there is a bit of which the app knows nothing.
  if (device.family === Family.KQ8) simulated.set(8422, 5);
  expect(await save(changes)).toEqual(writes);
});

it('reads ranges that arrive signed, and follows the heat sink in tenths', async () => {
  const { device, simulated, wait, outcome } = await connect('KQ7', { features: [energyOptions] });
  const pwm = async () => (await outcome(pwmModeOf(device).read({ resourceIndex: 0 }, 'all', 'fresh'))).PWMMode;
  const modes = [];
  for (const range of [40_000, 40_000 - 65_536, 39_999, 255]) {
    simulated.set(8421, range);
    modes.push(await pwm());
  }
  expect(modes).toEqual([0, 0, 1, 1]);

  const resources = energyOptionsOf(device);
  const live: object[] = [];
  const following = resources.follow(() => [resources.empty], 'overview').subscribe((change) => live.push(change));
  await wait(500);
  following.unsubscribe();
  expect(live).toEqual([
    { resourceIndex: 0, actHeatsinkTemp: 25 },
    { resourceIndex: 0, actFanSpeed: 0 },
  ]);
});

it.each<[Model, firmware: number, profiles: number[][]]>([
  [
    'KQ7',
    113,
    [
      [65, 100, 1, 100],
      [62, 80, 0, 70],
      [58, 60, 0, 50],
    ],
  ],
  [
    'KQ7',
    114,
    [
      [72, 100, 1, 100],
      [67, 100, 1, 90],
      [62, 80, 0, 60],
      [58, 60, 0, 40],
    ],
  ],
  [
    'KQ8',
    205,
    [
      [70, 100, 0, 100],
      [67, 80, 0, 80],
      [64, 60, 0, 60],
    ],
  ],
])('offers the profiles of a %s with firmware %i', async (model, firmwareVersion, profiles) => {
  const { device } = await connect(model, { firmwareVersion });
  const limits = profilesOf(device).map(({ limits }) => limits);
  expect(limits.map((one) => [one.maxHeatsinkTemp, one.maxOutputPower, one.outputMode, one.maxFanSpeed])).toEqual(
    profiles,
  );
});

it('saves a profile with the fan speed of a hidden row, and without what the luminaire refuses', async () => {
  const options = { features: [energyOptions], productId: PRODUCT_IDS.PRODUCTID_LIRRA_KQ7_B_ZE };
  const { device, simulated, wait } = await connect('KQ7', options);
  const overlay = { present: () => () => undefined };
  const overlays = { loadingMessage: overlay, saveChangesMessage: overlay, changesSavedToast: () => undefined };
  TestBed.configureTestingModule({
    providers: [
      EnergyEditor,
      { provide: DEVICE, useValue: device },
      { provide: OverlaysProvider, useValue: overlays },
      { provide: Alerts, useValue: {} },
      { provide: TranslateService, useValue: {} },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const editor = TestBed.inject(EnergyEditor);
  editor.readPage();
  await wait(1000);
  expect([editor.form.maxFanSpeed().hidden(), editor.copy().maxFanSpeed]).toEqual([true, 60]);
  editor.choose(profilesOf(device).at(-1)!.limits);
  editor.writePage();
  await wait(1000);
  expect(simulated.writes.splice(0).map(({ value }) => value)).toEqual([60, 58, 40]);

  simulated.faults.refuse.add(codeOfParameter(device.family, 'MAXFANSPEED'));
  editor.readPage('now');
  await wait(2000);
  editor.choose(profilesOf(device)[0]!.limits);
  editor.writePage();
  await wait(2000);
  expect([editor.changed(), simulated.writes.map(({ value }) => value)]).toEqual([false, [100, 72, 1]]);
});
