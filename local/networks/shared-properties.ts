import { searchProperties } from '#local/properties/property-lists';
import { propertyRecords, type StoredProperty, wordsOf } from '#local/properties/property-records';
import type { NetworkProperties } from '#local/properties/property-hooks';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { propertyFeatures } from '#local/settings/property-catalogue';
import type { Page } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import type { Property } from '#properties/property';
import type { SentPropertySearch } from '#properties/property-search';
import { inOrder, mergedPage } from './merged-pages.ts';
import { agenciesOf, networksOfAgency, partnersIn, type StoredNetwork } from './network-records.ts';
import { PartnerProperties } from './partner-properties.ts';
import { nobody } from './partners.ts';
import { proposalBy } from './proposal-records.ts';

type Db = Pick<Services, 'db' | 'documents'>;

const DAY = 86_400_000;
/** For this many days a property counts as new. */
const NEWS = 7;
const OFFERED: Conditions = { building: false, active: true, status: 'available' };
/** The fields that partners can search. Addresses are hidden until a proposal is accepted. */
const FIELDS = ['code', 'neighborhood', 'city', 'building'];
/** The smart lists that also work for partners' properties. */
const OPEN_LISTS = ['', 'all_property_available', 'new_properties'];

/**
 * Conditions for the properties that an agency shares in a network; fitting one is enough. Undefined if it shares none.
 */
function offerOf(network: StoredNetwork, agency: string): Conditions[] | undefined {
  const parts = network.memberships.filter((one) => one.database === agency && !one.waits_for);
  const whole = parts.some((one) => one.all);
  if (!parts.length || (!whole && network.allow_sync_only_real_estate)) return undefined;
  const whose: Conditions = whole ? {} : { users: { has: parts.map((one) => one.user_id) } };
  const within = (days: number): Conditions => (days > 0 ? { touched: { to: days * DAY - Date.now() } } : {});
  return [
    { ...whose, for_sale: true, ...within(network.sale_updated_days) },
    { ...whose, for_rent: true, ...within(network.rental_updated_days) },
  ];
}

function count(services: Db, network: StoredNetwork, agency: string, where: Conditions = {}): number {
  const either = offerOf(network, agency);
  return either ? propertyRecords(services).count(agency, { ...OFFERED, ...where }, { either }) : 0;
}

export function countOffers(services: Db, network: StoredNetwork): number {
  return agenciesOf(services, network).reduce((sum, agency) => sum + count(services, network, agency), 0);
}

/** The number of partners' properties that are new to an agency. They come first in its list. */
export function countNewOffers(services: Db, network: StoredNetwork, database: string): number {
  const partners = agenciesOf(services, network).filter((agency) => agency !== database);
  return partners.reduce(
    (sum, agency) => sum + count(services, network, agency, { age: { to: NEWS * DAY - Date.now() } }),
    0,
  );
}

/** Whether the agency currently shares the property in the network. Buildings are shared with their units. */
export function isOffered(services: Db, network: StoredNetwork, agency: string, id: number): boolean {
  return [{ db_id: id }, { building_id: id }].some((where) => count(services, network, agency, where) > 0);
}

/** The properties that partners share in a network: the latest first, or in the order of the search. */
function pageOf(
  services: Services,
  network: StoredNetwork,
  database: string,
  cursor: string,
  search?: SentPropertySearch,
): Page<{ agency: string; stored: StoredProperty }> {
  const sources = agenciesOf(services, network).flatMap((agency) => {
    const either = agency === database ? undefined : offerOf(network, agency);
    if (!either) return [];
    const caller = { database: agency, user: nobody, rules: { admin: true } };
    const asked = search && searchIn(services, agency, search);
    const read = (after: string, limit: number): Page<StoredProperty> => {
      const narrowed = { cursor: after, limit, either };
      return asked
        ? searchProperties(services, caller, asked, narrowed)
        : propertyRecords(services).page(agency, { where: OFFERED, order: ['age'], ...narrowed });
    };
    return [{ agency, read }];
  });
  return mergedPage(sources, cursor, inOrder(search ? search.order : 'created_at', search?.interest));
}

/**
 * Adapts a search to one agency: it searches the first field that has results, and uses that agency's keys of features.
 */
