import { shareOut, sumMoney, toCents } from '#core/money/money';
import { isPayout, payoutTypes } from '#financial/landlords/entry-kinds';
import { changeTransaction } from '#local/financial/cash-book';
import { mayBePaid } from '#local/financial/conciliation/statement-links';
import { changeLandlordEntry, entriesOfInvoice, removeLandlordEntry } from '#local/financial/landlords/landlord-book';
import { landlordEntries, type StoredLandlordEntry } from '#local/financial/landlords/landlord-records';
import { transactionRecords } from '#local/financial/transaction-records';
import { ownersOf, payeesOf } from '#local/leases/billing/next-invoice';
import type { StoredLease } from '#local/leases/lease-records';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import {
  feeOf,
  incomeOf,
  invoiceRecords,
  type InvoiceShare,
  type LoweredPayout,
  STANDING,
  type StoredInvoice,
} from './invoice-records.ts';
import { hasLeft } from './invoice-books.ts';
import { debtOf, invoicesOf, owedTo, settledOf } from './kept-back.ts';
import { notBeforeToday, passOn, bookPayouts, modeOf, onlendingDay, dayUnder } from './onlending.ts';

/**
 * Takes what the landlords owe the tenant, such as rent that they give back, off the lease's payouts that haven't left yet,
 * the latest invoice first.
 */
export function lowerPayouts(services: Services, database: string, given: StoredInvoice): StoredInvoice {
  const { db_id: id, lease, shares, lowered_payouts } = given;
  const lowered: LoweredPayout[] = [];
  if (lowered_payouts) return given;
  for (const share of lease ? shares : []) {
    let owed = incomeOf(share) < 0 ? toCents(feeOf(share) - incomeOf(share)) : 0;
    const waiting = landlordEntries(services)
      .all(database, { account: share.account, type: payoutTypes })
      .filter((entry) => entry.lease?.db_id === lease!.db_id && !hasLeft(entry))
      .toSorted((a, b) => Number(b.invoice_id) - Number(a.invoice_id));
    for (const [invoice, payouts] of Map.groupBy(waiting, ({ invoice_id }) => invoice_id)) {
      if (owed <= 0) break;
      const total = -sumMoney(payouts.map(({ value }) => value));
      const left = toCents(Math.max(total - owed, 0));
      owed = toCents(owed - total + left);
      lowered.push({ invoice: Number(invoice), account: share.account, value: toCents(total - left) });
      setTotal(services, database, payouts, left);
    }
  }
  return lowered.length ? invoiceRecords(services).update(database, id, { lowered_payouts: lowered })! : given;
}

/** Changes the payouts in proportion. Those without an amount are removed. */
function setTotal(services: Services, database: string, payouts: readonly StoredLandlordEntry[], total: number): void {
  const values = shareOut(
    total,
    payouts.map((payout) => -payout.value),
  );
  for (const [i, { db_id, transaction }] of payouts.entries())
    if (!values[i]) removeLandlordEntry(services, database, db_id);
    // Changing the entry would send a payout again that the bank has refused.
    else if (transaction) changeTransaction(services, database, transaction, { value: values[i] });
    else changeLandlordEntry(services, database, db_id, { value: values[i] });
}

/**
 * Lets planned payouts follow a debit that was linked to their invoice, changed, unlinked or deleted. They never exceed
 * what is owed.
 */
export function deductFromPayouts(
  services: Services,
  database: string,
  before: StoredLandlordEntry | undefined,
  after: StoredLandlordEntry | undefined,
): void {
  const entry = after ?? before!;
  const [from, to] = [before, after].map((one) => (one?.joined ? one.invoice_id : null));
  for (const id of new Set([from, to])) {
    let invoice = id ? invoiceRecords(services).get(database, id) : undefined;
    const share = invoice?.shares.find(({ account }) => account === entry.account);
    if (!invoice || !share) continue;
    const payouts = entriesOfInvoice(services, database, invoice.db_id).filter(
      (one) => isPayout(one) && one.account === share.account,
    );
    const planned = payouts.filter((payout) => isWaiting(services, database, payout));
    // What payouts have kept back of the debit while it wasn't linked.
    const kept = -settledOf(invoicesOf(services, database, invoice), entry);
    const { settled_costs = [] } = invoice;
    // The invoice has settled no more of an unlinked debit than that costs now, and nothing of a deleted one.
    const price = after ? -after.value : 0;
    if (id !== to && planned.length && invoice.settled_costs)
      invoice = invoiceRecords(services).update(database, invoice.db_id, {
        settled_costs: settled_costs
          .map((one) => (one.cost === String(entry.db_id) ? { ...one, value: Math.min(one.value, price) } : one))
          .filter(({ value }) => value > 0),
      })!;
    const owed = owedTo(services, database, invoice, share);
    if (payouts.length && !planned.length && id !== from && owed < 0) refuse(400, 'invoiceIsPaidOut');
    if (!planned.length) {
      // A payout that has left has settled the debit, also if it is unlinked now.
      const settled = { account: share.account, cost: String(entry.db_id), value: Math.min(owed, -entry.value) };
      if (after && id !== to && invoice.settled_costs && settled.value > 0)
        invoiceRecords(services).update(database, invoice.db_id, { settled_costs: [...settled_costs, settled] });
      continue;
    }
    const was = id === from ? before!.value : kept;
    const is = id === to ? after!.value : Math.max(kept, -price);
    // Give back no more than the debit has taken off.
    const taken = id === from ? (before!.deducted ?? toCents(before!.value - kept)) : 0;
    const difference = Math.min(toCents(is - was), id === to ? Infinity : -toCents(taken + kept));
    if (from === to && !difference) continue;
    const total = -sumMoney(planned.map(({ value }) => value));
    // A user may already have taken the debit off by hand. Deduct only what the landlord would owe otherwise.
    const day = notBeforeToday(planned[0]!.paid_at);
    const debt = debtOf(services, database, invoice, { account: share.account, total: 0 }, day);
    const left = toCents(total + Math.min(owed, Math.max(difference, -debt)));
    if (left <= 0) refuse(400, 'debitExceedsPayout');
    setTotal(services, database, planned, left);
    if (id === to)
      landlordEntries(services).update(database, after!.db_id, { deducted: toCents(taken + left - total) });
  }
}

