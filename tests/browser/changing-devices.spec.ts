import type { CDPSession, Page } from '@playwright/test';
import { addDevice, alert, board, choose, list } from './devices';
import type { OwnDevice } from './own-device';
import { expect, shown, test } from './app';

const MODELS = ['medrix4', 'medrix3', 'mini', 'kq8', 'doser'] as const;

declare global {
  var timers: Set<unknown>;
}

/** Keeps account of the page's timers. */
function countTimers(): void {
  globalThis.timers = new Set();
  for (const [set, clear] of [
    ['setTimeout', 'clearTimeout'],
    ['setInterval', 'clearInterval'],
  ] as const) {
    const [start, stop] = [globalThis[set], globalThis[clear]] as [typeof setTimeout, typeof clearTimeout];
    const started = (action: () => void, ...rest: []) => {
      const id = start(
        () => {
          if (set === 'setTimeout') timers.delete(id);
          action();
        },
        ...rest,
      );
      timers.add(id);
      return id;
    };
    const stopped = (id: never) => {
      timers.delete(id);
      stop(id);
    };
    Object.assign(globalThis, { [set]: started, [clear]: stopped });
  }
}

/** What the page holds when all that can be forgotten is forgotten. */
async function held(page: Page, session: CDPSession) {
  await session.send('HeapProfiler.collectGarbage');
  const { metrics } = await session.send('Performance.getMetrics');
  const metric = (name: string) => metrics.find((metric) => metric.name === name)!.value;
  return {
    timers: await page.evaluate(() => timers.size),
    listeners: metric('JSEventListeners'),
    nodes: metric('Nodes'),
  };
}

test('keeps nothing of the devices before, however their connections ended', async ({ page, start, faults }) => {
  test.setTimeout(90_000);
  const links = new Set();
  page.on('websocket', (link) => {
    links.add(link);
    link.on('close', () => links.delete(link));
  });
  await page.addInitScript(countTimers);
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  await start();
  const devices: OwnDevice[] = [];
  for (const model of MODELS) devices.push(await addDevice(page, model));

  const connect = async (device: OwnDevice) => {
    await choose(page, device);
    await expect(board(page)).toBeVisible();
  };
  const disconnect = async () => {
    await shown(page).getByRole('button', { name: 'More' }).click();
    await page.getByRole('button', { name: 'Disconnect' }).click();
  };
  const endings = [
    async (device: OwnDevice) => {
      await connect(device);
      await disconnect();
    },
    async (device: OwnDevice) => {
      await connect(device);
      await device.tell({ closeLinks: true });
      await disconnect();
    },
    async (device: OwnDevice) => {
      await device.tell({ faults: { silent: true } });
      await choose(page, device);
      await alert(page, 'Connecting').getByRole('button', { name: 'Cancel' }).click();
      await device.tell({ faults: { silent: false } });
    },
    async (device: OwnDevice) => {
      await connect(device);
      await device.tell({ faults: { refuseConnections: true }, closeLinks: true });
      await alert(page, 'will be re-established').getByRole('button', { name: 'Disconnect' }).click();
      await device.tell({ faults: { refuseConnections: false } });
    },
  ];
  const change = async (round: number) => {
    await endings[round % endings.length]!(devices[round % devices.length]!);
    await expect(list(page)).toBeVisible();
  };

  /** What is held while the board shows all that it reads. */
  const heldByBoard = async () => {
    await connect(devices[0]!);
    await expect(board(page).getByRole('meter')).toHaveCount(6);
    await expect(board(page).locator('ion-spinner')).toHaveCount(0);
    return held(page, session);
  };

  for (let round = 0; round < devices.length; round++) await change(round);
  const before = await heldByBoard();
  await disconnect();
  const end = Date.now() + 12_000;
  for (let round = 0; Date.now() < end; round++) await change(round);
  const after = await heldByBoard();

  await expect.poll(() => links.size).toBe(1);
  for (const single of ['ion-menu', 'ion-nav > .ion-page']) await expect(page.locator(single)).toHaveCount(1);
  await expect(page.locator('ion-alert, ion-action-sheet, app-waiting')).toHaveCount(0);
  // Some more run while the board just asks for its values.
  await expect.poll(() => page.evaluate(() => timers.size)).toBeLessThan(before.timers + 4);
  expect(after.listeners).toBeLessThan(before.listeners * 1.1);
  expect(after.nodes).toBeLessThan(before.nodes * 1.1);
  // The browser reports each link that a device refused.
  expect(faults.splice(0).filter((fault) => !fault.includes('WebSocket'))).toEqual([]);
});
