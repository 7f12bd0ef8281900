import { chromium } from '@playwright/test';
import { developmentServer } from '@simulator/development-server';
import { Fleet } from '@simulator/fleet';
import { listen } from '@simulator/servers';
import { finger } from '../../../tests/browser/finger';
import { chromiumPath } from '../../chromium.mjs';
import { build } from '../build';
import { threadTimes } from '../thread-times';

const DRAGS = 10;
/** The time of each frame from now on, in a global variable of the page. */
const RECORD_FRAMES =
  'frames = []; requestAnimationFrame(function next(time) { frames.push(time); requestAnimationFrame(next); }); 0';

/** How a point follows the finger on a slow phone, among 16 curves of 24 points each. */
export async function measure() {
  const server = developmentServer(new Fleet(), [], build('day-chart', '--configuration', 'browser-tests'));
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
    await page.goto(`http://localhost:${await listen(server)}/?ionic:mode=md`);
    await page.waitForFunction(() => 'remote' in globalThis && remote.navigation.top?.page.name === 'devices');
    await page.evaluate(() => remote.show('app/showcase', 'ShowcaseChartsPage'));
    const lamps = page.locator('app-day-chart').nth(4);
    const point = lamps.getByRole('slider').nth(12);
    await point.scrollIntoViewIfNeeded();
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    const hand = await finger(page);

    await page.evaluate(RECORD_FRAMES);
    const recorded = () => page.evaluate<number[]>('frames.splice(0)');
    /** Milliseconds from each frame to the next while the point moves. */
    const drag = async () => {
      const frames: number[] = [];
      for (let count = 0; count < DRAGS; count++) {
        const { x, y, width, height } = (await point.boundingBox())!;
        await hand.press({ x: x + width / 2, y: y + height / 2 });
        await recorded();
        await hand.move(11, 90);
        await hand.move(-11, -90);
        const times = await recorded();
        frames.push(...times.slice(1).map((time, i) => time - times[i]!));
        await hand.lift();
      }
      return frames.sort((one, other) => one - other);
    };
    // Apart from each other: the tracing of the tasks slows the frames down.
    const frames = await drag();
    await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    const { longest } = await threadTimes(browser, page, async () => void (await drag()));
    return {
      'longest script task while a finger moves a point among 16 curves, at a quarter of the speed': `${longest.toFixed()} ms`,
      'of the frames meanwhile 95 % took at most': `${frames[Math.floor(frames.length * 0.95)]!.toFixed()} ms`,
    };
  } finally {
    await browser.close();
    server.close();
  }
}
