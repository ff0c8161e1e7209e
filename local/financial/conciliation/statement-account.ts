import { bankLine } from '#financial/financial-account';
import type { Services } from '#local/services';
import { financialAccounts, type StoredAccount } from '../account-records.ts';
import { banks } from '../banks.ts';
import { accountKey, type OfxAccount } from './ofx.ts';
import { filesByAccount } from './statement-records.ts';

/**
 * Whether a file belongs to the account, as far as we can tell. Once the user has imported a file of this name into the
 * account, others follow without a question.
 */
export function isOwnFile(
  services: Pick<Services, 'db'>,
  database: string,
  account: StoredAccount,
  named: OfxAccount,
): boolean {
  if (!plain(named.number)) return true;
  const imported = filesByAccount(services, database);
  const hasFile = ({ db_id }: StoredAccount): boolean => !!imported.get(db_id)?.includes(accountKey(named));
  if (hasFile(account)) return true;
  if (plain(account.account_number)) return isSame(account, named);
  const others = financialAccounts(services).all(database);
  return !imported.get(account.db_id)?.some(plain) && !others.some((other) => hasFile(other) || isSame(other, named));
}

export const nameOf = ({ bank, branch, number }: OfxAccount): string =>
  bankLine({ bank: banks.find(({ db_id }) => db_id === Number(bank)) ?? null, agency: branch, account_number: number });

/** Banks put the branch before the number, add zeros, or leave out the check digit. */
function isSame({ bank, account_number }: StoredAccount, named: OfxAccount): boolean {
  const [own, number] = [plain(account_number), plain(named.number)];
  if (!own || (bank && Number(named.bank) && Number(bank.code) !== Number(named.bank))) return false;
  return (
    number.endsWith(own) || number.slice(0, -1).endsWith(own) || (own.length > 3 && number.endsWith(own.slice(0, -1)))
  );
}

const plain = (number: string): string => number.replace(/\D/g, '').replace(/^0+/, '');
