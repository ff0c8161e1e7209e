/*
 * Checks over a real socket that a user's live status reaches their stored profile when they
 * leave. Both cases share one server and go online first, so neither relies on the other.
 */
import type { UserProfile } from '#core/user/user-profile';
import { openSocket } from '#local/live/test-socket';
import { startTestServer, type TestServer } from '#local/test-client';

let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

const path = 'usersProfile/bruno-nakamura';
const profile = (): UserProfile => server.services.documents.get<UserProfile>('usersProfile', 'bruno-nakamura')!;

it.each(['closes the app', 'signs out'])('stores when a user was last online who %s', async (way) => {
  const { ask, socket } = await openSocket(server, 'bruno@kavori.local');
  // Registered before going online, so that the server can write it without the client.
  await ask({ do: 'update-value-when-gone', path, data: { status: 'offline' } });
  await ask({ do: 'update-value', path, data: { status: 'online' } });
  expect(profile().status).toBe('online');
  const left = Date.now();
  if (way === 'signs out') await ask({ do: 'sign-in' });
  else socket.terminate();
  // Nothing answers a terminated socket, so the profile is polled.
  await expect.poll(() => profile().status).toBe('offline');
  expect(Date.parse(profile().lastView!)).toBeGreaterThanOrEqual(left);
});
