/*
 * Measures the cash book with 100 and with 50,000 added transactions, along with the sizes of two
 * neighbouring financial pages. `fill` books the transactions backwards from the agency's present
 * day. The rows then reach the book through `inBook`, or through `inQuarter` when scrolling should
 * cover three months.
 */
import type { Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { bookTransaction } from '#local/financial/cash-book';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Bench } from './kit/bench.ts';
import { choosePeriod, clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const ROW = 'data-table .row';
const BOOK = 'financial/transactions';

/** Adds at least three transactions a day, over at most five years. */
function fill(services: Services, database: string, count: number): void {
  // A count of 100 spreads over 34 days. 50,000 hits the cap of 1825 days, which gives about 27 a
  // day.
  const days = Math.min(1825, Math.ceil(count / 3));
  const last = agencyDay();
  services.db.transaction(() => {
    for (let i = 0; i < count; i++) {
      // The remainders vary the entries in a repeatable way. Number 0 is an unpaid income of 50
      // due today, and number 11 an unpaid expense of 61 due eleven days ago.
      bookTransaction(services, database, {
        transaction_type: i % 3 ? 'expense' : 'income',
        value: 50 + (i % 977),
        description: `Lançamento ${i}`,
        contact: { name: `Fornecedor ${i % 300}` },
        tags: [`obra-${i % 20}`],
        due_date: addDays(last, -(i % days)),
        paid: i % 11 > 0,
      });
    }
  });
}

const inBook = (page: Page): Promise<void> => openAt(page, BOOK, ROW);

/**
 * Choosing the period belongs to the preparation, so its request and first drawing stay out of the
 * measured block.
 */
async function inQuarter(page: Page): Promise<void> {
  await inBook(page);
  await choosePeriod(page, 'Últimos três meses', ROW);
}

async function openForm(page: Page): Promise<void> {
  await page.locator(`${ROW} transaction-text`).first().click();
  await page.locator('transaction-parties').waitFor();
}

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: { few: 100, many: 50_000, fill },
  rows: [
    pageSize(BOOK, ROW),
    pageSize('financial/accounts', 'account-item'),
    pageSize('settings/financial-categories', 'financial-categories-page .line'),
    size('code that the form of a transaction adds', openForm, { before: inBook }),
    time('the cash book shows', (page) => clickUntil(page, 'account-item footer button', ROW), {
      // Starts at the accounts instead of `inBook`, because the button to click is there.
      before: (page) => openAt(page, 'financial/accounts', 'account-item'),
      limit: A_MOMENT,
    }),
    time('a transaction opens', (page) => clickUntil(page, `${ROW} transaction-text`, 'transaction-parties'), {
      before: inBook,
      limit: A_MOMENT,
    }),
    block('longest block in scrolling three months', (page) => scrollThrough(page, ROW), { before: inQuarter }),
  ],
};
