import type { Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { useAccount } from './account';
import { expect, redrawn, shown, test } from './app';
import type { OwnDevice } from './own-device';

const modal = (page: Page) => page.locator('ion-modal').last();
const tab = (page: Page, name: string) => shown(page).locator(`ion-segment-button[data-tour="tab-${name}"]`);

async function openLogbook(page: Page, device: OwnDevice): Promise<void> {
  await useAccount(page, device);
  await page.evaluate(() => remote.show('features/logbook', 'LogbookTabsPage'));
  await expect(shown(page)).toContainText('Alkalinity');
}

test('adds a category, then an entry to it, and exports what is listed', async ({ page, connect }) => {
  await openLogbook(page, await connect());
  await tab(page, 'categories').click();
  // Each tab has a button 'Add'.
  await expect(shown(page).getByText('Measured value')).toBeVisible();
  await shown(page).getByRole('button', { name: 'Add', exact: true }).click();
  await modal(page).getByLabel('Name').fill('Corals, left');
  // Meanwhile the names of the device's sensors arrive. What was typed stays.
  await page.waitForTimeout(1500);
  await modal(page).getByRole('button', { name: 'Add', exact: true }).click();
  await expect(tab(page, 'events')).toHaveClass(/segment-button-disabled/);
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();

  await tab(page, 'events').click();
  await expect(shown(page).locator('event-list')).toBeVisible();
  await shown(page).getByRole('button', { name: 'Add', exact: true }).click();
  await modal(page).locator('ion-select').first().click();
  await page.locator('ion-popover').getByText('Corals, left').click();
  await modal(page).getByLabel('Title').fill('New frag');
  await page.keyboard.press('Enter');
  await expect(shown(page).locator('event-list')).toContainText('New frag');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(shown(page).getByRole('button', { name: 'Save' })).toBeDisabled();

  const [file] = await Promise.all([
    page.waitForEvent('download'),
    shown(page).getByRole('button', { name: 'Export list' }).click(),
  ]);
  expect(file.suggestedFilename()).toMatch(/^myquarvDataExport_\d{4}-\d\d-\d\d_\d\d-\d\d\.csv$/);
  expect(await readFile(await file.path(), 'utf8')).toMatch(/^Date .*\r\n.*,"Corals, left",,,,,,\r\n/);
});

test('corrects in the chart what a sensor has measured, and shows it so after the save', async ({ page, connect }) => {
  const device = await connect();
  const time = Math.floor(Date.now() / 900_000) * 900 - 900;
  const spike = { ID: 7, SourceID: 101, Details: 1, Timestamp: time, Value1: 390, Value2: 1022, LastModified: time };
  const logbooks = { [device.entry.cloudId]: { written: [spike] } };
  await page.request.post('/control/cloud', { data: { logbooks } });
  await openLogbook(page, device);
  await tab(page, 'chart').click();
  // With the chart comes the sign that the names of the sensors are on their way.
  await expect(shown(page).locator('app-logbook-plot').first()).toBeVisible();
  await expect(shown(page).locator('ion-progress-bar')).toHaveCount(0);
  await shown(page).getByRole('button', { name: 'Filter' }).click();
  await modal(page)
    .getByRole('button', { name: /^Categories/ })
    .click();
  await modal(page).getByPlaceholder('Search').fill('Temperature 1');
  await modal(page).getByRole('button', { name: 'Sensors' }).click();
  await modal(page).getByRole('checkbox', { name: 'Temperature 1' }).click();
  await modal(page).getByRole('button', { name: 'Apply' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(1);
  await modal(page).getByRole('button', { name: 'Apply' }).click();
  const legend = shown(page).locator('.legend');
  await expect(legend).toContainText('Max: 39.0 °C');

  await shown(page).getByRole('button', { name: '6 hours' }).click();
  await redrawn(page);
  const chart = shown(page).locator('app-logbook-plot');
  const plot = (await chart.boundingBox())!;
  // The latest but one, and far above all others.
  const places = [70, 90, 50].flatMap((y) => [45, 33, 57].map((x) => ({ x: plot.x + plot.width - x, y: plot.y + y })));
  for (const { x, y } of places) {
    await page.touchscreen.tap(x, y);
    await redrawn(page);
    // What isn't hit is only told.
    if (!(await chart.locator('time').count())) break;
  }
  await modal(page).getByLabel('Value 1').fill('26');
  await modal(page).getByRole('button', { name: 'Apply' }).click();
  await expect(legend).not.toContainText('39.0');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(shown(page).getByRole('button', { name: 'Save' })).toBeDisabled();
  await expect(legend).not.toContainText('39.0');
  const { requests } = await (await page.request.get('/control/cloud')).json();
  const written = requests.flatMap((request: { 'X-ActionParams': { myQuarvID?: number; measurementValues?: [] } }) =>
    request['X-ActionParams'].myQuarvID === device.entry.cloudId
      ? (request['X-ActionParams'].measurementValues ?? [])
      : [],
  );
  expect(written).toMatchObject([{ ID: 7, Value1: 260, Value2: 1022, Status: 2 }]);
});
