/*
 * Tests the webcam tile and the webcam page against simulated cameras, whose behaviour is set and
 * whose requests are read through /control/cameras. The first test watches how the board asks:
 * when requests are open, which login goes where and how many pictures are held. The second sets
 * up a camera step by step, tries a command, turns the camera by a held button and downloads a
 * snapshot. Most checks compare the log of the cameras with what the page shows.
 */
import type { Page } from '@playwright/test';
import { expect, shown, test } from './app';

// All tests share the simulated cameras.
test.describe.configure({ mode: 'serial' });

interface Cameras {
  /**
   * `login` is there only if the request carried one. The highest `open` of the entries tells the
   * most requests that a camera had at once.
   */
  log: { path: string; login?: string; open: number }[];
  /** How many requests each has open. */
  open: Record<string, number>;
}
const cameras = async ({ request }: Page): Promise<Cameras> => (await request.get('/control/cameras')).json();
const tell = ({ request }: Page, data: object) => request.post('/control/cameras', { data });
/**
 * No request under way at any camera. toEqual compares all keys, so a further camera in the answer
 * has to be added here too.
 */
const nobody = { open: 0, basic: 0, digest: 0, both: 0 };
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('the board asks each camera once at a time and only while it is seen, and keeps no old pictures', async ({
  page,
  connect,
}) => {
  // Wraps the making and releasing of object URLs before the app's scripts run. The highest number
  // held at one time is kept, as a count at the end would miss pictures that piled up and were
  // released later.
  await page.addInitScript(() => {
    // The originals are taken first, or the wrappers would call themselves.
    const [make, release] = [URL.createObjectURL, URL.revokeObjectURL];
    const held = new Set<string>();
    Object.assign(globalThis, { mostHeld: 0 });
    URL.createObjectURL = (blob) => {
      const address = make(blob);
      held.add(address);
      Object.assign(globalThis, { mostHeld: Math.max(held.size, Reflect.get(globalThis, 'mostHeld')) });
      return address;
    };
    URL.revokeObjectURL = (address) => {
      held.delete(address);
      release(address);
    };
  });
  await connect();
  // Slow answers keep a request open long enough for the test to act while it is under way.
  await tell(page, { digest: { delay: 500 } });
  await page.evaluate(async () => {
    await remote.addCameras();
    const { ID } = remote.devices.getDevices()[0]!;
    const tile = { tileName: 'webcam', tilePosition: 0, tileItems: {}, tileSize: [2, 2] as [number, number] };
    remote.devices.updateDeviceTiles(ID, [tile]);
    await remote.show('features/dashboard', 'DashboardPage');
  });
  const picture = (name: string) => shown(page).getByRole('img', { name: `Picture of ${name}` });
  // Pressed while the first picture is on its way.
  await button(page, 'Play: Reef, left').click();
  await expect(picture('Reef, left')).toBeVisible();
  await button(page, 'Pause: Reef, left').click();
  await tell(page, { digest: { delay: 0 } });
  // After a pause the last request may still be open, so the test waits until it has ended and no
  // other has followed.
  await expect.poll(async () => (await cameras(page)).open).toEqual(nobody);

  // The picture that is renewed stays, though the next ones are broken or never come.
  await button(page, 'Play: Reef, left').click();
  await tell(page, { digest: { broken: true } });
  // Waits for at least five requests in all, so that the asking is seen to go on before the camera
  // falls silent.
  await expect.poll(async () => (await cameras(page)).log.length).toBeGreaterThan(4);
  await tell(page, { digest: { silent: true } });
  await expect(shown(page).getByText("The camera doesn't answer")).toBeVisible();
  await expect(picture('Reef, left')).toBeVisible();
  await tell(page, { digest: { silent: false } });

  await button(page, '3 / 4').click();
  await expect(picture('Sump')).toBeVisible();
  // Only the camera in view is asked now: one request is open at basic, and none is left at the
  // one shown before.
  await expect.poll(async () => (await cameras(page)).open).toEqual({ ...nobody, basic: 1 });
  // Leaving the board must end the asking too, though nobody has pressed Pause.
  await page.evaluate(() => remote.show('app/shell', 'AppHelpPage'));
  await expect.poll(async () => (await cameras(page)).open).toEqual(nobody);

  const { log } = await cameras(page);
  expect(Math.max(...log.map(({ open }) => open))).toBe(1);
  // A Basic login carries the password in readable form, so it must not turn up at any path but
  // that of the camera under /basic.
  expect(log.filter(({ path, login }) => login?.startsWith('Basic') && !path.startsWith('/basic'))).toEqual([]);
  // Two leave room for the picture on show and the one that takes its place; a higher number means
  // that old ones were kept.
  expect(await page.evaluate(() => Reflect.get(globalThis, 'mostHeld'))).toBeLessThanOrEqual(2);
});

