import type { BankAccountEntry, PixKey } from '#contacts/contact';

/** Where money is sent to; 1 is nowhere. */
export type OnlendingAccount = PixKey | BankAccountEntry | 1;

/** "(CC 12345-6 AG 0001) Itaú", as Brazilian banks abbreviate checking and savings accounts. */
export const bankAccountText = ({ account_type, account, agency, bank_name }: BankAccountEntry): string =>
  `(${account_type === 'checking_account' ? 'CC' : 'CP'} ${account} AG ${agency}) ${bank_name}`;

function keyOf(account: OnlendingAccount | undefined): string | number | undefined {
  if (typeof account !== 'object') return account;
  return 'pix_key' in account ? account.pix_key : (account.id ?? bankAccountText(account));
}

/** The choice after a contact was completed: what has just been added was missing, and else it stays. */
export function chosenAfter<T extends OnlendingAccount>(
  before: readonly T[],
  now: readonly T[],
  chosen: OnlendingAccount | undefined,
): T | undefined {
  const known = new Set(before.map(keyOf));
  return now.findLast((one) => !known.has(keyOf(one))) ?? now.find((one) => keyOf(one) === keyOf(chosen));
}
