/*
 * Measures how soon the product can be used: the code it loads, the first paint, the sign-in, the
 * home page and the start of the services. The functions either prepare a page or return a figure
 * in milliseconds, and the rows at the end pair them with limits. `arrive` serves as both, alone
 * as a measure and as the first step of others.
 */
import type { Page } from '@playwright/test';
import { PASSWORD } from '#e2e/product';
import { createServer } from '#local/server';
import type { Bench, BenchRow } from './kit/bench.ts';
import { clickUntil, timed } from './kit/measures.ts';
import { A_MOMENT, size, time } from './kit/rows.ts';
import { signIn } from './kit/stage.ts';

/**
 * Matches only once the home page holds a heading as well as a shortcut.
 */
const SHORTCUTS = 'home-page:has(h2) menu-shortcuts li';

/** Opens the product and returns the time until the sign-in accepts input. */
async function arrive(page: Page): Promise<number> {
  await page.goto('/');
  await page.locator('#login-email').waitFor();
  // The page's clock starts with its navigation, so the figure includes loading the page and not
  // just the wait above.
  return page.evaluate(() => performance.now());
}

async function firstPaint(page: Page): Promise<number> {
  await arrive(page);
  // The entry doesn't exist before the paint, so the function returns `undefined` and is asked
  // again until there is a time.
  const paint = await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint')[0]?.startTime);
  return (await paint.jsonValue())!;
}

/** Types fast, while the rest of the language file is loading. */
async function typeSignIn(page: Page): Promise<void> {
  // Sixteen characters at 80 ms take about 1.3 seconds. The form stays unsent, because the click
  // on the submit button belongs to the measured part.
  await arrive(page);
  await page.locator('#login-email').pressSequentially('ana@kavori.local', { delay: 80 });
  await page.locator('#login-password').fill(PASSWORD);
}

async function comeBack(page: Page): Promise<number> {
  // "commit" returns once the new document has begun, without waiting for it to load. The wait
  // below therefore can't find the shortcuts of the old page, and the clock has started anew.
  await page.reload({ waitUntil: 'commit' });
  const shown = await page.waitForFunction((shows) => document.querySelector(shows) && performance.now(), SHORTCUTS);
  return (await shown.jsonValue())!;
}

/**
 * Closing the server is part of the measured time.
 */
async function startWithDemo(): Promise<void> {
  const { app } = await createServer({ folder: ':memory:', demoPassword: PASSWORD });
  await app.close();
}

const rows: BenchRow[] = [
  size('code before the sign-in can be typed in', arrive, { limit: 200, untilShown: true }),
  size('code that the home page adds', signIn, { before: arrive, untilShown: true }),
  time('first paint, this machine', firstPaint, { limit: 400 }),
  time('sign-in can be typed in, this machine', arrive, { limit: 400 }),
  time('first paint, slow phone', firstPaint, { limit: 2000, phone: true }),
  time('sign-in can be typed in, slow phone', arrive, { limit: 2000, phone: true }),
  time('home after the sign-in, slow phone', (page) => clickUntil(page, '[type=submit]', SHORTCUTS), {
    before: typeSignIn,
    limit: 2000,
    phone: true,
  }),
  { ...time('the services write the demo and start', () => timed(startWithDemo), { limit: 10 * A_MOMENT }), runs: 1 },
];

/**
 * The rows above get `signedOut`, but `comeBack` goes without it, as it reloads the home page of a
 * signed-in user.
 */
export const bench: Bench = {
  rows: [
    ...rows.map((row) => ({ ...row, signedOut: true })),
    time('home for who is signed in, slow phone', comeBack, { limit: 2000, phone: true }),
  ],
};
