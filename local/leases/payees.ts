import { differ } from '#core/utils/differ';
import type { OnlendingType } from '#leases/lease-enums';
import { usualAccount } from '#leases/wizard/management/beneficiaries';
import { payeesAfter } from '#leases/payee-shares';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { sameOwners } from '#local/properties/property-hooks';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { keepAccounts, tellLease } from './lease-effects.ts';
import { redirectsPayouts } from './lease-hooks.ts';
import { leaseRecords, type StoredBeneficiary, type StoredLease } from './lease-records.ts';

type Owners = StoredProperty['owners'];

const sharesOf = (owners: Owners): { id: number; percent: number }[] =>
  owners.map(({ id, percentage: percent }) => ({ id, percent }));

/** The account that the contact's payouts use if nobody has chosen one. */
export function accountFor(
  contact: StoredContact | undefined,
  type: OnlendingType,
): Pick<StoredBeneficiary, 'bank_account' | 'split_pix'> {
  const { bank_data = null, split_pix = null } = contact ? usualAccount(contact, type) : {};
  return { bank_account: bank_data?.id ?? null, split_pix };
}

/**
 * The payees after the owners have changed. Those who were payees before keep their accounts. Payouts to an owner
 * without account wait.
 */
function payeesOnceOwned(
  services: Services,
  database: string,
  lease: StoredLease,
  then: Owners,
  owners: Owners,
): StoredBeneficiary[] {
  const { beneficiaries: payees } = lease;
  // Without payees the owners are paid.
  const after = payees.length ? payeesAfter(payees, sharesOf(then), sharesOf(owners)) : undefined;
  if (!after) return payees;
  return after.map(({ id, percent }) => {
    const before = payees.find((payee) => payee.id === id);
    return {
      ...(before ?? { id, ...accountFor(contactRecords(services).get(database, id), lease.onlending.onlending_type) }),
      percent,
    };
  });
}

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
  return isSold ? payeesOnceOwned(services, database, lease, then, owners) : lease.beneficiaries;
}

/**
 * Pays a contact's leases into the account that each of them names while the contact has it, and otherwise into the one
 * that the contact has now. Payouts that haven't left yet follow.
 */
export function followAccounts(
  services: Services,
  database: string,
  contact: StoredContact,
  before: StoredContact | undefined,
  by: string,
): void {
  const records = leaseRecords(services);
  const bankOf = (of: StoredContact | undefined, { bank_account }: StoredBeneficiary): unknown =>
    of?.bank_data.find(({ id }) => id === bank_account);
  for (const lease of records.all(database, { payees: { has: String(contact.db_id) } })) {
    const { onlending_type: type } = lease.onlending;
    const isKept = ({ id, split_pix, bank_account }: StoredBeneficiary): boolean => {
      if (id !== contact.db_id) return true;
      if (split_pix) return contact.pix.some(({ pix_key }) => pix_key === split_pix.pix_key);
      return bank_account ? contact.bank_data.some((bank) => bank.id === bank_account) : type === 'manual';
    };
    if (!lease.beneficiaries.every(isKept)) {
      const account = accountFor(contact, type);
      const beneficiaries = lease.beneficiaries.map((payee) => (isKept(payee) ? payee : { ...payee, ...account }));
      keepAccounts(services, database, records.update(database, lease.db_id, { beneficiaries })!, lease);
      tellLease(services, database, lease, 'lease_payouts_to_new_account', by, contact.name);
    } else if (
      lease.beneficiaries.some(
        (payee) => payee.id === contact.db_id && differ(bankOf(before, payee), bankOf(contact, payee)),
      )
    ) {
      // Planned payouts show the account's number, which the user has edited.
      redirectsPayouts.get(services)?.(database, lease);
    }
  }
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
    const beneficiaries = payeesOnceOwned(services, database, lease, before, owners);
    if (lease.beneficiaries.length && beneficiaries === lease.beneficiaries) continue;
    const after = records.update(database, lease.db_id, { beneficiaries })!;
    keepAccounts(services, database, after, lease);
    const names = owners.map(({ id }) => contactRecords(services).get(database, id)?.name ?? '');
    tellLease(services, database, lease, 'lease_payees_follow', by, names.join(', '));
  }
}
