import type { Position } from '#platform/maps/maps';
import { settings } from '#platform/settings';

/** The place that a contact's location names: "-23.5,-46.6". */
export function readPosition(location: string | null | undefined): Position | undefined {
  const [latitude = NaN, longitude = NaN] = (location || 'none').split(',').map(Number);
  return Number.isFinite(latitude) && Number.isFinite(longitude) ? { latitude, longitude } : undefined;
}

/** The contact in the support chat, as the agency's people see them there. */
export function chatProfileAddress(websiteID: string, peopleId: string): string {
  return `${settings.supportChatAppUrl}/website/${encodeURIComponent(websiteID)}/contacts/profile/${encodeURIComponent(peopleId)}`;
}
