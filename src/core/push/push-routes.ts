import type { ScreenParams } from '#core/navigation/screen';
import type { PushPayload } from '#platform/push/push';

/** Where a message leads: to a new root, or to a page above the open one. */
export interface PushRoute {
  way: 'setRoot' | 'push';
  name: string;
  params: ScreenParams;
}

const ROUTES: Record<string, (message: PushPayload) => PushRoute> = {
  'leads-page': ({ code }) => ({ way: 'setRoot', name: 'leads-page', params: { code } }),
  'contacts-page': ({ contact_type, code }) => ({
    way: 'setRoot',
    name: 'contacts-page',
    params: { show: `${contact_type}-${code}` },
  }),
  'deals-page': ({ deal_id, database }) => ({
    way: 'push',
    name: 'deal/details',
    params: { deal_id, deal_database: database },
  }),
  'properties-page': ({ code, db_id }) => ({ way: 'setRoot', name: 'properties-page', params: { code, db_id } }),
  mails: ({ user_mail_key }) => ({ way: 'setRoot', name: 'mails', params: { user_mail_key } }),
  'network-details': ({ database }) => ({ way: 'push', name: 'networks', params: { database } }),
  chats: ({ user_from, room_id }) => ({ way: 'push', name: 'chats', params: { userId: user_from, roomId: room_id } }),
};

/** Nothing for a message that names no page we know. */
export function pushRoute(message: PushPayload): PushRoute | undefined {
  const target = message.url_client ?? '';
  return Object.hasOwn(ROUTES, target) ? ROUTES[target]!(message) : undefined;
}
