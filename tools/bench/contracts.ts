/*
 * Measures the contracts list, its search, a contract and the form for a new one, with 100 and
 * with 10,000 contracts. `fill` copies contracts and makes some of them due, so that the first row
 * can time a request that also creates invoices. The later rows mostly start from `before`, which
 * waits for a standing list.
 */
import type { Page } from '@playwright/test';
import { contractRecords } from '#local/contracts/contract-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough, timed } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'contracts-list [role=row]';
const limit = A_MOMENT;
const before = (page: Page): Promise<void> => openAt(page, 'contracts', ROW);
const firstRows = (page: Page): Promise<number> => followUntil(page, 'contracts', 'list-totals');

async function search(page: Page): Promise<number> {
  await page.locator('list-head').getByRole('button', { name: 'Buscar', exact: true }).click();
  await page.locator('contracts-search-header input').fill('Helena');
  // The clock starts after the search is open and filled in, so it covers the request and the new
  // list alone.
  return timed(async () => {
    // The wait for the response is set up before Enter, or a fast answer could pass unnoticed.
    await Promise.all([page.waitForResponse(/search_text=Helena/), page.keyboard.press('Enter')]);
    await page.locator('list-totals').waitFor();
  });
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 10_000,
    // The invoice of every tenth one is due.
    fill(services, database, count) {
      const contracts = contractRecords(services);
      const monthly = contracts.all(database, { status: 'active' }).find((one) => one.indeterminate);
      // `i` starts at the number of contracts already there. From 8 to 100, the copies 10, 20 and
      // so on to 90 become due, and the others stay like their samples.
      fillUp(contracts, database, count, (i) => (i % 10 ? {} : { ...monthly, next_invoice_generate_in: '2020-01-01' }));
    },
  },
  rows: [
    // Measured once, because only the first request creates invoices.
    { ...time('first rows while invoices are due', firstRows, { limit }), runs: 1 },
    pageSize('contracts', ROW),
    pageSize('contracts/1', 'contract-info', { before }),
    time('first rows and total', firstRows, { limit }),
    time('a search', search, { before, limit }),
    time('a contract opens', (page) => clickUntil(page, ROW, 'contract-info'), { before, limit }),
    time('the form opens', (page) => clickUntil(page, 'add-button button', 'contract-value-controls'), {
      before,
      limit,
    }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before }),
  ],
};
