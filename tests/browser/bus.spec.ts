import { type Page } from '@playwright/test';
import { expect, shown, test } from './app';
import { alert } from './devices';

const EXPANSION_BOX = 12053001;
const [FALLBACK_MIN, FALLBACK_MAX] = [58351, 58355];

const modal = (page: Page) => page.locator('ion-modal');
const open = (page: Page, name: string | RegExp) => shown(page).getByRole('button', { name }).click();

test('a new power bar is found on the bus, taken into use and set up', async ({ page, connect }) => {
  const device = await connect();
  await device.tell({ change: { bus: { unplugged: [EXPANSION_BOX] } } });
  await page.evaluate(() => remote.show('features/mxb', 'MedrixValbusPage'));
  await open(page, 'Search');
  await modal(page)
    .getByText(/^Powerbar 6$/)
    .click();
  await expect(modal(page).getByRole('checkbox', { name: 'Medrix 4' })).toBeDisabled();
  await modal(page).getByRole('button', { name: 'Save' }).click();
  await expect(alert(page, 'no longer used')).toContainText(`(${EXPANSION_BOX})`);
  await alert(page, 'no longer used').getByRole('button', { name: 'Yes' }).click();

  // The app has connected again, since the controller has other sockets now.
  await open(page, /^Powerbar 6 /);
  await modal(page).getByText('Socket 2').click();
  await modal(page).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
});

test('a flow that is half typed changes no other', async ({ page, connect }) => {
  const device = await connect();
  await page.evaluate(() => remote.show('features/mxb', 'MedrixValbusPage'));
  await open(page, /^Caspo/);
  const [min, max] = ['Minimum flow', 'Maximum flow'].map((name) => modal(page).getByLabel(name).first());
  await max!.fill('2');
  await expect(min!).toHaveValue('30');
  await max!.fill('25');
  await modal(page).getByRole('button', { name: 'Save' }).click();
  await expect(modal(page)).toHaveCount(0);
  const written = (await device.writes()).filter(({ code }) => code >= FALLBACK_MIN);
  expect(written).toEqual([
    { code: FALLBACK_MIN, value: 25 },
    { code: FALLBACK_MAX, value: 25 },
  ]);
});
