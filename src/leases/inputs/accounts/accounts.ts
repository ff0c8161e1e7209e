import type { BankAccountEntry, PixKey } from '#contacts/contact';

/** Where money is sent to; 1 is nowhere. */
export type OnlendingAccount = PixKey | BankAccountEntry | 1;

/** "(CC 12345-6 AG 0001) Itaú", as Brazilian banks abbreviate checking and savings accounts. */
export const bankAccountText = ({ account_type, account, agency, bank_name }: BankAccountEntry): string =>
  `(${account_type === 'checking_account' ? 'CC' : 'CP'} ${account} AG ${agency}) ${bank_name}`;
