/*
 * Answers the lease list and the lease search. Both turn the client's parameters into a
 * `ListQuery` and hand it to `answer`, which runs the readjustments, reads one page and adds the
 * totals. Searches by contact or property first look up matching ids and then use them as
 * conditions on the leases. Nothing is kept between calls: the client sends back the cursor to get
 * the next page.
 */
import { wantedWords } from '#local/contacts/matches-search';
import { addDays, readDay } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { numberIn } from '#local/contacts/contact-lists';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords, wordsOf } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { ListQuery } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import type { LeaseList } from '#leases/lease-answers';
import { leaseRecords, monthlyFee, type StoredLease } from './lease-records.ts';
import { LeaseView } from './lease-view.ts';
import { readjustLeases, withPresentRent } from './billing/readjustment.ts';

const PAGE = 30;
const NEWEST = ['age'];

interface Range {
  from?: string;
  to?: string;
}

/** The smart lists, by the client's key. Lists with a range are sorted by its day. */
const SMART_LISTS: Record<string, (range: Range, today: string) => Pick<ListQuery, 'where' | 'order'>> = {
  all: () => ({}),
  checklist_pending_items: () => ({ where: { status: ['active', 'in_progress'], unchecked: true } }),
  // Days are compared as text: '1' sorts after an empty value but before a day such as
  // '2025-03-10', so leases without a day stay out. A `from` in the range replaces it.
  with_annual_readjustment: (range) => ({ where: { readjusted: { from: '1', ...range } }, order: ['readjusted'] }),
  without_annual_readjustment: () => ({ where: { status: 'active', stay: false, follows_index: false } }),
  leases_to_finish: (range) => ({ where: { status: 'active', stay: false, end: range }, order: ['end'] }),
  guarantee_to_expire: (range) => ({
    where: { status: 'active', guaranteed_until: { from: '1', ...range } },
    order: ['guaranteed_until'],
  }),
  // Ignores the client's range. The list stops at yesterday: on 2025-03-10 it ends with
  // 2025-03-09, so a guarantee that expires today isn't late yet.
  guarantee_late: (_, today) => ({
    where: { status: 'active', guaranteed_until: { from: '1', to: addDays(today, -1) } },
    order: ['guaranteed_until'],
  }),
  insurance_and_additional_to_expire: (range) => ({
    where: { status: 'active', insured_until: { from: '1', ...range } },
    order: ['insured_until'],
  }),
  insurance_and_additional_late: (_, today) => ({
    where: { status: 'active', insured_until: { from: '1', to: addDays(today, -1) } },
    order: ['insured_until'],
  }),
};

/** The default list: active leases except vacation rentals. */
const usual = (): Pick<ListQuery, 'where'> => ({ where: { status: 'active', stay: false } });

/**
 * An unknown or missing `smart_list` gives the default list. Days that can't be used are left out
 * of the range altogether, since an undefined `from` would overwrite the lower bound '1' of some
 * lists.
 */
export function listLeases(services: Services, call: Call): LeaseList {
  const { smart_list = '', start_at, end_at } = call.query;
  const [from, to] = [readDay(start_at), readDay(end_at)];
  return answer(
    services,
    call,
    (SMART_LISTS[smart_list] ?? usual)({ ...(from && { from }), ...(to && { to }) }, agencyDay()),
  );
}

/**
 * Blank search text sets no condition. With `owner_id`, the result is narrowed to the leases of
 * that landlord.
 */
export function searchLeases(services: Services, call: Call): LeaseList {
  const { owner_id, search_text = '', search_type = '' } = call.query;
  const query = search_text.trim() ? searched(services, call.database, search_type, search_text.trim()) : {};
  if (!owner_id) return answer(services, call, query);
  const owned = leasesOf(services, call.database, [Number(owner_id)]);
  // A search by landlord already has a condition on `db_id`, which the spread below would lose, so
  // the two lists are intersected by hand: owned 3, 5, 8 and found 5, 9 leave 5.
  const found = query.where?.['db_id'] as number[] | undefined;
  return answer(services, call, {
    ...query,
    where: { ...query.where, db_id: found ? owned.filter((id) => found.includes(id)) : owned },
  });
}

/**
 * The order of a list replaces `NEWEST`, while the page size and cursor can't be changed by the
 * query. Readjustment runs before any lease is read, so that rows and totals start from the same
 * state.
 */
