import { readDay } from '#core/dates/day';
import { bookTransaction, removeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { type StoredTransaction, transactionRecords } from '#local/financial/transaction-records';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { categoryFor } from './category-for.ts';
import type { StoredInvoice } from './invoice-records.ts';
import { isManaged } from '#leases/item-kinds';
import { receivingAccount } from './invoice-saving.ts';
import { placeOf } from './invoice-books.ts';

/**
 * Adds expenses to the cash book for the bills that the agency pays with the tenant's money. Leaves out those that it
 * has already paid.
 */
export function bookManagedBills(services: Services, database: string, invoice: StoredInvoice): void {
  const debit = receivingAccount(services, database);
  // Agencies without an account can bill rents too.
  if (debit === null) return;
  const place = placeOf(services, database, invoice.property_id);
  const chosen = agencyParameters(services, database).rental?.categories?.['managed_expenses'];
  const named = categoryFor(
    services,
    database,
    'expense',
    'Administração de terceiros',
    'Despesas administradas',
    chosen,
  );
  const paid = new Set(paidBills(services, database, invoice, invoice.items).values());
  for (const item of invoice.items) {
    const { value, description, contact, bar_code, autopay_on_due_date } = item;
    if (!isManaged(item) || value <= 0 || paid.has(item)) continue;
    const { property_id, property_address } = place;
    bookTransaction(services, database, {
      transaction_type: 'expense',
      value,
      description,
      ...named,
      property_id,
      property_address,
      lease: invoice.lease,
      invoice_id: String(invoice.db_id),
      contact: contact ?? null,
      payment_method: bar_code ? 'Boleto' : '',
      ...(autopay_on_due_date && bar_code && { bar_code }),
      due_date: readDay(item.due_date) ?? invoice.due_date,
      debit,
      created_by: invoice.created_by,
      created_at: invoice.created_at,
    });
  }
}

const openBills = (services: Services, database: string, { db_id }: StoredInvoice): StoredTransaction[] =>
  transactionsOfInvoice(services, database, db_id).filter(
    (bill) => bill.transaction_type === 'expense' && !bill.paid && !bill.landlord,
  );

export function dropBills(services: Services, database: string, invoice: StoredInvoice): void {
  for (const bill of openBills(services, database, invoice)) removeTransaction(services, database, bill.db_id);
}

/** The places of the items whose bills the agency has paid. */
export const placesOfPaidBills = (
  services: Pick<Services, 'db'>,
  database: string,
  invoice: StoredInvoice,
): number[] =>
  invoice.items.some(isManaged)
    ? [...paidBills(services, database, invoice, invoice.items).values()].map((item) => invoice.items.indexOf(item))
    : [];

/** The bills of an invoice that the agency has paid, each with the item that charges it. */
export function paidBills(
  services: Pick<Services, 'db'>,
  database: string,
  { db_id }: StoredInvoice,
  items: StoredInvoice['items'],
): Map<StoredTransaction, StoredInvoice['items'][number]> {
  const open = items.filter(isManaged);
  const paid = transactionsOfInvoice(services, database, db_id).filter(
    (bill) => bill.transaction_type === 'expense' && bill.paid && !bill.landlord,
  );
  return new Map(
    paid.flatMap((bill) => {
      const alike = open.filter((item) => item.description === bill.description);
      const item = alike.find(({ value }) => value === bill.value) ?? alike[0];
      return item ? [[bill, open.splice(open.indexOf(item), 1)[0]!]] : [];
    }),
  );
}

/** Moves the bills that were paid for one invoice to another that charges them instead. Returns whether there are any. */
export function movePaidBills(services: Services, database: string, from: StoredInvoice, to: StoredInvoice): boolean {
  const settled = new Set(paidBills(services, database, to, to.items).values());
  const open = to.items.filter((item) => !settled.has(item));
  const bills = [...paidBills(services, database, from, open).keys()];
  for (const { db_id } of bills) transactionRecords(services).update(database, db_id, { invoice_id: String(to.db_id) });
  return bills.length > 0;
}
