/*
 * Measures the contacts list with 100 and with 10,000 contacts. `fill` brings the agency to either
 * number, and the rows then time the list, a contact that opens, and the longest blocks. Rows that
 * need a standing list go through `before`, which waits for a first row outside the measured time.
 */
import type { Page } from '@playwright/test';
import { contactRecords } from '#local/contacts/contact-records';
import { inventContacts } from '#local/contacts/demo/demo-contacts';
import { DemoBook } from '#local/demo/book';
import type { Bench } from './kit/bench.ts';
import { aimAt, clickUntil, openAt, press, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const ROW = 'contacts-page [role=row]';
const before = (page: Page): Promise<void> => openAt(page, 'contacts', ROW);
const open = (page: Page): Promise<number> => clickUntil(page, `${ROW}[aria-rowindex="4"]`, 'contact-pane note-editor');

async function typeName(page: Page): Promise<void> {
  // The eleven keys take about 0.9 seconds. The pause after them keeps work that follows the last
  // key inside the measurement.
  await page.getByRole('searchbox').pressSequentially('maria silva', { delay: 80 });
  await page.waitForTimeout(500);
}

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: {
    few: 100,
    many: 10_000,
    // Asks for the shortfall alone: with 30 contacts present, a count of 100 invents 70.
    fill: (services, database, count) =>
      inventContacts(
        services,
        database,
        count - contactRecords(services).count(database),
        ['diego-vale'],
        new DemoBook(),
      ),
  },
  rows: [
    pageSize('contacts', ROW),
    time('first rows', (page) => clickUntil(page, '#menu-contacts', ROW), { limit: A_MOMENT }),
    time('a contact opens', open, { before: (page) => before(page).then(() => press(page, ROW)) }),
    time('a contact opens that was aimed at', open, { before: (page) => before(page).then(() => aimAt(page, ROW)) }),
    block('longest block while rows are added', (page) => scrollThrough(page, ROW), { before }),
    block('longest block while somebody searches', typeName, { before }),
  ],
};
