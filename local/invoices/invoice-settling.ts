import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { issueFor } from './fiscal/nota-fiscal-records.ts';
import { payInvoice, type Payment } from './invoice-payments.ts';
import type { StoredInvoice } from './invoice-records.ts';
import { isFree } from './invoice-saving.ts';
import { passOnPaid } from './onlending.ts';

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

/** Marks an invoice without an amount to pay as paid, so that it never becomes overdue. */
export function settleIfFree(services: Services, database: string, invoice: StoredInvoice): StoredInvoice {
  if (!isFree(invoice)) return invoice;
  const today = agencyDay();
  return settleInvoice(services, database, invoice, { paid_at: today < invoice.due_date ? today : invoice.due_date });
}
