import { type Page, expect, test as base } from '@playwright/test';
import type { FleetEntry } from '@simulator/fleet';
import { type Model, type OwnDevice, ownDevice } from './own-device';

export { expect };

export interface AppOptions {
  /** Ionic's look: that of an iPhone or that of Android. */
  look: 'ios' | 'md';
}

interface Fixtures {
  /** Starts the app and connects it with a device like one of the fleet that no other test uses. */
  connect: (model?: Model, changes?: Partial<FleetEntry>) => Promise<OwnDevice>;
  /** Opens the app, which has no devices yet. Without animations, unless they are what a test is about. */
  start: (options?: Record<string, string>) => Promise<void>;
  /** What the browser reported so far that no user should cause: console errors and unhandled rejections. */
  faults: string[];
}

export const test = base.extend<AppOptions & Fixtures>({
  look: ['ios', { option: true }],
  start: async ({ page, look }, use) => {
    await use((options = { animated: 'false' }) => startIn(page, { mode: look, ...options }));
  },
  connect: async ({ page, start }, use) => {
    await use(async (model = 'medrix4', changes) => {
      const { entry, ...device } = await ownDevice(page, model, changes);
      await start();
      await page.evaluate((entry) => remote.connect(entry), entry);
      return { entry, ...device };
    });
  },
  faults: [
    async ({ page }, use) => {
      const faults: string[] = [];
      page.on('pageerror', (error) => faults.push(String(error)));
      page.on('console', (message) => message.type() === 'error' && faults.push(message.text()));
      await use(faults);
      expect(faults).toEqual([]);
    },
    { auto: true },
  ],
});

/** Opens the app, with these settings of Ionic's. */
export async function startIn(page: Page, options: Record<string, string>): Promise<void> {
  await page.goto(
    `/?${Object.entries(options)
      .map(([name, value]) => `ionic:${name}=${value}`)
      .join('&')}`,
  );
  await page.waitForFunction(() => 'remote' in globalThis && (remote.navigation.top?.page.name ?? 'start') !== 'start');
  // A page that is on its way in may still end a connection.
  await page.waitForSelector('ion-nav > .ion-page:not(.ion-page-invisible, .ion-page-hidden)');
}

/** Until the page has drawn what has changed. What draws itself by the room that it has, as a chart, does so a frame later. */
export const redrawn = (page: Page) =>
  page.evaluate(
    () =>
      new Promise((resolve) => {
        requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve)));
      }),
  );

/** The page on top. Those below it stay in the document. */
export const shown = (page: Page) => page.locator('ion-nav > .ion-page:not(.ion-page-hidden)').last();
