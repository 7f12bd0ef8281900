import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

const NOMINAL = CODES.CODE_MEDRIX4_FLOWSENSOR1_NOMINALVALUE;

test('another unit changes what people see of a flow, and nothing in the device', async ({ page, connect }) => {
  const device = await connect('medrix4');
  await device.tell({ set: { [NOMINAL]: 100 } });
  const open = () => page.evaluate(() => remote.show('features/flow-sensors', 'FlowSensorsPage'));
  await open();
  const sensor = shown(page).locator('app-row-group').first();
  const nominal = sensor.getByLabel('Nominal flow');
  const choose = async (unit: string) => {
    await sensor.locator('ion-select').first().click();
    await page.getByRole('radio', { name: unit, exact: true }).click();
  };
  const save = async () => {
    await shown(page).getByRole('button', { name: 'Save' }).click();
    await expect(page.getByText('Changes saved')).toBeVisible();
  };
  await choose('gal/h');
  await expect(nominal).toHaveValue('26');
  await nominal.click();
  await choose('L/h');
  await expect(nominal).toHaveValue('100');
  await choose('gal/h');

  // In the modal too, only what is typed changes.
  await sensor.getByRole('button', { name: 'Alarm below' }).click();
  const threshold = page.locator('ion-modal').getByLabel('Alarm below');
  await expect(threshold).toHaveValue('211');
  await threshold.fill('0');
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(sensor.getByRole('button', { name: 'Alarm below Off' })).toBeVisible();
  await sensor.getByRole('button', { name: 'Calculate calibration' }).click();
  await page.getByRole('switch', { name: 'In a bypass' }).click();
  await page.getByLabel('Share of the water').fill('50');
  await page.getByRole('button', { name: 'Apply' }).click();
  await save();
  expect((await device.writes()).slice(-3).map(({ value }) => value)).toEqual([0, 280, 32768]);

  await open();
  await expect(nominal).toHaveValue('26');
  await nominal.fill('30');
  await save();
  await expect.poll(() => device.value(NOMINAL)).toBe(114);
});
