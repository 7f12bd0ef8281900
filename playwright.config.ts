import { defineConfig } from '@playwright/test';
import { chromiumPath } from './tools/chromium.mjs';

const url = `http://localhost:${process.env.APP_PORT ?? 4300}`;

export default defineConfig({
  testDir: 'tests/browser',
  outputDir: 'out-test',
  fullyParallel: true,
  reporter: 'list',
  use: {
    baseURL: url,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    launchOptions: { executablePath: chromiumPath(), args: ['--disable-background-networking'] },
  },
  webServer: { command: 'tsx simulator/demo.ts --built', url, reuseExistingServer: false },
});
