import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findBrowser } from '#tools/browser';

const browser = await findBrowser();
// Every worker process looks for the browser again; now it finds this one at once.
process.env['CHROMIUM'] = browser.executablePath;
Object.assign(process.env, browser.env);

export default defineConfig({
  testDir: '.',
  outputDir: '../test-results',
  fullyParallel: true,
  workers: Math.max(4, Math.min(6, availableParallelism() - 2)),
  retries: process.env['CI'] ? 1 : 0,
  forbidOnly: !!process.env['CI'],
  // Generous, because the gate's machine may have more to do.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    locale: 'pt-BR',
    timezoneId: 'America/Sao_Paulo',
    // A worker answers instead of the services that a walk puts words into the mouth of, as soon as it has started.
    // The walks that go without a connection, or receive push messages, allow it.
    serviceWorkers: 'block',
    launchOptions: browser,
    // Recording doubles the time of a walk; `--trace on` asks for it.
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
