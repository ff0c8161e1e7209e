/*
 * Matches properties and deals in both directions: one route lists properties for a deal's search
 * profile, the other lists deals that want a given property, and a hook counts those deals. Both
 * routes compute the whole list, filter it by the user's rights and then cut out a page, so the
 * totals cover only what the user may see. Partner agencies join in through optional network
 * hooks, and the agency works alone if these are unset.
 */
import type { Deal } from '#deals/deal';
import type { DealInterest } from '#deals/deal-enums';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { seesProperty } from '#local/properties/property-rights';
import { PropertyView } from '#local/properties/property-view';
import { dealsWanting, networkProperties } from '#local/properties/property-hooks';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { propertyFeatures } from '#local/settings/property-catalogue';
import { dealFor, seesDeal } from './deal-access.ts';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { DealView } from './deal-view.ts';
import { fitsWish, searchForWish } from './matching.ts';
import { pipelineGroups, pipelineStages } from './pipelines/pipeline-records.ts';
import { networkDeals } from './deal-hooks.ts';

const PAGE = 20;

/** A page of a list that is computed as a whole. The cursor is the number of rows read so far. */
function pageOf<T>(all: readonly T[], cursor = ''): { rows: T[]; cursor: string } {
  // Anything that isn't a positive number starts at the first row: an empty cursor, text or -5 all
  // give 0. With 45 rows the cursors are 20, then 40, then empty, which marks the end.
  const from = Math.max(0, Math.trunc(Number(cursor)) || 0);
  return { rows: all.slice(from, from + PAGE), cursor: from + PAGE < all.length ? String(from + PAGE) : '' };
}

/** Routes that match properties with the search profiles of deals. */
export function registerMatches(services: Services): void {
  const { api } = services;

  api.get('/deal/:id/properties-match', {}, (call) => {
    const { database, query } = call;
    const { deal, level } = dealFor(services, call, 'read');
    call.answerLevel(level);
    const { namespace = '' } = query;
    const profile =
      deal.profile.find((one) => String(one.db_id) === query['profile_id']) ?? refuse(404, 'Profile not found');
    const range = pipelineGroups(services).get(database, deal.group)!.range_value;
    const partners = networkProperties.get(services);
    // For another agency's namespace the partner hook does the search and the paging, so the
    // cursor is passed on unread. Without the hook, the agency's own properties are listed.
    if (namespace && namespace !== database && partners) {
      const { properties, cursor, count } = partners.page(
        database,
        namespace,
        query['cursor'] ?? '',
        searchForWish({ ...deal, range, profile }),
      );
      return { properties, cursor, count_total: count, networks: [] };
    }
    // The query admits rented properties for every deal, and isOfferedTo then keeps them only for
    // buyers. Rights and the wish are checked before paging, as otherwise pages would come out
    // short and the total too high.
    const matching = propertyRecords(services)
      .all(
        database,
        {
          active: true,
          building: false,
          status: ['available', 'rented'],
          ...(profile.type && { type: profile.type }),
        },
        ['touched'],
      )
      .filter((property) => isOfferedTo(deal.interest, property.status))
      .filter((property) => seesProperty(call, property) && fitsWish(property, { ...deal, range, profile }));
    const { rows, cursor } = pageOf(matching, query['cursor']);
    const view = new PropertyView(services, call);
    // The groups of partners are worked out for the first page only, when the request has no
    // cursor yet.
    const networks = query['cursor']
      ? []
      : (partners?.groups(database, searchForWish({ ...deal, range, profile })) ?? []);
    return { properties: rows.map((property) => view.row(property)), cursor, count_total: matching.length, networks };
  });

  api.get('/deals/matching', { area: 'deal' }, (call) => {
    const { database, query } = call;
    // The agency's own database counts as no partner, so the property is then read directly from
    // its records.
    const from = query['property_database'] === database ? undefined : query['property_database'];
    const property = offered(services, database, query['property_id'] ?? '', from) ?? refuse(404, 'propertyNotFound');
    const interest = query['interest'] as DealInterest | undefined;
    // Deals hidden from the user are removed before the page is cut, so they affect neither the
    // rows nor the count.
    const matching = wantedBy(services, database, property, interest).filter((deal) => seesDeal(services, call, deal));
    const { rows, cursor } = pageOf(matching, query['cursor']);
    const view = new DealView(services, call);
    // Don't offer a partner's property to other partners.
    const networks =
      query['cursor'] || from
        ? []
        : (networkDeals
            .get(services)
            ?.groups(database, (agency) => wantedBy(services, agency, knownIn(services, agency, property), interest)) ??
          []);
    return { deals: rows.map((deal) => view.card(deal) as Deal), cursor, count: matching.length, database, networks };
  });

  // Counts deals of any interest, as none is passed on. An unknown property gives 0 instead of an
  // error.
  dealsWanting.set(services, (call, id, from) => {
    const property = offered(services, call.database, String(id), from);
    const wanting = property ? wantedBy(services, call.database, property) : [];
    return wanting.filter((deal) => seesDeal(services, call, deal)).length;
  });
}

