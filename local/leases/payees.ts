import { usualAccount } from '#leases/wizard/management/beneficiaries';
import { contactRecords } from '#local/contacts/contact-records';
import { sameOwners } from '#local/properties/property-hooks';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { keepAccounts, tellLease } from './lease-effects.ts';
import { leaseRecords, type StoredBeneficiary, type StoredLease } from './lease-records.ts';

type Owners = StoredProperty['owners'];

/**
 * Makes the owners the payees. Those who were payees before keep their accounts. Payouts to an owner without account
 * wait.
 */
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

/**
 * The payees of a lease that runs again. If the property was sold since it had the owners `then`, its new owners
 * replace them.
 */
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
 * After a change of a property's owners, makes the new owners the payees of its running leases. Issued invoices and
 * payees other than the owners stay unchanged.
 */
export function updatePayees(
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
