import { differ } from '#core/utils/differ';
import type { OnlendingType } from '#leases/lease-enums';
import { usualAccount } from '#leases/wizard/management/beneficiaries';
import { payeesAfter } from '#leases/payee-shares';
import type { ReplacedAccounts } from '#local/contacts/contact-hooks';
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
 * Lets the leases of a contact, and the payouts that haven't left yet, use the accounts that replace others. Automatic
 * payouts that lacked an account use the first one.
 */
export function followAccounts(
  services: Services,
  database: string,
  contact: StoredContact,
  { pix, banks }: ReplacedAccounts,
  by: string,
): void {
  const records = leaseRecords(services);
  for (const lease of records.all(database, { payees: { has: String(contact.db_id) } })) {
    let isPaidThere = false;
    const beneficiaries = lease.beneficiaries.map((payee) => {
      if (payee.id !== contact.db_id) return payee;
      const hasNone = !payee.split_pix && !payee.bank_account && lease.onlending.onlending_type !== 'manual';
      if (hasNone) return { ...payee, ...accountFor(contact, lease.onlending.onlending_type) };
      const key = pix.get(payee.split_pix?.pix_key ?? '');
      const bank_account = banks.get(payee.bank_account ?? '');
      isPaidThere ||= !!bank_account;
      if (key) return { ...payee, split_pix: { pix_key: key.pix_key, pix_key_type: key.pix_key_type } };
      return bank_account ? { ...payee, bank_account } : payee;
    });
    if (!differ(beneficiaries, lease.beneficiaries)) {
      // Planned payouts show the account's number, which the user has edited.
      if (isPaidThere) redirectsPayouts.get(services)?.(database, lease);
      continue;
    }
    keepAccounts(services, database, records.update(database, lease.db_id, { beneficiaries })!, lease);
    tellLease(services, database, lease, 'lease_payouts_to_new_account', by, contact.name);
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