test('a new camera is set up step by step, turned while a finger holds the button, and takes one snapshot', async ({
  page,
  connect,
}) => {
  await connect();
  await page.evaluate(async () => {
    await remote.beginWithTours();
    await remote.show('features/webcam', 'WebcamPage');
  });
  await button(page, 'Next').click();
  await expect(shown(page).getByText('http://webcamIP/stream.mjpg', { exact: true })).toBeVisible();
  await page.goBack();
  await expect(shown(page).getByText('You have no webcams yet')).toBeVisible();

  await button(page, 'Add').click();
  // The locator is looked up at each use and takes the modal opened last: first the one for
  // setting up, later the one in full size.
  const modal = page.locator('ion-modal').last();
  // Without `exact`, Name would also match User name.
  const fill = (name: string, text: string) => modal.getByLabel(name, { exact: true }).fill(text);
  const next = () => modal.getByRole('button', { name: 'Next' }).click();
  const base = 'http://198.18.255.1/both';
  await fill('Name', 'Reef');
  await next();
  await fill('Address', `${base}/stream.mjpg`);
  await next();
  await modal.locator('ion-select', { hasText: 'Login' }).click();
  await page.getByRole('radio', { name: 'User name and password' }).click({ force: true });
  await fill('User name', 'anna');
  await fill('Password', 'Reef2025');
  await next();
  await modal.getByRole('switch', { name: 'Camera can be controlled' }).click({ force: true });
  for (const [name, command] of [
    ['Left', 'ptz?move=left'],
    ['Snapshot', 'snap.jpg'],
  ] as const) {
    await modal.locator('ion-select', { hasText: 'New command' }).click();
    await page.getByRole('radio', { name }).click({ force: true });
    await modal.locator('app-webcam-actions').getByRole('button', { name: 'Add' }).click();
    // The camera can't be added while the new command has no address, so the button is disabled
    // until the next line fills it in.
    await expect(modal.locator('ion-footer').getByRole('button', { name: 'Add' })).toBeDisabled();
    await fill(name, `${base}/${command}`);
  }
  // Two dialogs follow one another: a question before the command is sent and a report once the
  // camera has taken it.
  await modal.getByRole('button', { name: 'Test: Left' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
  await page.getByText('The camera has taken the command.').waitFor();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  await modal.locator('ion-footer').getByRole('button', { name: 'Add' }).click();
  // Adding the camera in the modal doesn't store it yet; the page has a Save of its own.
  await button(page, 'Save').click();
  await expect(page.getByText('Changes saved')).toBeVisible();

  const count = async (path: string) => (await cameras(page)).log.filter((one) => one.path.startsWith(path)).length;
  await button(page, 'Open in full size: Reef').click();
  await expect(modal.getByRole('img', { name: 'Picture of Reef' })).toBeVisible();
  // Trying the command above has already left a request in the log, so only those after this
  // count.
  const moves = await count('/both/ptz');
  // The delay is the time between press and release, so the button is held for 700 ms.
  await modal.getByRole('button', { name: 'Left' }).click({ delay: 700 });
  // The last one may still be on its way.
  let held = 0;
  // Ends when two looks half a second apart find the same number. The left `held` is read before
  // the right side assigns the new count, so each look compares the former count with the present
  // one. The first look finds 0 against at least 1 and goes on.
  await expect.poll(async () => held === (held = await count('/both/ptz')), { intervals: [500] }).toBe(true);
  expect(held - moves).toBeGreaterThanOrEqual(2);
  await modal.getByRole('button', { name: 'Snapshot' }).click();
  await expect(modal.getByRole('img', { name: 'Picture of Snapshot' })).toBeVisible();
  // The waiting begins before the click, and isn't awaited yet, or a quick download could be
  // missed.
  const download = page.waitForEvent('download');
  await modal.getByRole('button', { name: 'Download snapshot' }).click();
  expect((await download).suggestedFilename()).toMatch(/^snapshot_\d+\.jpg$/);
  // One request served both the picture and the download, and the camera wasn't turned again after
  // the button was let go.
  expect([await count('/both/snap.jpg'), await count('/both/ptz')]).toEqual([1, held]);

  // The way back leads out of the full screen first.
  await modal.getByRole('button', { name: 'Full screen' }).press('Enter');
  await expect(modal.getByRole('heading', { name: 'Snapshot' })).toBeHidden();
  await page.goBack();
  await expect(modal.getByRole('heading', { name: 'Snapshot' })).toBeVisible();
});
