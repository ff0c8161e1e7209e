import { Told } from '#local/store/told';
import type { LeaseInvoice } from './billing/next-invoice.ts';

/** Writes an invoice of a lease, at the wish of a user or by itself, and gives its key. The area that keeps invoices tells it. */
export const writesInvoices = new Told<(database: string, invoice: LeaseInvoice, by: string) => string>();
