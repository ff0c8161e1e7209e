import { refuse } from '#local/refusal';
import { isWithholding } from '#leases/lease-item';
import type { SentLease } from './lease-changes.ts';
import type { StoredLease } from './lease-records.ts';

type Parts = readonly { invoice_id: string | null }[];

const billed = (parts: Parts = []): number => parts.filter((part) => part.invoice_id).length;
const lacksInvoices = (sent: Parts | undefined, stored: Parts): boolean => !!sent && billed(sent) < billed(stored);

/** Whether an invoice was created since the client read the lease. */
function isStale(sent: SentLease, stored: StoredLease): boolean {
  if (!stored.has_invoice) return false;
  const start = sent.next_invoice_start_at;
  return (
    sent.has_invoice === false ||
    (!!start && stored.lease_type !== 'vacation_rental' && start < (stored.next_invoice_start_at ?? '')) ||
    lacksInvoices(
      sent.vacation_rental_receipt_option?.installments,
      stored.vacation_rental_receipt_option.installments,
    ) ||
    lacksInvoices(sent.termination?.installments, stored.termination.installments)
  );
}

/**
 * Removes what an outdated copy says about the next invoice, which would otherwise be billed twice. Other fields are
 * saved.
 */
export function withoutStaleBilling(sent: SentLease, stored: StoredLease): SentLease {
  if (!isStale(sent, stored)) return sent;
  const marked = (sent.items ?? []).filter((item) => item.action && !isWithholding(item));
  const endsOtherwise = !!sent.status && (sent.status === 'canceled') !== (stored.status === 'canceled');
  // The invoice has charged the existing items as they were. The end of the lease would cost another amount.
  if (marked.some(({ action }) => action !== 'POST') || endsOtherwise) refuse(409, 'invoicedMeanwhile');
  const { first_rental_installment, vacation_rental_receipt_option, termination, in_progress } = stored;
  return {
    ...sent,
    first_rental_installment,
    vacation_rental_receipt_option,
    termination,
    in_progress,
    items: [...stored.items, ...marked],
    // The last days of a lease that ends are counted from the last invoice, so they can't be billed twice.
    next_invoice: (sent.status === 'ended' && sent.next_invoice) || '',
    next_invoice_start_at: null,
    next_invoice_end_at: null,
    next_invoice_due_date: null,
    next_invoice_generate_in: null,
  };
}
