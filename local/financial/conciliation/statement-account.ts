import type { StoredAccount } from '../account-records.ts';
import type { OfxAccount, OfxStatement } from './ofx.ts';

/**
 * The account's statement among those of a file. Banks write numbers in many ways, so a single one is only refused if its
 * number fits another of the agency's accounts (`all`).
 */
export function ownStatement(
  account: StoredAccount,
  all: readonly StoredAccount[],
  statements: readonly OfxStatement[],
): OfxStatement | undefined {
  const isSingle = statements.length === 1;
  const own = statements.filter(
    ({ account: named }) => isSame(account, named) || (isSingle && !all.some((other) => isSame(other, named))),
  );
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
