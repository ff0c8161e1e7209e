import type { UserProfile } from '#core/user/user-profile';
import { createServer } from '#local/server';
import type { Notification, NotificationListReply } from '#notifications/notification';
import { notify } from './notifications.ts';

const PASSWORD = 'a-password-for-tests';
const { app, services } = await createServer({ folder: ':memory:', demoPassword: PASSWORD, crowd: 100 });
const tokens = new Map<string, string>();

interface Answer {
  status: number;
  body: NotificationListReply & { db_id: number };
}

async function as(who: string, method: 'GET' | 'POST', url: string, body: object = {}): Promise<Answer> {
  if (!tokens.has(who)) {
    const reply = await app.inject({ method: 'POST', url: '/identity/sign-in', payload: { email: `${who}@kavori.local`, password: PASSWORD } });
    tokens.set(who, reply.json<{ idToken: string }>().idToken);
  }
  const headers = { authorization: tokens.get(who)!, 'x-current-database': 'serra-azul', 'content-type': 'application/json' };
  const reply = await app.inject({ method, url: `/v1${url}`, headers, payload: JSON.stringify(body) });
  return { status: reply.statusCode, body: reply.json() };
}

function unread(uid: string): string[] {
  return Object.keys((services.values.get(`notifications/${uid}/serra-azul`) as object | null) ?? {});
}

it('pages through a list, newest first, and marks everything read for its user alone', async () => {
  notify(services, 'serra-azul', 'ana-martins', { type: 'system', title: 'Agora' });
  const pages: Notification[][] = [];
  for (let cursor: string | null | undefined = ''; cursor !== null;) {
    const { body } = await as('ana', 'GET', `/notifications?cursor=${cursor}`);
    pages.push(body.notifications);
    cursor = body.next_cursor ?? null;
  }
  const all = pages.flat();
  expect(pages.length).toBeGreaterThan(1);
  expect(all[0]!.title).toBe('Agora');
  expect(all.map((one) => one.date)).toEqual(
    all
      .map((one) => one.date)
      .sort()
      .reverse(),
  );
  expect(new Set(all.map((one) => one.db_id)).size).toBe(all.length);
  expect(unread('ana-martins')).toHaveLength(all.filter((one) => !one.read).length);

  const others = unread('bruno-nakamura');
  const reply = await as('ana', 'GET', '/notifications?mark_all_read=true');
  expect(reply.body.notifications.every((one) => one.read)).toBe(true);
  expect(unread('ana-martins')).toEqual([]);
  expect(unread('bruno-nakamura')).toEqual(others);
});

it('lets a user change only their own notifications, and the unread mark follows', async () => {
  const { db_id } = notify(services, 'serra-azul', 'bruno-nakamura', { type: 'system', title: 'Para Bruno' });
  const id = String(db_id);
  expect((await as('ana', 'POST', `/notification/${id}`, { notification: { read: true } })).status).toBe(404);
  expect(unread('bruno-nakamura')).toContain(id);
  await as('bruno', 'POST', `/notification/${id}`, { notification: { read: true } });
  expect(unread('bruno-nakamura')).not.toContain(id);
  await as('bruno', 'POST', `/notification/${id}`, { notification: { read: false } });
  expect(unread('bruno-nakamura')).toContain(id);
});

it('keeps a device until it is revoked, and tells nobody its token', async () => {
  const tokens = (): unknown => services.documents.get('push', 'bruno-nakamura')?.['tokens'];
  await as('bruno', 'POST', '/user/notification-token', { user_notification_token: { token: 'phone', device_type: 'android' } });
  await as('bruno', 'POST', '/user/notification-token', { user_notification_token: { token: 'desk', device_type: 'web' } });
  expect(tokens()).toEqual({ phone: 'android', desk: 'web' });
  expect(JSON.stringify((await as('bruno', 'GET', '/user/notification-token')).body)).not.toContain('phone');
  await as('bruno', 'POST', '/user/notification-token', { user_notification_token: { token: 'phone', status: 'invalid' } });
  expect(tokens()).toEqual({ desk: 'web' });
});

it("ends a guest's access for administrators, and nobody else's", async () => {
  const account = { database: 'serra-azul', name: 'Serra Azul', active: true, admin: false };
  services.documents.set('usersProfile', 'guest', { uid: 'guest', databases: ['serra-azul'], databases_config: [{ ...account, temp_access: true }] });
  const agencies = (uid: string): string[] => services.documents.get<UserProfile>('usersProfile', uid)!.databases;
  const revoke = (who: string, uid: string): Promise<Answer> => as(who, 'POST', '/support-tools/revoke-temp-access', { temp_user_id: uid });
  expect((await revoke('bruno', 'guest')).status).toBe(403);
  expect(agencies('guest')).toEqual(['serra-azul']);
  for (const uid of ['guest', 'guest', 'bruno-nakamura']) expect((await revoke('ana', uid)).status).toBe(200);
  expect(agencies('guest')).toEqual([]);
  expect(agencies('bruno-nakamura')).toEqual(['serra-azul']);
});
