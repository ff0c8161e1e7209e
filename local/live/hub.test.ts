/*
 * Checks that the live service stays usable after bad input and cleans up when clients leave. All
 * tests share one server and its database, and each socket test signs in on a socket of its own.
 * The closing HTTP requests show that the same server still answers others and that no rights have
 * changed.
 */
import { startTestServer, type TestServer } from '#local/test-client';
import { openSocket } from './test-socket.ts';

let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

const path = 'usersProfile/bruno-nakamura';
const profile = { do: 'update-document', collection: 'usersProfile', document: 'bruno-nakamura' };
const gone = { do: 'update-value-when-gone', path };

// Objects are sent with an id, strings as they are: `null` and `7` are valid JSON but no messages,
// and `{` isn't JSON at all.
it.each<object | string>([
  { do: 'update-value', path, data: { '__proto__/needs': 'without_permission' } },
  { do: 'update-value', path, data: { status: { constructor: { prototype: { needs: 'read' } } } } },
  { do: 'update-value', path: `${path}/__proto__`, data: { needs: 'without_permission' } },
  { do: 'update-value', path: `${path}/status`, data: { status: 'online' } },
  { ...profile, data: { '__proto__.needs': 'without_permission' } },
  { ...profile, data: { nickname: 7 } },
  { ...profile, data: { fullname: null } },
  { ...profile, data: { 'phones.0': null } },
  { ...gone, data: null },
  { ...gone, data: [null] },
  { ...gone, data: { status: { a: 1, 'a/b': 2 } } },
  { do: 'watch-latest', collection: 'usersProfile', before: {} },
  'null',
  '7',
  '{',
])('refuses %j, and keeps working for all clients after that and after the disconnect', async (message) => {
  const { ask, socket } = await openSocket(server, 'bruno@kavori.local');
  expect((await ask(message)).error).toBeTruthy();
  await ask({ ...gone, data: { status: 'offline' } });
  // The value must be online first, so that the offline found later can only come from the
  // disconnect.
  await ask({ do: 'update-value', path, data: { status: 'online' } });
  expect((await ask({ do: 'watch-value', path })).data).toMatchObject({ status: 'online' });
  // Ends the connection without a closing handshake; the server notices a little later, hence the
  // polling.
  socket.terminate();
  await expect.poll(() => server.services.values.get(`${path}/status`)).toBe('offline');
  expect((await server.as('bruno').get('/leases')).status).toBe(403);
  expect((await server.as('ana').get('/users')).status).toBe(200);
});

it('treats dangerous keys from old data like all others', async () => {
  // Writes straight to the store, past the path check of the hub.
  server.services.values.set(`${path}/__proto__/needs`, 'without_permission');
  // Only building the tree matters here: its nodes have no prototype, so `__proto__` becomes a
  // plain key.
  server.services.values.get(path);
  expect((await server.as('bruno').get('/leases')).status).toBe(403);
});

it('keeps running after a message that is too long', async () => {
  const { socket } = await openSocket(server, 'bruno@kavori.local');
  socket.send('x'.repeat(2_000_000));
  await new Promise((closed) => socket.once('close', closed));
  expect((await server.as('ana').get('/users')).status).toBe(200);
});

it('pings clients every 30 seconds until they leave', async () => {
  // Must come before the socket opens, so that the hub's interval is a fake one. Other timers stay
  // real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    const { socket } = await openSocket(server, 'ana@kavori.local');
    const pinged = new Promise((resolve) => socket.once('ping', resolve));
    vi.advanceTimersByTime(30_000);
    await pinged;
    socket.terminate();
    // The count drops to 0 once the hub has handled the close and cleared its interval.
    await expect.poll(() => vi.getTimerCount()).toBe(0);
  } finally {
    vi.useRealTimers();
  }
});
