/*
 * Landlord accounts can be listed and shown here, and their entries listed, booked, changed and
 * removed, through the routes that registerLandlords sets up. A route first resolves the account
 * or entry from its path and refuses with 404 when that fails, so the handlers work on stored
 * records. Request bodies pass through changesOf, for creating and changing alike, before anything
 * is written. Writes run in a database transaction and report the entry before and after to the
 * deductsDebit hook, if one is set. Showing one account or the account list sends due payouts
 * first, so the balances read afterwards include them.
 */
import { type Day, readDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { isEntryType, isPayout } from '#financial/landlords/entry-kinds';
import type {
  LandlordAccount,
  LandlordAccountList,
  LandlordTransaction,
  LandlordTransactionList,
  LandlordTransactionStatus,
  PayoutCheck,
} from '#financial/landlords/landlord-account';
import { differ } from '#core/utils/differ';
import { pick } from '#core/utils/pick';
import { contactRecords, taxNumberOf } from '#local/contacts/contact-records';
import { tagsPeople } from '#local/contacts/new-clients';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { financialAccounts } from '../account-records.ts';
import { claimAttachments } from '../attachments.ts';
import { hasLostAccount } from '../bank-link.ts';
import {
  bookLandlordSeries,
  changeLandlordEntry,
  entriesOfInvoice,
  knownLandlordAccount,
  landlordBalance,
  removeLandlordEntry,
} from './landlord-book.ts';
import {
  entriesWith,
  landlordAccounts,
  landlordEntries,
  type StoredLandlordAccount,
  type StoredLandlordEntry,
} from './landlord-records.ts';
import { availableFor, sendDuePayouts } from './due-payouts.ts';
import { deductsDebit, payeesOfBalance } from './landlord-hooks.ts';
import { requireChangeable, requireRemovable } from './landlord-rules.ts';
import { toLandlordAccount, toLandlordTransactions } from './landlord-view.ts';
import { ledgerOf } from '../ledger.ts';
import { onlendingStatement } from './onlending-statement.ts';
import { dayOfSeries, editedFields } from '../repeats.ts';
import { changesOfEntry, sidesOfEntry } from '../sent-entry.ts';

type Place = Pick<Call, 'database' | 'params'>;
/**
 * Each field is optional. Code that reads a body has to tell a field that is missing (undefined)
 * from one sent as null, as changesOf does for invoice_id.
 */
type Sent = Partial<LandlordTransaction> & Partial<PayoutCheck>;

/**
 * Shared by two kinds of paging: listAccounts counts an offset in steps of this size, while
 * listEntries passes on the cursor that the record store returns.
 */
const PAGE = 50;
const AREA = { area: 'lease_management' } as const;

export function registerLandlords(services: Services): void {
  tagsPeople(services, landlordAccounts(services), 'property-owner', ({ contact_id }) => [contact_id]);
  // A balance of either sign blocks the deletion of a contact; a contact without a landlord
  // account, or with a balance of exactly 0, passes this guard.
  registerDeletionGuard(services, 'contact', (database, id) => {
    const account = knownLandlordAccount(services, database, id);
    return account && landlordBalance(services, database, account.db_id).balance ? 'contactHasBalance' : undefined;
  });
  const { api } = services;
  const accountOf = ({ database, params }: Place): StoredLandlordAccount =>
    landlordAccounts(services).get(database, params['id']!) ?? refuse(404, 'Not found');
  // An entry counts as found only under its own account. With entry 9 booked on account 3, a path
  // naming account 4 and entry 9 gets the same 404 as an entry that doesn't exist.
  const entryOf = (call: Place): StoredLandlordEntry => {
    const entry = landlordEntries(services).get(call.database, call.params['entry']!);
    return entry?.account === accountOf(call).db_id ? entry : refuse(404, 'Not found');
  };

  api.get('/financial/landlord/accounts', AREA, (call) => listAccounts(services, call));
  api.get('/financial/landlord/account/:id', AREA, (call) => showAccount(services, call, accountOf(call)));
  api.get('/financial/landlord/account/:id/onlending-statement', AREA, (call) => ({
    body: onlendingStatement(services, call.database, accountOf(call), call.query),
  }));
  api.get('/financial/landlord/account/:id/transactions', AREA, (call) => listEntries(services, call, accountOf(call)));
  api.post<Sent>('/financial/landlord/account/:id/transactions', AREA, (call) =>
    createEntry(services, call, accountOf(call)),
  );
  // The view works on lists, so the single entry goes in as a list of one and comes out at index
  // 0.
  api.get(
    '/financial/landlord/account/:id/transaction/:entry',
    AREA,
    (call) => toLandlordTransactions(services, call.database, [entryOf(call)])[0],
  );
  api.post<Sent>('/financial/landlord/account/:id/transaction/:entry', AREA, (call) =>
    changeEntry(services, call, entryOf(call)),
  );
  api.delete('/financial/landlord/account/:id/transaction/:entry', AREA, (call) =>
    removeEntry(services, call, entryOf(call)),
  );
}

function showAccount(
  services: Services,
  { database }: Pick<Call, 'database'>,
  account: StoredLandlordAccount,
): LandlordAccount {
  // Must come before the balance and the available amount are read, or the answer would show money
  // that this very call pays out.
  sendDuePayouts(services, database);
  const { balance } = landlordBalance(services, database, account.db_id);
  const available = availableFor(services, database, account.db_id);
  // The hook is optional. Where none is registered for these services, the account is shown with
  // an empty list of payees.
  const payees = payeesOfBalance.get(services)?.(database, account, available) ?? [];
  return { ...toLandlordAccount(services, database, account, balance), available, payees };
}

/**
 * All checks come before the transaction, so a refused request books nothing. Payouts get two more
 * than other types: the payee must be payable, and the available amount must still be the one the
 * client saw.
 */
function createEntry(
  services: Services,
  { database, body }: Pick<Call<Sent>, 'database' | 'body'>,
  account: StoredLandlordAccount,
): object {
  const { transaction_type, available_before } = body;
  if (!isEntryType(transaction_type)) refuse(400, 'Transaction type is invalid');
  const changes = changesOf(services, database, body);
  if (isPayout({ transaction_type })) {
    requirePayee(services, database, account, changes);
    // If the client sent 500 as available_before and 450 is available now, the payout is refused
    // instead of being booked on an outdated figure. A client that sends null or leaves the field
    // out skips the comparison.
    const available = availableFor(services, database, account.db_id);
    if ((available_before ?? null) !== null && available !== available_before) refuse(400, 'balanceHasChanged');
  }
  services.db.transaction(() => {
    // The order of the spread matters: 0 is only a default that a sent value replaces, and the
    // checked transaction_type comes last so that nothing in the changes can override it.
    const booking = { value: 0, ...changes, transaction_type };
    // Booking comes first because the attachments need the db_id of the stored entry. The hook
    // gets undefined as the earlier state, which marks the entry as new.
    const first = bookLandlordSeries(services, database, account.db_id, booking);
    deductsDebit.get(services)?.(database, undefined, first);
    claimAttachments(services, database, 'landlord', first.db_id, body.attachments);
  });
  return {};
}

function changeEntry(
  services: Services,
  { database, body, query }: Pick<Call<Sent>, 'database' | 'body' | 'query'>,
  entry: StoredLandlordEntry,
): object {
  // The repetition can't change after the entry was created.
  const {
    repeat_type: _type,
    repeat_frequency: _frequency,
    repeat_total: _total,
    ...changes
  } = changesOf(services, database, body, entry);
  // Runs on the changes without the repetition fields, so sending those along has no influence on
  // whether the entry may be changed.
  requireChangeable(services, database, entry, changes);
  // The check needs the entry as it will be after the change. Merging the changes over the stored
  // entry lets a new debit or contact count, while fields that weren't sent keep their stored
  // values.
  if (isPayout(entry) && changes.payee && differ(changes.payee, entry.payee))
    requirePayee(services, database, landlordAccounts(services).get(database, entry.account)!, {
      ...entry,
      ...changes,
    });
  services.db.transaction(() => {
    const changed = changeLandlordEntry(services, database, entry.db_id, changes);
    deductsDebit.get(services)?.(database, entry, changed);
    claimAttachments(services, database, 'landlord', entry.db_id, body.attachments);
    // Leaves only the transaction's callback, not changeEntry. The change to this one entry is
    // kept, and the later entries of the series stay untouched.
    if (query['update_all'] !== 'true') return;
    // The later dates only move if this one does, or a series on the 31st would end up on the 28th.
    const { paid_at: _day, ...others } = changes;
    // The later entries take over just the fields that editedFields names from comparing this
    // entry before and after. In the other fields they keep values of their own.
    const edits = pick(others, editedFields(Object.keys(others) as (keyof typeof others)[], entry, changed));
    const moved = changed.paid_at !== entry.paid_at;
    for (const next of followersOf(services, database, entry)) {
      // Counts from the new day of the changed entry, by the distance in the series. If entry 2 is
      // changed, entry 5 gets the day 3 repetitions after it. Stepping from one follower to the
      // next would carry a shortened month's day along.
      const paid_at = dayOfSeries(changed.paid_at, entry.repeat_frequency, next.repeat_index! - entry.repeat_index!);
      // Without a move there is no paid_at key at all, so the follower keeps its stored day.
      const later = changeLandlordEntry(services, database, next.db_id, { ...edits, ...(moved && { paid_at }) });
      deductsDebit.get(services)?.(database, next, later);
    }
  });
  return {};
}

function removeEntry(
  services: Services,
  { database, query }: Pick<Call, 'database' | 'query'>,
  entry: StoredLandlordEntry,
): object {
  // Collected before anything is removed, while the series is still complete. Without delete_all
  // the list is empty and just the entry itself goes.
  const following = query['delete_all'] === 'true' ? followersOf(services, database, entry) : [];
  services.db.transaction(() => {
    for (const removed of [...following, entry]) {
      // Checked for each entry inside the transaction, so a refusal halfway through a series also
      // takes back the removals before it.
      requireRemovable(services, database, removed.db_id, query['confirmed_delete'] === 'true');
      removeLandlordEntry(services, database, removed.db_id);
      deductsDebit.get(services)?.(database, removed, undefined);
    }
  });
  return {};
}

/** The later entries of a series. Leaves out those whose money has already moved in the agency's accounts. */
function followersOf(
  services: Services,
  database: string,
  { series, repeat_index }: StoredLandlordEntry,
): StoredLandlordEntry[] {
  // Single entries have no series to search by, so they have no followers.
  if (!series) return [];
  // The comparison is strict, which leaves out the entry itself: from entry 3 of 5, entries 4 and
  // 5 remain. An entry is skipped only if it has a transaction and is settled as well.
  return landlordEntries(services)
    .all(database, { series })
    .filter((other) => other.repeat_index! > repeat_index! && !(other.transaction && other.settled));
}

function listAccounts(services: Services, { database, query }: Call): LandlordAccountList {
  sendDuePayouts(services, database);
  const today = agencyDay();
  // Reads the balances of all accounts in one go, since filtering and the totals need them for
  // more accounts than the page shows.
  const balances = ledgerOf(services).balances(database, 'landlord', today);
  const overdue =
    query['smart_list'] === 'invoice_overdue'
      ? new Set(overdueInvoices(services, database, today).map((entry) => entry.account))
      : undefined;
  // Accounts the ledger has no balance for count as 0, so they appear in neither the credit nor
  // the debit list.
  const balanceOf = (account: number): number => balances.get(account)?.balance ?? 0;
  // An unknown or missing smart_list lets every account through: overdue is then undefined and the
  // last line falls back to true.
  const fits = (account: number): boolean => {
    if (query['smart_list'] === 'credit_balance') return balanceOf(account) > 0;
    if (query['smart_list'] === 'debit_balance') return balanceOf(account) < 0;
    return overdue?.has(account) ?? true;
  };
  const records = landlordAccounts(services);
  // Text that isn't a number becomes -1 instead of undefined, so a malformed id isn't mistaken for
  // a request without a contact filter.
  const contact = query['contact_id'] ? Number(query['contact_id']) || -1 : undefined;
  const owners = records.column(database, 'contact', { contact });
  // Read only keys and names of all accounts, and whole records for the page alone.
  const names = contactRecords(services).column(database, 'name', { db_id: [...owners.values()] });
  // Filtering comes before sorting and slicing, so pages are cut from the matching accounts alone.
  // Names compare by character code, which puts "Zoe" before "ana"; an account whose contact has
  // no name sorts first.
  const accounts = [...owners]
    .filter(([account]) => fits(account))
    .map(([account, owner]) => ({ account, name: names.get(Number(owner)) ?? '' }))
    .sort((one, other) => (one.name < other.name ? -1 : Number(one.name > other.name)))
    .map(({ account }) => account);
  // The page parameter is an offset, not a page number. With 120 accounts, next_page is "50", then
  // "100", then empty.
  const start = Number(query['page']) || 0;
  // Covers all matching accounts, not just the page. Balances of 300, -100 and 0 give a total of
  // 200, a credit total of 300 and a debit total of -100.
  const amounts = accounts.map(balanceOf);
  return {
    accounts: accounts
      .slice(start, start + PAGE)
      .map((account) => toLandlordAccount(services, database, records.get(database, account)!, balanceOf(account))),
    count: accounts.length,
    next_page: accounts.length > start + PAGE ? String(start + PAGE) : '',
    total_balance: sumMoney(amounts),
    total_credit_balance: sumMoney(amounts.filter((amount) => amount > 0)),
    total_debit_balance: sumMoney(amounts.filter((amount) => amount < 0)),
  };
}

/**
 * Without an account it searches the whole database, as the account list needs; listEntries passes
 * one to look at a single landlord.
 */
function overdueInvoices(services: Services, database: string, today: Day, account?: number): StoredLandlordEntry[] {
  return landlordEntries(services).all(database, {
    ...entriesWith('overdue', today)[0],
    type: 'invoice',
    ...(account && { account }),
  });
}

/** A page of entries, grouped by day: future ones in ascending order, others in descending order. */
function listEntries(
  services: Services,
  { database, query }: Pick<Call, 'database' | 'query'>,
  { db_id: account }: StoredLandlordAccount,
): LandlordTransactionList {
  const today = agencyDay();
  // Any other status, or none, is treated as paid.
  const status: LandlordTransactionStatus =
    query['status'] === 'predicted' || query['status'] === 'overdue' ? query['status'] : 'paid';
  const [from, to] = [readDay(query['start_at']), readDay(query['end_at'])];
  // Each end of the period is optional, and the day condition is left out altogether if neither
  // date can be read.
  const { rows, cursor } = landlordEntries(services).page(database, {
    where: {
      account,
      ...(query['property_id'] && { property: query['property_id'] }),
      ...((from || to) && { day: { ...(from && { from }), ...(to && { to }) } }),
    },
    either: entriesWith(status, today),
    order: ['day'],
    descending: status !== 'predicted',
    limit: PAGE,
    ...(query['page'] && { cursor: query['page'] }),
  });
  const shown = toLandlordTransactions(services, database, rows);
  // A Map keeps the order in which its keys first appear, so the days stay in the order of the
  // page.
  const days = Map.groupBy(shown, (entry) => entry.paid_at!);
  // Future days show the predicted balance, since the entries on them don't count as paid yet.
  const balanceAt = (day: Day): number => {
    const { balance, predicted } = landlordBalance(services, database, account, day);
    return status === 'predicted' ? predicted : balance;
  };
  // The overdue flag is added for paid entries only and looks at the whole account, whatever
  // period or property the list is filtered by.
  return {
    transactions: [...days].map(([date, transactions]) => ({ date, balance: balanceAt(date), transactions })),
    next_page: cursor,
    ...(status === 'paid' && { has_invoice_overdue: overdueInvoices(services, database, today, account).length > 0 }),
  };
}

/** The changes to store. Fields missing in the request stay as they are, and the type never changes. */
function changesOf(
  services: Services,
  database: string,
  sent: Sent,
  before?: StoredLandlordEntry,
): Partial<StoredLandlordEntry> {
  // paid_at is taken out so that it is stored only when it holds a day; an empty one leaves the
  // stored date alone.
  const { paid_at, ...changes } = changesOfEntry(sent);
  // Later spreads win over earlier ones. A stored -200 with 250 sent becomes -250, while a new
  // entry has no earlier sign to restore. The invoice fields are reset only if the invoice really
  // changes: sending the same invoice_id again keeps them, and null clears joined and
  // guaranteed_rental. The direction of the sides follows the stored type where there is one, so a
  // type in the request can't turn an existing entry around.
  return {
    ...changes,
    // Clients send amounts without a sign.
    ...(before && before.value < 0 && changes.value && { value: -Math.abs(changes.value) }),
    // If an invoice is reversed, its entries go back to `due_date`. A new date replaces that.
    ...(paid_at && { paid_at, ...(before?.joined && paid_at !== before.paid_at && { due_date: null }) }),
    ...(changes.invoice_id !== undefined &&
      changes.invoice_id !== (before?.invoice_id ?? null) && {
        joined: !!changes.invoice_id,
        deducted: undefined,
        invoice_is_paid: false,
        // The payout of a guaranteed rent deducts the debit without waiting for the tenant.
        guaranteed_rental:
          !!changes.invoice_id &&
          entriesOfInvoice(services, database, changes.invoice_id).some((entry) => entry.guaranteed_rental),
      }),
    ...(sent.property_address_complement !== undefined && {
      property_address_complement: String(sent.property_address_complement ?? ''),
    }),
    ...(sent.property_code !== undefined && { property_code: String(sent.property_code ?? '') }),
    ...sidesOfEntry(
      services,
      database,
      sent,
      (before?.transaction_type ?? sent.transaction_type) === 'income' ? 'in' : 'out',
    ),
  };
}

/** The payee's bank account must exist. A linked bank also needs the payee's tax number and a valid branch. */
function requirePayee(
  services: Services,
  database: string,
  { contact_id }: StoredLandlordAccount,
  entry: Partial<StoredLandlordEntry>,
): void {
  // A contact set on the entry goes before the landlord the account belongs to.
  const payeeId = entry.contact?.db_id ?? contact_id;
  if (hasLostAccount(services, database, payeeId, entry.payee ?? null)) refuse(400, 'payeeAccountGone');
  // The checks below matter only if the money leaves through an account with a bank integration;
  // other payouts are done here.
  if (!entry.debit || !financialAccounts(services).get(database, entry.debit)?.has_integration) return;
  const payee = contactRecords(services).get(database, payeeId);
  if (payee && !taxNumberOf(payee)) refuse(400, 'taxNumberMissing');
  const bankData = entry.payee?.db_id && payee?.bank_data.find((account) => account.id === entry.payee!.db_id);
  // Accepts one to five digits, optionally with a hyphen and a check character: "1234" and
  // "1234-X" pass, "123456" and "1234-56" don't. A payee account that isn't in the contact's bank
  // data skips this check.
  if (bankData && !/^\d{1,5}(-[\dxX])?$/.test(bankData.agency.trim())) refuse(400, 'branchInvalid');
}
