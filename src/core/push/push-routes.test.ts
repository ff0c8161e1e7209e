/*
 * Checks which page each kind of message opens, whether it replaces the open pages, and which
 * fields of the message become parameters.
 */
import type { PushPayload } from '#platform/push/push';
import { pushRoute } from './push-routes';

// The contact's type and code are joined into one parameter, "organization-123". "constructor" is
// a name that every plain object inherits, so that row fails if the lookup accepts more than the
// table's own keys. The empty message has no target at all.
it.each<[PushPayload, ReturnType<typeof pushRoute>]>([
  [
    { url_client: 'leads-page', code: 12 },
    { way: 'setRoot', name: 'leads-page', params: { code: 12 } },
  ],
  [
    { url_client: 'contacts-page', contact_type: 'organization', code: 123 },
    { way: 'setRoot', name: 'contacts-page', params: { show: 'organization-123' } },
  ],
  [
    { url_client: 'deals-page', deal_id: 'd1', database: 'b' },
    { way: 'push', name: 'deal/details', params: { deal_id: 'd1', deal_database: 'b' } },
  ],
  [
    { url_client: 'properties-page', code: '8', db_id: 4 },
    { way: 'setRoot', name: 'properties-page', params: { code: '8', db_id: 4 } },
  ],
  [
    { url_client: 'mails', user_mail_key: 'k' },
    { way: 'setRoot', name: 'mails', params: { user_mail_key: 'k' } },
  ],
  [
    { url_client: 'network-details', database: 'b' },
    { way: 'push', name: 'networks', params: { database: 'b' } },
  ],
  [
    { url_client: 'chats', user_from: 'ana', room_id: 'r' },
    { way: 'push', name: 'chats', params: { userId: 'ana', roomId: 'r' } },
  ],
  [{ url_client: 'constructor' }, undefined],
  [{}, undefined],
])('%o', (message, route) => expect(pushRoute(message)).toEqual(route));
