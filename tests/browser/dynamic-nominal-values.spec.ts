import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

/** That of the second sensor, whose channel holds a plan. */
const NOMINAL_VALUE = CODES.CODE_MEDRIX4_SENSORPARA1_ACTDYNAMICNOMINALVALUE + 6;

test('a sensor follows a plan that is imported, and nothing of it is lost unasked', async ({ page, connect }) => {
  const device = await connect();
  const button = (name: string) => shown(page).getByRole('button', { name });
  await page.evaluate(() => remote.show('app/settings', 'AppSettingsPage'));
  await shown(page).locator('ion-toggle', { hasText: 'Expert mode' }).click();
  await button('Save').click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  await page.evaluate(() => remote.show('features/sensors', 'SensorsPage'));
  await button('pH value 1').click();
  await button('Set up the channel').click();
  await expect(shown(page).getByText('in the device and in use')).toBeVisible();

  // One for each hour of a year.
  const lines = Array.from({ length: 8760 }, (_, hour) => {
    const [date, time] = new Date(Date.UTC(2026, 0, 1, hour)).toISOString().split('T') as [string, string];
    return `${date.split('-').reverse().join('.')};${time.slice(0, 5)};7,77`;
  });
  const buffer = Buffer.from(['Date;Time;Value', ...lines].join('\r\n'));
  await shown(page).locator('input[type=file]').setInputFiles({ name: 'plan.csv', mimeType: 'text/csv', buffer });
  await button('Import the CSV file').click();
  await expect(shown(page).getByText('not yet uploaded')).toBeVisible();
  expect(await shown(page).locator('app-records-table button').count()).toBeLessThan(50);

  await shown(page).locator('ion-back-button').click();
  await page.getByRole('button', { name: 'No' }).click();
  await button('Upload file records').click();
  await expect(shown(page).getByText('in the device and in use')).toBeVisible();
  expect(await device.value(NOMINAL_VALUE)).toBe(777);
  await shown(page).locator('ion-back-button').click();
  await expect(shown(page).getByText('Current nominal value')).toBeVisible();
});
