/*
 * Registers the read routes that answer with figures about properties: area ranges, regional
 * prices, visits, matching deals, calendar items and two reports. Figures owned by other areas
 * come through hooks, and the routes for deals and visits fall back to zero or empty answers when
 * no hook is set. Stored records supply the rest, except the weekly views, which are simulated
 * from the property's key.
 */
import { addDays, addMonths } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import { randomNumbers } from '#local/demo/book';
import { advertsOfProperty } from '#local/integrations/advert-records';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import type { Range } from '#properties/property';
import type { ListedInMonth, PropertyMeasureUnit, PropertyVisits, RegionValues } from '#properties/property-answers';
import { PropertyAreaType } from '#properties/property-enums';
import { foldAccents } from '#core/texts/fold-accents';
import { propertyRecords, type StoredProperty } from './property-records.ts';
import { visibleTo } from './property-rights.ts';
import { calendarOfProperty, dealsOfProperty, dealsWanting, visitsOfProperty } from './property-hooks.ts';

const MONTHS = 12;
const WEEKS = 12;

/**
 * Keyed by the first two letters of the language, so "en-US" finds "en". Other languages, or none,
 * get the "pt" list.
 */
const MEASURES: Record<string, PropertyMeasureUnit[]> = {
  pt: [
    { initials: 'M²', name: 'Metro quadrado' },
    { initials: 'Ha', name: 'Hectare' },
    { initials: 'Alq', name: 'Alqueire' },
  ],
  en: [
    { initials: 'Sqft', name: 'Square foot' },
    { initials: 'M²', name: 'Square metre' },
    { initials: 'Ac', name: 'Acre' },
    { initials: 'Ha', name: 'Hectare' },
  ],
};

interface AskedRange {
  measure_type?: string;
  property_status?: string;
  area_type?: PropertyAreaType;
  property_types?: string | string[];
}

/** Statistics of properties, and the ranges of their areas. */
export function registerPropertyFigures(services: Services, found: (call: Call) => StoredProperty): void {
  const { api } = services;
  const records = propertyRecords(services);

  api.get('/property/measures', {}, ({ query }) => MEASURES[(query['language'] ?? '').slice(0, 2)] ?? MEASURES['pt']);
  api.post<AskedRange>('/property/range-areas', { area: 'property', needs: 'read' }, ({ database, body }): Range => {
    const { measure_type, property_status, property_types, area_type = 'useful_area' } = body;
    // The asked name becomes a field of the query, so it is accepted only if it is one of the
    // enum's values. Others fall back to the useful area.
    const field = Object.values(PropertyAreaType).find((type) => type === area_type) ?? 'useful_area';
    const where = {
      active: true,
      measure: measure_type,
      status: property_status || undefined,
      type: property_types?.length ? property_types : undefined,
    };
    // Reads each end of the range as the first row of a sorted page, ascending for the minimum and
    // descending for the maximum. Starting at 1 keeps properties without an area from making the
    // minimum 0. If nothing fits, both ends are 0.
    const sized = { where: { ...where, [field]: { from: 1 } }, order: [field], limit: 1 };
    const end = (descending: boolean): number => records.page(database, { ...sized, descending }).rows[0]?.[field] ?? 0;
    return { min: end(false), max: end(true) };
  });

  api.get('/property/:id/region-values', {}, (call) => regionValues(services, call.database, found(call)));
  api.get('/property/:id/adverts', {}, (call) => advertsOfProperty(services, call.database, found(call).db_id));
  api.get('/property/:id/visits', {}, (call) => visits(services, call, found(call)));
  api.get('/property/:id/deals-match', {}, (call) => {
    const { database, query, params } = call;
    // A namespace equal to the caller's own database counts as no partner at all.
    const from = query['namespace'] === database ? undefined : query['namespace'];
    // A partner's property is not looked up with found, so this branch asks for the read right
    // itself and passes on the key from the path.
    if (from) call.require('property', 'read');
    return {
      count: dealsWanting.get(services)?.(call, from ? Number(params['id']) : found(call).db_id, from) ?? 0,
    };
  });
  api.get('/property/:id/deals-statistics', {}, (call) => {
    const property = found(call);
    return dealsOfProperty.get(services)?.(call, property.db_id) ?? { deals: [], contacts: [] };
  });
  api.get('/property/:id/calendar-items', {}, (call) => {
    const { only_futures, calendar_item_type: type } = call.query;
    const items = calendarOfProperty(services, call, found(call).db_id);
    // Compares the end of an item, not its start, so that one still under way counts as a future
    // item.
    return items.filter(
      (item) =>
        (!type || item.calendar_item_type === type) &&
        (only_futures !== 'true' || Date.parse(item.final_date) >= Date.now()),
    );
  });

  api.get('/reports/properties', {}, (call) => {
    const { database, rules, user, query } = call;
    call.answerLevel(call.level('property'));
    call.answerRules(rules.property ?? {});
    // Asking for all brokers is not enough: the user must be an administrator or have the right to
    // read others' properties. Otherwise the report silently narrows to the user's own.
    const all = query['all_brokers'] === 'true' && (rules.admin || allows(rules.property?.other, 'read'));
    const either = visibleTo(call);
    // Applies the caller's visibility to both reports and leaves out buildings. It doesn't filter
    // by active, so each report must do that itself if it needs to.
    const read = (where: Conditions): StoredProperty[] =>
      records.all(database, { building: false, ...where }, [], either ? { either } : {});
    if (query['report_name'] === 'property_by_status')
      return offered(read({ active: true, status: 'available', ...(!all && { users: { has: user.uid } }) }));
    // Without the wider right, only properties that link the user as listing broker count here,
    // while the status report goes by the users of a property.
    return listedByMonth(read(all ? {} : { links: { has: `${user.uid} listing broker` } }), new Date());
  });
}

