/*
 * Benches the site's layout page, its list of pages and its settings. Only the list of pages grows
 * with the crowd, and the scrolling bench starts from it, while the bench of a section's settings
 * starts from the layout.
 */
import type { Page } from '@playwright/test';
import { siteContents } from '#local/site/site-contents';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const SECTION = 'card-section .open';
const ROW = 'site-contents list-text';
const openHome = (page: Page): Promise<void> => openAt(page, 'site/layout', SECTION);
const openPages = (page: Page): Promise<void> => openAt(page, 'site/pages', ROW);

export const bench: Bench = {
  crowd: {
    few: 20,
    many: 500,
    // The number at the end makes the addresses differ: a `url` of "/sobre" becomes "/sobre-3" for
    // `i` = 3.
    fill: (services, database, count) =>
      fillUp(siteContents(services), database, count, (i, { url }) => ({ url: `${url}-${i}` })),
  },
  rows: [
    pageSize('site/layout', SECTION),
    pageSize('site/pages', ROW),
    pageSize('settings/site', 'site-custom-code'),
    time("a section's settings show", (page) => clickUntil(page, SECTION, 'section-fields input'), {
      before: openHome,
      limit: A_MOMENT,
    }),
    block('longest block while the pages scroll by', (page) => scrollThrough(page, 'site-contents .scroller'), {
      before: openPages,
    }),
  ],
};
