import { RODER2_CODES as CODES } from '@core/model/codes/roder2-codes';
import { expect, shown, test } from './app';

test('a pump joins another network, and the app says so although it has lost the pump', async ({ page, connect }) => {
  const device = await connect('roder2');
  await page.evaluate(() => remote.show('features/network', 'NetworkPage'));
  await shown(page).getByRole('button', { name: 'Home network' }).click();
  const modal = page.locator('ion-modal');
  await modal.getByLabel('Network name').fill('Küche');
  await modal.locator('ion-select', { hasText: 'Security' }).click();
  await page.locator('ion-popover').getByRole('radio', { name: 'WPA', exact: true }).click({ force: true });
  await expect(modal.locator('ion-select', { hasText: 'Encryption' })).toContainText('TKIP');
  await modal.getByRole('button', { name: 'Apply' }).click();
  await expect(shown(page)).toContainText('Küche');

  await shown(page).getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.locator('ion-alert')).toContainText('Network settings saved');
  expect(await device.value(CODES.CODE_VARAREZUVO2_HF_STASSID)).toBe('K\u00c3\u00bcche');
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(shown(page).getByRole('button', { name: 'My roder2' }).first()).toBeVisible();
});
