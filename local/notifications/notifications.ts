/*
 * Keeps each user's notifications as records, and beside them a live value that holds just the
 * unread ones. New notifications go through `notify`, which writes both, and each later change of
 * the read state has to update both as well. Whether a task is done is not simply read from the
 * record: the list route works it out from the calendar or the guest's profile on each request.
 * The area also registers the push and temporary access routes, and fills the demo through the
 * same `notify`.
 */
import type { NewNotification, Notification, NotificationListReply } from '#notifications/notification';
import type { UserProfile } from '#core/user/user-profile';
import { pick } from '#core/utils/pick';
import { calendarRecords, isOpen } from '#local/calendar/calendar-records';
import { refuse } from '#local/refusal';
import type { LocalArea, Services } from '#local/services';
import { openOnce } from '#local/store/open-once';
import type { Stored } from '#local/store/collection';
import { whoIsThere } from '#local/users/user-records';
import { writeDemoNotifications } from './demo/demo-notifications.ts';
import { registerPush } from './push.ts';
import { registerTemporaryAccess } from './temporary-access.ts';

/** The notification is nested, because it has a `code` of its own: that of its record. */
interface StoredNotification extends Stored {
  /**
   * The user who received it, which may differ from the one `notify` was called for.
   */
  uid: string;
  notification: Omit<Notification, 'db_id'>;
}

const PAGE = 20;
/** Fields that clients may set when they create a notification, for example for a failed upload. */
const CLIENT_FIELDS = ['type', 'title', 'description', 'action', 'code', 'app_client_database_id'] as const;

const recordsOf = openOnce<StoredNotification>({
  name: 'notification',
  columns: {
    uid: (record) => record.uid,
    date: (record) => record.notification.date,
    read: (record) => record.notification.read,
    // The id of the linked calendar item, or 0 for other notifications. `forgetAppointment`
    // searches by this column.
    appointment: ({ notification: { link } }) => (link?.type === 'Calendar' ? Number(link.db_id) : 0),
  },
  orders: [['uid', 'date']],
});

/** The live value with a user's unread notifications, which the client counts. Read ones are removed. */
function unreadPlace(uid: string, database: string): string {
  // The id of a notification is appended to this path to set a single entry, while setting the
  // path itself to null clears them all.
  return `notifications/${uid}/${database}`;
}

/**
 * Adds a notification to the user's list and to the count of unread ones. If the user has left the agency, the
 * administrator gets it.
 */
export function notify(
  services: Services,
  database: string,
  user: string,
  notification: NewNotification,
): Notification {
  const uid = whoIsThere(services, database, [user]) || user;
  // The defaults come first, so values given by the caller win. The demo relies on this for its
  // past dates and its entries that are already read.
  const complete = { date: new Date().toISOString(), read: false, done: false, ...notification };
  // The record is inserted first, because its new id is part of the live value's path.
  const { db_id } = recordsOf(services).insert(database, { uid, notification: complete });
  if (!complete.read) services.values.set(`${unreadPlace(uid, database)}/${db_id}`, { read: false });
  return { ...complete, db_id };
}

/** Deletes the notifications of an appointment that was moved or cancelled. */
export function forgetAppointment(services: Services, database: string, appointment: number): void {
  for (const { db_id, uid } of recordsOf(services).all(database, { appointment })) {
    recordsOf(services).remove(database, db_id);
    // Without this, the client would go on counting a notification that no longer exists.
    services.values.set(`${unreadPlace(uid, database)}/${db_id}`, null);
  }
}

/** Whether the task of a notification is done, also if that happened in the calendar or by another administrator. */
function isSettled(
  services: Services,
  database: string,
  { type, link, done }: StoredNotification['notification'],
): boolean {
  // A stored `done` is final, and without a linked id there is nothing to look up.
  if (done || !link?.db_id) return done === true;
  if (link.type === 'Calendar') {
    const item = calendarRecords(services).get(database, link.db_id);
    // A deleted calendar item also counts as done, since nobody can complete it any more.
    return !item || !isOpen(item);
  }
  if (type !== 'temp_access') return false;
  const guest = services.documents.get<UserProfile>('usersProfile', String(link.db_id));
  // The task is to end the guest's access, so it is done once no temporary access to this agency
  // is left, or if the profile is gone.
  return !guest?.databases_config.some((agency) => agency.database === database && agency.temp_access);
}

export const notifications: LocalArea = {
  register(services) {
    const { api, values } = services;
    const records = recordsOf(services);

    // Changes the record alone, so callers must update the live value themselves. The whole nested
    // notification is written again to keep its other fields.
    const mark = (database: string, record: StoredNotification, read: boolean): void => {
      records.update(database, record.db_id, { notification: { ...record.notification, read } });
    };

    api.get('/notifications', {}, ({ database, user, query }): NotificationListReply => {
      // Runs before the page is read, so the same reply already shows the notifications as read.
      // It covers the user's entire list in this agency, not just the page returned.
      if (query['mark_all_read'] === 'true') {
        services.db.transaction(() => {
          for (const record of records.all(database, { uid: user.uid, read: false })) mark(database, record, true);
        });
        values.set(unreadPlace(user.uid, database), null);
      }
      // The cursor is passed on only if it isn't empty, so an empty one gives the first page. A
      // list of 46 comes in pages of 20, 20 and 6.
      const page = records.page(database, {
        where: { uid: user.uid },
        order: ['date'],
        descending: true,
        limit: PAGE,
        ...(query['cursor'] && { cursor: query['cursor'] }),
      });
      return {
        notifications: page.rows.map(({ db_id, notification }) => ({
          ...notification,
          db_id,
          done: isSettled(services, database, notification),
        })),
        next_cursor: page.cursor || null,
        emails_count: Number(values.get(`emails/${user.uid}/${database}`)) || 0,
      };
    });

    api.post<{ notification?: { read?: boolean } }>('/notification/:id', {}, ({ database, user, params, body }) => {
      const record = records.get(database, params['id']!);
      // A missing record and one of another user get the same reply. The code below relies on
      // `refuse` not returning.
      if (record?.uid !== user.uid) refuse(404, 'Not found');
      const read = body.notification?.read;
      if (typeof read !== 'boolean') refuse(400, 'Invalid notification');
      mark(database, record, read);
      // Read notifications leave the live value, and those marked as unread come back into it.
      values.set(`${unreadPlace(user.uid, database)}/${record.db_id}`, read ? null : { read });
      return {};
    });

    api.post<{ notification?: NewNotification }>('/notifications', {}, ({ database, user, body }) => {
      const given = body.notification;
      if (!given?.type || !given.title) refuse(400, 'Invalid notification');
      // Drops what clients may not set, such as `read`, `date` or `link`, so the defaults of
      // `notify` apply. The recipient is the requesting user and can't be chosen in the body.
      const known = pick(
        given,
        CLIENT_FIELDS.filter((field) => field in given),
      );
      return { db_id: notify(services, database, user.uid, known).db_id };
    });

    registerPush(services);
    registerTemporaryAccess(services);
  },

  demo(services, agency, book) {
    writeDemoNotifications(services, agency, book, (uid, notification) =>
      notify(services, agency.database, uid, notification),
    );
  },
};
