// @vitest-environment node

import { expect, it, vi } from 'vitest';
import { connectController } from '../../../tests/connected-device';
import { Random, Soak, SOAKED } from '../../../tests/soak';

/** Another one is tried with `SOAK_SEED=… npx ng test`; `tools/soak.ts` does the same for minutes over real connections. */
const SEED = Number(process.env['SOAK_SEED'] ?? 1);
const MINUTES = Number(process.env['SOAK_MINUTES'] ?? 15);

vi.setConfig({ testTimeout: 60000 });

it.each([
  ['the device bus', 1],
  ['the cloud bus', 2],
  ['the relay', 3],
])(`keeps its word over %s on a bad link (seed ${SEED})`, async (_, connectionType) => {
  const random = new Random(SEED * 10 + connectionType);
  const { device, simulated, links } = await connectController(connectionType, SOAKED);
  const soak = new Soak(simulated, [device], random);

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

  device.destroy();
  await vi.advanceTimersByTimeAsync(2000);
  expect([vi.getTimerCount(), links.count]).toEqual([0, 0]);
});
