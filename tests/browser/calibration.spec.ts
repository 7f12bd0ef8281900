import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, startIn, shown, test } from './app';
import { alert } from './devices';

/** Of the second sensor. */
const BLOCK = 26;
const FLUID = CODES.CODE_MEDRIX4_SENSORPARA1_CAL2VALUE + BLOCK;
const COUNTS = CODES.CODE_MEDRIX4_SENSORPARA1_CAL2ADC + BLOCK;

test('a saved calibration corrects the reading, and one that is left changes nothing', async ({ page, connect }) => {
  const device = await connect();
  await device.tell({ set: { [COUNTS]: 400 } });
  await page.evaluate(() => remote.show('features/sensors', 'SensorsPage'));
  await shown(page).getByRole('button', { name: 'pH value 1' }).click();
  const reading = shown(page).locator('app-reading-row');
  await expect(reading).toContainText(/9\.[56]/);

  const wizard = page.locator('ion-modal');
  const next = () => wizard.getByRole('button', { name: 'Next' }).click();
  const fluid = wizard.getByLabel('Reference value');
  const begin = async (value: string) => {
    await shown(page).getByRole('button', { name: 'Calibrate sensor' }).click();
    await next();
    await fluid.fill('7');
    await next();
    await expect(wizard.getByText('Set high')).toBeVisible();
    await fluid.fill('7');
    await expect(wizard.getByText('Must differ')).toBeVisible();
    await fluid.fill(value);
    await next();
    await next();
    await expect(wizard.getByText(`Dip the sensor in 7.00 pH`)).toBeVisible();
  };
  /** As if the probe were steady at once. */
  const measure = async () => {
    await next();
    await expect(wizard.getByText('in progress')).toBeVisible();
    await device.tell({ set: { [CODES.CODE_MEDRIX4_CALIBRATION_MAXADCDIFFERENCE]: 2 } });
  };

  await begin('10');
  await measure();
  await expect(wizard.getByText('Dip the sensor in 10.00 pH')).toBeVisible();
  await measure();
  await wizard.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  await expect(reading).toContainText(/8\.[01]/);

  await begin('9');
  expect(await device.value(FLUID)).toBe(900);
  await page.goBack();
  await alert(page, 'Cancel calibration?').getByRole('button', { name: 'Yes' }).click();
  await expect(wizard).toHaveCount(0);
  await expect.poll(() => device.value(FLUID)).toBe(1000);
  await expect.poll(() => device.value(CODES.CODE_MEDRIX4_CALIBRATION_STATE)).toBe(0);
  await expect(shown(page).getByLabel('Reference value 2')).toHaveValue('10.00');
});

test('another tab leaves a calibration alone, until its own tab has ended: then the sensor is as before', async ({
  page,
  context,
  connect,
  look,
}) => {
  const device = await connect();
  const before = await device.value(FLUID);
  await page.evaluate(() => remote.show('features/sensors', 'SensorsPage'));
  await shown(page).getByRole('button', { name: 'pH value 1' }).click();
  await shown(page).getByRole('button', { name: 'Calibrate sensor' }).click();
  const wizard = page.locator('ion-modal');
  const next = () => wizard.getByRole('button', { name: 'Next' }).click();
  await next();
  for (const [step, value] of [
    ['Set low', '7'],
    ['Set high', '9'],
  ] as const) {
    await expect(wizard.getByText(step)).toBeVisible();
    await wizard.getByLabel('Reference value').fill(value);
    await next();
  }
  await next();
  await expect(wizard.getByText('Dip the sensor in 7.00 pH')).toBeVisible();
  expect(await device.value(FLUID)).toBe(900);

  const other = await context.newPage();
  await startIn(other, { mode: look, animated: 'false' });
  const connectOther = () => other.evaluate((entry) => remote.connect(entry), device.entry);
  await connectOther();
  expect(await device.value(FLUID)).toBe(900);

  const crashed = page.waitForEvent('crash');
  void (await context.newCDPSession(page)).send('Page.crash').catch(() => undefined);
  await crashed;
  await connectOther();
  await expect(other.getByText('The device has its former settings again.')).toBeVisible();
  expect(await device.value(FLUID)).toBe(before);
});