/**
 * The groups can overlap: a home with both a sale and a rental value counts in two of them. Stays
 * are left out of rent, and count as vacation rentals even without a price.
 */
function offered(properties: readonly StoredProperty[]): Record<'sale' | 'rent' | 'vacation_rental', number> {
  const count = (fits: (property: StoredProperty) => boolean): number => properties.filter(fits).length;
  return {
    sale: count((property) => !!property.sale_value),
    rent: count((property) => !!property.rental_value && !property.vacation_rental),
    vacation_rental: count((property) => property.vacation_rental),
  };
}

/**
 * How many properties were listed in each of the last twelve months, including those that are inactive now. Empty when
 * there were none at all.
 */
function listedByMonth(properties: readonly Pick<StoredProperty, 'created_at'>[], now: Date): ListedInMonth[] {
  // Starts every month at 0, so that months without listings still appear, oldest first. In July
  // the keys run from August of the previous year (i = 0, minus 11 months) to July itself (i =
  // 11).
  const months = new Map(
    Array.from({ length: MONTHS }, (_, i) => [addMonths(agencyDay(now), i + 1 - MONTHS).slice(0, 7), 0]),
  );
  for (const { created_at } of properties) {
    // Uses the agency's day, as the keys do, so a property created near midnight falls in the
    // right month. Months outside the map are skipped.
    const month = agencyDay(created_at).slice(0, 7);
    if (months.has(month)) months.set(month, months.get(month)! + 1);
  }
  const listed = [...months].map(([month, count]) => ({ month, count }));
  return listed.some(({ count }) => count) ? listed : [];
}

/**
 * The average price per unit of area, among properties of the same neighborhood, finality and unit. Stays are compared
 * with stays.
 */
function regionValues(
  services: Services,
  database: string,
  { neighborhood, city, finality, measure_type, vacation_rental }: StoredProperty,
): RegionValues {
  // The property itself is among the results if it is active and has a size, so it weighs in its
  // own average.
  const near = propertyRecords(services).all(database, {
    neighborhood: foldAccents(neighborhood),
    city: foldAccents(city),
    finality,
    measure: measure_type,
    active: true,
    size: { from: 1 },
  });
  const average = (field: 'sale_value' | 'rental_value'): number => {
    // Only rents are split by stays, because a nightly or seasonal price would distort the
    // average; sale prices count either way.
    const priced = near.filter(
      (one) => one[field] && (field === 'sale_value' || one.vacation_rental === vacation_rental),
    );
    // Divides by the first area that isn't zero: useful, then total, then lot. Prices of 300000
    // for 100 and 200000 for 80 give 3000 and 2500, so the average is 2750. Without prices the
    // divisor 1 makes the result 0 instead of NaN.
    const prices = priced.map((one) => one[field]! / (one.useful_area || one.area || one.lot_area || 1));
    return Math.round((prices.reduce((sum, price) => sum + price, 0) / (prices.length || 1)) * 100) / 100;
  };
  return { sale: average('sale_value'), rental: average('rental_value') };
}

/** Simulated weekly views of a property on the agency's site, with the random numbers that vary them. */
export function siteViews({ db_id, site_publish }: Pick<StoredProperty, 'db_id' | 'site_publish'>): {
  weekly: number;
  popular: number;
  random: () => number;
} {
  // The key is the seed, and the first number drawn sets the popularity. The returned generator
  // continues from there, so an extra draw here would change the graphs built on it.
  const random = randomNumbers(db_id * 97);
  const popular = 4 + random() * 30;
  // An unpublished property has no weekly views but keeps its popularity, which the views on
  // portals are based on.
  return { weekly: site_publish ? popular : 0, popular, random };
}

/** A property's visits from the calendar, with simulated views on the agency's site and on portals. */
function visits(services: Services, call: Call, property: StoredProperty): PropertyVisits {
  const visited = visitsOfProperty.get(services)?.(call, property.db_id);
  const { weekly, popular, random } = siteViews(property);
  const onPortals = advertsOfProperty(services, call.database, property.db_id).length ? popular * 2.4 : 0;
  const [today, listed] = [agencyDay(new Date()), agencyDay(property.created_at)];
  // Twelve days, one week apart, from 77 days ago up to today.
  const labels = Array.from({ length: WEEKS }, (_, i) => addDays(today, (i + 1 - WEEKS) * 7));
  // Weeks before the listing get 0 and draw no number. For draws from 0 to 1, a usual 10 varies
  // between 6 and 14.
  const views = (usual: number): number[] =>
    labels.map((day) => (day < listed ? 0 : Math.round(usual * (0.6 + random() * 0.8))));
  // The zeros and the empty list are defaults that the hook's answer overrides. In the graph, site
  // views must be drawn before advert views, as both use the same generator.
  return {
    property_visits: 0,
    likes: 0,
    contacts: [],
    ...visited,
    graph: {
      labels,
      site_views: views(weekly),
      advert_views: views(onPortals),
      site_contacts: Math.round(weekly / 5),
      simulated: true,
    },
  };
}
