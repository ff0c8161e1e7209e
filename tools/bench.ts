import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium, type Page } from '@playwright/test';
import { createServer } from '#local/server';
import { benchContacts } from '#tools/bench-contacts';
import { findBrowser } from '#tools/browser';
import { buildIfNeeded, CLIENT } from '#tools/build';

const PASSWORD = 'kavori-bench';
const RUNS = 5;
/** What may load before the sign-in screen can be typed in, and what a usual page may add, in kB. */
const FIRST_SCREEN = 200;
const USUAL_PAGE = 60;

interface Load {
  /** JS and CSS, gzipped, in kB. */
  size: number;
  firstPaint: number;
  usable: number;
}

const SLOW_PHONE = { latency: 50, megabits: 10, processor: 4 };

async function openPage(browser: Browser, phone: boolean): Promise<Page> {
  const context = await browser.newContext({
    viewport: phone ? { width: 390, height: 844 } : { width: 1366, height: 768 },
    serviceWorkers: 'block',
    locale: 'pt-BR',
  });
  const page = await context.newPage();
  if (!phone) return page;
  const tools = await context.newCDPSession(page);
  const speed = SLOW_PHONE.megabits * 125_000;
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: SLOW_PHONE.latency,
    downloadThroughput: speed,
    uploadThroughput: speed,
  });
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOW_PHONE.processor });
  return page;
}

/** Adds up the code that arrives on the page from now on. */
function weigh(page: Page): () => Promise<number> {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (!/\.(js|css)$/.test(new URL(response.url()).pathname)) return;
    sizes.push(
      response.body().then(
        (body) => gzipSync(body, { level: 6 }).length,
        () => 0,
      ),
    );
  });
  return async () => (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}

async function firstScreen(browser: Browser, address: string, phone = false): Promise<Load> {
  const page = await openPage(browser, phone);
  const weight = weigh(page);
  await page.goto(address);
  await page.locator('#login-email').waitFor();
  const usable = await page.evaluate(() => performance.now());
  const size = await weight();
  const firstPaint = await page.evaluate(
    () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0,
  );
  await page.context().close();
  return { size, firstPaint, usable };
}

/** What a page adds once the person is signed in. */
async function homeSize(browser: Browser, address: string): Promise<number> {
  const page = await openPage(browser, false);
  await page.goto(address);
  await page.locator('#login-email').fill('ana@kavori.local');
  await page.locator('#login-password').fill(PASSWORD);
  const weight = weigh(page);
  await page.keyboard.press('Enter');
  await page.locator('home-page h2').waitFor();
  const size = await weight();
  await page.context().close();
  return size;
}

const median = (values: number[]): number => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

await buildIfNeeded();
const folder = mkdtempSync(path.join(tmpdir(), 'kavori-bench-'));
const { app, services } = await createServer({ folder, demoPassword: PASSWORD, client: CLIENT });
await app.listen({ port: 0, host: '127.0.0.1' });
const address = `http://localhost:${(app.server.address() as { port: number }).port}`;
const browser = await chromium.launch(await findBrowser());
const tooLarge: string[] = [];

function check(name: string, size: number, limit: number): void {
  console.log(`${name.padEnd(44)}${size.toFixed(0).padStart(6)} kB of ${limit}`);
  if (size > limit) tooLarge.push(name);
}

try {
  check('code before the sign-in can be typed in', (await firstScreen(browser, address)).size, FIRST_SCREEN);
  check('code that the home page adds', await homeSize(browser, address), USUAL_PAGE);
  if (!process.argv.includes('--sizes')) {
    for (const phone of [false, true]) {
      const loads: Load[] = [];
      for (let run = 0; run < RUNS; run++) loads.push(await firstScreen(browser, address, phone));
      const where = phone ? 'slow phone' : 'this machine';
      console.log(
        `${`first paint, ${where}`.padEnd(44)}${median(loads.map((load) => load.firstPaint))
          .toFixed(0)
          .padStart(6)} ms`,
      );
      console.log(
        `${`sign-in can be typed in, ${where}`.padEnd(44)}${median(loads.map((load) => load.usable))
          .toFixed(0)
          .padStart(6)} ms of ${phone ? 2000 : 400}`,
      );
    }
    await benchContacts(browser, address, PASSWORD, services);
  }
} finally {
  await browser.close();
  await app.close();
  rmSync(folder, { recursive: true, force: true });
}
if (tooLarge.length) {
  console.error(`Too large: ${tooLarge.join(', ')}`);
  process.exitCode = 1;
}
