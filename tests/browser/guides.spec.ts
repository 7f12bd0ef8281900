import { type Page } from '@playwright/test';
import { expect, shown, test } from './app';
import { finger } from './finger';

const open = (page: Page) => page.evaluate(() => remote.show('app/showcase', 'ShowcaseWidgetsPage'));
const ended = (page: Page) => shown(page).locator('app-guides-showcase output');

test('a tour explains what is on screen, in a modal too, and ends by the back key or with its page', async ({
  page,
  start,
}) => {
  await start();
  await open(page);
  const bubble = page.getByRole('dialog', { name: /Guided tour|Pictures/ });
  const press = (name: string) => bubble.getByRole('button', { name }).click();
  const begin = () => shown(page).getByRole('button', { name: 'Guided tour' }).click();

  await begin();
  await expect(bubble.getByRole('button', { name: 'Back' })).toHaveCount(0);
  await press('Next');
  await expect(bubble).toContainText('What is explained stays light.');
  // One step has nothing on this screen to explain.
  await press('Next');
  await expect(bubble).toContainText('A finger turns them.');
  await press('Next');
  await expect(page.locator('ion-modal').getByText('Work')).toBeVisible();
  await press('Back');
  await expect(bubble).toContainText('A finger turns them.');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await press('Next');
  await expect(bubble).toContainText('A step can open a modal.');
  await press('Next');
  await expect(bubble).toContainText('After it the tour goes on.');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await press('Done');
  await expect(ended(page)).toHaveText('followed to its end');

  await begin();
  await page.goBack();
  await expect(ended(page)).toHaveText('cancelled');
  await expect(bubble).toHaveCount(0);

  await begin();
  await expect(bubble).toBeVisible();
  await page.evaluate(() => remote.open('showcase'));
  await expect(bubble).toHaveCount(0);
});

test('a modal stays when a tap beside it is all it gets, asks before it goes, and is shut while it works', async ({
  page,
  start,
}) => {
  await page.setViewportSize({ width: 1024, height: 768 });
  await start();
  await open(page);
  await shown(page).getByRole('button', { name: 'Modal that stays' }).click();
  const modal = page.locator('ion-modal');
  const cross = modal.getByRole('button', { name: 'Close' });
  const question = page.getByRole('alertdialog');
  const answer = (text: string) => question.getByRole('button', { name: text }).click();

  await expect(modal).toBeVisible();
  await page.mouse.click(20, 400);
  for (const leave of [() => cross.click(), () => page.goBack(), () => modal.press('Escape')]) {
    await leave();
    await answer('No');
    await expect(question).toHaveCount(0);
    await expect(modal).toBeVisible();
  }

  await modal.getByRole('button', { name: 'Work' }).click();
  await expect(cross).toHaveCount(0);
  await page.goBack();
  await modal.press('Escape');
  await modal.getByRole('button', { name: 'Stop working' }).click();
  await expect(question).toHaveCount(0);

  await cross.click();
  await answer('Yes');
  await expect(ended(page)).toHaveText('closed');

  // What the app closes doesn't ask.
  await shown(page).getByRole('button', { name: 'Modal that stays' }).click();
  await expect(modal).toBeVisible();
  await page.evaluate(() => remote.open('showcase'));
  await expect(modal).toHaveCount(0);
});

test('links in texts lead to web pages and to pages of the app', async ({ page, start }) => {
  await start();
  await open(page);
  await page.context().route('**/help', (route) => route.fulfill({ body: 'Help' }));
  const popup = page.waitForEvent('popup');
  await shown(page).getByRole('link', { name: 'knowledge base' }).click();
  await expect((await popup).locator('body')).toHaveText('Help');
  await shown(page).getByRole('link', { name: 'page' }).click();
  await expect.poll(() => page.evaluate(() => remote.navigation.canGoBack)).toBe(true);
});

test('a finger turns a row of pictures, and those that nobody sees rest', async ({ page, start }) => {
  await start();
  await open(page);
  const row = page.locator('app-picture-row').first();
  const pictures = row.locator('.picture');
  await row.scrollIntoViewIfNeeded();
  await expect(pictures).toHaveText(['1 shown', '2 rests', '3 rests']);
  const { x, y } = (await row.boundingBox())!;
  const hand = await finger(page);
  await hand.press({ x: x + 300, y: y + 50 });
  await hand.move(-250, 10);
  await hand.lift();
  await expect(pictures).toHaveText(['1 rests', '2 shown', '3 rests']);
  await expect(row.getByRole('button', { name: '2 / 3' })).toHaveAttribute('aria-current', 'true');
  // Another page covers it.
  await shown(page).getByRole('link', { name: 'page' }).click();
  await expect(pictures).toHaveText(['1 rests', '2 rests', '3 rests']);
});
