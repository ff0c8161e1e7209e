import { addYears, type Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { differ } from '#core/utils/differ';
import { pick } from '#core/utils/pick';
import { emptyEntry } from '#financial/financial-transaction';
import { financialRefusals } from '#financial/server-refusals';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Stored } from '#local/store/collection';
import { financialAccounts, usualAccount } from './account-records.ts';
import { goesToBank, hasLostAccount, lostAccount, orderPayment } from './bank-link.ts';
import { eraseEntry, landlordEntries, waitsForInvoice, writeEntry } from './landlords/landlord-records.ts';
import { ledgerOf } from './ledger.ts';
import { dayOfSeries, editedFields } from './repeats.ts';
import { type StoredTransaction, transactionRecords, writeTransaction } from './transaction-records.ts';

type Needs = Pick<Services, 'db'>;
type NewTransaction = Omit<StoredTransaction, keyof Stored>;

/** The data of a new transaction. Other fields get defaults. */
export type Booking = Partial<NewTransaction> & Pick<NewTransaction, 'transaction_type' | 'value'>;

/** Fields that can't change after a bank has paid the transaction or its statement confirms it. */
const MONEY = ['value', 'paid', 'paid_at', 'debit', 'credit'] as const;
/** Fields that the linked landlord entry has, too. */
const FOLLOWED = [
  'debit',
  'credit',
  'payee',
  'pix_key',
  'pix_key_type',
  'qrcode',
  'category',
  'subcategory',
] as const satisfies (keyof NewTransaction)[];
/** Fields that all repetitions of a transaction share. */
const SHARED = [
  'description',
  'value',
  'debit',
  'credit',
  'payee',
  'payment_method',
  'pix_key',
  'pix_key_type',
  'qrcode',
  'contact',
  'category',
  'subcategory',
  'tags',
  'repeat_frequency',
  'lease',
  'property_id',
  'property_address',
] as const satisfies (keyof NewTransaction)[];
/** Fields that reports group by. They also change in repetitions that are already paid. */
const GROUPED = ['category', 'subcategory', 'tags'] as const satisfies (keyof NewTransaction)[];

/**
 * Stores a new transaction and its repetitions. Without an account it uses the default one. Returns the first
 * repetition.
 */
export function bookTransaction(services: Needs, database: string, booking: Booking): StoredTransaction {
  const transaction = complete(services, database, booking);
  return services.db.transaction(() => {
    const first = writeTransaction(services, database, withBank(services, database, transaction));
    addRepetitions(services, database, first);
    return first;
  });
}

/** Changes the given fields, also in the linked landlord entry. */
export function changeTransaction(
  services: Needs,
  database: string,
  id: number,
  changes: Partial<NewTransaction>,
): StoredTransaction {
  const before = transactionRecords(services).get(database, id) ?? refuse(404, 'Not found');
  const after = { ...before, ...changes, value: toCents(changes.value ?? before.value) };
  if (changes.paid === false && changes.paid_at === undefined) after.paid_at = null;
  if (after.paid) after.paid_at ??= agencyDay();
  if (changes.lines === undefined && MONEY.some((field) => after[field] !== before[field])) requireOpen(before);
  return services.db.transaction(() => {
    if (before.repeat_type === 'unique') Object.assign(after, startOfSeries(after));
    // Links to statement lines confirm payments, or undo that, but never order any.
    const answered = changes.lines ? { ...after, status: '' } : withBank(services, database, after);
    const stored = writeTransaction(services, database, answered);
    letEntryFollow(services, database, before, stored);
    if (before.repeat_type === 'unique') addRepetitions(services, database, stored);
    if (after.paid) leaveClosedAccounts(services, database, before, stored);
    return stored;
  });
}

/** Deletes the transaction and the linked landlord entry. */
export function removeTransaction(services: Needs, database: string, id: number): void {
  const records = transactionRecords(services);
  const transaction = records.get(database, id) ?? refuse(404, 'Not found');
  requireOpen(transaction);
  services.db.transaction(() => {
    // If an endless series continues from this one, create its successor first.
    if (transaction.goes_on) writeNext(services, database, transaction);
    ledgerOf(services).write(database, 'account', String(id), []);
    records.remove(database, id);
    if (transaction.landlord) eraseEntry(services, database, transaction.landlord.entry);
  });
}

/** The transactions of an invoice. */
export function transactionsOfInvoice(
  services: Needs,
  database: string,
  invoiceId: string | number,
): StoredTransaction[] {
  return transactionRecords(services).all(database, { invoice: String(invoiceId) });
}

