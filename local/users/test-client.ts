import { vi } from 'vitest';
import { createServer } from '#local/server';
import type { Services } from '#local/services';

// A first start writes thousands of demo records, which takes its time beside other work.
vi.setConfig({ hookTimeout: 60_000 });

export interface Answer<T> {
  status: number;
  body: T;
  headers: Record<string, unknown>;
}

export interface TestClient {
  get: <T>(path: string) => Promise<Answer<T>>;
  post: <T>(path: string, body?: object) => Promise<Answer<T>>;
  delete: <T>(path: string) => Promise<Answer<T>>;
}

export interface TestServer {
  services: Services;
  /** "ana", "bruno", …: the demo people, each in the agency named. */
  as: (person: string, database?: string, password?: string) => TestClient;
  close: () => Promise<void>;
}

/** The services with their demo records and no network, for the tests of the resources. */
export async function startTestServer(): Promise<TestServer> {
  const { app, services } = await createServer({ folder: ':memory:', demoPassword: 'x', crowd: 100 });
  const as: TestServer['as'] = (person, database = 'serra-azul', password = 'x') => {
    const { idToken } = services.accounts.signIn(person.includes('@') ? person : `${person}@kavori.local`, password);
    const ask = async <T>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object): Promise<Answer<T>> => {
      const reply = await app.inject({
        method,
        url: `/v1${path}`,
        headers: { authorization: idToken, 'x-current-database': database },
        ...(body && { payload: body }),
      });
      const json = String(reply.headers['content-type']).startsWith('application/json');
      return { status: reply.statusCode, body: (json && reply.body ? JSON.parse(reply.body) : reply.body) as T, headers: reply.headers };
    };
    return { get: (path) => ask('GET', path), post: (path, body = {}) => ask('POST', path, body), delete: (path) => ask('DELETE', path) };
  };
  return { services, as, close: () => app.close() };
}
