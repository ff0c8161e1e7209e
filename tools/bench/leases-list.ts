/*
 * Measures the list of leases with crowds of 100 and 10,000: its code, its first rows, its smart
 * lists, a search and the way to a single lease. Rows that start inside the list run `before` or
 * `atSmartLists` ahead of the measurement. `search` does part of its preparation itself and times
 * just the rest.
 */
import type { Page } from '@playwright/test';
import { leaseRecords } from '#local/leases/lease-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough, timed } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'lease-list [role=row]';
const limit = A_MOMENT;
const before = (page: Page): Promise<void> => openAt(page, 'leases', ROW);

async function atSmartLists(page: Page): Promise<void> {
  // The stored filter goes before the list is opened, so that an earlier choice doesn't decide
  // what it shows.
  await page.evaluate(() => localStorage.removeItem('lease_smart_filter'));
  await before(page);
  await clickUntil(page, 'list-head .title', 'smart-list .name');
}

async function search(page: Page): Promise<number> {
  await page.locator('list-head').getByRole('button', { name: 'Buscar', exact: true }).click();
  await page.locator('lease-search-header input').fill('Rua');
  // The clock starts after the field is filled, so the result covers the time from Enter to the
  // totals.
  return timed(async () => {
    // The wait is set up before the key is pressed, as a quick response could otherwise be missed.
    // It also comes before the wait for the totals, which can still be there from the list as it
    // was.
    await Promise.all([page.waitForResponse(/leases\/search/), page.keyboard.press('Enter')]);
    await page.locator('list-totals').waitFor();
  });
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 10_000,
    // The invoice of every tenth one is due.
    fill: (services, database, count) =>
      fillUp(leaseRecords(services), database, count, (i) =>
        i % 10 ? {} : { next_invoice_generate_in: '2020-01-01' },
      ),
  },
  rows: [
    pageSize('leases', ROW),
    pageSize('leases/1', 'lease-info', { before }),
    time('first rows and totals', (page) => followUntil(page, 'leases', 'list-totals'), { limit }),
    time(
      'all leases, and the first of them',
      (page) => clickUntil(page, 'smart-list [role=option]:nth-of-type(3)', 'lease-info'),
      { before: atSmartLists, limit },
    ),
    time('a search', search, { before, limit }),
    time('a lease opens', (page) => clickUntil(page, ROW, 'lease-info'), { before, limit }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before }),
  ],
};
