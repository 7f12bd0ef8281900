import type { Page } from '@playwright/test';
import { ANNA } from './account';
import { expect, shown, startIn, test } from './app';

const entry = (page: Page, name: string) => shown(page).locator('.device', { hasText: name });
const button = (page: Page, name: string) => shown(page).getByRole('button', { name, exact: true });

async function add(page: Page, model: string, name: string): Promise<void> {
  await button(page, 'Add device').click();
  const modal = page.locator('ion-modal');
  const press = (name: string) => modal.getByRole('button', { name }).first().click();
  await press(model);
  await expect(page.getByRole('dialog', { name: 'What Would You Like to Do?' })).toBeVisible();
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

test('brings what one phone adds, changes and removes to another one of the account that stays open', async ({
  browser,
  look,
}) => {
  test.slow();
  const phones = [await browser.newPage(), await browser.newPage()] as const;
  for (const phone of phones) {
    await phone.clock.install();
    await startIn(phone, { mode: look, animated: 'false' });
    await phone.evaluate(async ([user, passphrase]) => {
      await remote.signIn(user, passphrase, true);
      await remote.show('app/devices', 'DevicesPage');
    }, ANNA);
    // Other tests add their own to the account.
    await expect(entry(phone, 'Reef tank').first()).toBeVisible();
  }
  const [first, second] = phones;
  /** After a minute, or some on a busy machine. */
  const later = (phone: Page, name: string, count: number) =>
    expect(async () => {
      await phone.clock.fastForward('01:00');
      await expect(entry(phone, name)).toHaveCount(count, { timeout: 3000 });
    }).toPass();

  const name = `Tank ${Date.now()}`;
  await add(first, 'Medrix 4', name);
  await later(second, name, 1);
  await button(second, `Edit device: ${name}`).click();
  await shown(second).getByLabel('Host / IP').fill('198.18.0.2');
  await button(second, 'Save').click();
  await expect(entry(second, name)).toContainText('198.18.0.2');
  await later(first, '198.18.0.2', 1);
  await button(first, `Edit device: ${name}`).click();
  await button(first, 'Remove').click();
  await first.locator('ion-alert').getByRole('button', { name: 'Yes' }).click();
  await later(second, name, 0);
  for (const phone of phones) await phone.close();
});
