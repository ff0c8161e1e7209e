/*
 * Measures the landlords' accounts with 100 and with 2000 of them. `fill` needs contacts before it
 * can open accounts, and accounts before it can book rents. The rows time the list and one
 * account, weigh the entry form's code, and scroll the list, with `inList` and `inAccount` as
 * starting points.
 */
import type { Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { contactRecords } from '#local/contacts/contact-records';
import { bookLandlordEntry, landlordAccountOf } from '#local/financial/landlords/landlord-book';
import { landlordAccounts } from '#local/financial/landlords/landlord-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, followUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const PAGE = 'financial/landlords';
const ROW = 'landlord-account-list-item list-text';
const ENTRY = 'landlord-transaction-item list-text';

/** Adds landlords with a year of rents. */
function fill(services: Services, database: string, count: number): void {
  const contacts = contactRecords(services);
  services.db.transaction(() => {
    fillUp(contacts, database, count);
    // The accounts are counted again for each contact, so none is opened once there are `count`,
    // although the loop runs on to the last contact.
    for (const contact of contacts.column(database, 'name').keys())
      if (landlordAccounts(services).count(database) < count) landlordAccountOf(services, database, contact);
    // Covers accounts that were there before as well. With 2000 accounts this books 24,000
    // entries.
    for (const { db_id } of landlordAccounts(services).all(database)) {
      for (let month = 0; month < 12; month++) {
        // Goes back in steps of 30 days, from today to 330 days ago, not by calendar months.
        const paid_at = addDays(agencyDay(), -30 * month);
        // The id makes the rents differ between accounts: account 7 gets 907 each time.
        bookLandlordEntry(services, database, db_id, { transaction_type: 'invoice', value: 900 + db_id, paid_at });
      }
    }
  });
}

const inList = (page: Page): Promise<void> => openAt(page, PAGE, ROW);

async function inAccount(page: Page): Promise<void> {
  await inList(page);
  // Serves as a plain step here, so the time it returns is dropped.
  await clickUntil(page, ROW, ENTRY);
}

/**
 * The form is reached through the menu of an open account, so `inAccount` has to run first.
 */
async function openForm(page: Page): Promise<void> {
  await page.locator('landlord-account-details-header').getByRole('button', { name: 'Ações' }).click();
  await page.getByRole('menuitem', { name: 'Repassar' }).click();
  await page.locator('onlending-payee').waitFor();
}

export const bench: Bench = {
  crowd: { few: 100, many: 2000, fill },
  rows: [
    pageSize(PAGE, ROW),
    size("code that the form of a landlord's entry adds", openForm, { before: inAccount }),
    time('the landlords show', (page) => followUntil(page, PAGE, ROW), { limit: A_MOMENT }),
    time("a landlord's account opens", (page) => clickUntil(page, ROW, ENTRY), { before: inList, limit: A_MOMENT }),
    block('longest block in scrolling the landlords', (page) => scrollThrough(page, ROW), { before: inList }),
  ],
};
