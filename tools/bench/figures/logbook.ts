import type { Browser, ElementHandle, Page } from '@playwright/test';
import { withConnectedApp } from '../connected-app';
import { threadTimes } from '../thread-times';

const SENSORS = ['Temperature 1', 'pH value 1', 'Redox 1'];
/** Seconds between two readings: so a month has as many as half a year of those that come every 15 minutes. */
const SAMPLE_EVERY = 150;
const NOTES = 1000;
/** How the legend tells them once they have come. */
const VALUES = 'Max: \\d';
/** Long enough for all readings to arrive and to be stored. */
const ARRIVAL = 8000;
/** Long enough for a page of settings to be read and built. */
const SETTLED = 3000;

/**
 * How long a slow phone takes to show a logbook with 1,000 notes, half a year of three sensors in its chart, and a year of these
 * beside the doses of a pump.
 */
export const measure = () =>
  withConnectedApp('logbook', async (open, browser, { cloud }) => {
    const { logbook } = cloud.devices[0]!;
    const now = Math.floor(Date.now() / 1000);
    const notes = Array.from({ length: NOTES }, (_, i) => ({ ID: null, SourceID: 32769, Timestamp: now - i * 2000 }));
    logbook.set(notes.map((note) => ({ ...note, LastModified: now })));
    const signedIn = async () => {
      const page = await open();
      await page.evaluate(() => remote.signIn('anna@example.com', 'Reef2025'));
      return page;
    };

    const pump = await drawnWith(openPump, browser, await signedIn());
    logbook.sampleEvery = SAMPLE_EVERY;
    const page = await signedIn();
    const sensors = await drawnWith(openLogbook, browser, page);
    const month = await page.getByRole('button', { name: 'Month', exact: true }).elementHandle();
    const span = await threadTimes(browser, page, () => shownAfter(month!, '[aria-pressed=true]', 'Month'));
    await page.evaluate(() => remote.show('features/general', 'GeneralPage'));
    // That page's own work doesn't count.
    await page.waitForTimeout(SETTLED);
    const list = await threadTimes(browser, page, () => opened(page));
    return {
      'from the choice of three sensors to their chart of 52,000 readings': `${sensors.drawn.toFixed()} ms`,
      'to show another span of it': `${span.all.toFixed()} ms`,
      'longest script task while these readings arrive': `${sensors.longest.toFixed()} ms`,
      'the same for a year of a pump beside three sensors, in its chart tab': `${pump.drawn.toFixed()} ms`,
      'longest script task while that year arrives': `${pump.longest.toFixed()} ms`,
      'to open the logbook with 1,000 notes': `${list.all.toFixed()} ms`,
    };
  });

/** Adds the sensors to a chart: the longest script task while their readings arrive, and how long it takes when they are known. */
async function drawnWith(open: (page: Page) => Promise<void>, browser: Browser, page: Page) {
  const isRead = () => page.locator('ion-progress-bar').waitFor({ state: 'detached', timeout: 120_000 });
  const compare = async () => {
    await open(page);
    // With the chart comes the sign that the names of the sensors are on their way.
    await page.locator('app-logbook-plot').last().waitFor();
    await isRead();
    return chooseSensors(page);
  };
  const apply = await compare();
  const { longest } = await threadTimes(browser, page, async () => {
    await shownAfter(apply, '.legend', VALUES);
    await page.waitForTimeout(ARRIVAL);
  });
  await isRead();
  const again = await compare();
  const { all: drawn } = await threadTimes(browser, page, () => shownAfter(again, '.legend', VALUES));
  await isRead();
  return { longest, drawn };
}

async function openLogbook(page: Page): Promise<void> {
  await page.evaluate(() => remote.show('features/logbook', 'LogbookTabsPage'));
  await page.locator('ion-segment-button', { hasText: 'Chart' }).last().click();
}

async function openPump(page: Page): Promise<void> {
  await page.evaluate(() => remote.chartDays(365));
  await page.evaluate(() => remote.show('features/dosing', 'DosingTabsPage'));
  await page.locator('ion-segment-button', { hasText: 'Chart' }).last().click();
  await page.locator('.legend', { hasText: /Sum: \d/ }).waitFor();
  await page.getByRole('button', { name: 'Year', exact: true }).click();
}

/** Gives the button that applies the choice. */
async function chooseSensors(page: Page): Promise<ElementHandle> {
  await page.locator('[data-tour=chart-filter]').click();
  const modal = page.locator('ion-modal').last();
  await modal.getByRole('button', { name: /^(Categories|Compare with)/ }).click();
  await modal.getByRole('button', { name: 'Sensors' }).click();
  for (const name of SENSORS) await modal.getByRole('checkbox', { name }).click();
  await modal.getByRole('button', { name: 'Apply' }).click();
  await page.locator('ion-modal').nth(1).waitFor({ state: 'detached' });
  return (await page.locator('ion-modal').getByRole('button', { name: 'Apply' }).elementHandle())!;
}

/** Presses a button, and waits until an element with such a text is painted. */
function shownAfter(button: ElementHandle, selector: string, text: string): Promise<void> {
  return button.evaluate(
    async (button, [selector, text]) => {
      (button as HTMLElement).click();
      do await new Promise(requestAnimationFrame);
      while (![...document.querySelectorAll(selector!)].some((one) => new RegExp(text!).test(one.textContent)));
      await new Promise(requestAnimationFrame);
    },
    [selector, text],
  );
}

/** Waits until the logbook lists its entries. */
function opened(page: Page): Promise<void> {
  return page.evaluate(async () => {
    void remote.show('features/logbook', 'LogbookTabsPage');
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector('event-list button'));
    await new Promise(requestAnimationFrame);
  });
}
