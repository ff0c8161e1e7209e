import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findBrowser } from '#tools/browser';

export default defineConfig({
  testDir: '.',
  outputDir: '../test-results',
  fullyParallel: true,
  workers: Math.max(4, Math.min(6, availableParallelism() - 2)),
  retries: process.env['CI'] ? 1 : 0,
  forbidOnly: !!process.env['CI'],
  // Long, because the machine may be busy.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    // Requests of a service worker bypass the replies that walks mock. Walks that test offline use or push messages
    // allow it.
    serviceWorkers: 'block',
    launchOptions: await findBrowser(),
    // Tracing doubles the time of a walk. `--trace on` turns it on.
    trace: 'on-first-retry',
  },
  projects: [
    { name: 'desktop', use: { viewport: { width: 1440, height: 900 } }, testIgnore: '*.phone.test.ts' },
    {
      name: 'phone',
      testMatch: '*.phone.test.ts',
      use: {
        viewport: { width: 390, height: 844 },
        isMobile: true,
        hasTouch: true,
        userAgent:
          'Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile Safari/537.36',
      },
    },
  ],
});
