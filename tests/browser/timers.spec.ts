/*
 * Tests two dialogs by the numbers they leave on the device. The first test makes a timer cyclic,
 * first refusing and then accepting the loss of its times, types new waits and compares the stored
 * codes with the text of the entry. The second saves a power bar as present and then numbers it by
 * the wizard, which corrects a number that is too high. The steps build on each other, since a
 * button further on is enabled only by what was done before.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';

test('a timer is made cyclic, saved and read again', async ({ page, connect }) => {
  const { value } = await connect();
  await page.evaluate(() => remote.show('features/timers', 'TimersPage'));
  const button = (name: string) => shown(page).getByRole('button', { name });
  await button('Timer 1 Refugium').click();
  // Fits an entry in both modes, whose name begins with Start or contains Start after.
  const entry = shown(page).getByRole('button', { name: /^Start|Start after/ });
  await expect(entry).toHaveCount(1);
  await expect(page.locator('app-waiting')).toHaveCount(0);

  // The times mean something else in another mode: they go, if the user agrees.
  await shown(page).getByRole('tab', { name: 'Mode' }).click({ force: true });
  const mode = shown(page).getByLabel('Switch mode');
  const choose = async (answer: string) => {
    await mode.click({ force: true });
    await page.getByRole('radio', { name: 'Cyclic' }).click();
    await page.getByRole('button', { name: answer, exact: true }).click();
    await expect(page.locator('ion-alert, ion-popover')).toHaveCount(0);
  };
  // A No must leave all as it was: the former mode, and nothing to save.
  await choose('No');
  await expect(mode).toHaveAccessibleName(/Normal/);
  await expect(button('Save').filter({ visible: true })).toBeDisabled();
  await choose('Yes');
  await expect(mode).toHaveAccessibleName(/Cyclic/);

  await shown(page).getByRole('tab', { name: 'Schedule' }).click({ force: true });
  await button('Add').click();
  // The four boxes are the shortest and the longest wait before the start, then the same two
  // before the end.
  const waits = page.locator('ion-modal').getByRole('textbox');
  // A longest wait that is typed digit by digit leaves the shortest one alone.
  for (const [i, seconds] of ['100', '500', '90', '60'].entries()) await waits.nth(i).pressSequentially(seconds);
  // The last one takes its shortest wait along, though this tap leaves the cursor where it is.
  await page.locator('ion-modal').getByRole('button', { name: 'Add' }).dispatchEvent('click');
  // The end was typed as 90 and 60. The shortest wait can't exceed the longest, so it came down to
  // 60, and two equal waits are shown as one number.
  await expect(entry).toHaveAccessibleName(/Start after 100 – 500 s End after 60 s$/);
  await button('Save').filter({ visible: true }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();

  const first = CODES.CODE_MEDRIX4_TIMER1_START1;
  // The four waits lie in consecutive codes, in the order of the boxes.
  expect(await Promise.all([0, 1, 2, 3].map((place) => value(first + place)))).toEqual([100, 500, 60, 60]);
  // Two fields share this word, 2 from bit 11 and 5 from bit 7, together 4096 + 640 = 4736.
  expect(await value(CODES.CODE_MEDRIX4_TIMER1_PROPS)).toBe((2 << 11) | (5 << 7));
  await expect(entry).toHaveAccessibleName(/Start after 100 – 500 s End after 60 s$/);
});

test('a power bar gets its first number by the wizard', async ({ page, connect }) => {
  const { value } = await connect();
  await page.evaluate(() => remote.show('features/switches', 'SwitchesPage'));
  await shown(page).getByRole('button', { name: 'Digital power bars' }).click();
  const wizard = page.locator('ion-modal');
  const button = (name: string) => wizard.getByRole('button', { name, exact: true });
  await wizard.getByRole('switch', { name: 'Power bar 2' }).click();
  // Switching the power bar on isn't enough: it must be saved before one can be programmed.
  await expect(button('Program a power bar')).toBeDisabled();
  await button('Save').click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  expect(await value(CODES.CODE_MEDRIX4_DIGITALPOWERBARAVAILABLE)).toBe(2);

  await button('Program a power bar').click();
  await expect(button('Next')).toBeDisabled();
  await wizard.getByRole('radio', { name: 'Numbers of a digital power bar' }).click();
  // The second tap doesn't skip the numbers.
  await button('Next').dblclick();
  const [first, second] = [wizard.getByLabel('On S1 to S4'), wizard.getByLabel('On S5 to S8')];
  await first.fill('20');
  await expect(button('Next')).toBeDisabled();
  await second.fill('30');
  // Filling the second box takes the focus from the first, whose 20 has by then become 6.
  await expect(first).toHaveValue('6');
  await button('Next').click();
  await button('Program').click();
  await expect(wizard).toContainText('has been programmed');
  // The device gets the corrected 6, not the 20 that was typed.
  expect(await value(CODES.CODE_MEDRIX4_SETDIGPBNUMBERING)).toBe(6);
  expect(await value(CODES.CODE_MEDRIX4_SETDIGPBINISTATE)).toBe(0);
});
