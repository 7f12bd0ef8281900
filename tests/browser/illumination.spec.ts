import { expect, shown, test } from './app';
import { finger } from './finger';

/** Of the first channel the third time of its day; its brightness follows. */
const THIRD = 366;
/** A luminaire's channels share their day until they are taken out of their group. */
const OWN_DAY = { 357: 6 * 16 + 8, 362: 480, 364: 540, 366: 720, 367: 800, 368: 960, 370: 1170, 372: 1200 };

for (const [model, scale] of [
  ['medrix4', 1],
  ['kq8', 10],
] as const)
  test(`what a finger moves on the curve of a ${model} is what its lamp gets`, async ({ page, connect }) => {
    const device = await connect(model);
    if (model === 'kq8') await device.tell({ set: OWN_DAY });
    await page.evaluate(() => remote.show('features/illumination', 'IlluminationPage'));
    await shown(page)
      .getByRole('button', { name: /Illumination 1\b/ })
      .click();
    await expect(shown(page).getByRole('button', { name: /12:00/ })).toBeVisible();
    await expect(page.locator('app-waiting')).toHaveCount(0);
    await shown(page).getByRole('tab', { name: 'Chart' }).click({ force: true });
    const chart = shown(page).locator('app-day-chart');
    const grip = chart.getByRole('slider').nth(2);
    // Also waits until the chart stands still.
    await grip.scrollIntoViewIfNeeded();
    const { x, y } = (await grip.boundingBox())!;
    const hand = await finger(page);
    await hand.press({ x: x + 6, y: y + 6 });
    await hand.move(-25, 90);
    const label = (await chart.locator('.label').textContent())!;
    await hand.lift();
    await shown(page).getByRole('button', { name: 'Save' }).filter({ visible: true }).click();
    await expect(page.getByText('Changes saved')).toBeVisible();

    const [, hours, minutes, percent] = /^(\d\d):(\d\d) AM {2}(\d+)%$/.exec(label) ?? [];
    expect([await device.value(THIRD), await device.value(THIRD + 1)]).toEqual([
      60 * Number(hours) + Number(minutes),
      scale * Number(percent),
    ]);
    await expect(grip).toHaveAttribute('aria-valuetext', label);
  });
