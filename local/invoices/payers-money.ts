/*
 * Settles what a tenant has paid above the amount due, and undoes this when the payment is
 * reversed. creditOverpaid puts the amount on the lease as a negative item for the next invoice,
 * or books a refund if no such invoice will come. takeCreditBack removes open refunds and the
 * credit, or charges what can't be removed. No ids link these records to each other: both find
 * earlier refunds and credits by their description. Both also rely on `overpaid_value`, so it must
 * still be on the invoice when takeCreditBack runs.
 */
import { sumMoney, toCents } from '#core/money/money';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { contactRecords } from '#local/contacts/contact-records';
import { bookTransaction, removeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { isOpen, type StoredTransaction } from '#local/financial/transaction-records';
import { nextInvoiceOf } from '#local/leases/billing/next-invoice';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { sayFor } from '#local/settings/parameters';
import type { StoredInvoice } from './invoice-records.ts';
import { placeOf } from './invoice-books.ts';
import { receivingAccount } from './invoice-saving.ts';

/**
 * Also serves to find the refund again: refundsOf compares the whole text, so a refund with an
 * edited description no longer counts.
 */
const refundText = (services: Services, database: string, { description }: StoredInvoice): string =>
  `${sayFor(services, database)('Devolução')}: ${description}`;

/** Adds what the payer gets back to the bills that the agency has to pay. */
export function bookRefund(services: Services, database: string, invoice: StoredInvoice, value: number): void {
  // Without a receiving account no refund is booked, and the caller isn't told.
  const debit = receivingAccount(services, database);
  if (debit === null) return;
  const { db_id, payer, lease, due_date, created_by } = invoice;
  const { property_id, property_address } = placeOf(services, database, invoice.property_id);
  const contact = payer ? contactRecords(services).get(database, payer) : undefined;
  const today = agencyDay();
  // The invoice's id and the description have to stay as they are here, as refundsOf looks for
  // both. A due date that has passed becomes today.
  bookTransaction(services, database, {
    transaction_type: 'expense',
    value,
    description: refundText(services, database, invoice),
    contact: contact ? { db_id: String(contact.db_id), type: contact.type, name: contact.name } : null,
    invoice_id: String(db_id),
    lease,
    property_id,
    property_address,
    due_date: due_date < today ? today : due_date,
    debit,
    created_by,
    created_at: new Date().toISOString(),
  });
}

/** The lease whose next invoice the same tenant pays. */
function leaseOfPayer(services: Services, database: string, { lease, payer }: StoredInvoice): StoredLease | undefined {
  // Undefined if the lease has ended, is a vacation rental or has somebody else as its next payer.
  // creditOverpaid then books a refund.
  const stored = lease ? leaseRecords(services).get(database, lease.db_id) : undefined;
  const goesOn = stored?.status === 'active' && stored.lease_type !== 'vacation_rental';
  return goesOn && nextInvoiceOf(services, database, stored)?.payer === payer ? stored : undefined;
}

/**
 * Identifies the credit among the lease's items, so it has to name the invoice and come out the
 * same on each call.
 */
const creditText = (services: Services, database: string, { code, db_id }: StoredInvoice): string =>
  `${sayFor(services, database)('Pago a mais na fatura')} ${code ?? db_id}`;

const refundsOf = (services: Services, database: string, invoice: StoredInvoice): StoredTransaction[] =>
  transactionsOfInvoice(services, database, invoice.db_id).filter(
    ({ description }) => description === refundText(services, database, invoice),
  );

/** The part of the overpaid amount that isn't paid back. */
const owedToPayer = ({ overpaid_value = 0 }: StoredInvoice, refunds: readonly StoredTransaction[]): number =>
  Math.max(sumMoney([overpaid_value, ...refunds.map((refund) => -refund.value)]), 0);

/**
 * Credits what was paid above the amount due to the lease's next invoice. Without one, the agency pays it back. It may have
 * done so before, if the payment was reversed and is entered again.
 */
export function creditOverpaid(services: Services, database: string, invoice: StoredInvoice): void {
  if (!invoice.overpaid_value) return;
  // Refunds count whether paid or open. If 100 was overpaid and 30 has been refunded, 70 is left;
  // if all 100 has been refunded, nothing more happens.
  const value = owedToPayer(invoice, refundsOf(services, database, invoice));
  if (!value) return;
  const lease = leaseOfPayer(services, database, invoice);
  if (!lease) return bookRefund(services, database, invoice, value);
  const description = creditText(services, database, invoice);
  // A credit that is already there for this invoice is merged: -20 and a further 50 become one
  // item of -70. Credits aren't deducted by owedToPayer as refunds are, so a second call without
  // takeCreditBack in between adds the amount again.
  const before = lease.items.find((item) => item.description === description);
  const credit = fillLeaseItem({
    description,
    value: toCents((before?.value ?? 0) - value),
    behavior: 'credit_tenant',
  });
  const others = lease.items.filter((item) => item !== before);
  leaseRecords(services).update(database, lease.db_id, { items: [...others, credit] });
}

/** Takes the credit back if the payment is reversed. If an invoice has already granted it, the next one charges it. */
export function takeCreditBack(services: Services, database: string, invoice: StoredInvoice): void {
  if (!invoice.overpaid_value) return;
  // Read before any are removed, so that money on its way back through a refund isn't also charged
  // to the lease.
  const refunds = refundsOf(services, database, invoice);
  const value = owedToPayer(invoice, refunds);
  // Refunds that are no longer open stay, and reduce the credit if the payment is entered again.
  for (const { db_id } of refunds.filter(isOpen)) removeTransaction(services, database, db_id);
  const lease = value && invoice.lease && leaseRecords(services).get(database, invoice.lease.db_id);
  if (!lease) return;
  const description = creditText(services, database, invoice);
  // This is -1 if an invoice has already used the credit. The value then counts as 0 and the
  // filter below keeps all items.
  const place = lease.items.findIndex((item) => item.description === description);
  // A credit of -100 that is still waiting cancels the 100, and the item just disappears. If it
  // has been granted, the full 100 is left to charge.
  const left = toCents(value + (lease.items[place]?.value ?? 0));
  const items: LeaseItem[] = lease.items.filter((_, i) => i !== place);
  if (left) {
    const undone = `${sayFor(services, database)('Crédito estornado da fatura')} ${invoice.code ?? invoice.db_id}`;
    items.push(fillLeaseItem({ description: undone, value: left, behavior: 'charge_tenant' }));
  }
  // Stored even if nothing is left to charge, as the credit has to go from the list.
  leaseRecords(services).update(database, lease.db_id, { items });
}
