/*
 * Measures the wizard that edits a lease, with 5 and with 50 invoice items on that lease. The
 * preparations build on one another: `atLease` opens the menu, `inWizard` goes on to the form and
 * `atItems` to the amounts. Each row starts from the step just before the one it measures, so a
 * change to an early step affects the later ones too.
 */
import type { Page } from '@playwright/test';
import { leaseRecords } from '#local/leases/lease-records';
import { fillLeaseItem } from '#leases/lease-item';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, block, size, time } from './kit/rows.ts';

const CODE = '1';
const FORM = 'lease-value-controls input';
const AMOUNT = 'invoice-item input-value-currency input';

const MENU = 'lease-details record-buttons button';
/** The first entry of the lease's menu. */
const EDIT = '[role=menuitem]';

async function atLease(page: Page): Promise<void> {
  await openAt(page, `leases/${CODE}`, MENU);
  await page.locator(MENU).last().click();
  await page.locator(EDIT).first().waitFor();
}

/**
 * Serves both as the measured work of the size row and as a step of `inWizard`. It needs the menu
 * that `atLease` leaves open.
 */
const edit = (page: Page): Promise<number> => clickUntil(page, EDIT, FORM);

async function inWizard(page: Page): Promise<void> {
  await atLease(page);
  await edit(page);
}

async function atItems(page: Page): Promise<void> {
  await inWizard(page);
  await page.locator('#next-btn').click();
  // Typing adds to what a field contains, so the first amount is emptied before `typeAmount`
  // starts.
  await page.locator(AMOUNT).first().fill('');
}

/** Types an amount and waits for the new total. */
async function typeAmount(page: Page): Promise<void> {
  // The pauses between the keys give the page time to react to single digits, as with a person who
  // types.
  await page.locator(AMOUNT).first().pressSequentially('123456', { delay: 80 });
  await page.locator('next-invoice-box[aria-busy=false]').waitFor();
}

export const bench: Bench = {
  crowd: {
    few: 5,
    many: 50,
    fill(services, database, count) {
      const leases = leaseRecords(services);
      // The values rise with the items: five items run from "Item 1" with 10 to "Item 5" with 14.
      // They take the place of the lease's own items.
      const items = Array.from({ length: count }, (_, i) =>
        fillLeaseItem({ description: `Item ${i + 1}`, value: 10 + i }),
      );
      leases.update(database, leases.byCode(database, CODE)!.db_id, { items });
    },
  },
  rows: [
    size('code that the wizard adds to a lease', edit, { before: atLease }),
    time(
      'the items are fetched and shown',
      (page) => clickUntil(page, '#next-btn', `section:not([hidden]) ${AMOUNT}`),
      {
        before: inWizard,
        limit: A_MOMENT,
      },
    ),
    block("longest block while an item's value is typed", typeAmount, { before: atItems }),
  ],
};
