import type { Page } from '@playwright/test';
import { expect, shown, test } from './app';

/** The first device of the simulated fleet, to which the first page connects. */
const ORIGINAL = '123456';
const ADDRESS = '192.168.4.1:81';

/** Lets the page meet a device of its own, and gives the means to change it. */
async function ownDevice(page: Page) {
  const twin = await (await page.request.post(`/control/${ORIGINAL}/twin`)).json();
  const fleet = await (await page.request.get('/bridge/fleet')).json();
  fleet.addresses[ADDRESS] = fleet.addresses[`${twin.host}:${twin.port}`];
  await page.route('/bridge/fleet', (route) => route.fulfill({ json: fleet }));
  return (data: object) => page.request.post(`/control/${twin.cloudId}`, { data });
}

test('follows the device, and says when it is silent', async ({ page, start }) => {
  const tell = await ownDevice(page);
  await page.clock.install();
  await start();
  await expect(shown(page).locator('.firmware')).toHaveText('753');
  await expect(shown(page).locator('.product')).toHaveText('23');
  await tell({ set: { 0: 760 } });
  await expect(shown(page).locator('.firmware')).toHaveText('760');

  await tell({ faults: { silent: true } });
  await page.clock.fastForward(10_000);
  await expect(shown(page).getByRole('status')).toContainText('could not be established');
  await tell({ faults: { silent: false } });
  await page.clock.fastForward(10_000);
  await expect(shown(page).locator('.firmware')).toHaveText('760');
});