/** The later repetitions of a transaction. */
export function followersOf(
  services: Needs,
  database: string,
  { series, repeat_index }: StoredTransaction,
): StoredTransaction[] {
  if (!series) return [];
  return transactionRecords(services)
    .all(database, { series })
    .filter((other) => other.repeat_index! > repeat_index!)
    .sort((one, other) => one.repeat_index! - other.repeat_index!);
}

/**
 * Applies a change to the later repetitions, and adds or removes some if their number has changed. Paid ones only get
 * the new category and tags. The dates only move if this transaction's date does, or a series on the 31st would end up
 * on the 28th.
 */
export function changeFollowers(
  services: Needs,
  database: string,
  before: StoredTransaction,
  changed: StoredTransaction,
): void {
  const records = transactionRecords(services);
  const { due_date: from, repeat_frequency, repeat_total, repeat_type, series } = changed;
  const moved = from !== before.due_date || repeat_frequency !== before.repeat_frequency;
  const [index, total] = [changed.repeat_index ?? 1, repeat_type === 'installment' ? (repeat_total ?? 1) : Infinity];
  const edits = pick(changed, editedFields(SHARED, before, changed));
  const groups = pick(changed, editedFields(GROUPED, before, changed));
  if (moved && changed.goes_on) records.update(database, changed.db_id, { goes_on: { from, index } });
  let last = changed;
  for (const next of followersOf(services, database, changed)) {
    if (next.paid) last = records.update(database, next.db_id, groups)!;
    else if (next.repeat_index! > total) removeTransaction(services, database, next.db_id);
    else {
      const due_date = dayOfSeries(from, repeat_frequency, next.repeat_index! - index);
      last = changeTransaction(services, database, next.db_id, {
        ...edits,
        ...(moved && { due_date, goes_on: next.goes_on && { from, index } }),
      });
    }
  }
  if (repeat_type !== 'installment') return;
  const all = records.all(database, { series });
  // Only add those beyond the former number, or installments that a user has deleted would come back.
  const repeat_index = Math.max(last.repeat_index!, before.repeat_total ?? 0);
  const start = moved ? changed : (startOfDays(all) ?? last);
  addRepetitions(services, database, { ...last, repeat_total, repeat_index }, start);
  for (const { db_id } of all) records.update(database, db_id, { repeat_total });
}

/** After a repetition was paid from another account because its own was closed, the unpaid ones use that one, too. */
function leaveClosedAccounts(
  services: Needs,
  database: string,
  before: StoredTransaction,
  { series, ...paid }: StoredTransaction,
): void {
  for (const side of ['debit', 'credit'] as const) {
    const [old, account] = [before[side], paid[side]];
    if (!series || !old || !account || old === account) continue;
    if (financialAccounts(services).get(database, old)?.active !== false) continue;
    for (const one of transactionRecords(services).all(database, { series }))
      if (!one.paid && one[side] === old) changeTransaction(services, database, one.db_id, { [side]: account });
  }
}

/** Deletes the later, unpaid repetitions and ends the series. */
export function removeFollowers(services: Needs, database: string, transaction: StoredTransaction): void {
  for (const one of [...followersOf(services, database, transaction), transaction]) {
    if (one.goes_on) transactionRecords(services).update(database, one.db_id, { goes_on: null });
    if (one !== transaction && !one.paid) removeTransaction(services, database, one.db_id);
  }
}

/** Creates the repetitions of endless series up to a day. */
export function continueSeries(services: Needs, database: string, until: Day): void {
  services.db.forEach(transactionRecords(services).all(database, { goes_on: true }), (known) => {
    for (let last = known; nextDay(last) <= until;) last = writeNext(services, database, last);
  });
}

function requireOpen({ lines, operation_id }: StoredTransaction): void {
  if (lines.length) refuse(400, `Not permitted, ${financialRefusals.entryIsReconciled}`);
  if (operation_id) refuse(400, `This item is ${financialRefusals.entryIsTransferred}`);
}

function complete(services: Needs, database: string, booking: Booking): NewTransaction {
  const { transaction_type, paid = false } = booking;
  const due_date = booking.due_date ?? booking.paid_at ?? agencyDay();
  const account =
    (booking.debit ?? booking.credit)
      ? null
      : (usualAccount(services, database)?.db_id ?? refuse(400, 'accountMissing'));
  return {
    ...emptyEntry,
    payment_method: '',
    tags: [],
    deal_key: null,
    source: null,
    debit: transaction_type === 'income' ? null : account,
    credit: transaction_type === 'income' ? account : null,
    payee: null,
    ...startOfSeries({ repeat_type: booking.repeat_type ?? 'unique', due_date }),
    operation_id: null,
    simulated: false,
    landlord: null,
    lines: [],
    logs: [],
    created_by: '',
    created_at: new Date().toISOString(),
    ...booking,
    value: toCents(booking.value),
    due_date,
    paid,
    paid_at: booking.paid_at ?? (paid ? due_date : null),
  };
}

