import path from 'node:path';
import multipart from '@fastify/multipart';
import serveFiles from '@fastify/static';
import websocket from '@fastify/websocket';
import fastify, { type FastifyInstance } from 'fastify';
import packageFile from '../package.json' with { type: 'json' };
import { areas } from '#local/areas';
import { writeDemo } from '#local/demo/write-demo';
import { TILE } from '#core/files/picture-size';
import { Files } from '#local/files/files';
import { Accounts } from '#local/identity/accounts';
import { identityRoutes } from '#local/identity/identity-routes';
import { Documents } from '#local/live/documents';
import { HubClient } from '#local/live/hub';
import { LiveValueStore } from '#local/live/live-values';
import { Refusal, refuse } from '#local/refusal';
import { Api } from '#local/rest/api';
import { readJson } from '#local/rest/json';
import { loadShapes } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { mayUpload } from '#local/users/profiles';
import { serveStartPage } from '#local/start-page';
import { Database } from '#local/store/database';
import { logFault } from '#local/store/log-fault';
import { openAll } from '#local/store/open-once';

export interface ServerOptions {
  /** Where the data lives; ":memory:" keeps nothing. */
  folder: string;
  demoPassword: string;
  /** The built client; without one only the services answer. */
  client?: string;
  /** Lets the client fetch the pictures of its maps. Walks and benches don't: they ask nothing of the outside. */
  mapTiles?: boolean;
}

const FILE_LIMIT = 50 * 1024 * 1024;
/** Files and networks stand in addresses by their names, which people write as long as they like. */
const LONGEST_KEY = 1000;
/** A file of the build whose name changes with its content. */
const NAMED_BY_CONTENT = /(?:\b(?:main|chunk)-[\w-]{8}|-[A-Z0-9]{8})\.\w+(?:\.gz)?$/;

/** Everything that the client talks to, in one process. */
export async function createServer({
  folder,
  demoPassword,
  client,
  mapTiles = false,
}: ServerOptions): Promise<{ app: FastifyInstance; services: Services }> {
  // Read beside the rest of the start.
  const shapes = loadShapes();
  const db = new Database(folder);
  const accounts = new Accounts(db);
  const documents = new Documents(db);
  const values = new LiveValueStore(db);
  const files = new Files(db);
  const app = fastify({
    bodyLimit: FILE_LIMIT,
    forceCloseConnections: true,
    routerOptions: {
      maxParamLength: LONGEST_KEY,
      // A parameter that is named twice counts once, unless its name says that it is a list.
      querystringParser: (text) => {
        const given = new URLSearchParams(text);
        return Object.fromEntries(
          [...given].map(([key, last]) => [key, key.endsWith('[]') ? given.getAll(key) : last]),
        );
      },
    },
  });

  app.setErrorHandler((error, _request, reply) => {
    if (error instanceof Refusal)
      return reply.status(error.status).send({ message: error.details ?? error.message, ...error.more });
    const status = (error as { statusCode?: number }).statusCode ?? 500;
    if (status < 500) return reply.status(status).send({ message: (error as Error).message });
    logFault(error);
    return reply.status(500).send({ message: '500' });
  });
  // Without words: an address that nobody serves is no record that has gone.
  app.setNotFoundHandler((_request, reply) => reply.status(404).send());
  // The client posts JSON texts; some actions post an empty one.
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser('application/json', { parseAs: 'string' }, async (_request: unknown, body: string) =>
    body ? readJson(body) : {},
  );
  app.addContentTypeParser(
    /^image\/|^video\/|^application\/(pdf|octet-stream)/,
    { parseAs: 'buffer' },
    (_request, body, done) => done(null, body),
  );

  await app.register(websocket, { options: { maxPayload: 1024 * 1024 } });
  await app.register(multipart, { limits: { fileSize: FILE_LIMIT } });

  let services!: Services;
  await app.register(
    async (rest) => {
      const api = new Api(rest, accounts, documents, db);
      services = { db, accounts, documents, values, files, api };
      openAll(services);
      for (const area of areas) area.register(services);
    },
    { prefix: '/v1' },
  );
  writeDemo(services, demoPassword);
  // Clients compare it with their own.
  documents.set('_config', 'lastVersion', { version: packageFile.version });

  await app.register((identity) => identityRoutes(identity, accounts, db), { prefix: '/identity' });
  const clients = new Set<HubClient>();
  app.get('/live', { websocket: true }, (socket) => {
    const client = new HubClient(socket, services);
    clients.add(client);
    socket.on('close', () => clients.delete(client));
  });
  app.post<{ Params: { '*': string } }>('/files/*', (request) => {
    const user = accounts.verify(request.headers.authorization) ?? refuse(401, 'token-expired');
    const place = request.params['*'];
    if (!mayUpload(services, user.uid, place)) refuse(403, 'no-permission');
    if (!Buffer.isBuffer(request.body)) refuse(400, 'bad-request');
    return { url: files.put(place, request.headers['content-type'] ?? 'application/octet-stream', request.body) };
  });
  app.get<{ Params: { '*': string }; Querystring: { key?: string } }>('/files/*', (request, reply) => {
    const size = Number(/=s(\d+)$/.exec(request.url)?.[1] ?? Infinity);
    const file = files.get(request.params['*'], request.query.key ?? '', size <= TILE) ?? refuse(404, 'not-found');
    // An uploaded file is data, never a page that runs on this address.
    return reply
      .headers({
        'content-type': file.type,
        'cache-control': 'private, max-age=31536000, immutable',
        'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        'x-content-type-options': 'nosniff',
      })
      .send(file.content);
  });

  if (client) {
    if (!mapTiles) serveStartPage(app, client, { mapTilesUrl: '' });
    await app.register(serveFiles, {
      root: path.resolve(client),
      cacheControl: false,
      preCompressed: true,
      setHeaders: (reply, file) =>
        reply.header('cache-control', NAMED_BY_CONTENT.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache'),
    });
  }
  const clock = setInterval(() => {
    for (const area of areas) {
      try {
        area.everyMinute?.(services);
      } catch (error) {
        logFault(error);
      }
    }
  }, 60_000);
  clock.unref();
  app.addHook('onClose', () => {
    clearInterval(clock);
    // Their sockets close only after the store has.
    for (const client of clients) client.leave();
    db.close();
  });
  await shapes;
  return { app, services };
}
