import type { Locator, Page } from '@playwright/test';
import { expect, shown, test } from './app';
import { finger } from './finger';

test.use({ locale: 'de-DE' });

/** Opens the charts of the showcase above another page, as an app on a phone does. */
async function openCharts(page: Page) {
  await page.evaluate(() => remote.show('app/showcase', 'ShowcaseChartsPage'));
  await page.evaluate(() => remote.open('showcase-charts', { tab: 'Charts' }));
  // In place of the browser's.
  await page.addStyleTag({ content: 'html { overscroll-behavior-x: none }' });
  await page.evaluate(() => (document.querySelector('ion-nav')!.swipeGesture = true));
  const charts = shown(page).locator('app-day-chart');
  await expect(charts.first().getByRole('slider')).not.toHaveCount(0);
  return charts;
}

const texts = (chart: Locator) =>
  chart.getByRole('slider').evaluateAll((grips) => grips.map((grip) => grip.getAttribute('aria-valuetext')));
const label = (chart: Locator) => chart.locator('.label').textContent();

async function middle(grip: Locator) {
  await grip.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await grip.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

test('a finger moves a point, which stays where it was last shown', async ({ page, start }) => {
  await start({});
  const light = (await openCharts(page)).first();
  const hand = await finger(page);
  const grip = (place: number) => light.getByRole('slider').nth(place);
  const title = shown(page).locator('ion-title');
  await expect.poll(() => texts(light)).toEqual(['00:00  0%', '08:00  0%', '09:30  45,5%', '12:00  80%', '20:00  10%']);

  await test.step('at midnight it moves to the right, and nothing else does', async () => {
    await hand.press(await middle(grip(0)));
    await hand.move(80, 0);
    const moved = (await label(light))!;
    expect(moved).toMatch(/^0[4-7]:\d\d  0%$/);
    await hand.lift();
    await expect(grip(0)).toHaveAttribute('aria-valuetext', moved);
    await expect(title).toHaveText('Temperature 1');
    await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
    await expect(page.locator('ion-nav > .ion-page:not(.ion-page-hidden)')).toHaveCount(1);
  });

  await test.step('a sideways wobble leaves the time alone', async () => {
    await hand.press(await middle(grip(3)));
    await hand.move(8, 75);
    await hand.move(-8, 75);
    const moved = (await label(light))!;
    expect(moved).toMatch(/^12:00  \d\d?%$/);
    await hand.lift();
    await expect(grip(3)).toHaveAttribute('aria-valuetext', moved);
  });

  await test.step('outside the chart it stops at its own limits', async () => {
    await hand.press(await middle(grip(2)));
    await hand.move(250, 400);
    expect(await label(light)).toBe('11:59  0%');
    await hand.lift();
  });

  await test.step('one that the phone takes away puts it back', async () => {
    const before = await texts(light);
    await hand.press(await middle(grip(4)));
    await hand.move(-40, -40);
    expect(await texts(light)).not.toEqual(before);
    await hand.cancel();
    await expect.poll(() => texts(light)).toEqual(before);
  });
});

test('a tap opens a point or offers a new one, and the rest of the chart leaves the finger to the page', async ({
  page,
  start,
  look,
}) => {
  await start({});
  const light = (await openCharts(page)).first();
  const hand = await finger(page);
  // The showcase removes what is tapped, and adds what is offered.
  const tap = async (point: { x: number; y: number }) => {
    await hand.press(point);
    await hand.lift();
  };
  const noon = await middle(light.getByRole('slider').nth(3));
  await tap(noon);
  await expect.poll(() => texts(light)).toEqual(['00:00  0%', '08:00  0%', '09:30  45,5%', '20:00  10%']);
  await tap(noon);
  await expect.poll(() => texts(light)).toContain('12:00  80%');

  const before = await texts(light);
  const top = () => light.boundingBox().then((box) => box!.y);
  const from = await top();
  await hand.press({ x: noon.x - 60, y: noon.y + 20 });
  await hand.move(0, -120);
  await hand.lift();
  await expect.poll(top).toBeLessThan(from - 50);
  expect(await texts(light)).toEqual(before);

  // Only iPhones go back so.
  if (look === 'md') return;
  await hand.press({ x: 5, y: 400 });
  await hand.move(350, 0);
  await hand.lift();
  await expect(light).toHaveCount(0);
});

test('the keys move a point as often as they are pressed, also past others', async ({ page, start }) => {
  await start();
  const charts = await openCharts(page);
  const grip = charts.first().getByRole('slider', { name: 'Blue 4' });
  await grip.focus();
  await grip.evaluate((circle) => {
    for (const key of ['ArrowRight', 'ArrowRight', 'ArrowDown'])
      circle.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  });
  await expect(grip).toHaveAttribute('aria-valuetext', '12:02  79%');

  const pumps = charts.nth(1);
  await pumps.getByRole('slider').nth(4).focus();
  for (let press = 0; press < 40; press++) await page.keyboard.press('Shift+ArrowLeft');
  await expect(page.locator(':focus')).toHaveAttribute('aria-valuetext', '07:20  100%');
});

test('what is moved on one chart goes along on the other', async ({ page, start }) => {
  await start();
  const charts = await openCharts(page);
  const hand = await finger(page);
  const [sun, brightness] = [charts.nth(2), charts.nth(3)];
  await hand.press(await middle(sun.getByRole('slider').first()));
  await hand.move(60, 0);
  const day = (await label(sun))!.split('  ')[0]!;
  expect(day).toMatch(/(April|Mai|Juni)$/);
  await expect(brightness.getByRole('slider').first()).toHaveAttribute('aria-valuetext', `${day}  30%`);
  await hand.lift();
  await expect(brightness.getByRole('slider').first()).toHaveAttribute('aria-valuetext', `${day}  30%`);
});

test('moonlight is mixed by finger and by the keys', async ({ page, start }) => {
  await start({});
  await openCharts(page);
  const moon = shown(page).locator('triangle-color-picker').first();
  const word = shown(page).locator('.moon');
  const hand = await finger(page);
  const { x, y } = await middle(moon);
  await hand.press({ x: x - 60, y: y + 50 });
  await hand.move(120, 0);
  await hand.move(-60, -200);
  await expect(word).toHaveText('19208');
  await hand.lift();
  await expect(word).toHaveText('992');
  await expect(shown(page).locator('ion-title')).toHaveText('Temperature 1');

  await moon.getByRole('slider', { name: 'Weiß' }).press('End');
  await expect(word).toHaveText('31');
  await expect(moon.getByRole('slider', { name: 'Hellblau' })).toHaveValue('0');
});

test.describe('in Auckland', () => {
  test.use({ timezoneId: 'Pacific/Auckland' });

  test('a tapped chart tells the time of the tank and the values there, as people write them', async ({
    page,
    start,
  }) => {
    await start();
    await page.evaluate(() => remote.show('app/showcase', 'ShowcaseWidgetsPage'));
    const chart = shown(page).locator('app-chart');
    await chart.scrollIntoViewIfNeeded();
    await expect(chart.locator('canvas')).toBeVisible();
    const { width } = (await chart.boundingBox())!;
    await chart.tap({ position: { x: width * 0.6, y: 120 } });
    await expect(chart).toContainText(/^31\.12\.2026, 1\d:\d\d.*Display tank °C24,\d/);
  });
});
