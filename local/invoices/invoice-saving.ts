import { invoiceAccount } from '#financial/financial-account';
import { sumsOfItems } from '#invoices/invoice';
import { owedOn } from '#invoices/invoice-amounts';
import { contactRecords, taxNumberOf } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { accountsByName, usualAccount } from '#local/financial/account-records';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { agencyParameters } from '#local/settings/parameters';
import { registerSlip } from './bank-slips.ts';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';
import { bookShares } from './invoice-books.ts';

type NewInvoice = Omit<StoredInvoice, keyof Stored>;

/** The fields of a new invoice. Others have defaults, and the sums are calculated from the items. */
export type InvoiceInput = Partial<NewInvoice> & Pick<NewInvoice, 'items' | 'due_date' | 'payer'>;

export const documentOf = (services: Pick<Services, 'db'>, database: string, contact: number | null): string => {
  const known = contact && contactRecords(services).get(database, contact);
  return known ? taxNumberOf(known) : '';
};

/** Stores a new invoice, registers its bank slip, and books the landlords' shares. */
export function addInvoice(
  services: Services,
  database: string,
  draft: InvoiceInput,
  today = agencyDay(),
): StoredInvoice {
  const whole: NewInvoice = {
    status: 'pending',
    description: draft.items[0]?.description ?? '',
    start_at: null,
    end_at: null,
    paid_at: null,
    ...sumsOfItems(draft.items),
    fine_percent: 0,
    interest_percent: 0,
    lease: null,
    contract: null,
    property_id: null,
    payer_name: (draft.payer && contactRecords(services).get(database, draft.payer)?.name) || '',
    receipt_method: 'bank_slip',
    payment_method: '',
    payments: [],
    bank_slip: null,
    category: '',
    subcategory: '',
    bail_invoice: false,
    anticipate_invoice: false,
    include_in_dimob: false,
    nota_fiscal: false,
    nota_fiscal_key: null,
    send_by_email: true,
    send_by_whatsapp: false,
    sent_at: null,
    interest_value: 0,
    shares: [],
    payees: [],
    guaranteed: false,
    created_by: '',
    created_at: new Date().toISOString(),
    ...draft,
  };
  return services.db.transaction(() => {
    const stored = invoiceRecords(services).insert(database, whole);
    const invoice = withSlip(services, database, stored, today);
    bookShares(services, database, invoice);
    return invoice;
  });
}

/** The account for rents and contracts. If no account is active, it is an inactive one. */
export function receivingAccount(services: Pick<Services, 'db'>, database: string): number | null {
  const active = accountsByName(services, database).filter((account) => account.active);
  return (invoiceAccount(active) ?? usualAccount(services, database))?.db_id ?? null;
}

/** True if discounts cover the whole amount. */
export const isFree = (invoice: Pick<StoredInvoice, 'original_value' | 'discount'>): boolean =>
  invoice.original_value <= invoice.discount;

/** Registers a bank slip if the payer pays by one. The bank subtracts the discount itself. */
export function withSlip(
  services: Services,
  database: string,
  invoice: StoredInvoice,
  today = agencyDay(),
  due = invoice.due_date,
): StoredInvoice {
  const { real_estate_data: agency } = agencyParameters(services, database);
  const { code, payer, receipt_method } = invoice;
  const value = owedOn(invoice, due);
  const names = { agency: agency?.trade_mark ?? '', city: agency?.city ?? '' };
  const bank_slip =
    receipt_method === 'bank_slip' && !isFree(invoice) && value > 0
      ? registerSlip({ code, ...names, document: documentOf(services, database, payer), value, due, today })
      : null;
  return invoiceRecords(services).update(database, invoice.db_id, { bank_slip })!;
}

/** Replaces a bank slip that no longer fits. If the invoice is overdue, the new slip is due today. */
export function renewSlip(services: Services, database: string, invoice: StoredInvoice): StoredInvoice {
  const today = agencyDay();
  return withSlip(services, database, invoice, today, invoice.due_date < today ? today : invoice.due_date);
}
