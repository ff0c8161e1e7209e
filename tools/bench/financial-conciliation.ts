/*
 * Measures the conciliation of a bank statement with 100 and with 1000 lines. `fill` writes the
 * lines into the usual account and books zero, one or two transactions for each. The rows start at
 * the accounts, open the month, read it to its end and link one line. `markLine` and `readToEnd`
 * both need the month that `inMonth` opens.
 */
import type { Page } from '@playwright/test';
import { addDays, firstOfMonth } from '#core/dates/day';
import { usualAccount } from '#local/financial/account-records';
import { bookTransaction } from '#local/financial/cash-book';
import { addLines } from '#local/financial/conciliation/statement-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, size, time } from './kit/rows.ts';

const OPEN = 'account-item footer button:last-child';
const LINE = 'statement-line';

/** Adds a month of lines. A third has no matching transaction, a third has one, and a third has two. */
function fill(services: Services, database: string, count: number): void {
  const first = firstOfMonth(agencyDay());
  // The remainder by 28 keeps each day inside the month, even in February. Each line has a value
  // of its own, so its transactions fit no other line by amount.
  const lines = Array.from({ length: count }, (_, i) => ({
    key: String(i),
    day: addDays(first, i % 28),
    value: -10 - i,
    description: `PIX ENVIADO ${i}`,
  }));
  addLines(services, database, usualAccount(services, database)!.db_id, lines);
  for (const [i, { day, value }] of lines.entries()) {
    for (let n = 0; n < i % 3; n++)
      bookTransaction(services, database, {
        transaction_type: 'expense',
        value: -value,
        due_date: day,
        description: `Conta ${i}`,
      });
  }
}

const atAccounts = (page: Page): Promise<void> => openAt(page, 'financial/accounts', OPEN);

async function open(page: Page): Promise<void> {
  await page.locator(OPEN).click();
  // Waits for a line that is not linked yet, since `markLine` needs one.
  await page.locator(`${LINE} .join:not(.conciliated)`).first().waitFor();
}

async function inMonth(page: Page): Promise<void> {
  await atAccounts(page);
  await open(page);
}

/** Marks the line, because its save can end before the next frame. */
async function markLine(page: Page): Promise<void> {
  await inMonth(page);
  // The id goes to the whole line, so that the measurement can find its `.join` both before the
  // click and after it.
  await page.evaluate((line) => {
    document.querySelector(`${line} .join:not(.conciliated)`)!.closest(line)!.id = 'measured-line';
  }, LINE);
}

async function readToEnd(page: Page): Promise<void> {
  // The footer tells that the last lines have loaded. Each turn scrolls 1500 pixels and waits 100
  // ms, so a footer that never comes ends in an error after about 30 seconds instead of an endless
  // loop.
  for (let stretch = 0; !(await page.locator('.conciliation-footer').count()); stretch++) {
    if (stretch > 300) throw new Error('The month never ended.');
    await scrollThrough(page, LINE, 1, 1500);
  }
}

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: { few: 100, many: 1000, fill },
  rows: [
    size('code that the conciliation adds', open, { before: atAccounts }),
    time('the month shows', (page) => clickUntil(page, OPEN, LINE), { before: atAccounts, limit: A_MOMENT }),
    block('longest block in reading and matching the whole month', readToEnd, { before: inMonth }),
    time('a link shows', (page) => clickUntil(page, '#measured-line .join', '#measured-line .join.conciliated'), {
      before: markLine,
    }),
  ],
};
