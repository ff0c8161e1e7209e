/*
 * Keeps one `push` document per user, with the devices and the permissions side by side. The
 * routes that write it read the current document first and spread it into the new one, so that
 * saving a device doesn't lose the permissions, or the other way round.
 */
import type { NotificationToken, PushPermissions } from '#core/push/push-notification';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';

interface PushRecord extends Partial<PushPermissions> {
  /**
   * Maps each device token to its device type.
   */
  tokens?: Record<string, string>;
}

/** Stores the users' devices and push settings. The local services have no push service, so no message is sent. */
export function registerPush({ api, documents }: Services): void {
  const recordOf = (uid: string): PushRecord => documents.get<PushRecord>('push', uid) ?? {};

  // Never return the tokens: they allow sending messages to the device.
  api.get('/user/notification-token', {}, ({ user }) => {
    const { tokens: _, ...permissions } = recordOf(user.uid);
    return permissions;
  });

  api.post<{ user_notification_token?: Partial<NotificationToken> }>(
    '/user/notification-token',
    {},
    ({ user, body }) => {
      const { token, device_type = '', status } = body.user_notification_token ?? {};
      if (!token || typeof token !== 'string') refuse(400, 'Invalid token');
      const record = recordOf(user.uid);
      // Leaving out the given token first lets one list serve both cases: `invalid` stores the
      // others alone, and any other status adds the token again with its current type.
      const others = Object.entries(record.tokens ?? {}).filter(([known]) => known !== token);
      const tokens = Object.fromEntries(status === 'invalid' ? others : [...others, [token, device_type]]);
      documents.set('push', user.uid, { ...record, tokens });
      return {};
    },
  );

  api.post<{ permissions?: PushPermissions }>('/user/push-permissions', {}, ({ user, body }) => {
    const { mobile_permissions, web_permissions } = body.permissions ?? {};
    // Both groups must be given, so a request can't change just one of them.
    if (!mobile_permissions || !web_permissions) refuse(400, 'Invalid permissions');
    documents.set('push', user.uid, { ...recordOf(user.uid), mobile_permissions, web_permissions });
    return {};
  });

  api.post<{ crewtalk?: { user_to?: string } }>('/push-notification/crewtalk', {}, ({ body }) => {
    // Checks just that the recipient has a profile, and stores nothing.
    if (!documents.get('usersProfile', body.crewtalk?.user_to ?? '')) refuse(404, 'user_not_found');
    return {};
  });
}
