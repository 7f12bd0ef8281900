/*
 * Changes a sensor's nominal value on its page and checks that the write arrives at the device,
 * then leaves the page once with unsaved input and once while a save is under way. A second test
 * opens the chart tab without an account and expects to land back on the settings. Pages are
 * opened through `remote` inside the browser, while the handle from `connect` shows what was
 * written and can make the device slow.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';
import { alert } from './devices';

test('a nominal value that is changed in the list of sensors reaches the device', async ({ page, connect }) => {
  const device = await connect();
  await page.evaluate(() => remote.show('features/sensors', 'SensorsPage'));
  await shown(page).getByRole('button', { name: 'Temperature 1' }).click();

  const row = shown(page).getByLabel('Nominal value');
  await expect(row).toHaveValue('26.0');
  await row.fill('25.5');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  await expect(row).toHaveValue('25.5');

  // The device takes tenths: 25.5 in the field is written as 255.
  expect(await device.writes()).toContainEqual({ code: CODES.CODE_MEDRIX4_SENSORPARA1_DESVALUE, value: 255 });

  await shown(page).getByRole('button', { name: 'Operating hours' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(shown(page).getByRole('button', { name: 'Save' })).toBeEnabled();

  // What isn't saved is asked about.
  const inList = shown(page).getByRole('button', { name: 'Temperature 1' });
  await row.fill('24');
  await shown(page).locator('ion-back-button').click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await inList.click();

  // What is being saved needs no question.
  await row.fill('24.5');
  // The delay keeps the save under way while the next steps go back; a quick answer would end it
  // before the case arises.
  await device.tell({ faults: { delay: 900 } });
  await shown(page).getByRole('button', { name: 'Save' }).click();
  // `void` drops the promise, so that evaluate doesn't wait for the navigation to end.
  await page.evaluate(() => void remote.navigation.back());
  await expect(inList).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

test('without an account the chart says what it needs, and the settings stay', async ({ page, connect }) => {
  await connect();
  await page.evaluate(() => remote.show('features/sensors', 'SensorTabsPage'));
  const tab = (name: string) => shown(page).locator('ion-segment-button', { hasText: name });
  await tab('Chart').click();
  await alert(page, 'To use charts').getByRole('button').click();
  await expect(tab('Settings')).toHaveClass(/segment-button-checked/);
  await expect(shown(page).getByLabel('Nominal value')).toBeVisible();
});
