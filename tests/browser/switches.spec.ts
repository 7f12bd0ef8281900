/*
 * Tests switch channels and stirrers by what they leave on the device, not only by what the page
 * shows. One test takes a socket through manual mode over two kinds of connection, another lets
 * two pages work on one device and checks that neither undoes the other's choice, and the last
 * gives a channel a name and a new function. The state of the channels is one word with channel n
 * at bit n - 1, which the tests shift and mask.
 */
import type { Page } from '@playwright/test';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, startIn, test } from './app';

/** Goes to the switch channels by the menu. */
async function openSwitches(page: Page) {
  await page.evaluate(() => remote.show('features/dashboard', 'DashboardPage'));
  await shown(page).locator('ion-menu-button').click();
  await page.getByRole('button', { name: 'Control', exact: true }).click();
  await page.getByRole('button', { name: 'Switch channels' }).click();
}

// The same steps run once with the defaults of `connect` and once with connection type 3; the key
// becomes part of the test's title.
for (const [way, link] of Object.entries({ '': {}, ' over the cloud': { connectionType: 3 } })) {
  test(`a socket is switched by hand${way} and goes back to its function`, async ({ page, connect }) => {
    const { value } = await connect('medrix4', link);
    await openSwitches(page);
    // Switch 3 is bit 2: a word of 4 gives 1, a word of 3 gives 0.
    const isOn = async () => (Number(await value(CODES.CODE_MEDRIX4_SP_STATE)) >> 2) & 1;
    const row = shown(page).locator('app-switch-row').nth(2);
    // A locator is looked up anew at each use, so this can stand here before manual mode has put
    // the control on the page.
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
    // Auto gives the socket back to its function, which has it off here, as the row showed at the
    // beginning.
    await choose('Auto');
    await expect.poll(isOn).toBe(0);

    await choose('On');
    await expect.poll(isOn).toBe(1);
    // The socket is still on by hand, so leaving manual mode must itself give it back, without a
    // tap on Auto.
    await manualMode.click();
    await expect.poll(isOn).toBe(0);
    await expect(row.getByText('Off', { exact: true })).toBeVisible();
  });
}

// Each row holds the folder and class of the page, the word that the names of its controls begin
// with, two channels and the code of their state word. The first channel is set by `page` and the
// second by the other phone.
for (const [feature, screen, name, [first, second], code] of [
  ['switches', 'SwitchesPage', 'Switch', [7, 8], CODES.CODE_MEDRIX4_SP_STATE],
  ['stirrers', 'StirrersPage', 'Stirrer', [3, 4], CODES.CODE_MEDRIX4_STIRRER_ALLSTATES],
] as const)
  test(`two phones switch ${feature} by hand`, async ({ page, browser, look, connect }) => {
    const { entry, value } = await connect();
    // A page made by the browser itself gets a context of its own, so the two phones share no
    // storage. Viewport and touch have to be given again for the same reason.
    const other = await browser.newPage({ viewport: page.viewportSize(), hasTouch: true });
    await startIn(other, { mode: look, animated: 'false' });
    // The same entry leads the second phone to the same device.
    await other.evaluate((entry) => remote.connect(entry), entry);
    const control = (phone: Page, number: number) =>
      shown(phone).getByRole('tablist', { name: new RegExp(`^${name} ${number},`) });
    const choose = (phone: Page, number: number, choice: string) =>
      control(phone, number).getByRole('tab', { name: choice }).click({ force: true });
    const isChosen = (phone: Page, number: number, choice: string) =>
      expect(control(phone, number).getByRole('tab', { name: choice })).toHaveAttribute('aria-selected', 'true');
    // Gives both bits as text, the first channel in front: for switches 7 and 8 a word of 128 is
    // '0 1', a word of 192 is '1 1'.
    const states = async () => {
      const word = Number(await value(code));
      return [first, second].map((number) => (word >> (number - 1)) & 1).join(' ');
    };
    for (const phone of [page, other]) {
      await phone.evaluate(([feature, screen]) => remote.show(`features/${feature}`, screen), [
        feature,
        screen,
      ] as const);
      await shown(phone).getByRole('switch', { name: 'Manual mode' }).click();
      await expect(control(phone, first).getByRole('tab', { name: 'On' })).toBeEnabled();
      // The first phone chooses before the other one enters manual mode, so the other begins with
      // a state that it didn't set itself.
      if (phone === page) await choose(page, first, feature === 'switches' ? 'Off' : 'On');
    }
    const held = feature === 'switches' ? '0 1' : '1 1';
    await choose(other, second, 'On');
    await isChosen(page, second, 'On');
    // A single look would miss a phone that writes its older state back a moment later; 40 looks
    // with pauses of 100 ms cover at least four seconds.
    for (let i = 0; i < 40; i++, await page.waitForTimeout(100)) expect(await states()).toBe(held);
    // Now the other phone changes the channel that the first one had set, and the first has to
    // show it.
    await choose(other, first, feature === 'switches' ? 'On' : 'Off');
    await isChosen(page, first, feature === 'switches' ? 'On' : 'Off');
  });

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
    // The popover must be gone before the next row is opened, or the options of both could be
    // found at once.
    await expect(page.locator('ion-popover')).toHaveCount(0);
  };
  await choose('Controlled by', 'Timer');
  await choose('Selection', '3');
  await shown(page).getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  // The function of switch 2 lies two codes after that of switch 1. The whole word is compared, so
  // a change to any other part of it would show as well.
  expect(await value(CODES.CODE_MEDRIX4_SWITCHPLUG1_FUNCTION + 2)).toBe(2176);
  await expect(shown(page).getByRole('button', { name: 'Save' })).toBeDisabled();
  await page.goBack();
  await expect(shown(page).getByRole('button', { name: 'Switch 2 Titanium heater' })).toBeVisible();
});
