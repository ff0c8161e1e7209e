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
/** Names only the deals and contacts that the user may see. */
type AskFor<T> = (call: Caller, propertyId: number) => T;

/** Set by the areas that keep deals, visits and reserves. */
export const dealsOfProperty = new Hook<AskFor<PropertyDealStatistics>>();
/** `from` is the network that shares the property, where it is a partner's. */
export const dealsWanting = new Hook<(call: Caller, propertyId: number, from?: string) => number>();
export const visitsOfProperty = new Hook<AskFor<Omit<PropertyVisits, 'graph'>>>();
/** The rents of the leases that run, by the key of the home. */
export const rentsOfHomes = new Hook<(database: string, homes: readonly number[]) => ReadonlyMap<number, number>>();
/** Of a building's units, for sale and for rent, and what those brought that were sold in a deal, by key. */
export const proposalsOfUnits = new Hook<
  (call: Caller, propertyIds: number[]) => { sale: ReportTable; rent: ReportTable; soldFor: Map<number, number> }
>();

export interface NetworkProperties {
  /** The partner networks that have something for the search, or for a plain list when there is none. */
  groups: (database: string, search?: SentPropertySearch) => NetworkPropertyGroup[];
  /** The next page of what one of them shares. */
  page: (
    database: string,
    from: string,
    cursor: string,
    search?: SentPropertySearch,
  ) => Omit<PropertyListResult, 'networks'>;
  /** One shared property, by its key or code in the agency that shares it. */
  read: (database: string, from: string, by: { db_id?: string; code?: string }) => Property | undefined;
  /** The same as its agency keeps it: to compare with, never to send. */
  stored: (database: string, from: string, id: string) => StoredProperty | undefined;
}
export const networkProperties = new Hook<NetworkProperties>();

/** Gets a property whose owners have changed, with those that it had. */
type FollowsOwners = (database: string, property: StoredProperty, before: StoredProperty['owners'], by: string) => void;
const ownerFollowers = new SharedHook<FollowsOwners>();

/** An area whose records depend on a property's owners says here what becomes of them; it may refuse the change. */
export function followsOwners(services: Pick<Services, 'db'>, follows: FollowsOwners): void {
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

/** Call it wherever a property has been given other owners. */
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

/** Gives what takes a property up at certain times. */
type Occupies = AskFor<PropertyCalendarItem[]>;
const calendars = new SharedHook<Occupies>();

/** An area whose records take up properties, such as reserves or visits, says here when. */
export function occupiesProperties(services: Pick<Services, 'db'>, occupies: Occupies): void {
  calendars.add(services, occupies);
}

export function calendarOfProperty(services: Pick<Services, 'db'>, call: Caller, id: number): PropertyCalendarItem[] {
  const items = calendars.all(services).flatMap((occupies) => occupies(call, id));
  return items.sort((a, b) => a.initial_date.localeCompare(b.initial_date));
}
