import { settings } from '#platform/settings';
import type { CalendarProperty } from '../calendar-item';

export type Position = Pick<CalendarProperty, 'latitude' | 'longitude'>;

export function hasPosition({ latitude, longitude }: Position): boolean {
  return !!Number(latitude) && !!Number(longitude);
}

/** What shows the way from here: the maps app of an installed app's system, or the maps service's page. */
export function routeAddress({ latitude, longitude }: Position, system: 'ios' | 'android' | 'browser'): string {
  const destination = `${Number(latitude)},${Number(longitude)}`;
  if (system === 'ios') return `maps:?daddr=${destination}`;
  if (system === 'android') return `google.navigation:q=${destination}&mode=d`;
  return `${settings.mapsUrl}/dir/current+location/${destination}`;
}
