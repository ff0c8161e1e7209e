import { differ } from '#core/utils/differ';
import { fillInvoiceItem, type InvoiceItem, rentItemOf, sumsOfItems } from '#invoices/invoice';
import { isWithheldTax, withheldFrom } from '#invoices/nota-fiscal';
import { isWithholding, WITHHOLDING } from '#leases/lease-item';
import { contactRecords } from '#local/contacts/contact-records';
import { integrationOf } from '#local/integrations/entries';
import { taxOf } from '#local/leases/billing/invoice-sums';
import { changesRent, rentsWith } from '#local/leases/billing/landlord-shares';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import { taxItem } from './from-terms.ts';
import { invoiceRecords, type StoredInvoice } from './invoice-records.ts';
import type { InvoiceInput } from './invoice-saving.ts';
import { landlordsIn, sharesAfter } from './invoice-shares.ts';

/**
 * Calculates the withheld income tax again if the rent, a discount on it or the payer has changed, unless the user has
 * corrected it.
 */
export function withTaxes(
  services: Pick<Services, 'db'>,
  database: string,
  draft: InvoiceInput,
  before: StoredInvoice | undefined,
): InvoiceInput {
  const lease = before?.lease && leaseRecords(services).get(database, before.lease.db_id);
  const { items, payer, due_date } = draft;
  const changes = (of: Pick<StoredInvoice, 'items'>): InvoiceItem[] => {
    const rent = rentItemOf(of.items);
    return of.items.filter((item) => item !== rent && changesRent(item));
  };
  const basis = (of: Pick<StoredInvoice, 'items' | 'payer'>): unknown => [
    rentItemOf(of.items)?.value,
    changes(of).map(({ value, landlords }) => [value, landlords]),
    of.payer,
  ];
  const taxesIn = (of: Pick<StoredInvoice, 'items'>): unknown =>
    of.items.filter(isWithholding).map(({ description, value }) => [description, value]);
  if (
    !lease ||
    !before.shares.length ||
    !differ(basis(draft), basis(before)) ||
    differ(taxesIn(draft), taxesIn(before))
  )
    return draft;
  const typeOf = (id: number | null): string | undefined =>
    id ? contactRecords(services).get(database, id)?.type : undefined;
  const others = items.filter((item) => !isWithholding(item));
  const { shares } = sharesAfter(services, database, before, others);
  const rents = rentsWith(shares, changes(draft), landlordsIn(shares));
  const taxes =
    typeOf(payer) === 'organization'
      ? shares.flatMap((share, i) => {
          const landlord = contactRecords(services).get(database, share.contact);
          const isPerson = landlord && landlord.type !== 'organization';
          const tax = isPerson ? taxOf(lease, { rent: rents[i]!, fee: share.fee }, due_date) : 0;
          return tax ? taxItem(WITHHOLDING + landlord!.name, -tax, String(share.contact)) : [];
        })
      : [];
  const taxed = [...others, ...taxes];
  return { ...draft, items: taxed, ...sumsOfItems(taxed) };
}

/** The taxes that the payer withholds from the price on the nota fiscal, as an item that deducts them. */
function deductionsOf(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  { items, payer, nota_fiscal }: InvoiceInput,
): InvoiceItem[] {
  const settings = integrationOf(services, database, 'eNotas');
  const client = payer ? contactRecords(services).get(database, payer) : undefined;
  if (!nota_fiscal || !settings?.active || !client) return [];
  const { taxes, value } = withheldFrom(items, client.type, settings);
  const description = `${sayFor(services, database)('Impostos retidos')} (${taxes})`;
  return value ? [fillInvoiceItem({ description, value: -value, behavior: 'credit_tenant' })] : [];
}

/**
 * Deducts the taxes that the payer withholds, so that the invoice asks for what the nota fiscal leaves to pay. Taxes
 * that a user has entered, changed or removed stay so. `before` is the invoice before a change, or the copied one.
 */
export function withDeductions<T extends InvoiceInput>(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  draft: T,
  before?: StoredInvoice,
): T {
  // Tenants get bills and costs charged, and withhold only the income tax on the rent.
  if (draft.lease) return draft;
  const taxesIn = (items: readonly InvoiceItem[]): unknown[] =>
    items.filter(isWithheldTax).map(({ description, value }) => [description, value]);
  const [now, own] = [taxesIn(draft.items), taxesIn(before?.items ?? [])];
  if (differ(now, own)) return { ...draft, withholds_taxes: now.length > 0 };
  if (before?.withholds_taxes === false) return { ...draft, withholds_taxes: false };
  if (before && differ(own, taxesIn(deductionsOf(services, database, before)))) return draft;
  const items = [...draft.items.filter((item) => !isWithheldTax(item)), ...deductionsOf(services, database, draft)];
  return { ...draft, items, ...sumsOfItems(items) };
}

/** Deducts the taxes from an automatic invoice, unless a user has removed them from an earlier one of its contract. */
export function withUsualDeductions(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  draft: InvoiceInput,
): InvoiceInput {
  const { contract, payer } = draft;
  const earlier = contract ? invoiceRecords(services).all(database, { contract: contract.db_id }) : [];
  const last = earlier.findLast((one) => one.payer === payer && one.withholds_taxes !== undefined);
  return last?.withholds_taxes === false
    ? { ...draft, withholds_taxes: false }
    : withDeductions(services, database, draft);
}
