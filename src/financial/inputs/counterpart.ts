import type { BankAccountEntry } from '#contacts/contact';
import type { AccountChoice } from '../financial-account';
import type { EntryContact, FinancialEntry } from '../financial-transaction';

/** What an entry says of who gets its money, and where. */
export type Payable = Pick<FinancialEntry, 'contact' | 'account_credit' | 'pix_key' | 'pix_key_type' | 'qrcode'> & {
  transaction_type: string;
};

export const NO_PIX = { pix_key: '', pix_key_type: '', qrcode: '' } as const;

const keyOf = (contact: EntryContact | null): string =>
  contact?.db_id ? `${contact.type}:${contact.db_id}` : (contact?.name ?? '');

/** The entry with another counterpart. The former one's bank account and Pix key go, or they would get the money. */
export function withCounterpart<T extends Payable>(entry: T, contact: EntryContact | null): T {
  const changed = !!entry.contact && keyOf(entry.contact) !== keyOf(contact);
  const toUser = contact?.type === 'user' && entry.transaction_type === 'transference';
  return {
    ...entry,
    contact,
    ...((changed || toUser) && NO_PIX),
    // An income reaches an account of the agency.
    ...(changed && entry.transaction_type !== 'income' && { account_credit: null }),
  };
}

export function toAccountChoice({ id, bank_name, agency, account }: BankAccountEntry): AccountChoice {
  return { ...(id && { db_id: id }), name: `${bank_name} (${agency}, ${account})` };
}

/** The beneficiary's account once their bank data are known. An empty name is the choice of none. */
export function chooseBankAccount(
  chosen: AccountChoice | null,
  bankData: readonly BankAccountEntry[],
  editing: boolean,
): AccountChoice {
  const accounts = bankData.map(toAccountChoice);
  if (chosen) return chosen.db_id ? chosen : (accounts.findLast(({ name }) => name === chosen.name) ?? chosen);
  return (!editing && accounts[0]) || { name: '' };
}
