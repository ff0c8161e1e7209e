/*
 * Answers requests for contract lists, page by page. A call's query or its cursor picks a list
 * name, which `selected` turns into the conditions and order of a smart list, and `searched` into
 * those of a search. The conditions refer to columns that `contractRecords` computes, where an
 * empty string stands for a missing day. The same conditions serve the page and the total value,
 * and `ContractView` turns each stored contract into a row of the reply.
 */
import type { ContractListReply } from '#contracts/contract';
import { wantedWords } from '#local/contacts/matches-search';
import type { ContractSmartListEnum } from '#contracts/contract-smart-lists';
import { addDays, readDay } from '#core/dates/day';
import { foldAccents } from '#core/texts/fold-accents';
import { numberIn } from '#local/contacts/contact-lists';
import { contactRecords, emailsOf, type StoredContact } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { ListQuery } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { contractRecords, RUNNING } from './contract-records.ts';
import { ContractView } from './contract-view.ts';

const PAGE = 30;

/**
 * An end that wasn't sent must be absent, not `undefined`, because a spread `undefined` would
 * replace the default start '1'.
 */
interface Range {
  from?: string;
  to?: string;
}

const active = { status: 'active' };
/**
 * Starting at '1' leaves out empty strings, which sort before it, so contracts without such a day
 * don't count as past.
 */
const before = (today: string): Range => ({ from: '1', to: addDays(today, -1) });

/** The smart lists, by the key that clients send. Lists with a range are sorted by its days. */
const SMART_LISTS: Record<ContractSmartListEnum, (range: Range, today: string) => Pick<ListQuery, 'where' | 'order'>> =
  {
    actives: () => ({ where: active }),
    all: () => ({}),
    checklist_pending_items: () => ({ where: { status: RUNNING, unchecked: true } }),
    with_annual_readjustment: (range) => ({ where: { readjusted: { from: '1', ...range } }, order: ['readjusted'] }),
    without_annual_readjustment: () => ({ where: { ...active, follows_index: false } }),
    // Contracts that continue indefinitely have an empty `end`, so the default start keeps them
    // out.
    contracts_to_finish: (range) => ({ where: { ...active, end: { from: '1', ...range } }, order: ['end'] }),
    insurance_and_additional_to_expire: (range) => ({
      where: { ...active, insured_until: { from: '1', ...range } },
      order: ['insured_until'],
    }),
    // Ignores the client's range. An insurance that ends today isn't late yet.
    insurance_and_additional_late: (_, today) => ({
      where: { ...active, insured_until: before(today) },
      order: ['insured_until'],
    }),
  };
/**
 * Checks own keys only, so that inherited names such as 'toString' aren't taken for lists.
 */
const isSmartList = (name: string): name is ContractSmartListEnum => Object.hasOwn(SMART_LISTS, name);

/**
 * One page of a smart list or a search. The cursor contains the name of its list, because clients may send another one
 * with it after they have reloaded the usual list.
 */
export function listContracts(services: Services, call: Call): ContractListReply {
  const { database, query } = call;
  const { search_text, smart_list = '' } = query;
  // Even an empty `search_text` means a search, and unknown list names fall back to the active
  // contracts.
  const asked = search_text !== undefined ? 'search' : isSmartList(smart_list) ? smart_list : 'actives';
  // The cursor 'all.x' continues the list 'all' at 'x', whatever list the query names.
  const [list = asked, cursor = ''] = query['cursor']?.split('.') ?? [];
  const records = contractRecords(services);
  // Newest first, unless the smart list brings its own order.
  const wanted: ListQuery = {
    order: ['age'],
    ...(isSmartList(list) ? selected(list, query) : searched(services, database, query)),
  };
  const page = records.page(database, { ...wanted, limit: PAGE, ...(cursor && { cursor }) });
  const view = new ContractView(services, call);
  return {
    contracts: page.rows.map((contract) => view.row(contract)),
    count: page.count,
    cursor: page.cursor && `${list}.${page.cursor}`,
    // Only the first page needs the total.
    ...(!cursor && { value_total: records.sum(database, 'value', wanted) }),
  };
}

function selected(
  list: ContractSmartListEnum,
  { start_at, end_at }: Record<string, string>,
): Pick<ListQuery, 'where' | 'order'> {
  const [from, to] = [readDay(start_at), readDay(end_at)];
  return SMART_LISTS[list]({ ...(from && { from }), ...(to && { to }) }, agencyDay());
}

/** The most contacts or properties that a search considers. */
const MANY = 300;

/** The conditions of a search. Without a field it searches code, contacts and property. */
function searched(
  services: Services,
  database: string,
  query: Record<string, string>,
): Pick<ListQuery, 'where' | 'either'> {
  const { search_type: field, contact_id } = query;
  const text = query['search_text']?.trim() ?? '';
  const where: Conditions = contact_id ? { contacts: { has: contact_id } } : {};
  // Blank text finds all contracts, or all those of the given contact.
  if (!text) return { where };
  if (field === 'status') return { where: text === 'all' ? where : { ...where, status: text } };
  if (field === 'code') return { where: { ...where, code: text } };

  // Searches contacts first, then keeps those that pass `fits`. Ids become strings because the
  // `contacts` column holds strings.
  const customers = (search: string | string[], fits = (_: StoredContact): boolean => true): Conditions => {
    const { rows } = contactRecords(services).page(database, { search, limit: MANY });
    return { contacts: { has: rows.filter(fits).map((contact) => String(contact.db_id)) } };
  };
  const property = (): Conditions => {
    const { rows } = propertyRecords(services).page(database, { search: text, limit: MANY });
    return { property: rows.map((one) => one.db_id) };
  };
  // Words may be in any order: 'Silva Jose' fits 'José da Silva'.
  const holds = (value: string): boolean =>
    foldAccents(text)
      .split(/\s+/)
      .every((word) => foldAccents(value).includes(word));
  const document = numberIn(text);
  // These are functions so that only the chosen group queries contacts or properties.
  const groups: Record<string, () => Conditions[]> = {
    property_address: () => [property()],
    contact_fullname: () => [customers(text, ({ name }) => holds(name))],
    contact_email: () => [customers(text, (contact) => emailsOf(contact).some(holds))],
    contact_cpf: () => [customers(wantedWords('cpf', text))],
    contacts_cnpj: () => [customers(wantedWords('cnpj', text))],
  };
  // CPF and phone number join in only when `numberIn` yields at least six characters.
  const everywhere = (): Conditions[] => [
    { code: text },
    property(),
    customers(text),
    ...(document.length > 5 ? ['cpf', 'phone_number'].map((kind) => customers(wantedWords(kind, document))) : []),
  ];
  return { where, either: (groups[field ?? ''] ?? everywhere)() };
}
