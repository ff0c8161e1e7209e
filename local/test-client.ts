/*
 * Runs the whole server in the test's process on a temporary copy of the demo records, and offers
 * its routes as typed calls. `as` signs in at once and returns a client whose calls all go through
 * `ask`, which injects the request and decodes the reply. Call `close` at the end, or the folder
 * stays on the disk.
 */
import type { FastifyInstance } from 'fastify';
import { rmSync } from 'node:fs';
import { demoFolder } from '#local/demo/demo-folder';
import { createServer } from '#local/server';
import type { Services } from '#local/services';

export interface Answer<T> {
  /**
   * An error status doesn't reject the promise, so a test has to check it.
   */
  status: number;
  body: T;
  headers: Record<string, unknown>;
}

export interface TestClient {
  get: <T>(path: string) => Promise<Answer<T>>;
  post: <T>(path: string, body?: object | FormData, headers?: Record<string, string>) => Promise<Answer<T>>;
  delete: <T>(path: string) => Promise<Answer<T>>;
}

export interface TestServer {
  app: FastifyInstance;
  services: Services;
  /** Signs in as a demo user, such as "ana". */
  as: (person: string, database?: string, password?: string) => TestClient;
  close: () => Promise<void>;
}

const PASSWORD = 'x';

/** Starts the services without a network, for tests. Each server has its own copy of the demo records. */
export async function startTestServer(): Promise<TestServer> {
  const folder = await demoFolder(PASSWORD);
  const { app, services } = await createServer({ folder, demoPassword: PASSWORD, clock: false });
  const as: TestServer['as'] = (person, database = 'serra-azul', password = PASSWORD) => {
    // A short name gets the demo domain, while one with an @ is used as given. The token is
    // fetched once and serves all calls of this client.
    const { idToken } = services.accounts.signIn(person.includes('@') ? person : `${person}@kavori.local`, password);
    const ask = async <T>(
      method: 'GET' | 'POST' | 'DELETE',
      path: string,
      body?: object,
      headers = {},
    ): Promise<Answer<T>> => {
      // Encodes the form and picks its boundary. The content type must come from this same object,
      // or the server couldn't split the payload into its fields.
      const form = body instanceof FormData ? new Response(body) : undefined;
      const reply = await app.inject({
        method,
        url: `/v1${path}`,
        headers: {
          authorization: idToken,
          'x-current-database': database,
          ...headers,
          ...(form && { 'content-type': form.headers.get('content-type')! }),
        },
        ...(body && { payload: form ? Buffer.from(await form.arrayBuffer()) : body }),
      });
      // An empty JSON reply stays an empty string, as parsing it would throw. Other types are
      // returned as text, whatever `T` says.
      const json = String(reply.headers['content-type']).startsWith('application/json');
      return {
        status: reply.statusCode,
        body: (json && reply.body ? JSON.parse(reply.body) : reply.body) as T,
        headers: reply.headers,
      };
    };
    return {
      get: (path) => ask('GET', path),
      post: (path, body = {}, headers = {}) => ask('POST', path, body, headers),
      delete: (path) => ask('DELETE', path),
    };
  };
  const close = async (): Promise<void> => {
    await app.close();
    rmSync(folder, { recursive: true });
  };
  return { app, services, as, close };
}
