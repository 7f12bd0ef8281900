import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Navigation } from '@app/navigation/navigation';
import { Alerts } from '@app/services/alerts';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { OverlaysProvider } from '@app/services/overlays';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import type { Parameter } from '@core/model/codes/parameter';
import { nameOfCode } from '@core/model/codes/name-of-code';
import { touchKeys } from '@simulator/features/touch-keys';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { CalibrationChoice } from './calibration-choice';
import { type KeyDrop, nextDrops } from './key-drops';
import { touchKeysOf } from './touch-key.provider';

it('tells how far each key has dropped once all have a value, of which 0 is one', () => {
  const steps: (number | null)[][] = [
    [400],
    [390, 400, 400, 400, 400, null],
    [380, 400, 400, 400, 400, 0],
    [350, 400, 400, 400, 405, 0],
    [385, null, 400, 400, 400, 0],
  ];
  let drops: readonly KeyDrop[] = [];
  const seen = steps.map((values) => {
    drops = nextDrops(drops, values);
    return [0, 1, 4].map((key) => drops[key] && [drops[key].now, drops[key].smallest, drops[key].largest]);
  });
  const still = [0, 0, 0];
  expect(seen).toEqual([
    [still, undefined, undefined],
    [still, still, still],
    [still, still, still],
    [[30, 0, 30], still, [-5, -5, 0]],
    [
      [-5, -5, 30],
      [null, 0, 0],
      [0, -5, 0],
    ],
  ]);
});

async function open(model: 'Medrix4' | 'KQ7') {
  const connected = await connect(model, { features: [touchKeys], isAlive: true });
  const { device, simulated, wait } = connected;
  const overlay = { present: () => () => undefined };
  const told: string[] = [];
  const tell = (text: string) => {
    told.push(text.split('.').at(-2) ?? '');
    return { answer: Promise.resolve({}) };
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      CalibrationChoice,
      { provide: DEVICE, useValue: device },
      { provide: Navigation, useValue: {} },
      { provide: OverlaysProvider, useValue: { loadingMessage: overlay } },
      { provide: Alerts, useValue: { open: ({ text }: { text: string }) => tell(text), tell } },
    ],
  });
  TestBed.inject(CURRENT_DEVICE).set(device);
  const calibration = TestBed.inject(CalibrationChoice);
  TestBed.tick();
  await wait(2000);
  const code = (parameter: Parameter) => codeOfParameter(device.family, parameter);
  const writes = () => simulated.writes.map(({ code, value }) => `${nameOfCode(device.family, code)}: ${value}`);
  return { ...connected, calibration, told, code, writes };
}

it('shows the calibration that the device goes by, whoever has chosen it', async () => {
  const { calibration, simulated, code, told, wait, writes } = await open('Medrix4');
  const FLAG = code('CTOUCH_CALIISVALID');
  expect(calibration.isOwn()).toBe(false);
  simulated.set(FLAG, 1);
  await wait(1500);
  expect(calibration.isOwn()).toBe(true);
  calibration.choose(true);
  calibration.choose(false);
  await wait(20);
  expect(calibration.isOwn()).toBe(false);
  await wait(2000);
  expect([calibration.isOwn(), writes()]).toEqual([false, ['CTOUCH_CALIISVALID: 0']]);

  simulated.faults.refuse.add(FLAG);
  calibration.choose(true);
  expect(calibration.isOwn()).toBe(true);
  await wait(2000);
  expect([calibration.isOwn(), told]).toEqual([false, ['ALERT_MODE_NOT_SET']]);
});

it.each(['Medrix4', 'KQ7'] as const)('calibrates the keys of a %s once, and tells what became of it', async (model) => {
  const { calibration, device, outcome, simulated, code, told, wait, writes } = await open(model);
  simulated.set(code('CTOUCH_ACTVALUE1') + 5, 500);
  calibration.calibrate();
  await wait(5000);
  expect([calibration.isOwn(), writes()]).toEqual([true, ['CTOUCH_CALIISVALID: 1', 'CALIBRATECTOUCH: 0']]);
  expect(
    Math.abs((await outcome(touchKeysOf(device).read({ resourceIndex: 5 }, 'all'))).calibration! - 100),
  ).toBeLessThan(2);

  simulated.faults.refuse.add(code('CALIBRATECTOUCH'));
  calibration.calibrate();
  await wait(3000);
  simulated.faults.refuse.clear();
  simulated.faults.mute.add(code('CALIBRATECTOUCH'));
  calibration.calibrate();
  await wait(90_000);
  expect(told).toEqual(['ALERT_CALIBRATION_STARTED', 'ALERT_NOT_CALIBRATED', 'PERHAPS_STARTED']);
});
