import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { Hook, SharedHook } from '#local/store/hook';
import type { Property } from '#properties/property';
import type {
  NetworkPropertyGroup,
  PropertyCalendarItem,
  PropertyDealStatistics,
  PropertyListResult,
  PropertyVisits,
  ReportTable,
} from '#properties/property-answers';
import type { SentPropertySearch } from '#properties/property-search';
import type { StoredProperty } from './property-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;
/** The answer names only deals and contacts that the caller may see. */
type AskFor<T> = (call: Caller, propertyId: number) => T;

/** Set by the deals area. */
export const dealsOfProperty = new Hook<AskFor<PropertyDealStatistics>>();
/** How many deals want the property. `from` is the partner's database if the property is a partner's. */
export const dealsWanting = new Hook<(call: Caller, propertyId: number, from?: string) => number>();
export const visitsOfProperty = new Hook<AskFor<Omit<PropertyVisits, 'graph'>>>();
/** Tells those who are expected at properties that the address has changed. Gets the properties as they were. */
export const tellsVisitors = new Hook<(database: string, before: readonly StoredProperty[], by: string) => void>();
/**
 * Tells the users who are going to show the property that it is sold, let or inactive by now. Visits of the new owners or
 * tenants, `takers`, still take place, and so do those of buyers if the property is let but still for sale.
 */
export const tellsHosts = new Hook<
  (database: string, home: StoredProperty, takers: readonly number[], state?: { stillForSale: boolean }) => void
>();
/** The rents of active leases, by the key of the property. */
export const rentsOfHomes = new Hook<(database: string, homes: readonly number[]) => ReadonlyMap<number, number>>();
/** The proposals for a building's units, and the price of each unit that was sold in a deal, by its key. */
export const proposalsOfUnits = new Hook<
  (call: Caller, propertyIds: number[]) => { sale: ReportTable; rent: ReportTable; soldFor: Map<number, number> }
>();

export interface NetworkProperties {
  /** The partner agencies that share properties fitting the search; without a search, all that share any. */
  groups: (database: string, search?: SentPropertySearch) => NetworkPropertyGroup[];
  /** One page of the properties that a partner shares. */
  page: (
    database: string,
    from: string,
    cursor: string,
    search?: SentPropertySearch,
  ) => Omit<PropertyListResult, 'networks'>;
  /** The shared properties with the typed words in their neighborhood, and the types of all. */
  offered: (
    database: string,
    from: string,
    text: string,
  ) => { rows: Pick<StoredProperty, 'neighborhood' | 'city'>[]; types: string[] };
  /** A shared property, by its key or code at the partner. */
  read: (database: string, from: string, by: { db_id?: string; code?: string }) => Property | undefined;
  /** The partner's whole record. Use it only for comparisons, never in a reply. */
  stored: (database: string, from: string, id: string) => StoredProperty | undefined;
}
export const networkProperties = new Hook<NetworkProperties>();

/** Called with a property whose owners have changed, and its former owners. */
type FollowsOwners = (database: string, property: StoredProperty, before: StoredProperty['owners'], by: string) => void;
const ownerFollowers = new SharedHook<FollowsOwners>();

/** Registers an area that updates its records when a property's owners change. It may refuse the change. */
export function registerOwnerChanges(services: Pick<Services, 'db'>, follows: FollowsOwners): void {
  ownerFollowers.add(services, follows);
}

export const sameOwners = (one: StoredProperty['owners'], other: StoredProperty['owners']): boolean => {
  const sorted = [one, other].map((owners) =>
    owners
      .map(({ id, percentage }) => `${id}:${percentage}`)
      .sort()
      .join(),
  );
  return sorted[0] === sorted[1];
};

/** Call it after storing a property, with its former owners. */
export function letOthersFollowOwners(
  services: Pick<Services, 'db'>,
  database: string,
  property: StoredProperty,
  before: StoredProperty['owners'],
  by: string,
): void {
  if (sameOwners(property.owners, before)) return;
  for (const follow of ownerFollowers.all(services)) follow(database, property, before, by);
}

/** Returns an area's items for a property's calendar. */
type Occupies = AskFor<PropertyCalendarItem[]>;
const calendars = new SharedHook<Occupies>();

/** Registers an area whose records appear in the calendars of properties, such as reserves and visits. */
export function occupiesProperties(services: Pick<Services, 'db'>, occupies: Occupies): void {
  calendars.add(services, occupies);
}

export function calendarOfProperty(services: Pick<Services, 'db'>, call: Caller, id: number): PropertyCalendarItem[] {
  const items = calendars.all(services).flatMap((occupies) => occupies(call, id));
  return items.sort((a, b) => a.initial_date.localeCompare(b.initial_date));
}
