import type { Day } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import { isPayout } from '#financial/landlords/entry-kinds';
import { OnlendingMode } from '#leases/lease-enums';
import { entriesOfInvoice, landlordBalance } from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import type { Services } from '#local/services';
import {
  discountToCome,
  earnsDiscount,
  invoiceRecords,
  type InvoiceShare,
  type SettledCost,
  STANDING,
  type StoredInvoice,
} from './invoice-records.ts';

type Needs = Pick<Services, 'db'>;

const totalOf = (some: readonly { value: number }[]): number => sumMoney(some.map(({ value }) => value));

/** The invoices of the same lease. What canceled ones had settled is open again, so they are left out. */
export const invoicesOf = (services: Needs, database: string, { lease }: StoredInvoice): StoredInvoice[] =>
  lease ? invoiceRecords(services).all(database, { lease: lease.db_id, status: STANDING }) : [];

/** What the payouts of these invoices have kept back of an expense. */
export const settledOf = (invoices: readonly StoredInvoice[], { db_id }: Pick<StoredLandlordEntry, 'db_id'>): number =>
  totalOf(invoices.flatMap(({ settled_costs = [] }) => settled_costs.filter(({ cost }) => cost === String(db_id))));

/** What the payouts of an invoice to a landlord still lack. Negative if they are too high. */
export function owedTo(services: Needs, database: string, invoice: StoredInvoice, share: InvoiceShare): number {
  const entries = entriesOfInvoice(services, database, invoice.db_id).filter(
    ({ account }) => account === share.account,
  );
  return lackingOf(invoice, share, entries, invoicesOf(services, database, invoice));
}

/** The `entries` include earlier payouts, linked debits, and amounts that users have corrected. */
function lackingOf(
  invoice: StoredInvoice,
  share: InvoiceShare,
  entries: readonly StoredLandlordEntry[],
  ofLease: readonly StoredInvoice[],
): number {
  const others = ofLease.filter(({ db_id }) => db_id !== invoice.db_id);
  const linked = new Map(entries.filter(({ joined }) => joined).map((entry) => [String(entry.db_id), entry]));
  const kept = (invoice.settled_costs ?? []).filter(
    ({ account, cost }) => account === share.account && !linked.has(cost),
  );
  // What other invoices have taken off its payouts; see `lowerPayouts`.
  const lowered = others
    .flatMap(({ lowered_payouts = [] }) => lowered_payouts)
    .filter((part) => part.invoice === invoice.db_id && part.account === share.account);
  return sumMoney([
    totalOf(entries),
    // Users may link a debit that another payout has already deducted.
    ...[...linked.values()].map((entry) => settledOf(others, entry)),
    -totalOf(kept),
    -totalOf(lowered),
    -discountToCome(invoice, share),
  ]);
}

/** What a landlord owes altogether if `total` of an invoice is still to be paid out. */
export function debtOf(
  services: Needs,
  database: string,
  { db_id: invoice }: Pick<StoredInvoice, 'db_id'>,
  { account, total }: { account: number; total: number },
  day: Day,
  entries = landlordEntries(services).all(database, { account }),
): number {
  const paidOut = new Set([String(invoice), ...entries.filter(isPayout).map((payout) => payout.invoice_id)]);
  const ofPaidOut = entries.filter((one) => !isPayout(one) && one.invoice_id && paidOut.has(one.invoice_id));
  // The balance lacks pending payouts, and what counts later of rents whose payouts are booked.
  const pending = entries.filter((one) => isPayout(one) && !one.settled);
  const later = ofPaidOut.filter(({ settled, paid_at, joined }) => (settled ? paid_at > day : joined));
  // It has too much of guaranteed rents whose tenants may still pay in time.
  const discounts = ofPaidOut
    .filter((one) => one.transaction_type === 'invoice' && one.guaranteed_rental && !one.invoice_is_paid)
    .map(({ invoice_id }) => {
      const rent = invoiceRecords(services).get(database, invoice_id!)!;
      return -sumMoney(rent.shares.map((share) => (share.account === account ? discountToCome(rent, share) : 0)));
    });
  const { balance } = landlordBalance(services, database, account, day);
  return Math.max(-sumMoney([balance, totalOf(pending), totalOf(later), ...discounts, -total]), 0);
}

