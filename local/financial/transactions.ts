/*
 * Registers the routes that list, read, create, change and delete transactions. Routes with an id
 * share one lookup, which refuses missing records and kinds that the caller's rules don't allow.
 * Writes first turn the request into stored changes and refuse bad input, and only then open a
 * database transaction. Inside it the cash book is changed together with what depends on it:
 * attachments, following entries, commission shares and the landlord hook.
 */
import type { FinancialTransaction } from '#financial/financial-transaction';
import { sumMoney } from '#core/money/money';
import { differ } from '#core/utils/differ';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { claimAttachments } from './attachments.ts';
import { hasLostAccount } from './bank-link.ts';
import {
  bookTransaction,
  changeFollowers,
  changeTransaction,
  followersOf,
  removeFollowers,
  removeTransaction,
} from './cash-book.ts';
import { divideCommission } from './deal-commissions.ts';
import { payDueBills } from './due-bills.ts';
import { sendDuePayouts } from './landlords/due-payouts.ts';
import { deductsDebit } from './landlords/landlord-hooks.ts';
import { landlordEntries, type StoredLandlordEntry } from './landlords/landlord-records.ts';
import { kindsFor, requireKind } from './kinds.ts';
import { requireRemovable } from './landlords/landlord-rules.ts';
import { changesOfEntry, sidesOfEntry } from './sent-entry.ts';
import { listTransactions } from './transaction-lists.ts';
import { type StoredTransaction, transactionRecords } from './transaction-records.ts';
import { toTransactions } from './transaction-view.ts';

type Sent = Partial<FinancialTransaction>;

/**
 * Changing one of these fields on an invoice's payment needs the check below; its other fields
 * stay editable here.
 */
const INVOICED = ['value', 'paid', 'paid_at'] as const;

/** Payments of invoices can only be changed in the invoice, which also updates the landlords' accounts. */
function requireOwn({ invoice_id, transaction_type, landlord }: StoredTransaction): void {
  if (invoice_id && transaction_type === 'income' && !landlord) refuse(400, 'entryPaysInvoice');
}

export function registerTransactions(services: Services): void {
  const { api, db } = services;
  const records = transactionRecords(services);
  const area = 'finances';
  // Both steps must come before a handler uses the record: an unknown id gives 404, and a known
  // one is still refused if its kind isn't open to the caller.
  const found = (call: Pick<Call, 'database' | 'params' | 'rules'>): StoredTransaction => {
    const transaction = records.get(call.database, call.params['id']!) ?? refuse(404, 'Transaction not found');
    requireKind(call, transaction.transaction_type);
    return transaction;
  };

  // Reads the entry anew at each call, so that calls before and after a change give the hook the
  // old and the new state.
  const entryOf = (database: string, { landlord }: StoredTransaction): StoredLandlordEntry | undefined =>
    landlord ? landlordEntries(services).get(database, landlord.entry) : undefined;

  api.get('/financial/transactions', { area }, (call) => {
    // These two run before the list is read, so whatever they book is already part of the answer.
    sendDuePayouts(services, call.database);
    payDueBills(services, call.database);
    return listTransactions(services, call);
  });
  // Only tags from kinds that the caller may see are offered. The Portuguese collation puts
  // accented letters beside their base letters instead of after "z".
  api.get('/financial/transactions/tags', { area }, ({ database, rules }) =>
    records
      .distinct(database, 'tags', { type: kindsFor({ rules }) })
      .sort((one, other) => one.localeCompare(other, 'pt-BR')),
  );
  api.get('/financial/transaction/:id', { area }, (call) => toTransactions(services, call.database, [found(call)])[0]);

  api.post<Sent>('/financial/transactions', { area }, (call) => {
    const { database, body, user } = call;
    const { transaction_type } = body;
    if (transaction_type !== 'income' && transaction_type !== 'expense' && transaction_type !== 'transference')
      refuse(400, 'Transaction type is invalid');
    requireKind(call, transaction_type);
    const changes = changesOf(services, database, body);
    // The zero stands before the spread, so an amount among the changes replaces it. Type and
    // creator stand after it and win over anything in the changes. Attachments come second because
    // they need the new key.
    const { db_id } = db.transaction(() => {
      const first = bookTransaction(services, database, {
        value: 0,
        ...changes,
        transaction_type,
        created_by: user.uid,
      });
      claimAttachments(services, database, 'transaction', first.db_id, body.attachments);
      return first;
    });
    return { transaction_id: String(db_id) };
  });

  api.post<Sent>('/financial/transaction/:id', { area }, (call) => {
    const { database, body, query } = call;
    const before = found(call);
    const { repeat_type, repeat_frequency, repeat_total, ...changes } = changesOf(services, database, body, before);
    // Only a real difference counts: resending a stored value of 500 passes, while 450 leads to
    // the invoice check. A field that wasn't sent isn't compared.
    if (INVOICED.some((field) => field in changes && changes[field] !== before[field])) requireOwn(before);
    // The repetition can only be changed for the whole series.
    const all = query['update_all'] === 'true';
    // An entry without a series can start one with all three fields. With update_all a series can
    // change its frequency and total, but not its type. Otherwise the repetition is dropped
    // without an error: a total of 12 sent for a single entry of a series has no effect.
    const repeat = !before.series
      ? { repeat_type, repeat_frequency, repeat_total }
      : all
        ? { repeat_frequency, repeat_total }
        : {};
    // Must be added up before the changes below, which can alter the entry and its followers. An
    // entry of 100 with two followers of 100 gives 300, the amount handed on for dividing the
    // commission.
    const whole = sumMoney([before, ...followersOf(services, database, before)].map(({ value }) => value));
    db.transaction(() => {
      // Read before the change, or the hook would get the new state twice. If no hook is
      // registered for these services, the call is skipped.
      const entry = entryOf(database, before);
      const after = changeTransaction(services, database, before.db_id, { ...changes, ...known(repeat) });
      deductsDebit.get(services)?.(database, entry, entryOf(database, after));
      if (all && before.series) changeFollowers(services, database, before, after);
      // Uses the filtered repetition, so changing a single entry of a series never divides the
      // commission again.
      if (before.deal_key && repeat.repeat_total) divideCommission(services, database, after, whole);
      claimAttachments(services, database, 'transaction', before.db_id, body.attachments);
    });
    return { transaction_id: String(before.db_id) };
  });

  api.delete('/financial/transaction/:id', { area }, (call) => {
    const transaction = found(call);
    requireOwn(transaction);
    if (transaction.landlord) requireRemovable(services, call.database, transaction.landlord.entry);
    db.transaction(() => {
      // The entry has to be read while the transaction still exists. The hook then gets undefined
      // as the new state, which tells it that the entry is gone.
      const entry = entryOf(call.database, transaction);
      if (call.query['delete_all'] === 'true') removeFollowers(services, call.database, transaction);
      removeTransaction(services, call.database, transaction.db_id);
      deductsDebit.get(services)?.(call.database, entry, undefined);
    });
    return {};
  });
}

