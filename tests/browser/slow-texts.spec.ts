/*
 * Holds back or refuses script files on their way to the browser and checks what the user sees
 * meanwhile. The first test delays the file with the texts and gathers the keys that turn up on
 * the screen; the second aborts the loading of a page and expects a toast, then the page itself
 * once the block is gone. Routes and listeners have to be in place before the loading they concern
 * begins.
 */
import { addDevice, board, choose } from './devices';
import { expect, shown, test } from './app';

test('a screen whose texts take their time shows no keys in their place', async ({ page, connect }) => {
  await page.route('**/*.js', async (route) => {
    const response = await route.fetch();
    // The file is known by a key it contains, so its name doesn't matter.
    const isTexts = (await response.text()).includes('NONE_INSTALLED:');
    if (isTexts) await new Promise((resolve) => setTimeout(resolve, 500));
    await route.fulfill({ response });
  });
  await connect();
  // A handle leaves the set in the page, where the observer goes on filling it until it is read at
  // the end.
  const keys = await page.evaluateHandle(() => {
    const found = new Set<string>();
    // Finds dotted keys in capitals, such as TIMERS.NONE_INSTALLED; a single word in capitals has
    // no dot and doesn't count.
    const look = () =>
      document.body.innerText.match(/\b[A-Z][A-Z_]{2,}(\.[A-Z0-9_]+)+\b/g)?.forEach((key) => found.add(key));
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true, characterData: true });
    return found;
  });
  await page.evaluate(() => remote.show('features/timers', 'TimersPage'));
  await shown(page).getByRole('button', { name: 'Timer 1 Refugium' }).click();
  await expect(shown(page).getByRole('tab', { name: 'Schedule' })).toBeVisible();
  expect(await keys.evaluate((found) => [...found])).toEqual([]);
  // The app may still be loading what it needs later.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a page that the server does not hand over is told of, and opens at the next tap', async ({
  page,
  start,
  faults,
}) => {
  // The waiting begins before the start, as a response that came earlier would be missed.
  const toasts = page.waitForResponse(
    async (file) => file.url().includes('/chunk-') && (await file.text()).includes('[ion-toast]'),
  );
  await start();
  await choose(page, await addDevice(page, 'mini'));
  const openList = () => shown(page).getByRole('button', { name: 'Open list' }).first().click();
  await expect(board(page)).toContainText('°C');
  // What tells of it is loaded a while after the first page.
  await toasts;
  await page.route('**/chunk-*.js', (route) => route.abort());
  await openList();
  await expect(page.locator('ion-toast')).toContainText('could not be loaded');
  await page.unroute('**/chunk-*.js');
  await openList();
  await expect(shown(page)).toContainText('Time zone');
  // Empties the list while checking it, so the provoked failure doesn't stay among the faults.
  expect(faults.splice(0)).toContainEqual(expect.stringContaining('Failed to load'));
});
