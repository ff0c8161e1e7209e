import { daysAgo } from '#core/dates/instant';
import { REVIEW_DAYS } from '#properties/property';
import { foldAccents } from '#core/texts/fold-accents';
import { contactRecords } from '#local/contacts/contact-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { ListQuery, Page } from '#local/store/collection';
import type { Condition, Conditions } from '#local/store/conditions';
import { rulesIn, staffOf } from '#local/users/user-records';
import type { Range } from '#properties/property';
import type { PropertyOrder, SentPropertySearch } from '#properties/property-search';
import { propertyRecords, type StoredProperty, wordsOf } from './property-records.ts';
import { foundBy, visibleTo } from './property-rights.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;
type Searched = ListQuery['search'];
type Asked = Pick<ListQuery, 'cursor' | 'limit' | 'either'> & { bounds?: string };

const NEW = 30;

const PROPERTIES: Conditions = { building: false, active: true };

/** The conditions of the smart lists, by their key. The default is `PROPERTIES`. */
const SMART_LISTS: Record<string, (uid: string) => Conditions> = {
  all_property_available: () => ({ ...PROPERTIES, status: 'available' }),
  buildings: () => ({ building: true, active: true }),
  all_buildings: () => ({ building: true, active: true }),
  my_properties: (uid) => ({ ...PROPERTIES, users: { has: uid } }),
  properties_with_plaque: () => ({ ...PROPERTIES, plaque: true }),
  out_of_date: () => ({ ...PROPERTIES, status: 'available', touched: { from: -daysAgo(REVIEW_DAYS) } }),
  new_properties: () => ({ ...PROPERTIES, age: { to: -daysAgo(NEW) } }),
  pending: () => ({ active: true, status: 'pending' }),
  site_no_publish: () => ({ ...PROPERTIES, published: false }),
  site_publish: () => ({ ...PROPERTIES, published: true }),
  updated_by_owner: () => ({ active: true, owner_changes: true }),
  properties_without_photos: () => ({ ...PROPERTIES, photos: 0 }),
  inactives: () => ({ active: false }),
  unavailable_properties: () => ({ ...PROPERTIES, status: ['solded', 'rented', 'reserved', 'with_proposal'] }),
};

/** One page of a list, with the number of properties that await a review. */
export function listProperties(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database' | 'query'>,
): Page<StoredProperty> & { pending: number; review: number } {
  const { query, database, user } = call;
  const records = propertyRecords(services);
  const seen = visibleTo(call);
  const either = seen && { either: seen };
  const where: Conditions = {
    ...(SMART_LISTS[query['smart_list'] ?? '']?.(user.uid) ?? PROPERTIES),
    ...(query['all_brokers'] === 'false' && { users: { has: user.uid } }),
    ...withinBounds(call, query['bounds']),
  };
  const page = records.page(database, {
    where,
    ...either,
    ...orderOf(query['order'] as PropertyOrder),
    cursor: query['cursor'] ?? '',
    limit: Number(query['limit']) || 50,
  });
  return {
    ...page,
    pending: records.count(database, SMART_LISTS['pending']!(user.uid), either),
    review: records.count(database, SMART_LISTS['updated_by_owner']!(user.uid), either),
  };
}

/**
 * Updates the count of pending properties in the menu of each user who may edit them. Pass the changed properties, so
 * that it does nothing when none of them is or was pending.
 */
export function countPending(
  services: Services,
  database: string,
  ...changed: (Pick<StoredProperty, 'status'> | undefined)[]
): void {
  if (changed.length && !changed.some((property) => property?.status === 'pending')) return;
  for (const user of staffOf(services, database)) {
    const either = visibleTo({ user, rules: rulesIn(services, user, database) }, 'read_write');
    const count = propertyRecords(services).count(database, SMART_LISTS['pending']!(user.uid), either && { either });
    services.values.set(`properties_pending/${user.uid}/${database}`, count || null);
  }
}

/** One page of the properties linked to a user, without those that the caller may not see. */
export function propertiesOfUser(services: Services, call: Caller, uid: string, cursor = ''): Page<StoredProperty> {
  const seen = visibleTo(call);
  return propertyRecords(services).page(call.database, {
    where: SMART_LISTS['my_properties']!(uid),
    ...(seen && { either: seen }),
    ...orderOf(undefined),
    cursor,
    limit: 50,
  });
}

