import { type Browser, chromium, type Page } from '@playwright/test';
import { developmentServer } from '@simulator/development-server';
import { Fleet } from '@simulator/fleet';
import { listen } from '@simulator/servers';
import { chromiumPath } from '../chromium.mjs';
import { build } from './build';

/** Lends the app at phone size, connected with the first device of the fleet: each time it is opened with a store of its own. */
export async function withConnectedApp<T>(
  name: string,
  measure: (open: (look?: 'ios' | 'md') => Promise<Page>, browser: Browser, fleet: Fleet) => Promise<T>,
): Promise<T> {
  const fleet = new Fleet();
  await fleet.start();
  const server = developmentServer(fleet, [], build(name, '--configuration', 'browser-tests'));
  const address = `http://localhost:${await listen(server)}/?ionic:animated=false`;
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const open = async (look = 'md') => {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(`${address}&ionic:mode=${look}`);
    await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
    // A page that is on its way in would end the connection.
    await page.waitForSelector('ion-nav > .ion-page:not(.ion-page-invisible, .ion-page-hidden)');
    await page.evaluate((entry) => remote.connect(entry), fleet.info.devices[0]!);
    return page;
  };
  try {
    return await measure(open, browser, fleet);
  } finally {
    await browser.close();
    server.close();
    await fleet.stop();
  }
}
