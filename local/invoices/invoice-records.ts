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

/** What an invoice does to one landlord. Those of earlier times tell neither the percentage nor the lower fee. */
export interface InvoiceShare extends Omit<LandlordShare, 'fee_discount'> {
  /** Keys of the landlord's account and of the contact. */
  account: number;
  contact: number;
  /** Of the property. */
  percentage?: number;
  fee_discount?: number;
  /** Of the fine and the interest that were paid, where the lease passes them on. */
  late?: number;
}

/** Contacts and properties stand here by their keys. */
export interface StoredInvoice extends Stored, Pick<Invoice, (typeof plainFields)[number]> {
  /** An open invoice past its due date is shown as expired; nothing is written for that. */
  status: Exclude<InvoiceStatus, 'expired'>;
  payer: number | null;
  /** As it was when the invoice was written; searches find it by that. */
  payer_name: string;
  property_id: number | null;
  /** With what it bills of the contract's terms; nothing where a user has written it beside those. */
  contract: { db_id: number; code: string; terms?: BilledTerms } | null;
  /** What came in for late payment. */
  interest_value: number;
  shares: InvoiceShare[];
  /** Who gets the landlords' money; nobody where the landlords themselves do. */
  payees: StoredBeneficiary[];
  guaranteed: boolean;
  /** How the landlords' fee came about, which counts again once the items change. */
  fee_terms?: FeeTerms;
  /** The uid of who made it; nobody's for those that were written by themselves. */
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
    value: (invoice) => invoice.original_value,
    received: (invoice) => receivedFor(invoice),
  },
  orders: [['due'], ['status', 'due'], ['payer', 'due'], ['lease', 'due'], ['contract', 'due'], ['property'], ['paid']],
  words: (invoice) => [invoice.code, invoice.description, invoice.payer_name],
});

export { isOwed as isOpen };

/** Neither canceled nor deleted. */
export const OPEN: StoredInvoice['status'][] = ['pending', 'partially_paid'];
export const STANDING: StoredInvoice['status'][] = ['pending', 'partially_paid', 'paid'];

export const statusOn = (invoice: Pick<StoredInvoice, 'status' | 'due_date'>, today: Day): InvoiceStatus =>
  invoice.status === 'pending' && isOverdue(invoice, today) ? 'expired' : invoice.status;

/** Which invoices have a status today. One that was paid in part and is overdue has both. */
export function withStatus(status: string, today: Day): Conditions {
  const last = lastOverdueDate(today);
  if (status === 'expired') return { status: OPEN, due: { to: last } };
  return status === 'pending' ? { status, due: { from: addDays(last, 1) } } : { status };
}

/** The payer was in time for the discount. */
export const earnsDiscount = (invoice: StoredInvoice): boolean =>
  !!invoice.paid_at && amountDueOn(invoice, invoice.paid_at).discount > 0;

/** What the landlord's account calls the rent less the tax that is withheld. */
export const incomeOf = (
  { rent, items, withheld, discount, late = 0 }: Omit<InvoiceShare, 'fee'>,
  inTime = false,
): number => toCents(rent + items + late - withheld - (inTime ? discount : 0));

export const feeOf = ({ fee, fee_discount = 0 }: InvoiceShare, inTime = false): number =>
  toCents(fee - (inTime ? fee_discount : 0));
