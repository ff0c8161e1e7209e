import type { Position } from '#platform/maps/maps';
import { settings } from '#platform/settings';

const point = ({ latitude, longitude }: Position): string => `${Number(latitude)},${Number(longitude)}`;

export function placeAddress(position: Position): string {
  return `${settings.mapsUrl}?${new URLSearchParams({ q: point(position) })}`;
}

/**
 * A link to the route from here to the position: in the maps app of the system, in any app that opens such links, or in
 * the browser.
 */
export function routeAddress(position: Position, shownBy: 'ios' | 'android' | 'app' | 'browser'): string {
  const destination = point(position);
  return {
    ios: `maps:?daddr=${destination}`,
    android: `google.navigation:q=${destination}&mode=d`,
    app: `${settings.mapsUrl}/dir/?${new URLSearchParams({ api: '1', destination, travelmode: 'driving' })}`,
    browser: `${settings.mapsUrl}/dir/current+location/${destination}`,
  }[shownBy];
}
