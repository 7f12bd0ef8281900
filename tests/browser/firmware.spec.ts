import { expect, shown, test } from './app';
import { alert } from './devices';

/** By their serial numbers. */
const [ANALYSERS, POWER_BAR] = [[20088001, 20091001], 12054001];

test('a power bar gets its new firmware, once it is alone on the bus', async ({ page, connect }) => {
  // The controller needs 13 s to find back to its own protocol.
  test.slow();
  const device = await connect('medrix3');
  await page.evaluate(() => remote.show('features/mxb', 'MedrixValbusPage'));
  const update = shown(page).getByRole('button', { name: 'Update: Powerbar 6' });
  await update.click();

  const wizard = page.locator('ion-modal');
  const press = (name: string) => wizard.getByRole('button', { name }).click();
  await wizard.getByText('The animals can do without it').click();
  await press('Next');
  await wizard.getByText('All others are unplugged').click();
  await press('Next');
  await expect(wizard.getByText('There are 3 devices')).toBeVisible();
  await expect(wizard.getByRole('button', { name: 'Start update' })).toBeDisabled();
  await device.tell({ change: { bus: { unplugged: [POWER_BAR, ANALYSERS[1]] } } });
  await press('Search again');
  await expect(wizard.getByText('not made for the device on the bus')).toBeVisible();
  await device.tell({ change: { bus: { unplugged: ANALYSERS } } });
  await press('Search again');
  await press('Start update');
  await alert(page, 'If it is interrupted').getByRole('button', { name: 'Next' }).click();

  await expect(wizard.getByText('up to date')).toBeVisible();
  await expect(wizard.getByRole('button', { name: 'Close' })).toHaveCount(0);
  await press('Done');
  await expect(wizard).toHaveCount(0, { timeout: 30_000 });
  await expect(shown(page).getByText('Firmware 1.09')).toBeVisible();
  await expect(update).toHaveCount(0);
});
