/*
 * Checks through injected requests which host names may read the stored e-mails, and that
 * malformed sign-in bodies get 400. All cases share one server.
 */
import { startTestServer, type TestServer } from '#local/test-client';

let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

// The port plays no part, and `localhost.example` shows that the whole name must match, not its
// beginning.
it.each([
  ['localhost:4310', 200],
  ['127.0.0.1:4310', 200],
  ['[::1]:4310', 200],
  ['rebound.example:4310', 403],
  ['localhost.example', 403],
])('answers requests for e-mails on the host %s with %i', async (host, status) => {
  expect((await server.app.inject({ url: '/identity/mails', headers: { host } })).statusCode).toBe(status);
});

it.each(['null', '[]', '7', '{', '{"email":7}'])('refuses to sign in with %s', async (payload) => {
  const headers = { 'content-type': 'application/json' };
  expect((await server.app.inject({ method: 'POST', url: '/identity/sign-in', headers, payload })).statusCode).toBe(
    400,
  );
});
