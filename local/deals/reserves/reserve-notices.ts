import { escapeHtml } from '#core/markup/escape-html';
import { notify } from '#local/notifications/notifications';
import { placeFor } from '#local/properties/place-for';
import { propertyRecords } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { StoredReserve } from './reserve-records.ts';

/**
 * Notifies a broker that another user's deal has taken the property that they had reserved, or has given it back, or that
 * another user has marked it as sold or rented, or inactivated it.
 */
export function notifyBroker(
  services: Services,
  { database, user }: Pick<Call, 'database' | 'user'>,
  reserve: StoredReserve,
  title: 'reserve_taken' | 'reserve_restored' | 'reserved_home_marked' | 'reserved_home_inactivated',
): void {
  if (!reserve.user || reserve.user === user.uid) return;
  const property = propertyRecords(services).get(database, reserve.property_id);
  notify(services, database, reserve.user, {
    type: 'system',
    title,
    description: escapeHtml(property ? placeFor(services, database, reserve.user, property) : ''),
    link: { type: 'PropertyReserve', db_id: reserve.db_id },
  });
}
