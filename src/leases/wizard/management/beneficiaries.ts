import type { Contact } from '#contacts/contact';
import type { OnlendingAccount } from '../../inputs/accounts/accounts';
import { ownerAsParty, ownerKey } from '#leases/inputs/parties/parties';
import type { LeaseBeneficiary, LeaseOwner } from '../../lease';
import { payeesAfter, sameShares } from '#leases/payee-shares';
import { OnlendingType } from '#leases/lease-enums';

type Account = Pick<LeaseBeneficiary, 'bank_data' | 'split_pix'>;

type Share = Parameters<typeof sameShares<string>>[0][number];

const ownerShares = (owners: readonly LeaseOwner[]): Share[] =>
  owners.map((owner) => ({ id: ownerKey(owner), percent: Number(owner.percentage) || 0 }));
const payeeShares = (payees: readonly LeaseBeneficiary[]): Share[] =>
  payees.map(({ db_id, percent }) => ({ id: db_id, percent: Number(percent) }));
/** Skips rows in which the user hasn't chosen a contact yet. */
const named = (owners: readonly LeaseOwner[]): LeaseOwner[] => owners.filter(ownerKey);

/** Compares owners and their shares; the order doesn't matter. */
export const ownersDiffer = (one: readonly LeaseOwner[], other: readonly LeaseOwner[]): boolean =>
  !sameShares(ownerShares(one), ownerShares(other));

export const matchOwners = (payees: readonly LeaseBeneficiary[], owners: readonly LeaseOwner[]): boolean =>
  sameShares(payeeShares(payees), ownerShares(named(owners)));

/** Rounded to a hundredth, so that three rounded thirds pass. True without beneficiaries: the owners are then paid. */
export const addUpTo100 = (payees: readonly LeaseBeneficiary[]): boolean =>
  !payees.length || Math.round(payees.reduce((sum, { percent }) => sum + percent, 0) * 100) === 10_000;

/** Makes the owners the beneficiaries. Those who were beneficiaries before keep their accounts. */
function fromOwners(payees: readonly LeaseBeneficiary[], owners: readonly LeaseOwner[]): LeaseBeneficiary[] {
  return named(owners).map((owner) => ({
    ...(payees.find(({ db_id }) => db_id === ownerKey(owner)) ?? { ...ownerAsParty(owner), ...toAccount(1) }),
    percent: Number(owner.percentage) || 0,
  }));
}

/** Replaces former owners by the new ones. Keeps beneficiaries that the user has set apart from the owners. */
export function followOwners(
  payees: LeaseBeneficiary[],
  before: readonly LeaseOwner[],
  owners: readonly LeaseOwner[],
): LeaseBeneficiary[] {
  const after = payeesAfter(payeeShares(payees), ownerShares(named(before)), ownerShares(named(owners)));
  if (!after) return payees;
  const all = [...fromOwners(payees, owners), ...payees];
  return after.map(({ id, percent }) => ({ ...all.find(({ db_id }) => db_id === id)!, percent }));
}

/** With this type the bank splits each payment among bank accounts. All other types can also pay by Pix. */
export const needsBankAccount = (type: OnlendingType): boolean => type === OnlendingType.AutomaticOnReceipt;

/** Whether the beneficiary has an account that can be used with this type. */
export const hasAccount = ({ bank_data, split_pix }: Account, type: OnlendingType): boolean =>
  !!(bank_data ?? (!needsBankAccount(type) && split_pix));

export function toAccount(chosen: OnlendingAccount): Account {
  if (chosen === 1) return { bank_data: null, split_pix: null };
  if (!('pix_key' in chosen)) return { bank_data: chosen, split_pix: null };
  return { bank_data: null, split_pix: { pix_key: chosen.pix_key, pix_key_type: chosen.pix_key_type } };
}

/** The contact's account if the choice is clear: the default or only Pix key, or the only bank account. */
export function usualAccount({ pix, bank_data }: Pick<Contact, 'pix' | 'bank_data'>, type: OnlendingType): Account {
  const key = needsBankAccount(type) ? undefined : (pix.find((one) => one.default) ?? (pix.length === 1 && pix[0]));
  return toAccount(key || (bank_data.length === 1 ? bank_data[0]! : 1));
}
