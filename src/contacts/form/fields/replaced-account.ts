import type { BankAccountEntry, Contact } from '../../contact';

type Accounts = Partial<Pick<Contact, 'pix' | 'bank_data'>>;

/** Two accounts of a contact, as texts, and the changes that let leases use the new one. */
export interface ReplacedAccount {
  from: string;
  to: string;
  changes: Accounts;
}

const numberOf = ({ bank_name, account }: BankAccountEntry): string => `${bank_name} ${account}`.trim();

/**
 * The account to which leases pay, if the user seems to have replaced it: the Pix key is gone, or another one is the
 * default now, or there is a new bank account.
 */
export function replacedAccount(changes: Accounts, before: Required<Accounts>): ReplacedAccount | undefined {
  const { pix = before.pix, bank_data = [] } = changes;
  const isIn = (keys: Contact['pix'], key: string): boolean => keys.some(({ pix_key }) => pix_key === key);
  const used = before.pix.find((key) => key.linked_to_lease && (!isIn(pix, key.pix_key) || key.default));
  const added = pix.filter(({ pix_key }) => !isIn(before.pix, pix_key));
  // An edited key replaces the one that it was before.
  const edited = added.find((key) => key.linked_to_lease);
  const key = (used && !isIn(pix, used.pix_key) && edited) || pix.find((one) => one.default);
  if (used && key && key.pix_key !== used.pix_key) {
    const marked = { ...key, replaces: used.pix_key };
    return { from: used.pix_key, to: key.pix_key, changes: { pix: pix.map((one) => (one === key ? marked : one)) } };
  }
  const bank = before.bank_data.find((account) => account.linked_to_lease);
  const fresh = bank_data.find((account) => !account.id && account.action !== 'DELETE');
  if (!bank?.id || !fresh) return undefined;
  const marked = { ...fresh, replaces: bank.id };
  return {
    from: numberOf(bank),
    to: numberOf(fresh),
    changes: { bank_data: bank_data.map((account) => (account === fresh ? marked : account)) },
  };
}
