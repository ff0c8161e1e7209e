import { addDays, type Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Invoice } from '#invoices/invoice';
import { amountDueOn, isOverdue, lastOverdueDate, receivedFor } from '#invoices/invoice-amounts';
import { isOwed } from '#invoices/invoice-choices';
import type { InvoiceStatus } from '#invoices/invoice-enums';
import type { BilledTerms } from '#local/contracts/billed-terms';
import type { FeeTerms, LandlordShare } from '#local/leases/billing/landlord-shares';
import type { StoredBeneficiary } from '#local/leases/lease-records';
import type { Stored } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { openOnce } from '#local/store/open-once';

/** Fields that are stored as the client knows them. */
export const plainFields = [
  'description',
  'start_at',
  'end_at',
  'due_date',
  'paid_at',
  'items',
  'original_value',
  'discount',
  'fine_percent',
  'interest_percent',
  'lease',
  'receipt_method',
  'payment_method',
  'payments',
  'overpaid_value',
  'bank_slip',
  'category',
  'subcategory',
  'bail_invoice',
  'anticipate_invoice',
  'include_in_dimob',
  'nota_fiscal',
  'nota_fiscal_key',
  'send_by_email',
  'send_by_whatsapp',
  'sent_at',
] as const satisfies readonly (keyof Invoice)[];

/** One landlord's share of an invoice. Older invoices have no `percentage` and `fee_discount`. */
export interface InvoiceShare extends Omit<LandlordShare, 'fee_discount'> {
  /** Keys of the landlord's account and contact. */
  account: number;
  contact: number;
  /** The share in the property. */
  percentage?: number;
  fee_discount?: number;
  /** The landlord's part of fine and interest, if the lease passes them on. */
  late?: number;
}

export interface LoweredPayout {
  /** The key of the invoice that was to be paid out. */
  invoice: number;
  account: number;
  value: number;
}

/** What the payouts of an invoice have kept back of a landlord's cost. */
export interface SettledCost {
  account: number;
  /** The key of an expense, or "invoice" and the key of one that has cost the landlord money. */
  cost: string;
  value: number;
}

/** An invoice as it is stored, with the keys of contacts and properties instead of their data. */
export interface StoredInvoice extends Stored, Pick<Invoice, (typeof plainFields)[number]> {
  /** "expired" isn't stored: it follows from the due date. */
  status: Exclude<InvoiceStatus, 'expired'>;
  payer: number | null;
  /** The name when the invoice was created, for searches. */
  payer_name: string;
  /** Set if the payer was replaced. */
  first_payer?: number | null;
  property_id: number | null;
  /** `terms` tells what the invoice bills of the contract. Missing if a user created the invoice for something else. */
  contract: { db_id: number; code: string; terms?: BilledTerms } | null;
  /** The fine and interest that were paid. */
  interest_value: number;
  shares: InvoiceShare[];
  /** The contacts that receive the landlords' money; empty if the landlords themselves do. */
  payees: StoredBeneficiary[];
  guaranteed: boolean;
  /** The landlords may already have been paid for this rent, so its payouts deduct what they owe. */
  deducts_debts?: boolean;
  /** By how much this invoice, which returns rent, has lowered the landlords' payouts from other invoices. */
  lowered_payouts?: LoweredPayout[];
  /** Which costs the payouts of this invoice have settled. Missing in older invoices, and without a payout, as after a reversal. */
  settled_costs?: SettledCost[];
  /** The key of the first invoice of which this one is a copy. */
  copy_of?: number;
  /** How the fee was calculated, to calculate it again if the items change. */
  fee_terms?: FeeTerms;
  /** The user's uid; '' for invoices that were created automatically. */
  created_by: string;
  created_at: string;
}

export const invoiceRecords = openOnce<StoredInvoice>({
  name: 'invoice',
  columns: {
    status: (invoice) => invoice.status,
    due: (invoice) => invoice.due_date,
    paid: (invoice) => invoice.paid_at ?? '',
    payer: (invoice) => invoice.payer ?? 0,
    lease: (invoice) => invoice.lease?.db_id ?? 0,
    contract: (invoice) => invoice.contract?.db_id ?? 0,
    property: (invoice) => invoice.property_id ?? 0,
    copy_of: (invoice) => invoice.copy_of ?? 0,
    value: (invoice) => invoice.original_value,
    received: (invoice) => receivedFor(invoice),
  },
  orders: [
    ['due'],
    ['status', 'due'],
    ['payer', 'due'],
    ['lease', 'due'],
    ['contract', 'due'],
    ['property'],
    ['paid'],
    ['copy_of'],
  ],
  words: (invoice) => [invoice.code, invoice.description, invoice.payer_name],
});

export { isOwed as isOpen };

export const OPEN: StoredInvoice['status'][] = ['pending', 'partially_paid'];
export const STANDING: StoredInvoice['status'][] = ['pending', 'partially_paid', 'paid'];

export const statusOn = (invoice: Pick<StoredInvoice, 'status' | 'due_date'>, today: Day): InvoiceStatus =>
  invoice.status === 'pending' && isOverdue(invoice, today) ? 'expired' : invoice.status;

/**
 * The condition for invoices that have a status today. An overdue invoice that was partially paid matches "expired" and
 * "partially_paid".
 */
export function withStatus(status: string, today: Day): Conditions {
  const last = lastOverdueDate(today);
  if (status === 'expired') return { status: OPEN, due: { to: last } };
  return status === 'pending' ? { status, due: { from: addDays(last, 1) } } : { status };
}

/** True if the payer paid in time for the discount. */
export const earnsDiscount = (invoice: StoredInvoice): boolean =>
  !!invoice.paid_at && amountDueOn(invoice, invoice.paid_at).discount > 0;

/** By how much a landlord still gets less if the payer pays in time. The entries of unpaid invoices don't include that yet. */
export const discountToCome = (
  invoice: Omit<StoredInvoice, 'db_id'>,
  { discount, fee_discount = 0 }: InvoiceShare,
): number =>
  !invoice.paid_at && amountDueOn(invoice, invoice.due_date).discount > 0 ? toCents(discount - fee_discount) : 0;

/** The landlord's income from an invoice, before the agency's fee. */
export const incomeOf = (
  { rent, items, withheld, discount, late = 0 }: Omit<InvoiceShare, 'fee'>,
  inTime = false,
): number => toCents(rent + items + late - withheld - (inTime ? discount : 0));

export const feeOf = ({ fee, fee_discount = 0 }: InvoiceShare, inTime = false): number =>
  toCents(fee - (inTime ? fee_discount : 0));
