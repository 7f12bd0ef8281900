import { expect, shown, test } from './app';

test('a new language holds after the restart that it asks for', async ({ page, start }) => {
  test.slow();
  await start();
  await page.evaluate(() => remote.show('app/settings', 'AppSettingsPage'));
  await shown(page).locator('ion-select').first().click();
  await page.locator('ion-popover').getByText('Deutsch').click();
  const save = shown(page).getByRole('button', { name: 'Save' });
  for (const answer of ['No', 'Yes']) {
    await save.click();
    await page.locator('ion-alert').getByRole('button', { name: answer }).click();
  }
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
});
