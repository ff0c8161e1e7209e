import type { Position } from '#platform/maps/maps';
import { settings } from '#platform/settings';
import type { Contact } from '../contact';

/** Reads a location such as "-23.5,-46.6". */
export function readPosition(location: string | null | undefined): Position | undefined {
  const [latitude = NaN, longitude = NaN] = (location || 'none').split(',').map(Number);
  return Number.isFinite(latitude) && Number.isFinite(longitude) ? { latitude, longitude } : undefined;
}

/** The contact's page at the support chat; empty for contacts unknown there. */
export function chatProfileAddress(
  websiteID: string,
  { crisp_people_id: id }: Pick<Contact, 'crisp_people_id'>,
): string {
  if (!websiteID || !id) return '';
  return `${settings.supportChatAppUrl}/website/${encodeURIComponent(websiteID)}/contacts/profile/${encodeURIComponent(id)}`;
}
