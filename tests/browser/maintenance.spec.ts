import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

const COMMAND = CODES.CODE_MEDRIX4_INVOKESPECIALFUNCTION;
const START_THIRD = 1 | (1 << 8) | (2 << 16);

test('a maintenance begins at the device or by a power cut, and costs no edit', async ({ page, connect }) => {
  const device = await connect();
  await page.evaluate(() => remote.show('features/maintenance', 'MaintenancesPage'));
  await shown(page).getByText('Maintenance 3').click();
  const duration = shown(page).getByLabel('Duration');
  await duration.fill('45');
  await shown(page).getByRole('button', { name: 'Switch channels None' }).click();
  const modal = page.locator('ion-modal');
  await modal.getByRole('checkbox', { name: 'Switch 2', exact: true }).click();
  await modal.getByRole('button', { name: 'Apply' }).click();

  await device.tell({ set: { [COMMAND]: START_THIRD } });
  // Devices cut the minutes that are left.
  const stop = shown(page).getByRole('button', { name: /^Stop/ });
  await expect(stop).toHaveText(/09 Minutes/);
  await device.tell({ set: { [CODES.CODE_MEDRIX4_LINEMON_ISPOWERCUT]: 1 } });
  await expect(stop).toHaveText(/Power cut/);
  await expect(stop).toBeDisabled();
  await device.tell({ set: { [CODES.CODE_MEDRIX4_LINEMON_ISPOWERCUT]: 0 } });
  await expect(stop).toHaveText(/19 Minutes/);
  await stop.click();
  await expect(shown(page).getByRole('button', { name: 'Start 10 Minutes' })).toBeVisible();

  await expect(duration).toHaveValue('45');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(shown(page).getByRole('button', { name: 'Start 45 Minutes' })).toBeVisible();
  const third = (code: number) => device.value(code + 2000);
  expect(await third(CODES.CODE_MEDRIX4_MAINTENANCE1_SPSELMASK_1_16)).toBe(2);
  expect(await third(CODES.CODE_MEDRIX4_MAINTENANCE1_TIMEOUT)).toBe(45);
});
