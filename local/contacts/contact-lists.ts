import { daysAgo } from '#core/dates/instant';
import { plainTaxNumber } from '#core/validation/tax-number';
import { isCnpj } from '#core/validation/validation-rules';
import type { Call } from '#local/rest/api';
import { agencyDay } from '#local/settings/agency-day';
import type { Collection, ListQuery, Page } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import type { StoredContact } from './contact-records.ts';
import { visibleTo } from './contact-rights.ts';

const thisMonth = (): string => agencyDay().slice(5, 7);

/** The smart lists, by the key that the client sends. */
const SMART_LISTS: Record<string, () => Conditions> = {
  favorites: () => ({ rank: 0 }),
  pending: () => ({ pending: true }),
  new_contacts: () => ({ age: { to: -daysAgo(30) } }),
  new_leads: () => ({ age: { to: -daysAgo(30) } }),
  birthdays_month: () => ({ birthday: { from: `${thisMonth()}-00`, to: `${thisMonth()}-99` } }),
  out_of_date_90_days: () => ({ touched: { to: new Date(daysAgo(90)).toISOString() } }),
  without_manager: () => ({ manager: '' }),
  inactives: () => ({ active: false }),
};

const list = (text: string | undefined): string[] => (text ?? '').split(',').filter(Boolean);

/** Older records have the tag "client" instead of "customer". */
const tagsOf = (text: string | undefined): string[] =>
  list(text).flatMap((tag) => (tag === 'customer' ? [tag, 'client'] : tag));

/** Returns a page of the contacts that match the query and that the user may see. */
export function readContacts(
  records: Collection<StoredContact>,
  call: Call,
  more: Pick<ListQuery, 'search'> = {},
): Page<StoredContact> & { pending: number } {
  const { query, database } = call;
  const leads = query['contact_type'] === 'lead';
  const kinds: Conditions = query['contact_type']
    ? { type: query['contact_type'] }
    : { type: ['person', 'organization'] };
  const seen = visibleTo(call, leads);
  const either = seen && { either: seen };
  const inactive = query['inactive'] === 'true';
  const where: Conditions = {
    ...kinds,
    // A list shows either active or inactive contacts. A search with `inactive` finds both.
    ...(!(inactive && more.search) && { active: !inactive }),
    ...(query['tags'] && { tags: { has: tagsOf(query['tags']) } }),
    ...(list(query['media_source']).length && { source: list(query['media_source']) }),
    ...(query['manager_id'] && { manager: query['manager_id'] }),
    ...SMART_LISTS[query['smart_list'] ?? '']?.(),
  };
  const page = records.page(database, {
    ...more,
    ...either,
    where,
    ...orderOf(query['order']),
    limit: Number(query['limit']) || 50,
    ...(query['cursor'] && { cursor: query['cursor'] }),
  });
  // Searches don't show this number, and run at every pause in typing.
  return {
    ...page,
    pending: more.search ? 0 : records.count(database, { ...kinds, active: true, pending: true }, either),
  };
}

function orderOf(order: string | undefined): Pick<ListQuery, 'order' | 'descending'> {
  if (order === 'recently_created') return { order: ['active', 'age'] };
  return order === 'desc' ? { order: ['name'], descending: true } : { order: ['active', 'rank', 'name'] };
}

/** Reads a search text of unknown kind as a number. A text with letters is only a number if it is a CNPJ. */
export const numberIn = (text: string): string => (!/\p{L}/u.test(text) || isCnpj(text) ? plainTaxNumber(text) : '');
