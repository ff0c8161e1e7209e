import { contactRecords } from '#local/contacts/contact-records';
import { bookTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { isOpen } from '#local/financial/transaction-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { sayFor } from '#local/settings/parameters';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { payInvoice, type Payment } from './invoice-payments.ts';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';
import { isFree, placeOf, receivingAccount } from './invoice-saving.ts';
import { lowerPayouts, passOnPaid } from './onlending.ts';

/** Books a payment. When the invoice is fully paid, also books the payouts and issues the nota fiscal. */
export function settleInvoice(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  payment: Payment,
): StoredInvoice {
  return services.db.transaction(() => {
    const after = payInvoice(services, database, invoice, payment);
    if (after.status !== 'paid') return after;
    passOnPaid(services, database, after);
    return issueFor(services, database, after);
  });
}

/**
 * Marks an invoice without an amount to pay as paid, so that it never becomes overdue. If its credits are higher than
 * its charges, the agency owes the payer the difference.
 */
export function settleIfFree(services: Services, database: string, given: StoredInvoice): StoredInvoice {
  if (!isFree(given)) return given;
  if (given.original_value < 0) bookRefund(services, database, given);
  const lowered_payouts = lowerPayouts(services, database, given);
  const invoice = invoiceRecords(services).update(database, given.db_id, { lowered_payouts })!;
  const today = agencyDay();
  return settleInvoice(services, database, invoice, { paid_at: today < invoice.due_date ? today : invoice.due_date });
}

/** Whether an invoice returns only rent, and the bill for it is still to be paid. */
export function isUnpaidRefund(services: Services, database: string, { db_id, items, shares }: StoredInvoice): boolean {
  const bills = transactionsOfInvoice(services, database, db_id);
  return items.length === 1 && shares.some(({ rent }) => rent < 0) && bills.length > 0 && bills.every(isOpen);
}

/** Adds what the payer gets back to the bills that the agency has to pay. */
function bookRefund(services: Services, database: string, invoice: StoredInvoice): void {
  const debit = receivingAccount(services, database);
  if (debit === null) return;
  const { db_id, payer, lease, due_date, description, original_value, created_by, created_at } = invoice;
  const { property_id, property_address } = placeOf(services, database, invoice.property_id);
  const contact = payer ? contactRecords(services).get(database, payer) : undefined;
  bookTransaction(services, database, {
    transaction_type: 'expense',
    value: -original_value,
    description: `${sayFor(services, database)('Devolução')}: ${description}`,
    contact: contact ? { db_id: String(contact.db_id), type: contact.type, name: contact.name } : null,
    invoice_id: String(db_id),
    lease,
    property_id,
    property_address,
    due_date,
    debit,
    created_by,
    created_at,
  });
}
