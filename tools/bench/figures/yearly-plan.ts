import { threadTimes } from '../thread-times';
import { withConnectedApp } from '../connected-app';

const HOURS = 8760;
/** Long enough for all that follows a tap. */
const REST = 1500;

/** How much a slow phone has to do at a time for a plan with a pH for each hour of a year. */
export const measure = () =>
  withConnectedApp('yearly-plan', async (connected, browser) => {
    const page = await connected();
    const figures: Record<string, string> = {};
    const figure = async (done: string, action: () => Promise<unknown>) => {
      const { longest } = await threadTimes(browser, page, async () => {
        await action();
        // Looking for something on the page would be work for it too.
        await page.waitForTimeout(REST);
      });
      figures[`longest script task while a plan of ${HOURS} hours is ${done}`] = `${longest.toFixed()} ms`;
    };
    const open = () =>
      page.evaluate(() => remote.show('features/dynamic-nominal-value', 'DynamicNominalValueChannelDetailsPage'));
    const press = async (name: string) => {
      const button = await page.getByRole('button', { name }).elementHandle();
      return () => button!.dispatchEvent('click');
    };
    const isTold = (text: string) => page.getByText(text).waitFor();

    await open();
    await isTold('in the device and in use');
    await page.locator('input[type=file]').setInputFiles({ name: 'plan.csv', mimeType: 'text/csv', buffer: plan() });
    await figure('imported', await press('Import the CSV file'));
    await isTold('not yet uploaded');
    await figure('uploaded', await press('Upload file records'));
    await isTold('in the device and in use');
    await figure('opened', open);
    await isTold('in the device and in use');
    await figure('scrolled', async () => {
      await page.mouse.move(195, 500);
      // At the pace of a reader, then as a thumb throws a list.
      for (let step = 0; step < 60; step++) {
        await page.mouse.wheel(0, step < 30 ? 30 : 250);
        await page.waitForTimeout(16);
      }
    });
    return figures;
  });

function plan(): Buffer {
  const lines = Array.from({ length: HOURS }, (_, hour) => {
    const [date, time] = new Date(Date.UTC(2026, 0, 1, hour)).toISOString().split('T') as [string, string];
    return `${date.split('-').reverse().join('.')};${time.slice(0, 5)};7,77`;
  });
  return Buffer.from(['Date;Time;Value', ...lines].join('\r\n'));
}
