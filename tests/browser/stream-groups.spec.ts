/*
 * Tests pump groups in the browser by comparing what the pages show with what the device holds.
 * The first test copies the standard schedule to a timer, drags an end with a finger and compares
 * the saved minutes with the time that the slider announces. The second puts the groups on the
 * board, changes the pumps of one on its page and goes back to see the bars follow.
 */
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';
import { finger } from './finger';

/** There it is already tomorrow when the day begins in Greenwich. */
test.use({ timezoneId: 'Pacific/Kiritimati' });

/**
 * The codes of one field lie this far apart from one interval to the next, so END + 3 * 11 is the
 * end of the fourth interval.
 */
const INTERVAL = 11;
const END = CODES.CODE_MEDRIX4_CURRENTCONTROL_GROUP1_INT1_END;

test('an interval ends when a finger says, and a copy of the standard needs its times', async ({ page, connect }) => {
  const device = await connect('medrix4');
  await page.evaluate(() => remote.show('features/stream-groups', 'StreamGroupsPage'));
  await shown(page)
    .getByRole('button', { name: /Pump group 1/ })
    .click();
  await expect(shown(page).getByRole('button', { name: /^08:00 AM/ })).toBeVisible();
  await expect(page.locator('app-waiting')).toHaveCount(0);

  await shown(page).getByRole('button', { name: 'Duplicate Standard' }).click();
  const add = page.locator('ion-modal').getByRole('button', { name: 'Add' });
  // A copy can't be added before its times are chosen; picking Timer is what enables the button.
  await expect(add).toBeDisabled();
  await page.locator('ion-modal ion-select').first().click();
  await page.getByRole('radio', { name: 'Timer' }).click();
  await add.click();
  await expect(shown(page).getByRole('button', { name: /^Timer 1\b/ })).toBeVisible();

  // After the two ends of the standard and the start of this one.
  const grip = shown(page).locator('app-day-chart').getByRole('slider').nth(3);
  // boundingBox doesn't scroll and gives a place relative to the viewport, so the grip has to be
  // in view before it is measured.
  await grip.scrollIntoViewIfNeeded();
  const { x, y } = (await grip.boundingBox())!;
  const hand = await finger(page);
  // x and y are the upper left corner of the grip; the finger goes down a little inside it.
  await hand.press({ x: x + 6, y: y + 6 });
  await hand.move(48, 0);
  await hand.lift();
  // The slider's text is in twelve-hour form. Only an afternoon time fits the pattern: with AM
  // there is no match, and the test fails here.
  const [, hours, minutes] = /^(\d\d):(\d\d) PM/.exec((await grip.getAttribute('aria-valuetext'))!)!;
  await shown(page).getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  const end = await device.value(END + 3 * INTERVAL);
  // The device holds minutes since midnight: 02:30 PM is 60 * (12 + 2) + 30 = 870. The sum holds
  // from 01:00 PM on, as an hour of 12 would be counted twice.
  expect(end).toBe(60 * (12 + Number(hours)) + Number(minutes));
  // The comparison above would also hold for an end that never moved, so this asks for a time
  // after 02:00 PM.
  expect(end).toBeGreaterThan(14 * 60);
});

test('the board shows the power of the pumps that a group has got on its page', async ({ page, connect }) => {
  const device = await connect('medrix4');
  // The lowest and the highest power of pumps 6 and 8, also at night.
  await device.tell({ set: { 2304: 40, 2305: 40, 3304: 70, 3305: 70, 10833: 1031 } });
  await page.evaluate(() => remote.show('features/dashboard', 'DashboardPage'));
  const press = (name: string) => shown(page).getByRole('button', { name, exact: true }).click();
  const tick = (name: RegExp) => page.getByRole('checkbox', { name }).click();
  await press('Edit dashboard');
  await press('Add Tiles');
  await tick(/Pump groups/);
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await press('Save');
  const group = shown(page).getByRole('group', { name: 'Pump groups' }).locator('section').first();
  const powers = group.getByRole('progressbar');
  await expect(powers).toHaveCount(3);

  await group.getByRole('button').click();
  await expect(shown(page).getByRole('button', { name: /^Timer 3/ })).toBeVisible();
  await expect(page.locator('app-waiting')).toHaveCount(0);
  await shown(page).getByRole('tab', { name: 'Pumps' }).click({ force: true });
  await press('Choose pumps');
  // Each tap turns a choice round: pumps 1 and 2 leave the group and pump 8 comes over from group
  // 5, so three bars become two, for pumps 6 and 8.
  for (const pump of [/^Pump 1$/, /^Pump 2$/, /^Pump 8 now in group 5/]) await tick(pump);
  await page.getByRole('button', { name: 'Apply' }).click();
  await press('Save');
  await expect(page.getByText('Changes saved')).toBeVisible();
  await expect(page.locator('app-waiting')).toHaveCount(0);
  await page.goBack();
  // The lowest and the highest power were set alike, 40 here and 70 for pump 8, so each bar has
  // one right number whatever the time of the run.
  await expect(group.getByRole('progressbar', { name: 'Pump 6' })).toHaveText('40%', { timeout: 2000 });
  await expect(group.getByRole('progressbar', { name: 'Pump 8' })).toHaveText('70%', { timeout: 2000 });
  await expect(powers).toHaveCount(2);
});
