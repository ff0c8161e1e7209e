/*
 * Measures the invoices list with 100 and with 10,000 added invoices, and the sizes of two related
 * pages. `fill` adds the invoices backwards from today and settles most of them. The rows open the
 * list, an invoice and the form for a new one, and `inYear` widens the period before the scrolling
 * is measured.
 */
import type { Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { fillInvoiceItem } from '#invoices/invoice';
import { addInvoice } from '#local/invoices/invoice-saving';
import type { Services } from '#local/services';
import type { Bench } from './kit/bench.ts';
import { choosePeriod, clickUntil, followUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const ROW = 'invoice-table .row';

/** Adds at least fifty invoices a month. The older ones are paid. */
function fill(services: Services, database: string, count: number): void {
  // 100 invoices fall on 2 days and 10,000 on 200. The limit of 730 days matters only above 36,000
  // or so.
  const [last, days] = [today('America/Sao_Paulo'), Math.min(730, Math.ceil(count / 50))];
  services.db.transaction(() => {
    for (let i = 0; i < count; i++) {
      // With 100 invoices, number 7 is due yesterday, as 7 % 2 is 1, and has a value of 907.
      const [due_date, value] = [addDays(last, -(i % days)), 900 + (i % 977)];
      const items = [fillInvoiceItem({ description: `Mensalidade ${i}`, value })];
      const { db_id } = addInvoice(services, database, { items, due_date, payer: null, receipt_method: 'money' });
      // A single payment on the due date covers the whole invoice, because its one item has the
      // same value.
      const payments = [{ paid_at: due_date, value, payment_method: 'Dinheiro', transaction_id: '' }];
      // Numbers 0, 7, 14 and so on stay as `addInvoice` left them, and the rest become paid. The
      // update needs the id, so it can only follow the adding.
      if (i % 7) invoiceRecords(services).update(database, db_id, { status: 'paid', paid_at: due_date, payments });
    }
  });
}

const inList = (page: Page): Promise<void> => openAt(page, 'invoices', ROW);

async function inYear(page: Page): Promise<void> {
  await inList(page);
  // The pattern picks the option by a part of its name, in upper or lower case.
  await choosePeriod(page, /ano/i, ROW);
}

async function openForm(page: Page): Promise<void> {
  await page.locator('add-button button').click();
  await page.locator('invoice-items').waitFor();
}

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: { few: 100, many: 10_000, fill },
  rows: [
    pageSize('invoices', ROW),
    pageSize('financial/notas-fiscais', 'notas-fiscais-page item-empty-message'),
    pageSize('federal-income', 'dimob-declaration item-empty-message'),
    size('code that the form of an invoice adds', openForm, { before: inList }),
    time('the invoices show', (page) => followUntil(page, 'invoices', ROW), { limit: A_MOMENT }),
    time('an invoice opens', (page) => clickUntil(page, `${ROW} list-text`, 'invoice-lines .line'), {
      before: inList,
      limit: A_MOMENT,
    }),
    block('longest block in scrolling a year of invoices', (page) => scrollThrough(page, ROW), { before: inYear }),
  ],
};
