import type { Page } from '@playwright/test';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

/** Goes to the switch channels by the menu. */
async function openSwitches(page: Page) {
  await page.evaluate(() => remote.show('features/dashboard', 'DashboardPage'));
  await shown(page).locator('ion-menu-button').click();
  await page.getByRole('button', { name: 'Control', exact: true }).click();
  await page.getByRole('button', { name: 'Switch channels' }).click();
}

for (const [way, link] of Object.entries({ '': {}, ' over the cloud': { connectionType: 3 } })) {
  test(`a socket is switched by hand${way} and goes back to its function`, async ({ page, connect }) => {
    const { value } = await connect('medrix4', link);
    await openSwitches(page);
    const isOn = async () => (Number(await value(CODES.CODE_MEDRIX4_SP_STATE)) >> 2) & 1;
    const row = shown(page).locator('app-switch-row').nth(2);
    const control = row.getByRole('tablist', { name: /^Switch 3,/ });
    const choice = (name: string) => control.getByRole('tab', { name });
    const choose = (name: string) => choice(name).click({ force: true });
    const manualMode = shown(page).getByRole('switch', { name: 'Manual mode' });
    await expect(row.getByText('Off', { exact: true })).toBeVisible();
    await expect(control).toHaveCount(0);

    await manualMode.click();
    await expect(choice('Auto')).toHaveAttribute('aria-selected', 'true');
    await choose('On');
    await expect.poll(isOn).toBe(1);
    await expect(choice('On')).toHaveAttribute('aria-selected', 'true');
    await choose('Auto');
    await expect.poll(isOn).toBe(0);

    await choose('On');
    await expect.poll(isOn).toBe(1);
    await manualMode.click();
    await expect.poll(isOn).toBe(0);
    await expect(row.getByText('Off', { exact: true })).toBeVisible();
  });
}

test('a channel gets a name and another function', async ({ page, connect }) => {
  const { value } = await connect();
  await openSwitches(page);
  await shown(page).getByRole('button', { name: 'Switch 2' }).click();
  const description = shown(page).getByLabel('Description');
  await expect(description).toHaveValue('Heater');
  await description.fill('Titanium heater');
  const choose = async (row: string, option: string) => {
    await shown(page).getByLabel(row).click({ force: true });
    // Not by its place: the list may still scroll to the present choice.
    await page.getByRole('radio', { name: option, exact: true }).dispatchEvent('click');
    await expect(page.locator('ion-popover')).toHaveCount(0);
  };
  await choose('Controlled by', 'Timer');
  await choose('Selection', '3');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  expect(await value(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2)).toBe(2176);
  await expect(shown(page).getByRole('button', { name: 'Save' })).toBeDisabled();
  await page.goBack();
  await expect(shown(page).getByRole('button', { name: 'Switch 2 Titanium heater' })).toBeVisible();
});
