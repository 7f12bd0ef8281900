// @vitest-environment node

import { expect, it, vi } from 'vitest';
import { connectController } from '../../../tests/connected-device';
import { Random, Soak, SOAKED } from '../../../tests/soak';

/** Another one, or a longer one, is tried with `SOAK_SEED=… SOAK_MINUTES=… npx ng test`. */
const SEED = Number(process.env['SOAK_SEED'] ?? 1);
const MINUTES = Number(process.env['SOAK_MINUTES'] ?? 15);

vi.setConfig({ testTimeout: 60000 });

it.each([
  ['the device bus', 1, 'one phone'],
  ['the device bus', 1, 'two phones'],
  ['the cloud bus', 2, 'one phone'],
  ['the cloud bus', 2, 'two phones'],
  ['the relay', 3, 'one phone'],
  ['the relay', 3, 'two phones'],
])(`keeps its word on a bad link over %s (%i) to %s (seed ${SEED})`, async (_, connectionType, phones) => {
  const random = new Random(SEED * 10 + connectionType);
  const { device, join, simulated, links, outcome } = await connectController(connectionType, SOAKED);
  const devices = phones === 'one phone' ? [device] : [device, join()];
  for (const one of devices) await outcome(one.readBusDevices());
  const soak = new Soak(simulated, devices, random);

  const end = Date.now() + MINUTES * 60000;
  while (Date.now() < end) {
    if (random.next() < 0.1) soak.trouble();
    if (random.next() < 0.01) links.cut();
    soak.act();
    await vi.advanceTimersByTimeAsync(1500 * random.next());
  }
  soak.recover();
  await vi.advanceTimersByTimeAsync(80000);

  expect(soak.verdict()).toEqual([]);
  expect(soak.saved).toBeGreaterThan(soak.count / 4);

  devices.forEach((one) => one.destroy());
  await vi.advanceTimersByTimeAsync(2000);
  expect([vi.getTimerCount(), links.count]).toEqual([0, 0]);
});
