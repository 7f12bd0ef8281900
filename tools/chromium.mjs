// Where the Chromium of the browser tests is: CHROMIUM_PATH, one found on PATH, or Playwright's own download.
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from 'playwright-core';

export function chromiumPath() {
  const names = ['chromium', 'chromium-browser', 'google-chrome'];
  const found = (process.env.PATH ?? '').split(delimiter).flatMap((folder) => names.map((name) => join(folder, name)));
  return [process.env.CHROMIUM_PATH, ...found, chromium.executablePath()].find((path) => path && existsSync(path));
}
