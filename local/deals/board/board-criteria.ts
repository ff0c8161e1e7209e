/*
 * Turns a board request into two parts: conditions for the store, and a test in memory for what
 * those conditions can't express. Values in the query go before those of the saved filter, which
 * fill in status, interest and user when the query leaves them out. The remaining requirements,
 * such as news, properties and the search profile, are collected as separate tests that a deal
 * must pass together. The caller reads deals with `where` first and then applies `fits`, so the
 * tests see only deals that the conditions let through.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { type DealFilterCondition, isMandatory } from '#deals/deal-filter';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { dealFilters, fitsFilter } from './deal-filters.ts';
import type { StoredDeal, StoredProfile } from '../deal-records.ts';
import type { DealView } from '../deal-view.ts';
import { priceRange } from '../matching.ts';
import { reserveRecords } from '../reserves/reserve-records.ts';
import { visitsOfDeal } from '../deal-hooks.ts';

type Fits = (deal: StoredDeal) => boolean;

export interface Criteria {
  where: Conditions;
  /** Conditions that the database can't check; undefined if the filter has none. */
  fits?: Fits;
}

/** Days without a change after which a deal is out of date. */
const OUT_OF_DATE = 30;
const DAY = 86_400_000;

/** Translates a board's filter into conditions. Clients send "null" for values that aren't set. */
export function criteriaOf(services: Services, call: Call, view: DealView): Criteria {
  const { user } = call;
  // Empty texts are dropped along with "null", so the `??` fallbacks below see a missing key and
  // can turn to the saved filter.
  const query = Object.fromEntries(Object.entries(call.query).filter(([, value]) => value && value !== 'null'));
  // An id without a stored filter counts as a filter without conditions, not as an error.
  const saved = query['filter_id'] ? (dealFilters(services).get(call.database, query['filter_id'])?.filters ?? []) : [];
  const fits: Fits[] = saved.length ? [(deal) => fitsFilter(deal, view, saved)] : [];
  // Any status other than "win" and "lost" becomes "in progress" in `where`. "stagnant" and
  // "out_of_date" therefore narrow down the deals in progress: the first through a test, the
  // second through `touched`.
  const status = query['deal_status'] ?? conditionOf(saved, 'others')?.value;
  if (status === 'stagnant') fits.push((deal) => view.isStagnant(deal));
  if (query['only_new_properties'] === 'true') fits.push((deal) => view.hasNews(deal));
  if (query['property_id'] || (query['property_in'] ?? 'all') !== 'all')
    fits.push(withProperty(services, call, query['property_in'], query['property_id']));
  if (PROFILE.some((name) => query[name])) fits.push((deal) => wants(deal, query, view));
  const interest = query['deal_type'] ?? conditionOf(saved, 'type_of_deal')?.value;
  // The `touched` bound is the negated moment of 30 days ago: if now is day 100, it is 30 - 100 =
  // -70 days. Among negated times a larger number is an earlier moment, so a lower bound keeps
  // what is at least 30 days old.
  const where: Conditions = {
    status: status === 'win' || status === 'lost' ? status : 'in progress',
    ...(interest && interest !== 'all' && { interest }),
    ...(status === 'out_of_date' && { touched: { from: OUT_OF_DATE * DAY - Date.now() } }),
    ...usersOf(query['user_id'] ?? userOf(saved), user.uid),
  };
  // `fits` is left out rather than set to a test that accepts everything, because its absence
  // tells `readBoard` that the database can page and sum by itself.
  return { where, ...(fits.length && { fits: (deal: StoredDeal) => fits.every((one) => one(deal)) }) };
}

const conditionOf = (conditions: readonly DealFilterCondition[], field: string): DealFilterCondition | undefined =>
  conditions.find((condition) => condition.field === field && isMandatory(condition));

/**
 * Gives the same words that `user_id` may have in the query, so `usersOf` can read both. Only
 * "define_user" stands for a uid, which is then in `value`; without a condition on users the
 * result is "all_users".
 */
function userOf(conditions: readonly DealFilterCondition[]): string {
  const { condition = 'all_users', value = '' } = conditionOf(conditions, 'users') ?? {};
  return condition === 'define_user' ? String(value) : condition;
}

/**
 * No restriction must mean no `user` key at all, since `seenOf` takes any defined value as a
 * request for a certain user. An empty text asks for deals without a user.
 */
function usersOf(user: string, own: string): Conditions {
  if (user === 'all' || user === 'all_users') return {};
  if (user === 'my_deals' || user === 'my_cards') return { user: own };
  return { user: user === 'without_user' ? '' : user };
}