/** A property of the agency, or one that a network shares with it. */
function offered(services: Services, database: string, id: string, from?: string): StoredProperty | undefined {
  if (!from) return propertyRecords(services).get(database, id);
  // A property that the partner doesn't share stays undefined, which the route turns into a 404
  // and the hook into 0.
  const shared = networkProperties.get(services)?.stored(database, from, id);
  return shared && knownIn(services, database, shared);
}

/** The property with the feature keys of a partner's agency, to compare it with that agency's deals. */
function knownIn(services: Services, agency: string, property: StoredProperty): StoredProperty {
  // Features are matched by name because each agency has its own catalogue. A partner's "Piscina"
  // is replaced by this agency's entry of that name, and features without a namesake are left out.
  // The result is a copy, so the given property keeps its own features.
  const names = new Set(property.features.map((feature) => feature.name));
  const features = propertyFeatures(services).all(agency);
  return { ...property, features: features.filter((feature) => names.has(feature.name)) };
}

/**
 * Deals in progress whose search profile matches the property, the latest first. For a holiday home, "rent" means a
 * stay.
 */
function wantedBy(services: Services, database: string, property: StoredProperty, asked?: DealInterest): StoredDeal[] {
  // A request for "rent" on a holiday home looks for deals with the interest vacation_rental.
  // Without a requested interest, deals of every kind are considered.
  const interest = asked === 'rent' && property.vacation_rental ? 'vacation_rental' : asked;
  // The ranges are read once into a map, since each deal needs that of its own group for the
  // comparison.
  const ranges = new Map(
    pipelineGroups(services)
      .all(database)
      .map((group) => [group.db_id, group.range_value]),
  );
  // Only deals in stages with the radar switched on are considered, so changing that setting
  // changes the matches at once.
  const radar = pipelineStages(services)
    .all(database)
    .filter((stage) => stage.radar_enabled)
    .map((stage) => stage.db_id);
  // The query narrows the deals by their stored fields before the costlier comparison of profiles.
  // One fitting profile is enough, and a deal with several of them still appears once.
  return dealRecords(services)
    .all(database, { status: 'in progress', stage: radar, wants: { from: 1 }, ...(interest && { interest }) }, [
      'moved',
    ])
    .filter((deal) => isOfferedTo(deal.interest, property.status))
    .filter((deal) =>
      deal.profile.some((profile) => fitsWish(property, { ...deal, range: ranges.get(deal.group)!, profile })),
    );
}

/** Sold properties are offered to nobody, rented ones only to buyers. */
const isOfferedTo = (interest: DealInterest, status: StoredProperty['status']): boolean =>
  status !== 'solded' && (status !== 'rented' || interest === 'buy');
