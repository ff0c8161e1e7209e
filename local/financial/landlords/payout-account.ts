import { sumMoney, toCents } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { sayFor } from '#local/settings/parameters';
import { landlordEntries, type StoredLandlordEntry } from './landlord-records.ts';

const KINDS: Record<StoredLandlordEntry['transaction_type'], string> = {
  income: 'Crédito',
  expense: 'Débito',
  invoice: 'Aluguel',
  onlending: 'Repasse',
  onlending_beneficiary: 'Repasse ao beneficiário',
  management_fee: 'Taxa de administração',
  first_management_fee: 'Taxa do primeiro aluguel',
};

export interface StatementLine {
  day: string;
  /** In the agency's language. */
  title: string;
  more: string;
  value: number;
}

const totalOf = (entries: readonly StoredLandlordEntry[]): number => sumMoney(entries.map(({ value }) => value));

/** The lines of entries in a statement. An entry with several parts has a line for each. */
export function linesOf(
  services: Pick<Services, 'documents'>,
  database: string,
  entries: readonly StoredLandlordEntry[],
): StatementLine[] {
  const say = sayFor(services, database);
  return entries.flatMap((entry) => {
    const { paid_at: day, transaction_type, description, property_address, contact, value, parts = [] } = entry;
    const title = say(KINDS[transaction_type]);
    const about = say(description) !== title && description;
    const more = [about, property_address, contact?.name].filter(Boolean).join(' · ');
    // A user may have changed the amount by hand.
    if (sumMoney(parts.map((part) => part.value)) !== value) return { day, title, more, value };
    return parts.map((part, i) => ({ day, title: say(part.description), more: i ? '' : more, value: part.value }));
  });
}

/** The entries that explain a payout, and the balances before and after them. */
export interface PayoutAccount {
  opening: number;
  entries: StoredLandlordEntry[];
  closing: number;
}

export function accountOfPayout(
  services: Pick<Services, 'db'>,
  database: string,
  payout: StoredLandlordEntry,
): PayoutAccount {
  const known = landlordEntries(services).all(database, { account: payout.account }, ['day']);
  const today = agencyDay();
  const paid = known.filter((entry) => entry.settled && entry.paid_at <= today && entry.db_id !== payout.db_id);
  const past = paid.filter(
    ({ paid_at, db_id }) => paid_at < payout.paid_at || (paid_at === payout.paid_at && db_id < payout.db_id),
  );
  if (!payout.invoice_id) return ofHandMade(past, payout);
  const isOwn = ({ invoice_id }: StoredLandlordEntry): boolean => invoice_id === payout.invoice_id;
  const own = known.filter(isOwn);
  // A guaranteed rent and its debits explain the payout even before they count.
  const rent = own.filter((entry) => !isPayout(entry) || paid.includes(entry));
  const others = past.filter((entry) => !isOwn(entry));
  const debts = Math.min(Math.max(totalOf(own), 0), Math.max(-totalOf(others), 0));
  const invoices = Map.groupBy(
    others.filter((entry) => !isPayout(entry)),
    ({ invoice_id }) => invoice_id,
  );
  // An invoice that costs the landlord money returns rent. Its fee, which comes back, belongs to that.
  const isCost = (entry: StoredLandlordEntry): boolean =>
    entry.invoice_id ? !isPayout(entry) && totalOf(invoices.get(entry.invoice_id)!) < 0 : entry.value < 0;
  const costs = sinceLastPayout(others, payout).entries.filter(isCost);
  // Name the costs if they are what was deducted.
  const isExplained = totalOf(costs) === -debts;
  return {
    opening: isExplained ? 0 : -debts,
    entries: [...rent, ...(isExplained ? costs : []), payout],
    closing: 0,
  };
}

/** A payout by hand pays the balance, and so everything since the last one. */
function ofHandMade(past: readonly StoredLandlordEntry[], payout: StoredLandlordEntry): PayoutAccount {
  const { opening, entries } = sinceLastPayout(past, payout, (one, balance) => !one.invoice_id || !balance);
  // Leave out rents that have had their own payout.
  const rents = Map.groupBy(entries, ({ invoice_id }) => invoice_id);
  const open = entries.filter(({ invoice_id }) => {
    const rent = rents.get(invoice_id)!;
    return !invoice_id || !rent.some(isPayout) || totalOf(rent) !== 0;
  });
  return { opening, entries: [...open, payout], closing: sumMoney([opening, totalOf(entries), payout.value]) };
}

/**
 * The entries after the last earlier day with a payout that `counts`, and the balance on that day. A rent may be entered
 * only after that payout, for a day before it. Name such entries if they are the whole balance.
 */
function sinceLastPayout(
  past: readonly StoredLandlordEntry[],
  { paid_at }: StoredLandlordEntry,
  counts: (payout: StoredLandlordEntry, balance: number) => boolean = () => true,
): Pick<PayoutAccount, 'opening' | 'entries'> {
  let [balance, opening, first, latest] = [0, 0, 0, ''];
  for (const [day, entries] of Map.groupBy(past, (entry) => entry.paid_at)) {
    balance = toCents(balance + totalOf(entries));
    const payouts = entries.filter((entry) => isPayout(entry) && counts(entry, balance));
    if (day === paid_at || !payouts.length) continue;
    [opening, first] = [balance, past.indexOf(entries.at(-1)!) + 1];
    latest = payouts
      .map(({ settled_at = '' }) => settled_at)
      .sort()
      .at(-1)!;
  }
  const late = past.slice(0, first).filter(({ settled_at = '' }) => settled_at > latest);
  const isExplained = opening !== 0 && totalOf(late) === opening;
  return { opening: isExplained ? 0 : opening, entries: [...(isExplained ? late : []), ...past.slice(first)] };
}
