import { usualAccount } from '#leases/wizard/management/beneficiaries';
import { contactRecords } from '#local/contacts/contact-records';
import { sameOwners } from '#local/properties/property-hooks';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { keepAccounts, tellLease } from './lease-effects.ts';
import { leaseRecords, type StoredBeneficiary, type StoredLease } from './lease-records.ts';

type Owners = StoredProperty['owners'];

/** The owners as payees; those who were among them keep their accounts. A payout waits where there is no account. */
function asPayees(services: Services, database: string, lease: StoredLease, owners: Owners): StoredBeneficiary[] {
  return owners.map(({ id, percentage: percent }) => {
    const before = lease.beneficiaries.find((payee) => payee.id === id);
    const contact = contactRecords(services).get(database, id);
    const account = contact && usualAccount(contact, lease.onlending.onlending_type);
    const { bank_data = null, split_pix = null } = account ?? {};
    return { ...(before ?? { id, bank_account: bank_data?.id ?? null, split_pix }), percent };
  });
}

const areOwners = ({ beneficiaries }: Pick<StoredLease, 'beneficiaries'>, owners: Owners): boolean =>
  sameOwners(
    beneficiaries.map(({ id, percent }) => ({ id, percentage: percent })),
    owners,
  );

/** The payees of a lease that runs again: its home may have been sold since the time at which it had the given owners. */
export function payeesToday(
  services: Services,
  database: string,
  lease: StoredLease,
  then: Owners,
): StoredBeneficiary[] {
  const { owners = [] } = propertyRecords(services).get(database, lease.property_id ?? 0) ?? {};
  const isSold = owners.length > 0 && !sameOwners(owners, then);
  return isSold && areOwners(lease, then) ? asPayees(services, database, lease, owners) : lease.beneficiaries;
}

/**
 * A let home has other owners: from the next rent on the money is theirs. What was billed stays with those it was
 * billed for, and payees that somebody has set apart from the owners stay, too.
 */
export function letPayeesFollow(
  services: Services,
  database: string,
  { db_id, owners }: StoredProperty,
  before: Owners,
  by: string,
): void {
  const records = leaseRecords(services);
  for (const lease of records.all(database, { property: db_id, over: false })) {
    if (!owners.length) refuse(400, 'propertyIsLet');
    const hasPayees = lease.beneficiaries.length > 0;
    if (hasPayees && !areOwners(lease, before)) continue;
    const after = hasPayees
      ? records.update(database, lease.db_id, { beneficiaries: asPayees(services, database, lease, owners) })!
      : lease;
    keepAccounts(services, database, after, lease);
    const names = owners.map(({ id }) => contactRecords(services).get(database, id)?.name ?? '');
    tellLease(services, database, lease, 'lease_payees_follow', by, names.join(', '));
  }
}
