import type { Position } from '#platform/maps/maps';
import { settings } from '#platform/settings';

const { mapsUrl, supportChatAppUrl } = settings;

/** The place that a contact's location names: "-23.5,-46.6". */
export function readPosition(location: string | null | undefined): Position | undefined {
  const [latitude = NaN, longitude = NaN] = (location || 'none').split(',').map(Number);
  return Number.isFinite(latitude) && Number.isFinite(longitude) ? { latitude, longitude } : undefined;
}

const point = ({ latitude, longitude }: Position): string => `${latitude},${longitude}`;

/** A page for a frame: the place with a mark, which moves by two fingers so that one still scrolls the page around it. */
export function mapAddress(position: Position, language: string): string {
  return `${mapsUrl}?${new URLSearchParams({ q: point(position), z: '15', hl: language, output: 'embed' })}`;
}

export function placeAddress(position: Position): string {
  return `${mapsUrl}?${new URLSearchParams({ q: point(position) })}`;
}

export function routeAddress(position: Position): string {
  return `${mapsUrl}/dir/?${new URLSearchParams({ api: '1', destination: point(position), travelmode: 'driving' })}`;
}

/** The contact in the support chat, as the agency's people see them there. */
export function chatProfileAddress(websiteID: string, peopleId: string): string {
  return `${supportChatAppUrl}/website/${encodeURIComponent(websiteID)}/contacts/profile/${encodeURIComponent(peopleId)}`;
}