/** Whether to add partners' properties: only to the first page of general lists, never on maps. */
export function showsNetworks({ query }: Pick<Call, 'query'>): boolean {
  const { smart_list = '', all_brokers, cursor, limit } = query;
  return ['', 'all', 'all_property_available'].includes(smart_list) && all_brokers !== 'false' && !cursor && !limit;
}

/** One page of a search. `either` narrows it further, and counts only if the caller may see all properties. */
export function searchProperties(
  services: Services,
  call: Caller,
  search: SentPropertySearch,
  { either, bounds, ...asked }: Asked = {},
): Page<StoredProperty> {
  const seen = visibleTo(call) ?? either;
  const where = { ...searchConditions(services, call, search), ...withinBounds(call, bounds) };
  const text = searchedText(call, search);
  const query = { where, search: text, ...(seen && { either: seen }), ...orderOf(search.order, search.interest) };
  const ids = narrowed(services, call.database, search, where);
  return propertyRecords(services).page(call.database, {
    ...query,
    where: { ...where, ...(ids && { db_id: ids }) },
    ...asked,
  });
}

function searchConditions(services: Services, call: Caller, search: SentPropertySearch): Conditions {
  const { interest, owner, link, smart_list, search_type, search_field, search_value = '' } = search;
  const { status, stage, finality, property_type, measure_type, city, neighborhood, ...fields } = search.fields ?? {};
  const statuses = [status ?? []].flat().filter(Boolean) as string[];
  const value = rangeOf(search.value);
  const sized = rangeOf(fields.useful_area) ?? rangeOf(fields.lot_area);
  const byOwner =
    search_field === 'owner' && search_value.trim() ? ownersNamed(services, call.database, search_value) : undefined;
  const places = (names: readonly string[] | undefined): Condition | undefined =>
    names?.length ? names.map((name) => foldAccents(name.trim())) : undefined;
  return {
    ...(smart_list && SMART_LISTS[smart_list]?.(call.user.uid)),
    ...(search_type === 'properties' && { building: false }),
    ...(search_type === 'buildings' && { building: true }),
    // A smart list sets the status itself.
    ...(!smart_list &&
      statuses.length &&
      (statuses.includes('inactive') ? { active: false } : { active: true, status: statuses })),
    stage: stage || undefined,
    finality: finality || undefined,
    type: property_type?.length ? property_type : undefined,
    measure: sized ? measure_type : undefined,
    city: places(city),
    neighborhood: places(neighborhood),
    bedroom: atLeast(fields.bedroom),
    suite: atLeast(fields.suite),
    bathroom: atLeast(fields.bathroom),
    garage: atLeast(fields.garage),
    useful_area: rangeOf(fields.useful_area),
    lot_area: rangeOf(fields.lot_area),
    ...priced(interest, rangeOf(fields.sale_value) ?? value, rangeOf(fields.rental_value) ?? value),
    links: linked(link),
    ...((owner || byOwner) && foundBy(call, 'owner')),
    ...(owner?.id && { owners: { has: String(owner.id) } }),
    ...(byOwner && { owners: { has: byOwner } }),
  };
}

/** The conditions for an interest and its price range. */
function priced(
  interest: SentPropertySearch['interest'],
  sale: Condition | undefined,
  rental: Condition | undefined,
): Conditions {
  if (interest === 'buy' || interest === 'sale') return { for_sale: true, sale };
  if (interest === 'rent') return { for_rent: true, vacation: false, rental };
  return interest === 'vacation_rental' ? { vacation: true, rental } : {};
}

const atLeast = (count: number | undefined): Condition | undefined =>
  Number(count) > 0 ? { from: Number(count) } : undefined;

function rangeOf(range: Range | undefined): { from?: number; to?: number } | undefined {
  const [from, to] = [Number(range?.min) || 0, Number(range?.max) || 0];
  return from || to ? { ...(from && { from }), ...(to && { to }) } : undefined;
}

function linked(link: SentPropertySearch['link']): Condition | undefined {
  const words = [link?.contact_id, link?.link_type].filter(Boolean);
  return words.length ? { has: words.join(' ') } : undefined;
}

function ownersNamed(services: Services, database: string, name: string): string[] {
  return contactRecords(services)
    .page(database, { search: name, limit: 200 })
    .rows.map((contact) => String(contact.db_id));
}

