/*
 * Maps a push message to a navigation target by looking up its `url_client` in a table of
 * functions, each of which picks the fields its page needs.
 */
import { type Destination, destination } from '#core/navigation/destination';
import type { PushPayload } from '#platform/push/push';

/** The page that a message opens: as the root, or above the open page. */
export interface PushRoute extends Destination {
  /**
   * Also the name of the navigation method that the push router calls, so a new value needs a
   * method of that name.
   */
  way: 'setRoot' | 'push';
}

/**
 * Keys are the names that messages carry, which may differ from the page's: "network-details"
 * opens "networks".
 */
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

/** Undefined if the message has no known page. */
export function pushRoute(message: PushPayload): PushRoute | undefined {
  const target = message.url_client ?? '';
  // A plain index would also find inherited members, such as "constructor", and call them.
  return Object.hasOwn(ROUTES, target) ? ROUTES[target]!(message) : undefined;
}