function searchIn(services: Services, agency: string, search: SentPropertySearch): SentPropertySearch {
  const { search_value, search_field, features = [] } = search;
  const catalogue = features.length ? propertyFeatures(services).all(agency) : [];
  const own = {
    ...search,
    features: features.map(({ name }) => ({
      name,
      db_id: catalogue.find((feature) => feature.name === name)?.db_id ?? 0,
    })),
  };
  if (!search_value?.trim() || search_field) return own;
  const caller = { database: agency, user: nobody, rules: { admin: true } };
  const finds = (field: string): boolean =>
    searchProperties(services, caller, { ...own, search_field: field }, { limit: 1 }).count > 0;
  return { ...own, search_field: FIELDS.find(finds) ?? FIELDS[0]! };
}

/** Limits a search to what partners may search by; undefined if it only makes sense for the agency's own properties. */
function openSearch(search: SentPropertySearch): SentPropertySearch | undefined {
  const {
    owner,
    link,
    smart_list = '',
    search_field,
    search_type,
    fields = {},
    section_id: _section,
    database: _database,
    ...others
  } = search;
  const statuses = [fields.status ?? []].flat().filter(Boolean);
  const own =
    owner?.id || link?.contact_id || link?.link_type || !OPEN_LISTS.includes(smart_list) || search_type === 'buildings';
  if (own || (search_field && !FIELDS.includes(search_field)) || (statuses.length && !statuses.includes('available')))
    return undefined;
  return {
    ...others,
    search_type: 'properties',
    fields: { ...fields, status: 'available' },
    ...(search_field && { search_field }),
  };
}

/** Reads partners' properties for the properties area. */
export function shareProperties(services: Services): NetworkProperties {
  const shown = (
    network: StoredNetwork,
    database: string,
    cursor: string,
    search?: SentPropertySearch,
  ): { properties: Property[]; cursor: string; count: number } => {
    const page = pageOf(services, network, database, cursor, search);
    const view = new PartnerProperties(services, database);
    return {
      properties: page.rows.map(({ agency, stored }) => view.row(network, agency, stored)),
      cursor: page.cursor,
      count: page.count,
    };
  };
  return {
    groups: (database, search) => {
      const open = search && openSearch(search);
      if (search && !open) return [];
      return networksOfAgency(services, database).flatMap((network) => {
        const page = shown(network, database, '', open);
        return page.count ? [{ name: network.name, database: network.database, ...page }] : [];
      });
    },
    page: (database, from, cursor, search) => {
      const network =
        networksOfAgency(services, database).find((one) => one.database === from) ?? refuse(404, 'Network not found');
      const open = search && openSearch(search);
      return {
        database: from,
        ...(search && !open ? { properties: [], cursor: '', count: 0 } : shown(network, database, cursor, open)),
      };
    },
    offered: (database, from, text) => {
      const network =
        networksOfAgency(services, database).find((one) => one.database === from) ?? refuse(404, 'Network not found');
      const records = propertyRecords(services);
      const offers = agenciesOf(services, network).flatMap((agency) => {
        const either = agency === database ? undefined : offerOf(network, agency);
        return either ? [{ agency, either }] : [];
      });
      return {
        rows: offers.flatMap(({ agency, either }) =>
          text.trim()
            ? records.page(agency, { where: OFFERED, either, search: wordsOf('neighborhood', text), limit: 500 }).rows
            : [],
        ),
        types: offers.flatMap(({ agency, either }) => records.distinct(agency, 'type', OFFERED, { either })),
      };
    },
    read: (database, from, by) => {
      const found = sharedWith(services, database, from, by);
      return found && new PartnerProperties(services, database).whole(found.network, found.agency, found.stored);
    },
    stored: (database, from, db_id) => sharedWith(services, database, from, { db_id })?.stored,
  };
}

/** A partner's property, if the agency may open it. */
export function sharedWith(
  services: Services,
  database: string,
  from: string,
  by: { db_id?: string; code?: string },
): { network: StoredNetwork; agency: string; stored: StoredProperty } | undefined {
  const records = propertyRecords(services);
  for (const { network, agency } of partnersIn(services, database, from)) {
    const stored = by.db_id ? records.get(agency, by.db_id) : records.byCode(agency, by.code ?? '');
    // After a proposal was accepted, the partner still sees the property when it is no longer shared.
    const together = stored && proposalBy(services, database, 'property', stored.db_id)?.status === 'accepted';
    if (stored && (together || isOffered(services, network, agency, stored.db_id))) return { network, agency, stored };
  }
  return undefined;
}
