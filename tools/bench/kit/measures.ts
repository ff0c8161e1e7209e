import { gzipSync } from 'node:zlib';
import type { Page, Request } from '@playwright/test';

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** The CPU time of the thread, in microseconds. */
  tdur?: number;
  args: { name?: string };
}

const PATIENCE = 30_000;

/** Opens an address in the running client and waits for an element. */
export async function openAt(page: Page, address: string, shows: string): Promise<void> {
  await page.evaluate((hash) => (location.hash = hash), `#/${address}`);
  await page.locator(shows).first().waitFor();
}

/** Chooses another period above a list and waits for its rows. */
export async function choosePeriod(page: Page, name: string | RegExp, rows: string): Promise<void> {
  await page.locator('transaction-period .title').click();
  await Promise.all([page.waitForResponse(/start_at=/), page.getByRole('option', { name }).click()]);
  await page.locator(rows).first().waitFor();
}

/** Hovers over an element for as long as a user does before a click. */
export async function aimAt(page: Page, target: string): Promise<void> {
  await page.locator(target).first().hover();
  await page.waitForTimeout(300);
}

/** Puts a finger on an element for as long as a short tap takes. The click is still to come. */
export async function press(page: Page, target: string): Promise<void> {
  await page.locator(target).first().dispatchEvent('pointerdown');
  await page.waitForTimeout(60);
}

/** Measures the time from a click until an element is visible. Both are plain CSS selectors. */
export function clickUntil(page: Page, click: string, shows: string): Promise<number> {
  return page.evaluate(
    ({ click, shows, patience }) =>
      new Promise<number>((done, fail) => {
        const start = performance.now();
        document.querySelector<HTMLElement>(click)!.click();
        const look = (): unknown => {
          const waited = performance.now() - start;
          if (document.querySelector(shows)) return done(waited);
          return waited > patience ? fail(new Error(`${shows} never showed.`)) : requestAnimationFrame(look);
        };
        look();
      }),
    { click, shows, patience: PATIENCE },
  );
}

/** Measures the time from following a link until an element is visible. */
export async function followUntil(page: Page, address: string, shows: string): Promise<number> {
  await page.evaluate(
    (href) => document.body.append(Object.assign(document.createElement('a'), { id: 'measured-link', href })),
    `#/${address}`,
  );
  return clickUntil(page, '#measured-link', shows);
}

/**
 * Scrolls the container of the element step by step. The selector is plain CSS, because a locator runs scripts in the
 * page, which would be measured, too.
 */
export async function scrollThrough(page: Page, list: string, stretches = 30, pixels = 2800): Promise<void> {
  for (let stretch = 0; stretch < stretches; stretch++) {
    await page.evaluate(
      ({ list, pixels }) => {
        let holder = document.querySelector(list);
        while (holder && !/auto|scroll/.test(getComputedStyle(holder).overflowY)) holder = holder.parentElement;
        holder!.scrollTop += pixels;
      },
      { list, pixels },
    );
    await page.waitForTimeout(100);
  }
}

/** Measures the longest time for which the page is blocked during `work`. */
export async function longestBlock(page: Page, work: (page: Page) => Promise<unknown>): Promise<number> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel'] });
  let trace: Buffer;
  try {
    await work(page);
  } finally {
    trace = await browser.stopTracing();
  }
  const { traceEvents: events } = JSON.parse(trace.toString()) as { traceEvents: TraceEvent[] };
  const threadOf = ({ pid, tid }: TraceEvent): string => `${pid} ${tid}`;
  const pages = new Set(
    events.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain').map(threadOf),
  );
  const tasks = events.filter((event) => pages.has(threadOf(event)));
  return tasks.reduce((longest, { tdur = 0 }) => Math.max(longest, tdur), 0) / 1000;
}

/** Waits until the page has requested no code for a second. */
export async function codeAtRest(page: Page): Promise<void> {
  let coming = true;
  const seen = (request: Request): unknown => (coming ||= request.url().endsWith('.js'));
  page.on('request', seen);
  while (coming) {
    coming = false;
    await page.waitForTimeout(1000);
  }
  page.off('request', seen);
}

/** Starts to add up the code that the page loads: JS and CSS, gzipped, in kB. */
export function weigh(page: Page): () => Promise<number> {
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

/**
 * Measures the time of `work` in this process, in milliseconds. Prefer `clickUntil` and `followUntil`: after 300 ms,
 * locators check only every half second, so this time can be too long by that much.
 */
export async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
