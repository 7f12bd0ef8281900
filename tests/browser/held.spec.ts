import type { Page } from '@playwright/test';
import { MEDRIX4_CODES as CODES } from '@core/model/codes/medrix4-codes';
import { expect, shown, test } from './app';
import { finger } from './finger';

type Hand = Awaited<ReturnType<typeof finger>>;

const ways: Record<string, (hand: Hand, page: Page) => Promise<unknown>> = {
  'is lifted': (hand) => hand.lift(),
  'is lifted outside the button': (hand) => hand.move(100, -300).then(() => hand.lift()),
  'is taken away by the phone': (hand) => hand.cancel(),
  'stays while another tab is chosen': (_, page) =>
    page.evaluate(() => document.querySelector<HTMLElement>('ion-segment-button')!.click()),
  'stays while another page covers the button': (_, page) =>
    page.evaluate(() => void remote.navigation.push(remote.navigation.top!.page)),
  'stays while the app is hidden': (_, page) =>
    page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }),
};

for (const [way, leave] of Object.entries(ways)) {
  test(`a command ends when the finger ${way}`, async ({ page, start }) => {
    await start();
    await page.evaluate(() => remote.show('app/showcase', 'ShowcaseWidgetsPage'));
    const container = page.getByRole('progressbar', { name: 'Container', includeHidden: true }).first();
    const level = async () => Number(await container.getAttribute('aria-valuenow'));
    const button = shown(page).getByText('Dose', { exact: true });
    await button.scrollIntoViewIfNeeded();
    const { x, y } = (await button.boundingBox())!;

    const hand = await finger(page);
    await hand.press({ x: x + 10, y: y + 10 });
    // Longer than a long press.
    await page.waitForTimeout(1000);
    await expect.poll(level).toBeLessThan(95);
    await leave(hand, page);
    let after = 100;
    await expect.poll(async () => after === (after = await level()), { intervals: [500] }).toBe(true);
  });
}

test('a toggle runs its command until it is switched off or covered', async ({ page, start }) => {
  await start();
  await page.evaluate(() => remote.show('app/showcase', 'ShowcaseWidgetsPage'));
  const toggle = shown(page).getByRole('switch', { name: 'Dose until this is off' });
  await toggle.click();
  await expect(page.locator('ion-toggle.runs')).toHaveCount(1);
  await toggle.click();
  await expect(page.locator('ion-toggle.runs')).toHaveCount(0);
  await toggle.click();
  await page.evaluate(() => void remote.navigation.push(remote.navigation.top!.page));
  // Before that there is no way back yet.
  await page.waitForFunction(() => remote.navigation.canGoBack);
  await expect(page.locator('ion-toggle.runs')).toHaveCount(0);
  await page.evaluate(() => remote.navigation.back());
  await expect(toggle).not.toBeChecked();
});

const departures: Record<string, (page: Page) => Promise<unknown>> = {
  'the tab is closed': (page) => page.close(),
  'the page is reloaded': (page) => page.reload(),
  'another address is opened': (page) => page.goto('about:blank'),
  'the device is left': (page) => page.evaluate(() => remote.overlays.disconnectFromDevice()),
};

for (const [departure, leave] of Object.entries(departures)) {
  test(`a pump stops when ${departure}`, async ({ page, connect }) => {
    const controller = await connect();
    const lastWrite = async () => (await controller.writes()).at(-1);
    await page.evaluate(() => remote.dose());
    await expect.poll(lastWrite).toEqual({ code: CODES.CODE_MEDRIX4_DOSINGPUMP1_STATE, value: 16 });
    await leave(page);
    await expect.poll(lastWrite).toEqual({ code: CODES.CODE_MEDRIX4_DOSINGPUMP1_DOSESPECIFICAMOUNT, value: 0 });
  });
}
