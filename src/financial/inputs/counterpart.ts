import type { BankAccountEntry } from '#contacts/contact';
import type { AccountChoice } from '../financial-account';
import type { EntryContact, FinancialEntry } from '../financial-transaction';

/** The fields of an entry that hold the payee and the payee's account. */
export type Payable = Pick<FinancialEntry, 'contact' | 'account_credit' | 'pix_key' | 'pix_key_type' | 'qrcode'> & {
  transaction_type: string;
};

/** The texts for kinds of Pix keys. Random ones have two names. */
export const PIX_KINDS: Record<string, string> = {
  cpf_cnpj: 'cpf_cnpj',
  phone: 'phone',
  email: 'email',
  random_key: 'key_random',
  key_random: 'key_random',
};

export const NO_PIX = { pix_key: '', pix_key_type: '', qrcode: '' } as const;

const keyOf = (contact: EntryContact | null): string =>
  contact?.db_id ? `${contact.type}:${contact.db_id}` : (contact?.name ?? '');

/** Sets another contact. Removes the former one's bank account and Pix key, or they would get the money. */
export function withCounterpart<T extends Payable>(entry: T, contact: EntryContact | null): T {
  const changed = !!entry.contact && keyOf(entry.contact) !== keyOf(contact);
  const toUser = contact?.type === 'user' && entry.transaction_type === 'transference';
  return {
    ...entry,
    contact,
    ...((changed || toUser) && NO_PIX),
    // For income this is an account of the agency.
    ...(changed && entry.transaction_type !== 'income' && { account_credit: null }),
  };
}

export function toAccountChoice({ id, bank_name, agency, account }: BankAccountEntry): AccountChoice {
  return { ...(id && { db_id: id }), name: `${bank_name} (${agency}, ${account})` };
}

/** Chooses the payee's account after the bank data have been read. An account with an empty name means "no account". */
export function chooseBankAccount(
  chosen: AccountChoice | null,
  bankData: readonly BankAccountEntry[],
  editing: boolean,
): AccountChoice {
  const accounts = bankData.map(toAccountChoice);
  if (chosen) return chosen.db_id ? chosen : (accounts.findLast(({ name }) => name === chosen.name) ?? chosen);
  return (!editing && accounts[0]) || { name: '' };
}
