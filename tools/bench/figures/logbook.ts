import { type Browser, chromium, type Locator, type Page } from '@playwright/test';
import { developmentServer } from '@simulator/development-server';
import { Fleet } from '@simulator/fleet';
import { listen } from '@simulator/servers';
import { chromiumPath } from '../../chromium.mjs';
import { build } from '../build';
import { longestTask } from '../longest-task';

const SENSORS = ['Temperature 1', 'pH value 1', 'Redox 1'];
/** Seconds between two readings: so a month has as many as half a year of those that come every 15 minutes. */
const SAMPLE_EVERY = 150;
const NOTES = 1000;

/**
 * How long a slow phone takes to show a logbook with 1,000 notes, half a year of three sensors in its chart, and a year of these
 * beside the doses of a pump.
 */
export async function measure() {
  const fleet = new Fleet();
  await fleet.start();
  const { logbook } = fleet.cloud.devices[0]!;
  const now = Math.floor(Date.now() / 1000);
  const notes = Array.from({ length: NOTES }, (_, i) => ({ ID: null, SourceID: 32769, Timestamp: now - i * 2000 }));
  logbook.set(notes.map((note) => ({ ...note, LastModified: now })));
  const server = developmentServer(fleet, [], build('logbook', '--configuration', 'browser-tests'));
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  try {
    const address = `http://localhost:${await listen(server)}`;
    const pump = await drawnWith(openPump, browser, await slowPhone(browser, address, fleet));
    logbook.sampleEvery = SAMPLE_EVERY;
    const page = await slowPhone(browser, address, fleet);
    const { longest, drawn } = await drawnWith(openLogbook, browser, page);
    const span = await shownAfter(
      page.getByRole('button', { name: 'Month', exact: true }),
      '[aria-pressed=true]',
      'Month',
    );
    const list = await opened(page);
    return {
      'from the choice of three sensors to their chart of 52,000 readings, at a quarter of the speed': `${drawn.toFixed()} ms`,
      'to show another span of it': `${span.toFixed()} ms`,
      'longest script task while these readings arrive': `${longest.toFixed()} ms`,
      'the same for a year of a pump beside three sensors, in its chart tab': `${pump.drawn.toFixed()} ms`,
      'longest script task while that year arrives': `${pump.longest.toFixed()} ms`,
      'to open the logbook with 1,000 notes': `${list.toFixed()} ms`,
    };
  } finally {
    await browser.close();
    server.close();
    await fleet.stop();
  }
}

/** The app at a quarter of the speed, with a store of its own, connected and signed in. */
async function slowPhone(browser: Browser, address: string, fleet: Fleet): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${address}/?ionic:mode=md&ionic:animated=false`);
  await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
  // A page that is on its way in would end the connection.
  await page.waitForSelector('ion-nav > .ion-page:not(.ion-page-invisible, .ion-page-hidden)');
  await page.evaluate((entry) => remote.connect(entry), fleet.info.devices[0]!);
  await page.evaluate(() => remote.signIn('anna@example.com', 'Reef2025'));
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  return page;
}

/** Adds the sensors to a chart: the longest script task while their readings arrive, and how long it takes when they are known. */
async function drawnWith(open: (page: Page) => Promise<void>, browser: Browser, page: Page) {
  const isRead = () => page.locator('ion-progress-bar').waitFor({ state: 'detached', timeout: 120_000 });
  const compare = async () => {
    await open(page);
    await isRead();
    return chooseSensors(page);
  };
  const apply = await compare();
  const longest = await longestTask(browser, page, async () => {
    await apply.click();
    await page.locator('.legend', { hasText: 'Max:' }).waitFor();
    await isRead();
  });
  const drawn = await shownAfter(await compare(), '.legend', 'Max:');
  await isRead();
  return { longest, drawn };
}

async function openLogbook(page: Page): Promise<void> {
  await page.evaluate(() => remote.show('features/logbook', 'LogbookTabsPage'));
  await page.locator('[data-tour=tab-chart]').last().click();
}

async function openPump(page: Page): Promise<void> {
  await page.evaluate(() => remote.chartDays(365));
  await page.evaluate(() => remote.show('features/dosing', 'DosingTabsPage'));
  await page.locator('[data-tour=tab-chart]').last().click();
  await page.locator('.legend', { hasText: 'Sum:' }).waitFor();
  await page.getByRole('button', { name: 'Year', exact: true }).click();
}

/** Gives the button that applies the choice. */
async function chooseSensors(page: Page): Promise<Locator> {
  await page.locator('[data-tour=chart-filter]').click();
  const modal = page.locator('ion-modal').last();
  await modal.getByRole('button', { name: /^(Categories|Compare with)/ }).click();
  await modal.getByRole('button', { name: 'Sensors' }).click();
  for (const name of SENSORS) await modal.getByRole('checkbox', { name }).click();
  await modal.getByRole('button', { name: 'Apply' }).click();
  return page.locator('ion-modal').getByRole('button', { name: 'Apply' });
}

/** Milliseconds from a press until an element with this text is painted. */
function shownAfter(button: Locator, selector: string, text: string): Promise<number> {
  return button.evaluate(
    async (button, [selector, text]) => {
      const start = performance.now();
      (button as HTMLElement).click();
      do await new Promise(requestAnimationFrame);
      while (![...document.querySelectorAll(selector!)].some((one) => one.textContent.includes(text!)));
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    [selector, text],
  );
}

/** Milliseconds until the logbook lists its entries. */
async function opened(page: Page): Promise<number> {
  await page.evaluate(() => remote.show('features/general', 'GeneralPage'));
  return page.evaluate(async () => {
    const start = performance.now();
    void remote.show('features/logbook', 'LogbookTabsPage');
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector('event-list button'));
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
}
