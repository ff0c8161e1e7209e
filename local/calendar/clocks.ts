import type { UserProfile } from '#core/user/user-profile';
import { clockAt } from '#core/dates/instant';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import { agencyParameters } from '#local/settings/parameters';
import type { StoredItem } from './calendar-records.ts';

/** The Brazilian states with another time than Brasília. */
const ZONES: Record<string, string> = {
  AC: 'America/Rio_Branco',
  AM: 'America/Manaus',
  MS: 'America/Campo_Grande',
  MT: 'America/Cuiaba',
  RO: 'America/Porto_Velho',
  RR: 'America/Boa_Vista',
};

/** The time zone at an item's first property, otherwise at the agency. Messages to contacts use it. */
export function zoneOfPlace(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  { properties: [first] }: Pick<StoredItem, 'properties'>,
): string {
  const home = first && propertyRecords(services).get(database, first.id);
  const { state = '' } = agencyParameters(services, database).real_estate_data ?? {};
  return ZONES[(home?.state || state).toUpperCase()] ?? AGENCY_ZONE;
}

/** The time zone that a user has chosen, otherwise Brasília's. */
export function zoneOf(services: Pick<Services, 'documents'>, uid: string): string {
  return chosenZone(services, uid) || AGENCY_ZONE;
}

function chosenZone({ documents }: Pick<Services, 'documents'>, uid: string): string | undefined {
  return documents.get<UserProfile>('usersProfile', uid)?.regional_settings?.timezone;
}

type Planned = Pick<StoredItem, 'created_by' | 'timezone' | 'initial_date'>;

/**
 * The time zone in which an item was planned. This is the author's chosen zone if the device had the same time then,
 * otherwise a fixed offset: the item stores only how many hours the device was ahead of UTC.
 */
export function zoneOfItem(
  services: Pick<Services, 'documents'>,
  { created_by, timezone, initial_date }: Planned,
): string {
  const zone = zoneOf(services, created_by);
  const start = new Date(initial_date);
  const { day, time } = clockAt(start, zone);
  const minutes = Math.round((Date.parse(`${day}T${time}Z`) - start.getTime()) / 60_000);
  if (minutes === timezone * 60) return zone;
  const pair = (value: number): string => String(Math.trunc(value)).padStart(2, '0');
  const away = Math.abs(timezone * 60);
  return `${timezone < 0 ? '-' : '+'}${pair(away / 60)}:${pair(away % 60)}`;
}

/** The time zone in which to show an item to a user: their chosen one, otherwise that of the item's place. */
export function zoneFor(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  uid: string,
  item: Pick<StoredItem, 'properties'>,
): string {
  return chosenZone(services, uid) || zoneOfPlace(services, database, item);
}