function startOfSeries({
  repeat_type,
  due_date: from,
}: Pick<NewTransaction, 'repeat_type' | 'due_date'>): Pick<NewTransaction, 'repeat_index' | 'series' | 'goes_on'> {
  if (repeat_type === 'unique') return { repeat_index: null, series: '', goes_on: null };
  return {
    repeat_index: 1,
    series: crypto.randomUUID(),
    goes_on: repeat_type === 'recurrent' ? { from, index: 1 } : null,
  };
}

/** Whether the bank pays the transaction when it is marked as paid. */
export function isSentByBank(services: Needs, database: string, transaction: NewTransaction): boolean {
  return hasBankLink(services, database, transaction) && !transaction.lines.length && goesToBank(transaction);
}

export function hasBankLink(services: Needs, database: string, { debit }: Pick<NewTransaction, 'debit'>): boolean {
  const account = debit === null ? undefined : financialAccounts(services).get(database, debit);
  return !!account?.active && account.has_integration;
}

/** Sends a payment to the linked bank, once. If the bank refuses, the transaction stays unpaid. */
function withBank<T extends NewTransaction>(services: Needs, database: string, transaction: T): T {
  const { paid, operation_id } = transaction;
  if (!paid || operation_id) return transaction;
  if (!isSentByBank(services, database, transaction)) return { ...transaction, status: '' };
  const { contact, payee } = transaction;
  const answer = hasLostAccount(services, database, contact?.db_id, payee) ? lostAccount : orderPayment(transaction);
  return { ...transaction, ...answer, ...(answer.status && { paid: false, paid_at: null }) };
}

/** Updates the landlord's entry, which names the same amount, days and accounts. */
function letEntryFollow(services: Needs, database: string, before: StoredTransaction, after: StoredTransaction): void {
  const { landlord, value, paid, paid_at, due_date, operation_id, status, simulated } = after;
  const entry = landlord && landlordEntries(services).get(database, landlord.entry);
  if (!entry) return;
  const day = (paid && paid_at) || due_date;
  writeEntry(services, database, {
    ...entry,
    ...pick(
      after,
      FOLLOWED.filter((field) => differ(after[field], before[field])),
    ),
    value: Math.sign(entry.value || 1) * value,
    paid_at: day,
    settled: paid && !waitsForInvoice(entry),
    operation_id,
    status,
    simulated,
  });
}

/** The first repetition from which the dates of all later ones can be calculated. */
function startOfDays(all: readonly StoredTransaction[]): StoredTransaction | undefined {
  const inOrder = all.toSorted((one, other) => one.repeat_index! - other.repeat_index!);
  return inOrder.find(({ due_date, repeat_frequency, repeat_index }, i) =>
    inOrder
      .slice(i)
      .every(
        (later) => later.due_date === dayOfSeries(due_date, repeat_frequency, later.repeat_index! - repeat_index!),
      ),
  );
}

/** Creates the later installments, with dates calculated from `start`, or one year of an endless series. */
function addRepetitions(services: Needs, database: string, last: StoredTransaction, start = last): void {
  if (last.goes_on) continueSeries(services, database, addYears(agencyDay(), 1));
  if (last.repeat_type !== 'installment') return;
  for (let index = last.repeat_index! + 1; index <= (last.repeat_total ?? 1); index++) {
    writeTransaction(
      services,
      database,
      repetition(last, index, dayOfSeries(start.due_date, last.repeat_frequency, index - start.repeat_index!)),
    );
  }
}

function nextDay({ goes_on, repeat_index, repeat_frequency }: StoredTransaction): Day {
  return dayOfSeries(goes_on!.from, repeat_frequency, repeat_index! + 1 - goes_on!.index);
}

/** Continues an endless series with a copy of its last repetition. */
export function writeNext(services: Needs, database: string, last: StoredTransaction): StoredTransaction {
  transactionRecords(services).update(database, last.db_id, { goes_on: null });
  return writeTransaction(services, database, repetition(last, last.repeat_index! + 1, nextDay(last)));
}

/** A copy for another date, without payment data. */
function repetition(
  { db_id: _id, code: _code, part_of: _whole, ...transaction }: StoredTransaction,
  repeat_index: number,
  due_date: Day,
): NewTransaction {
  return {
    ...transaction,
    repeat_index,
    due_date,
    invoice_id: null,
    paid: false,
    paid_at: null,
    operation_id: null,
    status: '',
    simulated: false,
    landlord: null,
    lines: [],
    unlinked: false,
    logs: [],
  };
}
