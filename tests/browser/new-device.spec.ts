import type { Page } from '@playwright/test';
import { board } from './devices';
import { expect, shown, test } from './app';

const modal = (page: Page) => page.locator('ion-modal');
const press = (page: Page, name: string) => modal(page).getByRole('button', { name }).first().click();
const control = async (page: Page, data: object, of = 'phone') => page.request.post(`/control/${of}`, { data });

/** Begins on a phone or in a browser, each with a new device beside it, and goes on until the device's own Wi-Fi is there. */
async function begin(page: Page, os: string): Promise<void> {
  await page.goto(`/?phone=${os}&ionic:mode=${os === 'ios' ? 'ios' : 'md'}&ionic:animated=false`);
  await shown(page).getByRole('button', { name: 'Add device' }).click();
  await press(page, 'Medrix 4.1');
  await press(page, 'Begin First Time Setup');
  await press(page, 'Next');
  const waiting = modal(page).getByRole('progressbar');
  for (let taps = 0; taps < 3; taps++) await waiting.click();
}

/** From the choice of the home network to the live board. */
async function moveIn(page: Page, ssid: string, key: string): Promise<void> {
  await modal(page).getByRole('button', { name: ssid }).click({ timeout: 30_000 });
  await modal(page).getByLabel('Password', { exact: true }).fill(key);
  await press(page, 'Next');
  await press(page, 'Next');
  await modal(page).getByLabel('Connection name').fill('Reef');
  await press(page, 'Next');
  await press(page, 'Next');
  await expect(modal(page)).toContainText('ready to use', { timeout: 40_000 });
  await press(page, 'Done');
  await shown(page).getByRole('button', { name: 'Reef' }).first().click();
  await expect(board(page)).toContainText('°C');
}

test('a new device moves from its box to its board, on an Android phone that gives it a new firmware', async ({
  page,
}) => {
  test.setTimeout(180_000);
  await begin(page, 'android');
  // The number of the Wi-Fi module's firmware.
  await control(page, { set: { 10626: 7600 } }, '27374275');
  await press(page, 'DUZUDORU-A1B2C3');
  await expect(modal(page)).toContainText('requires a Wi-Fi module firmware update', { timeout: 30_000 });
  await press(page, 'Next');
  await expect(modal(page)).toContainText('updated successfully', { timeout: 60_000 });
  await moveIn(page, 'Küche', 'meersalz7');
});

for (const os of ['ios', 'web'])
  test(`people join the network of a new device by hand: ${os}`, async ({ page }) => {
    test.setTimeout(120_000);
    await begin(page, os);
    await expect(modal(page)).toContainText('join the network');
    await control(page, { network: 'DUZUDORU-A1B2C3' });
    await modal(page).getByText('Reefhouse').waitFor({ timeout: 30_000 });
    await moveIn(page, 'Reefhouse', 'a=b&c d+%9');
  });

test('a device serves a page of its own, which shows that device alone @device-page', async ({ page, faults }) => {
  const { addresses } = await (await page.request.get('/bridge/fleet')).json();
  // The second time it knows its device already.
  for (const questions of [['Next', 'No', 'Done'], []]) {
    await page.goto(`http://localhost:${addresses['198.18.0.1:81']}/?ionic:mode=ios&ionic:animated=false`);
    for (const answer of questions) await press(page, answer);
    await expect(board(page)).toContainText('°C');
  }
  await shown(page).getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Disconnect' }).click();
  await expect(shown(page)).toContainText('Refresh the page');
  // The simulated module isn't at the port that a real one has.
  expect(faults.splice(0).filter((fault) => !fault.includes('CONNECTION_REFUSED'))).toEqual([]);
});
