import type { StoredAccount } from '../account-records.ts';
import type { OfxAccount, OfxStatement } from './ofx.ts';

/** The account's statement among those of a file. A single one is taken as it is: banks write numbers in many ways. */
export function ownStatement(account: StoredAccount, statements: readonly OfxStatement[]): OfxStatement | undefined {
  const own = statements.length > 1 ? statements.filter((statement) => isSame(account, statement.account)) : statements;
  const isSavings = account.account_type === 'savings_and_investments';
  return own.find((statement) => statement.account.savings === isSavings) ?? own[0];
}

/** Banks put the branch before the number, add zeros, or leave out the check digit. */
function isSame({ bank, account_number }: StoredAccount, named: OfxAccount): boolean {
  const [own, number] = [plain(account_number), plain(named.number)];
  if (!own || (bank && Number(named.bank) && Number(bank.code) !== Number(named.bank))) return false;
  return (
    number.endsWith(own) || number.slice(0, -1).endsWith(own) || (own.length > 3 && number.endsWith(own.slice(0, -1)))
  );
}

const plain = (number: string): string => number.replace(/\D/g, '').replace(/^0+/, '');
