import type { Page } from '@playwright/test';
import { expect, shown, test } from './app';
import { ownDevice } from './own-device';

/** What the first temperature sensor measures. */
const READING = 10000;

const press = (page: Page, name: string) =>
  page.locator('ion-modal, ion-alert').last().getByRole('button', { name, exact: true }).click();
const messages = async (page: Page) => (await (await page.request.get('/control/phone')).json()).messages;

test('a phone tells of an alarm until its owner signs out', async ({ page, look }) => {
  test.slow();
  await page.goto(`/?phone=android&ionic:mode=${look}&ionic:animated=false`);
  await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
  const tank = await ownDevice(page, 'medrix4');
  const displayName = `Tank ${tank.entry.cloudId}`;
  const owned = { [tank.entry.cloudId]: { owner: 'anna@example.com', displayName } };
  await page.request.post('/control/cloud', { data: { devices: owned } });
  await page.evaluate(() => remote.signIn('anna@example.com', 'Reef2025'));
  await page.evaluate(() => remote.show('app/devices', 'DevicesPage'));
  await expect(shown(page).getByRole('button', { name: displayName }).first()).toBeVisible();

  await page.evaluate(() => remote.show('app/settings', 'AppSettingsPage'));
  await shown(page).getByRole('button', { name: 'Switch on' }).click();
  await page.locator('ion-modal').getByText(displayName).click();
  await press(page, 'Next');
  await press(page, 'Next');
  await press(page, 'Done');
  await expect(shown(page).getByRole('button', { name: 'Switch off' })).toBeVisible();

  await tank.tell({ set: { [READING]: 400 } });
  // Soon after it was switched on, the cloud may not know yet what people call the sensor.
  const message = { title: displayName, text: expect.stringMatching(/^Alarm (Sensor|Temperature) 1$/) };
  await expect.poll(() => messages(page)).toEqual([message]);
  await tank.tell({ set: { [READING]: 260 } });

  await shown(page).getByText('Log out').click();
  await press(page, 'Yes');
  await press(page, 'OK');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await press(page, 'Yes');
  await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
  await tank.tell({ set: { [READING]: 400 } });
  await page.waitForTimeout(1500);
  expect(await messages(page)).toHaveLength(1);
});
