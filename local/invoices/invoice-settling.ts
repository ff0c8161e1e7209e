import { isCovered } from '#invoices/invoice-amounts';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { payInvoice, type Payment } from './invoice-payments.ts';
import type { StoredInvoice } from './invoice-records.ts';
import { isFree } from './invoice-saving.ts';
import { lowerPayouts } from './payout-changes.ts';
import { passOnPaid } from './onlending.ts';
import { bookRefund, creditOverpaid } from './payers-money.ts';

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
    creditOverpaid(services, database, after);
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
  if (given.original_value < 0) bookRefund(services, database, given, -given.original_value);
  const invoice = lowerPayouts(services, database, given);
  const today = agencyDay();
  return settleInvoice(services, database, invoice, { paid_at: today < invoice.due_date ? today : invoice.due_date });
}

/** Marks an invoice as paid if its part payments cover it, because a user has lowered it. */
export function settleIfCovered(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  returnsExcess = false,
): StoredInvoice {
  if (!isCovered(invoice)) return invoice;
  const { payments, payment_method } = invoice;
  const paid_at = payments
    .map((payment) => payment.paid_at)
    .sort()
    .at(-1)!;
  return settleInvoice(services, database, invoice, { paid_at, payment_method, value: 0, returnsExcess });
}
