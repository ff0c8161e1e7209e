/*
 * Turns what a client sends into the fields that may be saved for an invoice, or refuses the
 * request with an error code. With an earlier invoice, missing dates, items, payer and description
 * fall back to its values, and the links to lease, contract and property are left out. For a new
 * invoice those links are built from the stored records, and the contract may also carry the terms
 * that the invoice bills.
 */
import { readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { fillInvoiceItem, type Invoice, sumsOfItems } from '#invoices/invoice';
import { invoiceReceiptMethods } from '#invoices/invoice-enums';
import { isKnownKind } from '#leases/item-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import { type BilledTerms, termsAhead } from '#local/contracts/billed-terms';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { leaseRecords } from '#local/leases/lease-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';
import type { InvoiceInput } from './invoice-saving.ts';

/**
 * What a user's invoice bills of its contract's terms: the same as the invoice that it was copied from, the last
 * installment, or nothing.
 */
function termsOf(
  services: Services,
  { database, body: { copy_of, anticipate_invoice, contract: seen, items = [] } }: Call<Partial<Invoice>>,
  contract: StoredContract,
): { terms?: BilledTerms } {
  const original = copy_of ? invoiceRecords(services).get(database, copy_of)?.contract : undefined;
  // Terms are copied only within the same contract, because an installment of one contract means
  // nothing in another.
  if (original?.terms && original.db_id === contract.db_id) return { terms: original.terms };
  if (!anticipate_invoice) return {};
  // Items without a `contract_item` turn into an empty array, which `flatMap` drops.
  const keys = items.flatMap(({ contract_item }) => contract_item ?? []);
  return { terms: termsAhead(contract, seen?.installment, keys) };
}

/** Checks an invoice from the client and takes the fields that users may set. */
export function draftOf(services: Services, call: Call<Partial<Invoice>>, before?: StoredInvoice): InvoiceInput {
  const { database, body: given } = call;
  const due_date = readDay(given.due_date) ?? before?.due_date ?? refuse(400, 'invoice_error_date');
  if (given.items && !Array.isArray(given.items)) refuse(400, 'invoice_error_items');
  // Amounts that aren't numbers become 0. Missing items keep the earlier ones, but an empty list
  // counts as given and is refused below.
  const items =
    given.items?.map((item) => ({ ...fillInvoiceItem(item), value: toCents(Number(item.value) || 0) })) ??
    before?.items ??
    [];
  // The length needs its own test because `every` is true for an empty list.
  if (!items.length || !items.every(isKnownKind)) refuse(400, 'invoice_error_items');
  const sums = sumsOfItems(items);
  // Items of 100 with a discount of 120 are refused, but a discount of exactly 100 passes and
  // leaves nothing to pay.
  if (sums.original_value < sums.discount || sums.original_value <= 0) refuse(400, 'invoice_error_value');
  // A contact that was given but isn't found doesn't fall back to the earlier payer: the request
  // is refused.
  const payer = given.contact
    ? contactRecords(services).get(database, given.contact.db_id)
    : before?.payer
      ? contactRecords(services).get(database, before.payer)
      : undefined;
  if (!payer) refuse(400, 'invoice_error_contact');
  const lease = given.lease ? leaseRecords(services).get(database, given.lease.db_id) : undefined;
  const contract = given.contract ? contractRecords(services).get(database, given.contract.db_id) : undefined;
  const parties = [...(lease?.tenants ?? []), ...(contract?.contacts ?? [])].map(({ id }) => id);
  requireLinkable(services, call, [payer.db_id], [before?.payer, ...parties]);
  // Takes a field only if it has the right type, and otherwise leaves it out instead of refusing.
  // Testing the type and not the truth lets `false` and 0 through, so a user can switch a flag off
  // or set a percentage to 0.
  const kept = <K extends keyof Invoice & keyof StoredInvoice>(field: K, type: string): Partial<StoredInvoice> =>
    typeof given[field] === type ? { [field]: given[field] } : {};
  // The links are set only without `before`, so a change can't move an invoice to another lease or
  // contract.
  return {
    items,
    due_date,
    ...sums,
    payer: payer.db_id,
    payer_name: payer.name,
    description: String(given.description || before?.description || items[0]!.description),
    start_at: readDay(given.start_at) ?? before?.start_at ?? null,
    end_at: readDay(given.end_at) ?? before?.end_at ?? null,
    ...(!before && {
      lease: lease ? { db_id: lease.db_id, code: lease.code } : null,
      contract: contract ? { db_id: contract.db_id, code: contract.code, ...termsOf(services, call, contract) } : null,
      property_id: lease?.property_id ?? contract?.property_id ?? (Number(given.property?.db_id) || null),
    }),
    ...(given.receipt_method &&
      invoiceReceiptMethods.includes(given.receipt_method) && { receipt_method: given.receipt_method }),
    ...kept('fine_percent', 'number'),
    ...kept('interest_percent', 'number'),
    ...kept('category', 'string'),
    ...kept('subcategory', 'string'),
    ...kept('bail_invoice', 'boolean'),
    ...kept('anticipate_invoice', 'boolean'),
    ...kept('include_in_dimob', 'boolean'),
    ...kept('nota_fiscal', 'boolean'),
    ...kept('send_by_email', 'boolean'),
    ...kept('send_by_whatsapp', 'boolean'),
  };
}
