import type { Day } from '#core/dates/day';
import type { InvoiceItem } from '#invoices/invoice';
import { partAfter, valueUntil } from './coverage.ts';

/** An invoice of a lease that is neither canceled nor deleted. */
export interface StandingInvoice {
  id: number;
  code: string;
  due_date: Day;
  /** Something is still to be paid, so the invoice can be lowered. */
  isOpen: boolean;
  /** Without items, an invoice with payments is lowered to 0.00 and keeps its fee. Others are canceled. */
  hasPayments: boolean;
  /** The tenant hasn't got the returned money yet, so the invoice can be canceled. */
  isOpenRefund: boolean;
  /** Without a discount that the tenant has missed. */
  items: InvoiceItem[];
  /** The items whose bills the agency has already paid. */
  paid_bills: readonly InvoiceItem[];
  /** The agency's fee, and the taxes that the tenant withholds, if the invoice had these items. */
  recount: (items: InvoiceItem[]) => Recounted;
}

/** An invoice, and what it still charges. */
export interface ChangedInvoice {
  invoice: StandingInvoice;
  items: InvoiceItem[];
}

export interface Recounted {
  fee: number;
  taxes: InvoiceItem[];
}

/** What an invoice charges for the days after `last`. */
export const linesAfter = ({ items }: StandingInvoice, last: Day): InvoiceItem[] =>
  items.flatMap((line) => partAfter(line, last));

/** What an invoice charges for the days until `last`, and for debts. */
export const linesUntil = ({ items }: StandingInvoice, last: Day): InvoiceItem[] =>
  items.flatMap((line) => {
    const value = valueUntil(line, last);
    return value ? { ...line, value } : [];
  });
