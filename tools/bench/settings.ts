/*
 * Benches the administrator's page and the settings behind it, above all the list of
 * neighborhoods, which is the only one that gets filled. The benches start either from the
 * administrator's page, where a click leads on to a form or list, or directly in the open list of
 * neighborhoods, to search and scroll it.
 */
import type { Page } from '@playwright/test';
import { neighborhoods } from '#local/settings/neighborhoods';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const ITEM = 'page-administrator .items button';
const ROW = 'catalogue-row';
/**
 * `nth-child` counts from 1 and includes siblings of other types, so a card that is added or moved
 * before these shifts the places used below.
 */
const card = (place: number): string => `page-administrator .cards button:nth-child(${place})`;

const openAdministrator = (page: Page): Promise<void> => openAt(page, 'administrator', ITEM);
const openNeighborhoods = (page: Page): Promise<void> => openAt(page, 'settings/neighborhoods', ROW);

/** The time from the last key, including the search's debounce. */
async function search(page: Page): Promise<number> {
  const start = performance.now();
  // `fill` sets the whole text at once, with one input event, so the debounce starts a single
  // time.
  await page.getByRole('searchbox').fill('vila madalena');
  // The locator is resolved anew until the first row has the name, so the old list doesn't end the
  // wait. This needs another name on top before the search, or the time would be close to nothing.
  await page.locator(ROW).first().getByText('Vila Madalena').waitFor();
  return performance.now() - start;
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 5000,
    // The number keeps the names apart while they still contain the searched words: "Vila
    // Madalena" becomes "Vila Madalena 7" for `i` = 7.
    fill: (services, database, count) =>
      fillUp(neighborhoods(services), database, count, (i, { name }) => ({ name: `${name} ${i}` })),
  },
  rows: [
    pageSize('administrator', ITEM),
    pageSize('settings/neighborhoods', ROW),
    pageSize('settings/custom-fields', ROW),
    pageSize('digital-real-estate-settings', 'agreement-field'),
    size("code that the agency's form adds", (page) => clickUntil(page, card(2), 'address-fields'), {
      before: openAdministrator,
    }),
    size('code that the lease defaults add', (page) => clickUntil(page, card(5), 'default-user'), {
      before: openAdministrator,
    }),
    time('the neighborhoods show', (page) => clickUntil(page, ITEM, ROW), {
      before: openAdministrator,
      limit: A_MOMENT,
    }),
    time('one of them is found', search, { before: openNeighborhoods, limit: A_MOMENT }),
    block('longest block while they scroll by', (page) => scrollThrough(page, '#neighborhoods .scroller'), {
      before: openNeighborhoods,
    }),
  ],
};
