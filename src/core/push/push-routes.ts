import { type Destination, destination } from '#core/navigation/destination';
import type { PushPayload } from '#platform/push/push';

/** Where a message leads: to a new root, or to a page above the open one. */
export interface PushRoute extends Destination {
  way: 'setRoot' | 'push';
}

const ROUTES: Record<string, (message: PushPayload) => PushRoute> = {
  'leads-page': ({ code }) => ({ way: 'setRoot', ...destination('leads-page', { code }) }),
  'contacts-page': ({ contact_type, code }) => ({
    way: 'setRoot',
    ...destination('contacts-page', { show: `${contact_type}-${code}` }),
  }),
  'deals-page': ({ deal_id = '', database }) => ({
    way: 'push',
    ...destination('deal/details', { deal_id, deal_database: database }),
  }),
  'properties-page': ({ code, db_id }) => ({ way: 'setRoot', ...destination('properties-page', { code, db_id }) }),
  mails: ({ user_mail_key }) => ({ way: 'setRoot', ...destination('mails', { user_mail_key }) }),
  'network-details': ({ database }) => ({ way: 'push', ...destination('networks', { database }) }),
  chats: ({ user_from, room_id }) => ({ way: 'push', ...destination('chats', { userId: user_from, roomId: room_id }) }),
};

/** Nothing for a message that names no page we know. */
export function pushRoute(message: PushPayload): PushRoute | undefined {
  const target = message.url_client ?? '';
  return Object.hasOwn(ROUTES, target) ? ROUTES[target]!(message) : undefined;
}