/**
 * What a payout keeps back of the landlord's debts, and the costs that this settles. Depending on `mode`, it keeps back all
 * debts, or only the costs of the lease. The costs are named in both cases: users may change the mode later, or link a cost to
 * an invoice, and it must not be deducted again.
 *
 * An example: the landlord gets 1,800.00 of the rent, and owes 300.00 for a repair in this home and 1,000.00 for another home. If
 * only the costs of the lease are kept back, the payout is 1,500.00 and settles the repair. The next one is 1,800.00.
 */
export function keptBack(
  services: Needs,
  database: string,
  invoice: StoredInvoice,
  due: { account: number; total: number },
  day: Day,
  mode: OnlendingMode,
): { value: number; costs: SettledCost[] } {
  if (mode === OnlendingMode.WithoutDebitBalanceDiscount) return { value: 0, costs: [] };
  const { account, total } = due;
  const entries = landlordEntries(services).all(database, { account });
  const debt = debtOf(services, database, invoice, due, day, entries);
  const isRelated = mode === OnlendingMode.DebitOnlyRelatedExpense;
  const costs: SettledCost[] = [];
  let left = Math.min(debt, Math.max(total, 0));
  if (left > 0) {
    const isOwn = ({ invoice_id, lease }: StoredLandlordEntry): boolean =>
      !!invoice_id || lease?.db_id === invoice.lease?.db_id;
    const concerned = isRelated ? entries.filter(isOwn) : entries;
    const ofLease = invoicesOf(services, database, invoice);
    for (const [cost, open] of openCosts(invoice, account, concerned, ofLease, day)) {
      const value = Math.max(Math.min(open, left), 0);
      if (value) costs.push({ account, cost, value });
      left = toCents(left - value);
    }
  }
  return { value: isRelated ? totalOf(costs) : debt, costs };
}

/** The landlord's costs until that day, less what payouts of the lease's invoices have settled. */
function openCosts(
  { db_id: invoice }: StoredInvoice,
  account: number,
  entries: readonly StoredLandlordEntry[],
  ofLease: readonly StoredInvoice[],
  day: Day,
): Map<string, number> {
  const open = new Map<string, number>();
  const add = (cost: string, value: number): void => void open.set(cost, toCents((open.get(cost) ?? 0) + value));
  const byInvoice = Map.groupBy(entries, ({ invoice_id }) => invoice_id);
  const entriesOf = ({ db_id }: StoredInvoice): StoredLandlordEntry[] => byInvoice.get(String(db_id)) ?? [];
  // Older invoices don't say what they have settled: all that counted on the day of their payout, unless an earlier payout had
  // settled it. For a further payout of such an invoice, that is open: the rest of its rent still contains it.
  const payouts = ofLease
    .flatMap((one) => (one.settled_costs ? [] : entriesOf(one).filter(isPayout)))
    .toSorted((one, other) => one.db_id - other.db_id);
  const counts = ({ db_id, paid_at, settled }: StoredLandlordEntry): boolean => {
    const first = payouts.find((payout) => db_id < payout.db_id && paid_at <= payout.paid_at);
    return settled && paid_at <= day && (!first || first.invoice_id === String(invoice));
  };
  // The latest come first: the balance has made up for those before.
  for (const one of (byInvoice.get(null) ?? []).toReversed())
    if (one.transaction_type === 'expense' && counts(one)) add(String(one.db_id), -one.value);
  for (const one of ofLease) {
    for (const { cost, value, ...settled } of one.settled_costs ?? [])
      if (settled.account === account) add(cost, -value);
    const share = one.shares.find((part) => part.account === account);
    if (!share || !entriesOf(one).some((entry) => !isPayout(entry) && counts(entry))) continue;
    // The landlord has got too much if credits or linked debits exceed the rent, or were changed after the payout.
    const owed = lackingOf(one, share, entriesOf(one), ofLease) + discountToCome(one, share);
    if (owed < 0) add(`invoice ${one.db_id}`, -owed - stayingIn(one, share));
  }
  return open;
}

/** What later payouts don't deduct of what a landlord owes from an invoice. */
function stayingIn(invoice: StoredInvoice, share: InvoiceShare): number {
  const { account, fee, rent, discount, percentage = 100 } = share;
  // The lease's form says that a fee stays which exceeds the first rent.
  const paid = Math.min(rent, percentOf(invoice.original_value, percentage)) - (earnsDiscount(invoice) ? discount : 0);
  const lowered = (invoice.lowered_payouts ?? []).filter((part) => part.account === account);
  return sumMoney([Math.max(fee - Math.max(paid, 0), 0), totalOf(lowered)]);
}
