import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';
import { finger } from './finger';

/** There it is already tomorrow when the day begins in Greenwich. */
test.use({ timezoneId: 'Pacific/Kiritimati' });

const INTERVAL = 11;
const END = CODES.CODE_MEDRIX4_CURRENTCONTROL_GROUP1_INT1_END;

test('an interval ends when a finger says, and a copy of the standard needs its times', async ({ page, connect }) => {
  const device = await connect('medrix4');
  await page.evaluate(() => remote.show('features/stream-groups', 'StreamGroupsPage'));
  await shown(page)
    .getByRole('button', { name: /Pump group 1/ })
    .click();
  await expect(shown(page).getByRole('button', { name: /^08:00 AM/ })).toBeVisible();
  await expect(page.locator('ion-loading')).toHaveCount(0);

  await shown(page).getByRole('button', { name: 'Duplicate Standard' }).click();
  const add = page.locator('ion-modal').getByRole('button', { name: 'Add' });
  await expect(add).toBeDisabled();
  await page.locator('ion-modal ion-select').first().click();
  await page.getByRole('radio', { name: 'Timer' }).click();
  await add.click();
  await expect(shown(page).getByRole('button', { name: /^Timer 1\b/ })).toBeVisible();

  // After the two ends of the standard and the start of this one.
  const grip = shown(page).locator('app-day-chart').getByRole('slider').nth(3);
  await grip.scrollIntoViewIfNeeded();
  const { x, y } = (await grip.boundingBox())!;
  const hand = await finger(page);
  await hand.press({ x: x + 6, y: y + 6 });
  await hand.move(48, 0);
  await hand.lift();
  const [, hours, minutes] = /^(\d\d):(\d\d) PM/.exec((await grip.getAttribute('aria-valuetext'))!)!;
  await shown(page).getByRole('button', { name: 'Save', exact: true }).click();
  await expect(page.getByText('Changes saved')).toBeVisible();
  const end = await device.value(END + 3 * INTERVAL);
  expect(end).toBe(60 * (12 + Number(hours)) + Number(minutes));
  expect(end).toBeGreaterThan(14 * 60);
});