const SEARCHED_ALONE = ['code', 'city', 'building'];

function searchedText(call: Caller, { search_field: field, search_value: text = '' }: SentPropertySearch): Searched {
  if (field === 'owner') return '';
  if (field === 'neighborhood') {
    // The client sends the neighborhood with its city: "Pompeia, Santos".
    const [name = '', city = ''] = text.split(',');
    return `${wordsOf('neighborhood', name)} ${wordsOf('city', city)}`;
  }
  if (field === 'address' && text.trim()) return [{ words: wordsOf(field, text), where: foundBy(call, 'address') }];
  return field && SEARCHED_ALONE.includes(field) ? wordsOf(field, text) : searchAnywhere(call, text);
}

/** Searches all fields, but finds no property by a street that the user may not see. */
export function searchAnywhere(call: Caller, text: string): Searched {
  const known = foundBy(call, 'address');
  return known ? [{ words: text, where: known }, { words: wordsOf('open', text) }] : text;
}

/** Tests whether a property is in one of the neighborhoods. It compares the city too: many have a "Centro". */
function liesIn(chosen: readonly { name: string; city: string }[]): (property: StoredProperty) => boolean {
  const keyOf = (name: string, city: string): string => [name, city].map((word) => foldAccents(word.trim())).join();
  const keys = new Set(chosen.map(({ name, city }) => keyOf(name, city)));
  return ({ neighborhood, city }) => keys.has(keyOf(neighborhood, city));
}

/**
 * The keys of the properties that meet the conditions for which there is no index: all chosen features, free days, and
 * neighborhoods of several cities. Undefined when the search has none of these.
 */
function narrowed(
  services: Services,
  database: string,
  search: SentPropertySearch,
  where: Conditions,
): number[] | undefined {
  const features = (search.features ?? []).map((feature) => Number(feature.db_id));
  const { initial_date: from, final_date: to } = search.vacation_rental_dates ?? {};
  const days = search.interest === 'vacation_rental' && from && to;
  const { neighborhoods = [] } = search;
  const inSeveralCities = new Set(neighborhoods.map(({ city }) => city.trim())).size > 1;
  if (!features.length && !days && !inSeveralCities) return undefined;
  // Guests arrive in the afternoon and leave by noon, so they can follow others on the same day.
  const free = (property: StoredProperty): boolean =>
    !days ||
    property.property_calendar.every(
      (taken) =>
        taken.final_date <= `${from.slice(0, 10)}T14:00:00.000Z` ||
        taken.initial_date >= `${to.slice(0, 10)}T12:00:00.000Z`,
    );
  const isThere = inSeveralCities ? liesIn(neighborhoods) : () => true;
  return propertyRecords(services)
    .all(database, { ...where, ...(features[0] && { features: { has: String(features[0]) } }) })
    .filter(
      (property) =>
        features.every((id) => property.features.some((feature) => feature.db_id === id)) &&
        free(property) &&
        isThere(property),
    )
    .map((property) => property.db_id);
}

/** The bounds of a map, "south,west,north,east" in degrees. Leaves out properties whose address the user may not see. */
function withinBounds(call: Caller, bounds: string | undefined): Conditions {
  const [south, west, north, east] = (bounds ?? '').split(',').map(Number);
  const complete = [south, west, north, east].every((degrees) => Number.isFinite(degrees));
  return bounds && complete
    ? { latitude: { from: south!, to: north! }, longitude: { from: west!, to: east! }, ...foundBy(call, 'address') }
    : {};
}

function orderOf(
  order: PropertyOrder | undefined,
  interest?: SentPropertySearch['interest'],
): Pick<ListQuery, 'order' | 'descending'> {
  const price = interest === 'buy' || interest === 'sale' ? 'sale' : interest ? 'rental' : 'price';
  switch (order) {
    case 'code':
      return { order: ['number'] };
    case 'min_value':
      return { order: ['building', price] };
    case 'max_value':
      return { order: [price], descending: true };
    case 'min_area':
      return { order: ['building', 'size'] };
    case 'max_area':
      return { order: ['size'], descending: true };
    case 'property_type':
      return { order: ['type', 'touched'] };
    case 'created_at':
      return { order: ['age'] };
    default:
      return { order: ['touched'] };
  }
}
