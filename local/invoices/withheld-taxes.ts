/*
 * Recomputes the withheld-tax items of an invoice draft against its stored version. The draft
 * comes back unchanged unless the stored invoice has a lease and shares, the rent basis differs,
 * and the withholding items are still the stored ones. Otherwise the old tax items are dropped,
 * the shares are worked out from what remains, and new tax items and sums are added.
 */
import { differ } from '#core/utils/differ';
import { type InvoiceItem, rentItemOf, sumsOfItems } from '#invoices/invoice';
import { isWithholding, WITHHOLDING } from '#leases/lease-item';
import { contactRecords } from '#local/contacts/contact-records';
import { taxOf } from '#local/leases/billing/invoice-sums';
import { changesRent, rentsWith } from '#local/leases/billing/landlord-shares';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { taxItem } from './from-terms.ts';
import type { StoredInvoice } from './invoice-records.ts';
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
  // Descriptions are left out, so renaming a discount alone doesn't trigger a new calculation.
  const basis = (of: Pick<StoredInvoice, 'items' | 'payer'>): unknown => [
    rentItemOf(of.items)?.value,
    changes(of).map(({ value, landlords }) => [value, landlords]),
    of.payer,
  ];
  // A changed amount or description here counts as the user's correction, and the draft then wins.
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
  // The old taxes must go before the shares are computed, or the new tax would build on them.
  const others = items.filter((item) => !isWithholding(item));
  const { shares } = sharesAfter(services, database, before, others);
  // Read by index below, so it has to keep the order of the shares.
  const rents = rentsWith(shares, changes(draft), landlordsIn(shares));
  // If the payer is no longer an organization, the old tax items disappear and none replace them.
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
