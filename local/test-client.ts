import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { createServer } from '#local/server';
import type { Services } from '#local/services';

export interface Answer<T> {
  status: number;
  body: T;
  headers: Record<string, unknown>;
}

export interface TestClient {
  get: <T>(path: string) => Promise<Answer<T>>;
  post: <T>(path: string, body?: object | FormData) => Promise<Answer<T>>;
  delete: <T>(path: string) => Promise<Answer<T>>;
}

export interface TestServer {
  services: Services;
  /** "ana", "bruno", …: the demo people, each in the agency named. */
  as: (person: string, database?: string, password?: string) => TestClient;
  close: () => Promise<void>;
}

const PASSWORD = 'x';
const STORE = 'kavori.sqlite';

const newFolder = (): string => mkdtempSync(path.join(tmpdir(), 'kavori-test-'));
const start = (folder: string): ReturnType<typeof createServer> =>
  createServer({ folder, demoPassword: PASSWORD, crowd: 100 });

async function writeDemoStore(): Promise<Buffer> {
  const folder = newFolder();
  const { app } = await start(folder);
  await app.close();
  const store = readFileSync(path.join(folder, STORE));
  rmSync(folder, { recursive: true });
  return store;
}

/** The store after a first start. Test files that run one after another share the writing of it. */
let demoStore: Promise<Buffer> | undefined;

/** The services with their demo records and no network, for the tests of the resources. Each server has records of its own. */
export async function startTestServer(): Promise<TestServer> {
  const store = await (demoStore ??= writeDemoStore());
  const folder = newFolder();
  writeFileSync(path.join(folder, STORE), store);
  const { app, services } = await start(folder);
  const as: TestServer['as'] = (person, database = 'serra-azul', password = PASSWORD) => {
    const { idToken } = services.accounts.signIn(person.includes('@') ? person : `${person}@kavori.local`, password);
    const ask = async <T>(method: 'GET' | 'POST' | 'DELETE', path: string, body?: object): Promise<Answer<T>> => {
      const form = body instanceof FormData ? new Response(body) : undefined;
      const reply = await app.inject({
        method,
        url: `/v1${path}`,
        headers: {
          authorization: idToken,
          'x-current-database': database,
          ...(form && { 'content-type': form.headers.get('content-type')! }),
        },
        ...(body && { payload: form ? Buffer.from(await form.arrayBuffer()) : body }),
      });
      const json = String(reply.headers['content-type']).startsWith('application/json');
      return {
        status: reply.statusCode,
        body: (json && reply.body ? JSON.parse(reply.body) : reply.body) as T,
        headers: reply.headers,
      };
    };
    return {
      get: (path) => ask('GET', path),
      post: (path, body = {}) => ask('POST', path, body),
      delete: (path) => ask('DELETE', path),
    };
  };
  const close = async (): Promise<void> => {
    await app.close();
    rmSync(folder, { recursive: true });
  };
  return { services, as, close };
}
