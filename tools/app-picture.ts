// `npm run picture`: draws the picture of the README, docs/app.png, anew.
import { withConnectedApp } from './bench/connected-app';

await withConnectedApp('picture', async (open, browser) => {
  const page = await open('ios');
  const taken: string[] = [];
  const take = async () => {
    // The readings follow, and what has appeared may still move.
    await page.waitForTimeout(3000);
    taken.push((await page.screenshot()).toString('base64'));
  };

  await page.evaluate(() => remote.show('features/dashboard', 'DashboardPage'));
  await take();

  await page.evaluate(() => remote.show('features/dosing', 'DosingPage'));
  await take();

  await page.emulateMedia({ colorScheme: 'dark' });
  await page.evaluate(() => remote.show('features/sensors', 'SensorsPage'));
  await page.getByRole('button', { name: 'Temperature 1' }).click();
  await take();

  const sheet = await browser.newPage();
  const pictures = taken.map((picture) => `<img src="data:image/png;base64,${picture}">`);
  await sheet.setContent(`<div style="display: inline-flex; gap: 10px">${pictures.join('')}</div>`);
  await sheet.locator('div').screenshot({ path: 'docs/app.png' });
});
