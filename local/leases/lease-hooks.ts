import type { Day } from '#core/dates/day';
import type { UserProfile } from '#core/user/user-profile';
import type { InvoiceItem } from '#invoices/invoice';
import { Hook } from '#local/store/hook';
import type { Billed } from '#leases/wizard/terms/after-end';
import type { InvoicePeriod } from './billing/invoice-periods.ts';
import type { LeaseInvoice } from './billing/next-invoice.ts';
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

/** Cancels an invoice. Set by the invoices area. */
export const cancelsInvoice = new Hook<(database: string, id: string, user: UserProfile) => void>();

/** The period of a lease's first canceled invoice after all that stand. Set by the invoices area. */
export const firstCanceled = new Hook<(database: string, lease: number) => InvoicePeriod | undefined>();

/** A bill that the agency pays with an invoice of a lease, and the period of that invoice. */
export interface ManagedBill extends Pick<InvoicePeriod, 'start' | 'end'> {
  lease: number;
  description: string;
}

/** The bills on standing invoices of the given leases. Set by the invoices area. */
export const managedBills = new Hook<(database: string, leases: readonly number[]) => ManagedBill[]>();

/** The standing invoices of a lease. Set by the invoices area. */
export const billedInvoices = new Hook<(database: string, lease: number) => (Billed & { db_id: number })[]>();

export interface StandingInvoice {
  id: string;
  code: string;
  end_at: Day | null;
  isOpen: boolean;
  /** Negative if the tenant got rent back. */
  rent: number;
  items: InvoiceItem[];
  /** It returns only rent and monthly items, and the tenant hasn't got the money yet. */
  isUnpaidRefund: boolean;
}

/**
 * Returns those of the given invoices that are neither canceled nor deleted. A copy for the same period counts as the
 * invoice that it replaces.
 */
export const standingInvoices = new Hook<(database: string, ids: readonly string[]) => StandingInvoice[]>();