/** Deals whose contact was shown, has visited or has reserved the given property, or any property without `id`. */
function withProperty(services: Services, call: Call, way = 'all', id?: string): Fits {
  const same = (property: string | number): boolean => !id || String(property) === id;
  // Collected once, before any deal is tested, so that each test is a lookup in the set and not
  // another read of the reserves.
  const reserved = new Set(
    reserveRecords(services)
      .all(call.database, id ? { property: Number(id) } : {})
      .map((reserve) => reserve.deal_id),
  );
  const ways: Record<string, Fits> = {
    presented: (deal) => deal.properties_presented.some((shown) => same(shown.property_id)),
    // A visit counts once its date has passed and if it names a property. Without a registered
    // source of visits, no deal counts as visited.
    visited: (deal) =>
      (visitsOfDeal.get(services)?.(call, deal.db_id) ?? []).some(
        ({ property, date }) => !!property && same(property.db_id) && Date.parse(date) <= Date.now(),
      ),
    reserved: (deal) => reserved.has(deal.db_id),
  };
  // "all" is not a key of `ways`, so it ends up here: with property 7, a deal fits if 7 was
  // presented, visited or reserved. One of the three is enough.
  return ways[way] ?? ((deal) => Object.values(ways).some((one) => one(deal)));
}

const PROFILE = [
  'interest',
  'max_value',
  'min_value',
  'value',
  'suite',
  'garage',
  'bedroom',
  'finality',
  'type',
  'stage',
  'neighborhood',
  'city',
  'max_area',
  'min_area',
  'initial_date',
  'final_date',
];

/** Whether the deal's search profile matches the filter. */
function wants(deal: StoredDeal, query: Record<string, string>, view: DealView): boolean {
  const { interest, value } = query;
  // The days of a stay are sent with a time, which has no meaning.
  const [initial_date, final_date] = [query['initial_date'], query['final_date']].map((day) => day?.slice(0, 10));
  if (interest && deal.interest !== interest) return false;
  if (!isBetween(deal.value, query['min_value'], query['max_value'])) return false;
  // The stay has to overlap the asked days, not lie within them. An end with a time needs no cut,
  // as "2030-05-10T09" sorts after "2030-05-10". A start does: uncut, it would also sort after its
  // own day and miss a filter that ends on that day.
  if (initial_date && !(deal.vacation_end && deal.vacation_end >= initial_date)) return false;
  if (final_date && !(deal.vacation_start && deal.vacation_start.slice(0, 10) <= final_date)) return false;
  const group = view.group(deal.group);
  // `value` works the other way round from `min_value` and `max_value`: it is one price, which
  // must lie in the range that `priceRange` derives from the deal and its group's `range_value`.
  // Without a group the check is skipped.
  const prices = value && group ? priceRange({ ...deal, range: group.range_value }) : undefined;
  if (prices && !isBetween(Number(value), prices.from, prices.to)) return false;
  const ofProfile = PROFILE.filter(
    (name) => !['interest', 'max_value', 'min_value', 'value', 'initial_date', 'final_date'].includes(name),
  );
  // One profile must meet the whole request; two profiles that each meet half of it don't add up.
  // A deal without profiles passes only if none of these names is set.
  return !ofProfile.some((name) => query[name]) || deal.profile.some((profile) => isLike(profile, query));
}

function isLike(profile: StoredProfile, query: Record<string, string>): boolean {
  const { finality, type, stage, neighborhood, city } = query;
  const places = profile.neighborhoods.map(foldAccents);
  // Rooms are minimums, so 2 bedrooms also finds 3. `type` may list several types separated by
  // commas. A neighborhood is compared by the part before the first ", ", while a city may match
  // the end of a city or of a neighborhood entry, as "campinas" does in "centro, campinas".
  return (
    (['suite', 'garage', 'bedroom'] as const).every((room) => profile[room] >= Number(query[room] ?? 0)) &&
    (!finality || profile.finality === finality) &&
    (!type || type.split(',').includes(profile.type)) &&
    (!stage || stage === 'none' || profile.stage === stage) &&
    (!neighborhood || places.some((place) => place.split(', ')[0] === foldAccents(neighborhood).split(', ')[0])) &&
    (!city || [...profile.cities.map(foldAccents), ...places].some((place) => place.endsWith(foldAccents(city)))) &&
    isBetween(profile.minimum_area, query['min_area'], query['max_area'])
  );
}

/**
 * Both bounds are inclusive. A bound that is missing, empty or the number 0 is open, but the text
 * "0" is a real bound.
 */
function isBetween(value: number, from: string | number | undefined, to: string | number | undefined): boolean {
  return (!from || value >= Number(from)) && (!to || value <= Number(to));
}
