import { defineConfig } from '@playwright/test';
import { chromiumPath } from './tools/chromium.mjs';
import type { AppOptions } from './tests/browser/app';

const url = `http://localhost:${process.env.APP_PORT ?? 4300}`;

export default defineConfig<AppOptions>({
  testDir: 'tests/browser',
  outputDir: 'out-test',
  timeout: 15_000,
  fullyParallel: true,
  reporter: 'list',
  projects: [
    { name: 'ios', use: { look: 'ios' } },
    { name: 'md', use: { look: 'md' } },
  ],
  use: {
    baseURL: url,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    launchOptions: { executablePath: chromiumPath(), args: ['--disable-background-networking'] },
  },
  webServer: { command: 'tsx simulator/demo.ts --built out-app', url, reuseExistingServer: false },
});
