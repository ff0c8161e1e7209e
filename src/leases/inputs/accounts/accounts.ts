import type { BankAccountEntry, PixKey } from '#contacts/contact';

/** The Pix key or bank account that receives a payout; 1 for none. */
export type OnlendingAccount = PixKey | BankAccountEntry | 1;

/** Such as "(CC 12345-6 AG 0001) Itaú". Brazilian banks abbreviate checking and savings accounts to CC and CP. */
export const bankAccountText = ({ account_type, account, agency, bank_name }: BankAccountEntry): string =>
  `(${account_type === 'checking_account' ? 'CC' : 'CP'} ${account} AG ${agency}) ${bank_name}`;

function keyOf(account: OnlendingAccount | undefined): string | number | undefined {
  if (typeof account !== 'object') return account;
  return 'pix_key' in account ? account.pix_key : (account.id ?? bankAccountText(account));
}

/** The choice after the user edited the contact: the account that was just added, else the same as before. */
export function chosenAfter<T extends OnlendingAccount>(
  before: readonly T[],
  now: readonly T[],
  chosen: OnlendingAccount | undefined,
): T | undefined {
  const known = new Set(before.map(keyOf));
  return now.findLast((one) => !known.has(keyOf(one))) ?? now.find((one) => keyOf(one) === keyOf(chosen));
}
