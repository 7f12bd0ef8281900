import type { Page } from '@playwright/test';
import { expect, shown, test } from './app';

const entry = (page: Page, name: string) => shown(page).locator('.device', { hasText: name });
const button = (page: Page, name: string) => shown(page).getByRole('button', { name, exact: true });

async function add(page: Page, model: string, name: string): Promise<void> {
  await button(page, 'Add device').click();
  const modal = page.locator('ion-modal');
  const press = (name: string) => modal.getByRole('button', { name }).first().click();
  await press(model);
  await press('Create a New Connection');
  await press('Connection via home network');
  await modal.getByLabel('Host / IP').fill('198.18.0.9');
  await press('Next');
  await modal.getByLabel('Connection name').fill(name);
  await press('Next');
  await press('Done');
  await expect(entry(page, name)).toContainText(model);
}

test('adds, changes and removes devices, of which one is the default', async ({ page, start }) => {
  await start();
  await page.evaluate(async () => {
    for (const { ID } of remote.devices.getDevices()) remote.devices.removeDevice(ID!);
    await remote.show('app/devices', 'DevicesPage');
  });
  await expect(shown(page)).toContainText('You have no devices yet');

  await add(page, 'Medrix 4', 'Reef');
  await add(page, 'Dodev 3', 'Doser');
  for (const name of ['Reef', 'Doser']) {
    await button(page, `Edit device: ${name}`).click();
    await shown(page).getByText('Automatically connect').click();
    await button(page, 'Save').click();
    await expect(entry(page, name)).toHaveClass(/default/);
  }
  await expect(shown(page).locator('.default')).toHaveCount(1);

  await button(page, 'Edit device: Reef').click();
  await shown(page).getByLabel('Host / IP').fill('198.18.0.2');
  await shown(page).locator('ion-back-button').click();
  await page.locator('ion-alert').getByRole('button', { name: 'No' }).click();
  await button(page, 'Save').click();
  await expect(entry(page, 'Reef')).toContainText('198.18.0.2');

  await button(page, 'Edit device: Reef').click();
  await button(page, 'Remove').click();
  await page.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await expect(shown(page).locator('.device')).toHaveCount(1);
});

test('finds a device in a long list by the keyboard', async ({ page, start }) => {
  await start();
  await page.evaluate(async () => {
    const record = remote.devices.getDevices()[0] ?? { DeviceModel: 0, Host: 'tank' };
    for (let i = 1; i <= 60; i++) remote.devices.addDevice({ ...record, DisplayName: `Tank ${i}` } as never);
    await remote.show('app/devices', 'DevicesPage');
  });
  const search = shown(page).getByPlaceholder('Quick search');
  await search.fill(' TANK ');
  await expect(page.getByRole('option')).toHaveCount(50);
  await search.fill('tank 4');
  await expect(page.getByRole('option')).toHaveCount(11);
  for (const key of ['ArrowUp', 'ArrowDown', 'ArrowDown', 'Enter']) await search.press(key);
  await expect(page.getByRole('option')).toHaveCount(0);
  await expect(search).toHaveValue('');
  await expect(entry(page, 'Tank 41')).toBeInViewport();
});
