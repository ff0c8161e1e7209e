import type { Day } from '#core/dates/day';
import type { InvoiceItem } from '#invoices/invoice';
import { Hook } from '#local/store/hook';
import type { InvoicePeriod } from './billing/invoice-periods.ts';
import type { LeaseInvoice } from './billing/next-invoice.ts';
import type { StandingInvoice } from './billing/standing-invoice.ts';
import type { StoredLease } from './lease-records.ts';

/** Stores an invoice for a lease and returns its key. `by` is '' for automatic invoices. Set by the invoices area. */
export const writesInvoices = new Hook<(database: string, invoice: LeaseInvoice, by: string) => string>();

/**
 * Whether a lease has any invoice, including those that users wrote by hand. Undefined if none was ever stored; false if
 * users have deleted all.
 */
export const hasInvoices = new Hook<(database: string, lease: number) => boolean | undefined>();

/**
 * Called after the payees of a lease, their accounts, or who sends the payouts have changed. Set by the invoices area.
 */
export const redirectsPayouts = new Hook<(database: string, lease: StoredLease) => void>();

/** Called after the payout terms of a lease have changed. Set by the invoices area. */
export const movesPayouts = new Hook<(database: string, lease: StoredLease, before: StoredLease) => void>();

/**
 * Replaces the items of an open invoice, whose period now ends on the day `end`. Without items, it is canceled. Set by the
 * invoices area.
 */
export const lowersInvoice = new Hook<
  (database: string, id: number, items: InvoiceItem[], end: Day, by: string) => void
>();

/** The invoices of a lease that are neither canceled nor deleted, in the order of their creation. */
export const standingInvoices = new Hook<(database: string, lease: number) => StandingInvoice[]>();

/** A bill that the agency pays with an invoice of a lease, and the period of that invoice. */
export interface ManagedBill extends Pick<InvoicePeriod, 'start' | 'end'> {
  lease: number;
  description: string;
  /** The tenant has paid it for all months of the period. */
  isPaid: boolean;
}

/** The bills on standing invoices of the given leases. Set by the invoices area. */
export const managedBills = new Hook<(database: string, leases: readonly number[]) => ManagedBill[]>();
