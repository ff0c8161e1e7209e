/*
 * Benches the reports page against a database filled with deals and expenses. `before` goes to the
 * list of reports and tags one button, `open` clicks the tagged button until table rows appear,
 * and `inside` chains both for benches that start within an open report. The tag is the only thing
 * that `open` goes by, so it can't run without `before`.
 */
import type { Page } from '@playwright/test';
import { dealRecords } from '#local/deals/deal-records';
import { bookTransaction } from '#local/financial/cash-book';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const ROW = 'report-view-page data-table .row';
const OPEN = '[data-bench]';

/**
 * Fills both sources that the two benched reports draw on: deals, with 200 more than `count`, and
 * expenses, exactly `count` of them. With a count of 100 that asks for 300 deals, numbered from
 * 1000.
 */
function fill(services: Services, database: string, count: number): void {
  const created_at = new Date().toISOString();
  fillUp(dealRecords(services), database, count + 200, (i) => ({
    number: 1000 + i,
    favorite: 0,
    links: [],
    created_at,
  }));
  // One day for all expenses, read once, so that a run across midnight doesn't split them over two
  // days.
  const due_date = agencyDay();
  for (let i = 0; i < count; i++)
    bookTransaction(services, database, {
      transaction_type: 'expense',
      value: 10 + i,
      due_date,
      description: `Conta ${i}`,
    });
}

/** Opens the list and marks the report for the click. */
const before =
  (title: string) =>
  async (page: Page): Promise<void> => {
    await openAt(page, 'reports', 'button.report');
    // `evaluate` works on exactly one element and fails if several buttons contain the title, so a
    // title must not be part of another one.
    await page.locator('button.report', { hasText: title }).evaluate((row) => row.setAttribute('data-bench', ''));
  };
const open = (page: Page): Promise<number> => clickUntil(page, OPEN, ROW);
const inside =
  (title: string) =>
  async (page: Page): Promise<void> => {
    await before(title)(page);
    await open(page);
  };

/** Measures the layout for printing, and checks that it has all rows. */
async function print(page: Page): Promise<number> {
  // Everything happens in one synchronous callback in the browser, so neither the trip between
  // Node and the page nor another task of the page gets into the measured time. `dispatchEvent`
  // returns only after the listeners have run, which is why the clock can stop right behind it.
  // The rows are counted before `afterprint`, when the page may go back to its usual layout.
  const { took, rows, count } = await page.evaluate(() => {
    const start = performance.now();
    dispatchEvent(new Event('beforeprint'));
    const took = performance.now() - start;
    const rows = document.querySelectorAll('data-table tbody tr:has(td)').length;
    const count = Number(document.querySelector('report-view-page [role=grid]')!.ariaRowCount) - 1;
    dispatchEvent(new Event('afterprint'));
    return { took, rows, count };
  });
  // `count` is the grid's `aria-rowcount` less one: 301 there means that 300 rows with cells must
  // be in the table's body.
  if (rows < count) throw new Error(`Only ${rows} of ${count} rows would be printed.`);
  return took;
}

/**
 * The two titles give three rows each: opening, scrolling and printing. The printing row spreads
 * the result of `time` first, so its own `runs` wins.
 */
export const bench: Bench = {
  crowd: { few: 100, many: 10_000, fill },
  rows: [
    pageSize('reports', 'button.report'),
    size('code that a report adds', open, { before: before('Negócios novos') }),
    size('code that the wizard adds', (page) => clickUntil(page, 'add-button button', 'report-wizard-step1'), {
      before: before('Negócios novos'),
    }),
    ...['Negócios novos', 'Despesas por categoria'].flatMap((title) => [
      time(`"${title}" shows`, open, { before: before(title), limit: A_MOMENT }),
      block(`longest block in scrolling "${title}"`, (page) => scrollThrough(page, ROW), { before: inside(title) }),
      {
        ...time(`"${title}" is laid out whole for paper`, print, { before: inside(title), limit: 5 * A_MOMENT }),
        runs: 1,
      },
    ]),
  ],
};
