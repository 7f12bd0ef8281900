import { TestBed } from '@angular/core/testing';
import { hold } from '@app/feature/held-command';
import { DEVICE } from '@app/services/current-device';
import { illumination } from '@simulator/features/illumination';
import { expect, it } from 'vitest';
import { connect } from '../../../tests/connected-device';
import { holdOften } from '../../../tests/hold-often';
import { manualIllumination, moonColorTest } from './light-tests';
import { PwmOutputs } from './pwm-outputs';

const [MODE, ALL, BRIGHTNESS] = [8019, 10391, 10350];
const features = [illumination];

it('shows the levels that are being tried, and the day again afterwards', async () => {
  const { device, simulated, wait } = await connect('Medrix4', { features });
  let levels = [
    { index: 0, brightness: 100 },
    { index: 3, brightness: 45.5 },
  ];
  const test = hold(manualIllumination(device, () => levels)).subscribe();
  await wait(1200);
  expect(simulated.writes.filter(({ code }) => code === ALL)).toHaveLength(1);
  const bytes = simulated.get(ALL) as Uint8Array;
  expect([bytes.length, ...bytes.slice(0, 8)]).toEqual([40, 232, 3, 0, 0, 0, 0, 199, 1]);
  expect([simulated.get(BRIGHTNESS), simulated.get(MODE)]).toEqual([100, 6]);
  levels = [{ index: 0, brightness: 20 }];
  await wait(600);
  expect(simulated.get(BRIGHTNESS)).toBe(20);
  test.unsubscribe();
  await wait(500);
  expect(simulated.get(MODE)).toBe(0);
});

it('goes on with a device that needs its time for each answer', async () => {
  const { device, simulated, wait } = await connect('Medrix4', { features });
  simulated.faults.delay = 1900;
  let brightness = 100;
  const test = hold(manualIllumination(device, () => [{ index: 0, brightness }])).subscribe();
  await wait(12_000);
  brightness = 20;
  await wait(12_000);
  expect([simulated.get(MODE), simulated.get(BRIGHTNESS), test.closed]).toEqual([6, 20, false]);
  test.unsubscribe();
  await wait(5000);
  expect(simulated.get(MODE)).toBe(0);
});

it('ends the moonlight test however bad the link is', async () => {
  const connection = await connect('KQ8', { features });
  const TEST = 8331;
  const word = () => 992;
  const running = hold(moonColorTest(connection.device, word)).subscribe();
  await connection.wait(100);
  expect(connection.simulated.get(TEST)).toBe(0x8000 | 992);
  running.unsubscribe();
  expect(
    await holdOften(connection, moonColorTest(connection.device, word), () => !!connection.simulated.get(TEST)),
  ).toBe(0);
});

it('sets the raw outputs of a luminaire, each by its own slider, and leaves them dark', async () => {
  const { device, simulated, wait } = await connect('KQ8', { features });
  TestBed.configureTestingModule({ providers: [PwmOutputs, { provide: DEVICE, useValue: device }] });
  const outputs = TestBed.inject(PwmOutputs);
  const output = (index: number) => simulated.get(8460 + index);
  const service = hold(outputs.service).subscribe();
  await wait(100);
  expect(simulated.get(MODE)).toBe(1);
  // The second one within the time in which the first one comes to rest.
  outputs.slide(3, 500);
  outputs.slide(5, 100);
  outputs.slide(5, 700);
  outputs.type(7, '50000');
  await wait(500);
  expect([output(3), output(5), output(7)]).toEqual([500, 700, 4095]);

  outputs.select(0, true);
  outputs.select(7, true);
  outputs.stepPercent.set(0.1);
  const ramp = hold(outputs.ramp(1)).subscribe();
  await wait(450);
  ramp.unsubscribe();
  await wait(100);
  expect([output(0), output(7)]).toEqual([12, 4095]);

  service.unsubscribe();
  await wait(3000);
  expect([simulated.get(MODE), output(0), output(7), outputs.values()[7]]).toEqual([0, 0, 0, 0]);
});
