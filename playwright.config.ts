import { defineConfig } from '@playwright/test';
import { chromiumPath } from './tools/chromium.mjs';
import { freePort } from './tools/free-port.mjs';
import type { AppOptions } from './tests/browser/app';

// A free port, since the demo may be running beside the tests. The workers inherit it.
process.env.APP_PORT ??= String(await freePort());
const url = `http://localhost:${process.env.APP_PORT}`;

export default defineConfig<AppOptions>({
  testDir: 'tests/browser',
  outputDir: 'out-test',
  // Wide, so that a busy machine doesn't fail them.
  timeout: 60_000,
  expect: { timeout: 15_000 },
  // Where nobody watches, a test that passes at its second attempt is reported as flaky.
  retries: process.env.CI ? 2 : 0,
  fullyParallel: true,
  reporter: 'list',
  projects: [
    { name: 'ios', use: { look: 'ios' } },
    // How the others go doesn't depend on the look.
    { name: 'md', use: { look: 'md' }, testMatch: /(screens|navigation|forms)\.spec/ },
  ],
  use: {
    baseURL: url,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    launchOptions: { executablePath: chromiumPath(), args: ['--disable-background-networking'] },
  },
  webServer: { command: 'tsx simulator/demo.ts --built out-app', url, reuseExistingServer: false },
});
