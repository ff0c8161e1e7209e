/*
 * Checks the notification routes by calling a test server as different users, and compares the
 * replies with the live values and documents behind them. The tests share one server and its data,
 * so what one test adds is still there in the next. For that reason they compare states before and
 * after a call, or look just at the newest entries.
 */
import type { UserProfile } from '#core/user/user-profile';
import { calendarRecords } from '#local/calendar/calendar-records';
import { type Answer, startTestServer } from '#local/test-client';
import type { Notification, NotificationListReply } from '#notifications/notification';
import { notify } from './notifications.ts';

const server = await startTestServer();
const { services } = server;
afterAll(() => server.close());

type Reply = Answer<NotificationListReply & { db_id: number }>;
const as = (who: string, method: 'GET' | 'POST', path: string, body?: object): Promise<Reply> =>
  method === 'GET' ? server.as(who).get(path) : server.as(who).post(path, body);

/**
 * Gives the ids in the user's live value of unread notifications. They are object keys and
 * therefore strings, and a value that is null or absent counts as an empty list.
 */
function unread(uid: string): string[] {
  return Object.keys((services.values.get(`notifications/${uid}/serra-azul`) as object | null) ?? {});
}

it('returns pages, the newest first, and marks all as read only for the user', async () => {
  // Has no date of its own, so it gets the current time and must lead the first page.
  notify(services, 'serra-azul', 'ana-martins', { type: 'system', title: 'Agora' });
  const pages: Notification[][] = [];
  // Follows the cursors from page to page. The empty first cursor asks for the start of the list,
  // and a reply without a next cursor ends the loop.
  for (let cursor: string | null | undefined = ''; cursor !== null;) {
    const { body } = await as('ana', 'GET', `/notifications?cursor=${cursor}`);
    pages.push(body.notifications);
    cursor = body.next_cursor ?? null;
  }
  const all = pages.flat();
  // With a single page, the checks below would say nothing about the step from one page to the
  // next.
  expect(pages.length).toBeGreaterThan(1);
  expect(all[0]!.title).toBe('Agora');
  // ISO dates in the same format sort as text in the order of time.
  expect(all.map((one) => one.date)).toEqual(
    all
      .map((one) => one.date)
      .sort()
      .reverse(),
  );
  // No notification may appear on two pages.
  expect(new Set(all.map((one) => one.db_id)).size).toBe(all.length);
  // The live value and the `read` flags of the records are stored apart, so this checks that they
  // agree.
  expect(unread('ana-martins')).toHaveLength(all.filter((one) => !one.read).length);

  // Kept from before the call, to show that marking one user's list leaves the other's as it was.
  const others = unread('bruno-nakamura');
  const reply = await as('ana', 'GET', '/notifications?mark_all_read=true');
  expect(reply.body.notifications.every((one) => one.read)).toBe(true);
  expect(unread('ana-martins')).toEqual([]);
  expect(unread('bruno-nakamura')).toEqual(others);
});

it('lets users change only their own notifications, and updates the live value', async () => {
  const { db_id } = notify(services, 'serra-azul', 'bruno-nakamura', { type: 'system', title: 'Para Bruno' });
  const id = String(db_id);
  // Someone else's notification is answered as if it didn't exist, and the next line checks that
  // it stayed unread.
  expect((await as('ana', 'POST', `/notification/${id}`, { notification: { read: true } })).status).toBe(404);
  expect(unread('bruno-nakamura')).toContain(id);
  await as('bruno', 'POST', `/notification/${id}`, { notification: { read: true } });
  expect(unread('bruno-nakamura')).not.toContain(id);
  // Marking as unread must put the id back into the live value.
  await as('bruno', 'POST', `/notification/${id}`, { notification: { read: false } });
  expect(unread('bruno-nakamura')).toContain(id);
});

it('marks notifications as done if their task was done elsewhere', async () => {
  const records = calendarRecords(services);
  const [item] = records.all('serra-azul', { open: true });
  const link = { type: 'Calendar', db_id: item!.db_id };
  // One link leads to an open calendar item, the other to an id that is expected to have none. The
  // second is added later, so it comes first in the list.
  for (const [title, db_id] of [
    ['Por fazer', item!.db_id],
    ['Apagado', 999_999],
  ] as const)
    notify(services, 'serra-azul', 'bruno-nakamura', { type: 'task', title, link: { ...link, db_id } });
  const done = async (): Promise<unknown[]> =>
    (await as('bruno', 'GET', '/notifications')).body.notifications.slice(0, 2).map((one) => [one.title, one.done]);
  expect(await done()).toEqual([
    ['Apagado', true],
    ['Por fazer', false],
  ]);
  // Changes just the calendar item. The notification must still be reported as done, because that
  // is worked out when the list is read.
  records.update('serra-azul', item!.db_id, { done: true });
  expect((await done())[1]).toEqual(['Por fazer', true]);
});

it('stores a device until it is revoked, and never returns its token', async () => {
  // Reads the document directly, since the route doesn't give out tokens.
  const tokens = (): unknown => services.documents.get('push', 'bruno-nakamura')?.['tokens'];
  await as('bruno', 'POST', '/user/notification-token', {
    user_notification_token: { token: 'phone', device_type: 'android' },
  });
  await as('bruno', 'POST', '/user/notification-token', {
    user_notification_token: { token: 'desk', device_type: 'web' },
  });
  expect(tokens()).toEqual({ phone: 'android', desk: 'web' });
  expect(JSON.stringify((await as('bruno', 'GET', '/user/notification-token')).body)).not.toContain('phone');
  // The status `invalid` revokes this one device, and the other must remain.
  await as('bruno', 'POST', '/user/notification-token', {
    user_notification_token: { token: 'phone', status: 'invalid' },
  });
  expect(tokens()).toEqual({ desk: 'web' });
});

it('lets only administrators end an access, and only that of guests', async () => {
  const account = { database: 'serra-azul', name: 'Serra Azul', active: true, admin: false };
  // A guest whose sole agency is open to them through temporary access.
  services.documents.set('usersProfile', 'guest', {
    uid: 'guest',
    databases: ['serra-azul'],
    databases_config: [{ ...account, temp_access: true }],
  });
  const agencies = (uid: string): string[] => services.documents.get<UserProfile>('usersProfile', uid)!.databases;
  const revoke = (who: string, uid: string): Promise<Reply> =>
    as(who, 'POST', '/support-tools/revoke-temp-access', { temp_user_id: uid });
  expect((await revoke('bruno', 'guest')).status).toBe(403);
  expect(agencies('guest')).toEqual(['serra-azul']);
  // The second call for the guest finds the access already ended, and the last user has no
  // temporary access. Both succeed without changing anything.
  for (const uid of ['guest', 'guest', 'bruno-nakamura']) expect((await revoke('ana', uid)).status).toBe(200);
  expect(agencies('guest')).toEqual([]);
  expect(agencies('bruno-nakamura')).toEqual(['serra-azul']);
});