/** Whether a payout has neither left nor may have been paid already. */
function isWaiting(services: Services, database: string, payout: StoredLandlordEntry): boolean {
  const transaction = payout.transaction && transactionRecords(services).get(database, payout.transaction);
  return !hasLeft(payout) && !(transaction && mayBePaid(services, database, transaction));
}

/** Books what `lowerPayouts` has taken off, after the invoice that returned rent was canceled. */
export function raisePayouts(services: Services, database: string, { lowered_payouts = [] }: StoredInvoice): void {
  for (const [id, parts] of Map.groupBy(lowered_payouts, ({ invoice }) => invoice)) {
    const invoice = invoiceRecords(services).get(database, id);
    if (!invoice || !(invoice.status === 'paid' || (invoice.guaranteed && STANDING.includes(invoice.status)))) continue;
    const { paid_at, due_date } = invoice;
    const day = onlendingDay(services, database, { ...invoice, paid_at: paid_at ?? due_date }) ?? agencyDay();
    const most = ({ account }: InvoiceShare): number =>
      sumMoney(parts.flatMap((part) => (part.account === account ? part.value : [])));
    passOn(services, database, invoice, notBeforeToday(day), modeOf(services, database, invoice), most);
  }
}

/**
 * Sends what hasn't left for the bank yet to the payees and accounts that the lease names today, or holds it if users
 * now pay by hand. Invoices from before a change of owners keep their payees.
 */
export function redirectPayouts(services: Services, database: string, lease: StoredLease): void {
  const owners = ownersOf(services, database, lease);
  const payees = payeesOf(lease, owners);
  const invoices = invoiceRecords(services);
  for (const invoice of invoices.all(database, { lease: lease.db_id, status: STANDING })) {
    const { db_id, shares } = invoice;
    const payouts = entriesOfInvoice(services, database, db_id).filter(isPayout);
    const waiting = payouts.filter((payout) => isWaiting(services, database, payout));
    const isPaidOut = payouts.length ? !waiting.length : wasPaidByHand(services, database, invoice);
    if (!hasLandlords(shares, owners)) continue;
    // The others keep their former payees. If one turns out to be unpaid, a user decides where it goes.
    for (const payout of payouts)
      if (payout.transaction && !waiting.includes(payout))
        transactionRecords(services).update(database, payout.transaction, { unlinked: true });
    if (isPaidOut) continue;
    const changed = invoices.update(database, db_id, { payees })!;
    for (const { db_id: payout } of waiting) removeLandlordEntry(services, database, payout);
    // Keep the amounts and days, which users may have corrected.
    for (const [day, planned] of Map.groupBy(waiting, ({ paid_at }) => paid_at)) {
      const totalOf = ({ account }: InvoiceShare): number =>
        -sumMoney(planned.flatMap((payout) => (payout.account === account ? payout.value : [])));
      const parts = shares.map((share) => ({ ...share, total: totalOf(share) }));
      bookPayouts(services, database, changed, parts, notBeforeToday(day), true);
    }
  }
}

/**
 * Moves planned payouts to the day that the lease names now. Keeps days that users have corrected, and doesn't pay
 * immediately if the new day is over.
 */
export function reschedulePayouts(services: Services, database: string, lease: StoredLease, before: StoredLease): void {
  for (const invoice of invoiceRecords(services).all(database, { lease: lease.db_id, status: STANDING })) {
    const { db_id, due_date, guaranteed, paid_at } = invoice;
    const received = { ...invoice, paid_at: guaranteed ? due_date : paid_at };
    const [from, to] = [dayUnder(before, received), dayUnder(lease, received)];
    if (!from || !to || to === from || to < agencyDay()) continue;
    for (const payout of entriesOfInvoice(services, database, db_id))
      if (isPayout(payout) && !hasLeft(payout) && payout.paid_at === from)
        changeLandlordEntry(services, database, payout.db_id, { paid_at: to });
  }
}

/** Payouts by hand don't name invoices, so any payout after the tenant's payment may contain it. */
const wasPaidByHand = (services: Services, database: string, { shares, paid_at }: StoredInvoice): boolean =>
  !!paid_at &&
  shares.some(({ account }) =>
    landlordEntries(services).count(database, { account, type: payoutTypes, day: { from: paid_at } }),
  );

/** Older invoices don't have the landlords' percentages. */
const hasLandlords = (shares: readonly InvoiceShare[], owners: ReturnType<typeof ownersOf>): boolean =>
  shares.length === owners.length &&
  shares.every(({ contact, percentage }) =>
    owners.some((owner) => owner.id === contact && owner.percentage === (percentage ?? owner.percentage)),
  );