function answer(services: Services, call: Call, query: ListQuery): LeaseList {
  const { database } = call;
  readjustLeases(services, database);
  const records = leaseRecords(services);
  const { cursor = '' } = call.query;
  const {
    rows,
    cursor: next,
    count,
  } = records.page(database, { order: NEWEST, ...query, limit: PAGE, ...(cursor && { cursor }) });
  const view = new LeaseView(services, call);
  // Totals are needed only with the first page.
  const { where, either = [] } = query;
  // Leases whose stored value starts after today. The summed columns hold that later value, so the
  // difference to the present rent is added: 1,100 stored and 1,000 at present adds -100.
  const later = { ...where, value_from: { from: addDays(agencyDay(), 1) } };
  const raised = cursor ? [] : records.all(database, later, [], either.length ? { either } : {});
  // Sums over the whole query, not just the page. Later pages get 0.
  const sum = (column: 'value' | 'fee', read: (lease: StoredLease) => number): number =>
    cursor
      ? 0
      : sumMoney([
          records.sum(database, column, query),
          ...raised.map((lease) => read(withPresentRent(lease)) - read(lease)),
        ]);
  // The count of online leases in progress ignores the query: it covers the whole database.
  return {
    leases: rows.map((lease) => view.row(lease)),
    cursor: next,
    count,
    count_lease_digital_real_estate: cursor ? 0 : records.count(database, { online: true, status: 'in_progress' }),
    value_total: sum('value', ({ value }) => value),
    management_fee_total: sum('fee', monthlyFee),
  };
}

/** Limits the contacts or properties that a search considers. */
const MAX_MATCHES = 300;

/**
 * The query for a search. Without a field it searches the code, the address, and the names and numbers of tenants and
 * landlords.
 */
function searched(
  services: Services,
  database: string,
  field: string,
  text: string,
): Pick<ListQuery, 'where' | 'either'> {
  const contacts = (search: string | string[]): number[] =>
    contactRecords(services)
      .page(database, { search, limit: MAX_MATCHES })
      .rows.map((contact) => contact.db_id);
  const properties = (search: string): number[] =>
    propertyRecords(services)
      .page(database, { search, limit: MAX_MATCHES })
      .rows.map((property) => property.db_id);
  // Splits a field such as 'tenants.cpf' into whom to search and by what. A field without a dot
  // leaves `what` empty.
  const [who, what = ''] = field.split('.');
  const digits = numberIn(text);
  const isNumber = !!digits;
  // Up to five digits are taken for a lease code alone; longer numbers are also looked up as CPF
  // and phone number.
  const isDocument = isNumber && digits.length > 5;

  if (field === 'status') return text === 'all' ? {} : { where: { status: text } };
  if (field === 'code') return { where: { code: text } };
  if (field === 'property.address') return { where: { property: properties(wordsOf('address', text)) } };
  const found = contacts(what.startsWith('c') ? wantedWords('cpf', text) : text);
  if (who === 'tenants') return { where: { tenants: { has: found.map(String) } } };
  if (who === 'owners') return { where: { db_id: leasesOf(services, database, found) } };
  const numbers = ['cpf', 'phone_number'].flatMap((kind) => (isDocument ? contacts(wantedWords(kind, digits)) : []));
  // Text that counts as a number isn't matched against names: 1234 finds no people and is left to
  // the code, while 123456 also finds people by CPF or phone.
  const people = isNumber ? numbers : found;
  const groups: Conditions[] = [
    { tenants: { has: people.map(String) } },
    { db_id: leasesOf(services, database, people) },
  ];
  return { either: [...groups, isNumber ? { code: digits } : { property: properties(text) }] };
}

/** The leases of the given landlords: running leases of their properties, and ended ones that stored them as owners. */
function leasesOf(services: Services, database: string, owners: readonly number[]): number[] {
  const keys = owners.map(String);
  const owned = propertyRecords(services)
    .all(database, { owners: { has: keys } })
    .map((property) => property.db_id);
  const records = leaseRecords(services);
  // A lease that both queries find is listed twice, which doesn't matter as long as callers only
  // test ids against the list.
  return [
    ...records.all(database, { property: owned, over: false }),
    ...records.all(database, { owners: { has: keys } }),
  ].map((lease) => lease.db_id);
}