/** The changes to store. Fields missing in the request stay as they are, and the type never changes. */
function changesOf(
  services: Services,
  database: string,
  sent: Sent,
  before?: StoredTransaction,
): Partial<StoredTransaction> {
  const kind = before?.transaction_type ?? sent.transaction_type;
  // An omitted contact keeps the stored one, while null removes it. This matters for the
  // direction: a transfer with a named contact goes "out", one without goes "between" two
  // accounts.
  const contact = sent.contact === undefined ? before?.contact : sent.contact;
  const direction = kind === 'income' ? 'in' : kind === 'transference' && !contact?.name ? 'between' : 'out';
  const { debit, credit, payee } = sidesOfEntry(services, database, sent, direction);
  // Sides that weren't sent are filled in from the record, so a partial edit is checked as a
  // whole. For a stored transfer from 3 to 5, sending only 5 as the debit makes both sides 5 and
  // is refused.
  const [from, to] = [debit ?? before?.debit, credit ?? before?.credit];
  if (direction === 'between' && (!to || from === to)) refuse(400, 'transferWithinAccount');
  // Only a changed payee is checked, so an entry whose payee account has since been lost can still
  // be edited in other ways.
  if (payee && differ(payee, before?.payee) && hasLostAccount(services, database, contact?.db_id, payee))
    refuse(400, 'payeeAccountGone');
  const { due_date, ...changes } = changesOfEntry(sent);
  const { paid, payment_method, tags, deal_key, source } = sent;
  // The last spread has to stay last: it clears the side that a transfer's direction doesn't use.
  // Naming a contact on a transfer between two accounts sets its credit to null, and removing the
  // contact clears the payee. Tags may come as one value or a list; "a", "a" and 1 are stored as
  // "a" and "1". The deal key and source are taken only at creation.
  return {
    ...changes,
    ...known({
      paid,
      payment_method,
      tags: tags && [...new Set([tags].flat().map(String))],
      payee,
      ...(!before && { deal_key, source }),
    }),
    ...(due_date && { due_date }),
    // A transaction always has an account, so keep the old one if none was sent.
    ...(debit && { debit }),
    ...(credit && { credit }),
    ...(kind === 'transference' && (direction === 'out' ? { credit: null } : { payee: null })),
  };
}

/**
 * Drops only undefined, which would otherwise overwrite stored values when spread. False, 0 and
 * null stay, so a request can mark an entry as unpaid.
 */
function known<T extends object>(changes: T): Partial<T> {
  return Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined)) as Partial<T>;
}
