import AxeBuilder from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { globSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { useAccount } from './account';
import { expect, redrawn, test } from './app';
import { cutTexts } from './cut-texts';
import { giveOddNames, isOddName, ODD_NAME, PLANTED } from './odd-names';

// Opens every screen that a `pages.ts` names, so that a new one is looked at without being listed here, and leaves
// pictures of it in out-screens. `npm run screens` takes those of a tablet too, and looks for cut texts in all languages.

const folders = globSync('src/**/pages.ts').map((file) => dirname(file).replace('src/', ''));
const onlyPictures = process.env.npm_lifecycle_event === 'screens';
const otherLanguages = globSync('src/app/texts/*.json')
  .map((file) => basename(file, '.json'))
  .filter((language) => language !== 'en');
const sizes = [
  { name: 'phone', width: 390, height: 844 },
  ...(onlyPictures ? [{ name: 'tablet', width: 1024, height: 768 }] : []),
];
/** The narrowest phone with the letters as they come, and twice as large. */
const SMALL = { width: 360, height: 740 };
const LETTERS = [100, 200];
/** Only luminaires have what these show. */
const OF_LUMINAIRES = /^(DebugPwm|EnergyOptions|PowerBalancing|LirraKQ|ChangeLirraKQ)/;
/** Their pages show what an account has. */
const IN_ACCOUNT = ['app/devices', 'features/logbook'];

const eventually = expect.configure({ soft: true });

for (const folder of folders.sort()) {
  test(`screens of ${folder}`, async ({ page, connect, look }) => {
    const name = onlyPictures ? {} : { name: ODD_NAME };
    const device = await connect('medrix4', name);
    if (!onlyPictures) await giveOddNames(page, device);
    if (IN_ACCOUNT.includes(folder)) await useAccount(page, device);
    const toLuminaire = () => connect('kq8', name);
    await forEachScreen(page, folder, toLuminaire, async (screen) => {
      expect.soft(await page.locator(PLANTED).count(), `${screen}: names that became markup`).toBe(0);
      for (const colorScheme of ['light', 'dark'] as const) {
        await page.emulateMedia({ colorScheme });
        for (const { name, ...size } of sizes) {
          await page.setViewportSize(size);
          await picture(page, `${folder}/${screen} ${look} ${colorScheme} ${name}`);
        }
        // Again after a moment: the bell counts on by itself, and its name follows a little later.
        if (!onlyPictures) await eventually.poll(() => unreadable(page), `${screen}, ${colorScheme}`).toEqual([]);
      }
      if (!onlyPictures) await eventually.poll(() => flaws(page), screen).toEqual([]);
      await expectWhole(page, screen);
      await picture(page, `${folder}/${screen} ${look} large letters`);
    });
  });

  for (const locale of onlyPictures ? otherLanguages : [])
    test.describe(locale, () => {
      test.use({ locale });
      test(`screens of ${folder}`, async ({ page, connect }) => {
        const device = await connect();
        if (IN_ACCOUNT.includes(folder)) await useAccount(page, device);
        const toLuminaire = () => connect('kq8');
        await forEachScreen(page, folder, toLuminaire, (screen) => expectWhole(page, `${screen}, ${locale}`));
      });
    });
}

async function forEachScreen(
  page: Page,
  folder: string,
  toLuminaire: () => Promise<unknown>,
  look: (screen: string) => Promise<void>,
): Promise<void> {
  const screens = await page.evaluate((folder) => remote.screens(folder), folder);
  const ofLuminaires = screens.filter((screen) => OF_LUMINAIRES.test(screen));
  test.setTimeout(90_000 + screens.length * 5_000);
  for (const screen of [...screens.filter((screen) => !OF_LUMINAIRES.test(screen)), ...ofLuminaires]) {
    await test.step(screen, async () => {
      if (screen === ofLuminaires[0]) await toLuminaire();
      await page.evaluate(([folder, screen]) => remote.show(folder, screen), [folder, screen] as const);
      if (screen.endsWith('Modal')) await expect(page.locator('ion-modal h1').first()).toBeVisible();
      await redrawn(page);
      // Before a spinner is drawn it has no size, and would pass for a hidden one.
      await expect(page.locator('ion-spinner:not([class*=spinner-])')).toHaveCount(0);
      // Also one that is still on its way in. Devices on the bus take half a second for each value.
      await expect(page.locator('app-waiting')).toHaveCount(0, { timeout: 30_000 });
      await expect(page.locator('ion-spinner').filter({ visible: true })).toHaveCount(0);
      await expect(page.locator('ion-alert')).toHaveCount(0);
      await look(screen);
      await setLetters(page, 100);
    });
  }
}

const picture = (page: Page, name: string) =>
  page.screenshot({ path: `out-screens/${name}.png`, animations: 'disabled' });

const setLetters = (page: Page, percent: number) =>
  page.evaluate((percent) => (document.documentElement.style.fontSize = `${percent}%`), percent);

/** Finds texts that a small phone cuts off. */
async function expectWhole(page: Page, screen: string): Promise<void> {
  for (const percent of LETTERS) {
    await setLetters(page, percent);
    // The browser asks anew how many letters fit into something only when that changes its size from one frame to the next.
    await page.setViewportSize({ ...SMALL, width: SMALL.width + 1 });
    await redrawn(page);
    await page.setViewportSize(SMALL);
    await redrawn(page);
    // What people have named themselves may be shortened. The next step of a wizard may just be on its way in.
    const cut = async () => (await cutTexts(page)).filter((text) => !isOddName(text));
    await eventually.poll(cut, `${screen}, letters at ${percent}%`).toEqual([]);
  }
}

/** Controls without a name, texts without contrast, and the like. */
async function unreadable(page: Page): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().analyze();
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ help, nodes }) => nodes.map(({ target }) => `${help}: ${target.join(' ')}`));
}

/** Keys that no dictionary translates, markup that shows as text, and contents wider than the screen. */
function flaws(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    // The app's own rows are handed keys, which they translate.
    const named = [...document.querySelectorAll('[aria-label], [placeholder], [label]')].filter(
      ({ localName }) => !localName.startsWith('app-'),
    );
    const names = named.flatMap((element) =>
      ['aria-label', 'placeholder', 'label'].map((name) => element.getAttribute(name) ?? ''),
    );
    const keys = [document.body.innerText, ...names].join('\n').match(/\b[A-Z][A-Z_]{2,}(\.[A-Z0-9_]+)+\b/g) ?? [];
    const markup = document.body.innerText.match(/&\w+;|<(br|ul|ol|li|a|p)\b/g) ?? [];
    const wide: string[] = [];
    for (const content of document.querySelectorAll('ion-content')) {
      const { scrollWidth, clientWidth } = await content.getScrollElement();
      if (scrollWidth > clientWidth) wide.push(`content of ${scrollWidth} px on ${clientWidth} px`);
    }
    return [...new Set(keys.map((key) => `not translated: ${key}`)), ...markup, ...wide];
  });
}
