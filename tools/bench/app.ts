import type { Page } from '@playwright/test';
import type { Bench, Row } from './kit/bench.ts';
import { size, time } from './kit/rows.ts';
import { signIn } from './kit/stage.ts';

/** Opens the product, and tells when its sign-in could be typed in. */
async function arrive(page: Page): Promise<number> {
  await page.goto('/');
  await page.locator('#login-email').waitFor();
  return page.evaluate(() => performance.now());
}

async function firstPaint(page: Page): Promise<number> {
  await arrive(page);
  const paint = await page.waitForFunction(() => performance.getEntriesByName('first-contentful-paint')[0]?.startTime);
  return (await paint.jsonValue())!;
}

const rows: Row[] = [
  size('code before the sign-in can be typed in', arrive, { limit: 200 }),
  size('code that the home page adds', signIn, { before: arrive }),
  time('first paint, this machine', firstPaint, { limit: 400 }),
  time('sign-in can be typed in, this machine', arrive, { limit: 400 }),
  time('first paint, slow phone', firstPaint, { limit: 2000, phone: true }),
  time('sign-in can be typed in, slow phone', arrive, { limit: 2000, phone: true }),
];

export const bench: Bench = { rows: rows.map((row) => ({ ...row, signedOut: true })) };
