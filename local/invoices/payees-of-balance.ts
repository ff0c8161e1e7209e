/*
 * Works out whom a landlord's balance belongs to by replaying the account's payable entries.
 * Credits and debits are split among payees through sharesIn, which reuses the rules of
 * transfersOf, while payouts count as already received. The available amount is then divided by
 * what each has earned and still lacks. Nothing is stored here; the result only proposes payees
 * and amounts.
 */
import { shareOut, sumMoney, toCents } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import type { LandlordPayee } from '#financial/landlords/landlord-account';
import { OnlendingType } from '#leases/lease-enums';
import { contactRecords } from '#local/contacts/contact-records';
import { payableEntries } from '#local/financial/landlords/due-payouts';
import { knownLandlordAccount } from '#local/financial/landlords/landlord-book';
import type { StoredLandlordAccount, StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { ownersOf, payeesOf } from '#local/leases/billing/next-invoice';
import { leaseRecords, type StoredBeneficiary } from '#local/leases/lease-records';
import { accountFor } from '#local/leases/payees';
import type { Services } from '#local/services';
import { invoiceRecords } from './invoice-records.ts';
import { bankChoice, type Transfer, transfersOf } from './onlending.ts';

/**
 * Shares the available amount of a landlord's account among the payees of the rents in it. Each gets their part of all
 * that there was to pay out since the account was last empty, minus what they have already got.
 */
export function payeesOfBalance(
  services: Services,
  database: string,
  { db_id: account, contact_id: landlord }: StoredLandlordAccount,
  available: number,
): LandlordPayee[] {
  if (available <= 0) return [];
  const payees = new Map<number, StoredBeneficiary>();
  // Both maps go from contact id to money, and cover only the time since the balance was last
  // zero.
  const [earned, received] = [new Map<number, number>(), new Map<number, number>()];
  const add = (to: Map<number, number>, payee: number, value: number): void =>
    void to.set(payee, toCents((to.get(payee) ?? 0) + value));
  let balance = 0;
  for (const entry of payableEntries(services, database, account)) {
    balance = toCents(balance + entry.value);
    // Payouts lower the balance, so the sign is turned to count them as received. One without a
    // contact went to the landlord, as bookPayouts leaves the contact out in that case.
    if (isPayout(entry)) add(received, Number(entry.contact?.db_id ?? landlord), -entry.value);
    else {
      const shares = sharesIn(services, database, entry);
      // If sharesIn finds nobody, the entry still counts in the balance but adds to nobody's
      // earnings.
      const parts = shareOut(
        entry.value,
        shares.map(({ value }) => value),
      );
      for (const [i, { payee }] of shares.entries()) {
        // A later entry replaces the payee of an earlier one, so the newest terms decide on the
        // bank account below.
        payees.set(payee.id, payee);
        add(earned, payee.id, parts[i]!);
      }
    }
    // This depends on the rounding above: a leftover fraction of a cent would keep old sums alive.
    if (!balance) for (const sums of [earned, received]) sums.clear();
  }
  const earners = [...earned].filter(([, value]) => value > 0);
  // If A earned 600 and B 400, and A has received 500, then 500 is available. The whole 1000 is
  // split into 600 and 400, which leaves 100 for A and 400 for B.
  const parts = shareOut(
    sumMoney([available, ...received.values()]),
    earners.map(([, value]) => value),
  );
  // Had A received 700, only 300 would be available. A's -100 is dropped, and B's 400 is cut to
  // 300 by the next split.
  const open = earners
    .map(([id], i) => [id, toCents(parts[i]! - (received.get(id) ?? 0))] as const)
    .filter(([, value]) => value > 0);
  // Less is left if somebody has got more than their part.
  const values = shareOut(
    available,
    open.map(([, value]) => value),
  );
  // With nobody to name, the whole amount is still offered, without a contact or an account.
  if (!open.length) return [{ contact: null, account_credit: null, pix_key: '', pix_key_type: '', value: available }];
  return open.map(([id], i) => {
    const contact = contactRecords(services).get(database, id);
    const named = payees.get(id);
    // The user may still choose another account.
    const { split_pix, bank_account } =
      named?.split_pix || named?.bank_account ? named : accountFor(contact, OnlendingType.Manual);
    return {
      contact: id !== landlord && contact ? { db_id: String(id), type: contact.type, name: contact.name } : null,
      account_credit: bankChoice(contact, bank_account),
      pix_key: split_pix?.pix_key ?? '',
      pix_key_type: split_pix?.pix_key_type ?? '',
      value: values[i]!,
    };
  });
}

/** Who gets a landlord's entry: the payees of its invoice or lease. Empty if it concerns neither. */
function sharesIn(
  services: Services,
  database: string,
  { account, invoice_id, lease: named }: StoredLandlordEntry,
): Pick<Transfer, 'payee' | 'value'>[] {
  const invoice = invoice_id ? invoiceRecords(services).get(database, invoice_id) : undefined;
  const lease = named ? leaseRecords(services).get(database, named.db_id) : undefined;
  const owners = lease ? ownersOf(services, database, lease) : [];
  const today = lease ? payeesOf(lease, owners) : [];
  const shares =
    invoice?.shares ??
    owners.map(({ id, percentage }) => ({
      account: knownLandlordAccount(services, database, id)?.db_id ?? 0,
      contact: id,
      percentage,
    }));
  // A total of 100 turns the resulting values into percentages of this entry. The other landlords
  // stay in the list with 0, because transfersOf needs all shares to decide who pays whom. With
  // two landlords at 50% each, of whom the first is to get 60% and the second 40%, the second's
  // entry goes 80 to the second and 20 to the first.
  const own = shares.map((share) => ({ ...share, total: share.account === account ? 100 : 0 }));
  // Prefers the payee as the lease has it today, so that current bank details are used instead of
  // those on the invoice.
  return transfersOf(own, invoice?.payees ?? today).map(({ payee, value }) => ({
    payee: today.find(({ id }) => id === payee.id) ?? payee,
    value,
  }));
}
