/*
 * Measures a network's feed with crowds of 50 and 500 posts: its first photos, the code of its
 * comments and a scroll to its end. `fill` and `toTheEnd` depend on each other, because the text
 * of the oldest post marks the end of the feed. `inNetworks` leads to the list of networks, and
 * `inFeed` from there into the feed.
 */
import type { Page } from '@playwright/test';
import { EVERYBODY, networkRecords } from '#local/networks/network-records';
import { postRecords } from '#local/networks/post-records';
import type { Services } from '#local/services';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, size, time } from './kit/rows.ts';

const NETWORK = 'network-list .row:nth-child(2) network-item';
const POST = 'post-content';
const FIRST_PHOTOS = 'feed [aria-rowindex="1"] post-property-photos';
const OLDEST = 'Bem-vinda, Vale Grande';

/** Adds posts of all types between the demo's latest and oldest ones. */
function fill(services: Services, _database: string, count: number): void {
  // Posts belong to the network's own database, not to the one that the bench passes.
  const { database } = networkRecords(services).get(EVERYBODY, 1)!;
  // The copies lose the text of the oldest post, or `toTheEnd` would stop at the first copy of it.
  // Their dates start 50 days ago and go back an hour per post: number 48 is 52 days old.
  fillUp(postRecords(services), database, count, (i, { content }) => ({
    content: content.replace(OLDEST, 'Olá'),
    created_at: new Date(Date.now() - (50 * 24 + i) * 3_600_000).toISOString(),
  }));
}

const inNetworks = (page: Page): Promise<void> => openAt(page, 'networks', NETWORK);

async function inFeed(page: Page): Promise<void> {
  await inNetworks(page);
  await page.locator(NETWORK).click();
  await page.locator(POST, { hasText: 'Entrou ontem' }).first().waitFor();
}

async function toTheEnd(page: Page): Promise<void> {
  const asked: string[] = [];
  // Collects the requests from here on, so those for opening the feed don't count.
  page.on('request', (request) => request.url().includes('/v1/') && asked.push(request.url()));
  // Scrolls one stretch at a time until the oldest post is in the page. The bound turns a feed
  // that stops loading into an error instead of an endless loop.
  for (let stretch = 0; !(await page.locator(POST, { hasText: OLDEST }).count()); stretch++) {
    if (stretch > 400) throw new Error('The feed never came to its end.');
    await scrollThrough(page, POST, 1);
  }
  // A feed that asks for the same pages repeatedly would still reach its end, so the number of
  // requests is checked as well.
  if (asked.length > 40) throw new Error(`The feed has made ${asked.length} requests, more than it has pages.`);
}

async function showComments(page: Page): Promise<void> {
  await page.locator(`${POST} .comments`).first().click();
  await page.locator('post-comments').waitFor();
}

export const bench: Bench = {
  crowd: { few: 50, many: 500, fill },
  rows: [
    size('code that the comments add to a feed', showComments, { before: inFeed }),
    time("a network's feed shows", (page) => clickUntil(page, NETWORK, FIRST_PHOTOS), {
      before: inNetworks,
      limit: A_MOMENT,
    }),
    block('longest block while a feed is scrolled to its end', toTheEnd, { before: inFeed }),
  ],
};
