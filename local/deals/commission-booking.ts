import type { Day } from '#core/dates/day';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { commissionBooks } from './deal-hooks.ts';

/**
 * Books the commissions of a won deal, or of an open one if the user asks for it (`atOnce`). Removes unpaid ones when
 * the deal is lost or reopened.
 */
export function bookCommissions(
  services: Services,
  database: string,
  before: StoredDeal,
  after: StoredDeal,
  atOnce = false,
): void {
  const books = commissionBooks.get(services);
  if (!books) return;
  const mark = (keys: number[], has_transaction: boolean): void => {
    const commissions = after.commissions.map((one) =>
      keys.includes(one.db_id)
        ? { ...one, has_transaction, due_date: one.due_date && notBeforeSale(after, one.due_date) }
        : one,
    );
    if (keys.length) dealRecords(services).update(database, after.db_id, { commissions });
  };
  books.follow(database, before, after);
  const ends = after.status !== before.status;
  if (ends && after.status !== 'win') mark(books.takeBack(database, after), false);
  else if (after.status !== 'lost' && (ends || atOnce || addsToWon(before, after))) {
    const waiting = after.commissions.filter((commission) => ends || !commission.has_transaction);
    if (waiting.length || after.generate_financial_income) mark(books.book(database, after, waiting), true);
  }
}

/** Nothing is due before the sale, even if the deal has taken longer than expected when its commission was split. */
export function notBeforeSale({ status, date_close }: StoredDeal, due: Day): Day {
  const sold = status === 'win' ? agencyDay(date_close) : due;
  return due < sold ? sold : due;
}

/**
 * Whether a won deal gets another part or an income. The request may not ask to book it, because the form was opened
 * before the win.
 */
function addsToWon(before: StoredDeal, after: StoredDeal): boolean {
  const known = before.commissions.map(({ db_id }) => db_id);
  return (
    after.status === 'win' &&
    (after.commissions.some(({ db_id }) => !known.includes(db_id)) ||
      (after.generate_financial_income && !before.generate_financial_income))
  );
}
