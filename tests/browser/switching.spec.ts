/*
 * Looks for leaks by taking the app through four devices in three rounds. Each device is given up
 * while silent, taken again when it answers, and has its links closed while the board is open.
 * After a round one websocket, one menu and one page may be left, and the intervals, nodes and
 * listeners of the third round are held against those of the second.
 */
import type { Page } from '@playwright/test';
import type { FleetEntry } from '@simulator/fleet';
import { expect, shown, test } from './app';

/** A Medrix4, a Medrix3, a KQ8 luminaire and a dosing pump of the fleet, by their cloud ids. */
const DEVICES = [123456, 123457, 123460, 123462];

/**
 * The page of that name in front: a page covered by another stays in ion-nav and carries the class
 * ion-page-hidden.
 */
const screen = (page: Page, name: string) => page.locator(`ion-nav > ${name}:not(.ion-page-hidden)`);

/** The links that the page holds open. */
function openLinks(page: Page): Set<unknown> {
  const links = new Set<unknown>();
  // Only links opened from now on are announced, so this has to be called before the app starts.
  // The returned set goes on changing as links open and close.
  page.on('websocket', (link) => {
    links.add(link);
    link.on('close', () => links.delete(link));
  });
  return links;
}

/** What would grow if something were left behind: intervals, elements and listeners. */
async function leftovers(page: Page): Promise<number[]> {
  // A CDP session, and with it this count, exists only in browsers based on Chromium.
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  // Without this, nodes and listeners that are already let go but not yet collected would be
  // counted.
  await session.send('HeapProfiler.collectGarbage');
  const { metrics } = await session.send('Performance.getMetrics');
  await session.detach();
  const intervals = await page.evaluate(() => (globalThis as { intervals?: Set<unknown> }).intervals!.size);
  const count = (name: string) => metrics.find((metric) => metric.name === name)!.value;
  return [intervals, count('Nodes'), count('JSEventListeners')];
}

test('is left with one connection and nothing else after many changes between devices', async ({ page, start }) => {
  test.setTimeout(180_000);
  // An init script runs before the scripts of the page, so no interval of the app escapes the
  // count.
  await page.addInitScript(() => {
    const intervals = new Set<unknown>();
    // The originals are kept under local names; through the global ones the wrappers below would
    // call themselves without end.
    const { setInterval, clearInterval } = globalThis;
    Object.assign(globalThis, {
      intervals,
      setInterval: (...parameters: Parameters<typeof setInterval>) => {
        const id = setInterval(...parameters);
        intervals.add(id);
        return id;
      },
      clearInterval: (id: number) => {
        intervals.delete(id);
        clearInterval(id);
      },
    });
  });
  const links = openLinks(page);
  await start();
  const devices: FleetEntry[] = [];
  for (const cloudId of DEVICES) {
    const device = await (await page.request.post(`/control/${cloudId}/twin`)).json();
    device.name = `My ${device.name}`;
    await page.evaluate((device) => void remote.addDevice(device), device);
    devices.push(device);
  }
  const choose = ({ name }: FleetEntry) => shown(page).getByRole('button', { name }).first().click();
  const disconnect = async () => {
    await shown(page).getByRole('button', { name: 'More' }).click();
    await page.getByRole('button', { name: 'Disconnect' }).click();
    await expect(screen(page, 'app-devices')).toBeVisible();
  };
  const board = screen(page, 'app-dashboard');

  let before: number[] | undefined;
  for (let round = 0; round < 3; round++) {
    for (const device of devices) {
      const tell = (data: object) => page.request.post(`/control/${device.cloudId}`, { data });
      // The user gives up on a device that doesn't answer, and takes it again when it does.
      await tell({ faults: { silent: true } });
      await choose(device);
      await page.locator('ion-alert').getByRole('button', { name: 'Cancel' }).click();
      await expect(screen(page, 'app-devices')).toBeVisible();
      await tell({ faults: { silent: false } });
      await choose(device);
      await expect(board).toBeVisible();
      await tell({ closeLinks: true });
      // The last device stays connected, so that one link and the board are left to count; it is
      // disconnected at the end of the round.
      if (device !== devices.at(-1)) await disconnect();
    }
    // Links close in their own time, so the number is polled rather than read once.
    await expect.poll(() => links.size, { timeout: 20_000 }).toBe(1);
    await expect(page.locator('ion-alert')).toHaveCount(0);
    await expect(page.locator('ion-menu')).toHaveCount(1);
    await expect(page.locator('ion-nav > .ion-page')).toHaveCount(1);
    const now = await leftovers(page);
    // The first round loads what is loaded once.
    if (round === 1) before = now;
    // A tenth and three more are allowed: 1000 nodes may become 1102, but not 1103. The three
    // matter for small counts, where 2 intervals may become 5.
    if (round === 2) now.forEach((count, i) => expect(count).toBeLessThan(before![i]! * 1.1 + 3));
    await disconnect();
  }
});
