import type { UserProfile } from '#core/user/user-profile';
import { clockAt } from '#core/dates/instant';
import type { Services } from '#local/services';
import type { StoredItem } from './calendar-records.ts';

const USUAL = 'America/Sao_Paulo';

/** The time zone that a user reads clocks in: their own choice, else Brasília's. */
export function zoneOf(services: Pick<Services, 'documents'>, uid: string): string {
  return chosenZone(services, uid) || USUAL;
}

function chosenZone({ documents }: Pick<Services, 'documents'>, uid: string): string | undefined {
  return documents.get<UserProfile>('usersProfile', uid)?.regional_settings?.timezone;
}

type Planned = Pick<StoredItem, 'created_by' | 'timezone' | 'initial_date'>;

/**
 * The time zone in which an item was planned: the maker's own while their device showed its time, else
 * that of the device, of which the item tells only how far it was ahead.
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

/** Where a user reads an item's hours: people who have chosen no time zone go by their device, as the item does. */
export function zoneFor(services: Pick<Services, 'documents'>, uid: string, item: Planned): string {
  return chosenZone(services, uid) || zoneOfItem(services, item);
}
