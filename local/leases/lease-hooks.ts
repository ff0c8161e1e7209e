import { Hook } from '#local/store/hook';
import type { LeaseInvoice } from './billing/next-invoice.ts';

/** Writes an invoice of a lease, at the wish of a user or by itself, and gives its key. Set by the invoices area. */
export const writesInvoices = new Hook<(database: string, invoice: LeaseInvoice, by: string) => string>();

/** Whether any invoice names a lease, also one that somebody has written beside those that follow from its terms. */
export const hasInvoices = new Hook<(database: string, lease: number) => boolean>();

/** The codes of those among these invoices that are still to be paid. */
export const openInvoices = new Hook<(database: string, ids: readonly string[]) => string[]>();
