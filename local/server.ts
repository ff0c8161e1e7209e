import path from 'node:path';
import multipart from '@fastify/multipart';
import serveFiles from '@fastify/static';
import websocket from '@fastify/websocket';
import fastify, { type FastifyInstance } from 'fastify';
import packageFile from '../package.json' with { type: 'json' };
import { areas } from '#local/areas';
import { writeDemo } from '#local/demo/write-demo';
import { TILE } from '#core/files/picture-size';
import { endedLinkPage } from '#local/files/ended-link';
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
  /** The folder of the data; ":memory:" stores nothing. */
  folder: string;
  demoPassword: string;
  /** The folder of the built client. Without it, only the services are served. */
  client?: string;
  /** Lets the client load map tiles. Off in walks and benches, which must not use the network. */
  mapTiles?: boolean;
  /** Runs the work of each minute. Off in units, whose clocks are set. */
  clock?: boolean;
}

const FILE_LIMIT = 50 * 1024 * 1024;
/** The longest parameter in a path, which may be the name of a file or network. */
const LONGEST_KEY = 1000;
/** Pictures and recordings never change under their address. Documents may be written again. */
const NEVER_CHANGES = /^(?:image|video|audio)\//;
/** Files of the build whose name contains a hash, so that browsers can cache them forever. */
const NAMED_BY_CONTENT = /(?:\b(?:main|chunk)-[\w-]{8}|-[A-Z0-9]{8})\.\w+(?:\.gz)?$/;

/** Serves everything that the client needs, in one process. */
export async function createServer({
  folder,
  demoPassword,
  client,
  mapTiles = false,
  clock = true,
}: ServerOptions): Promise<{ app: FastifyInstance; services: Services }> {
  // Starts loading now, and is awaited below.
  const shapes = loadShapes();
  const db = new Database(folder);
  const accounts = new Accounts(db);
  const documents = new Documents(db);
  const values = new LiveValueStore(db);
  const files = new Files(db);
  const app = await newApp();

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
  // Clients compare this with their own version.
  documents.set('_config', 'lastVersion', { version: packageFile.version });

  await app.register((identity) => identityRoutes(identity, accounts, db), { prefix: '/identity' });
  const clients = new Set<HubClient>();
  for (const address of ['/live', '/live/']) {
    app.get(address, { websocket: true }, (socket) => {
      const client = new HubClient(socket, services);
      clients.add(client);
      socket.on('close', () => clients.delete(client));
    });
  }
  serveUploads(app, services);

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
  const everyMinute = clock ? startClock(services) : undefined;
  app.addHook('onClose', () => {
    clearInterval(everyMinute);
    // Do this before the database closes, because the sockets close only after it.
    for (const client of clients) client.leave();
    db.close();
  });
  await shapes;
  return { app, services };
}

/** Creates the web server with its parsers and error replies. */
async function newApp(): Promise<FastifyInstance> {
  const app = fastify({
    bodyLimit: FILE_LIMIT,
    forceCloseConnections: true,
    routerOptions: {
      maxParamLength: LONGEST_KEY,
      // Only parameters whose name ends in [] can be repeated.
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
  // Without a message, because the client would take that for a deleted record.
  app.setNotFoundHandler((_request, reply) => reply.status(404).send());
  // Accept empty bodies, which some actions send.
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
  return app;
}

function serveUploads(app: FastifyInstance, services: Services): void {
  const { accounts, files } = services;
  app.post<{ Params: { '*': string } }>('/files/*', (request) => {
    const user = accounts.verify(request.headers.authorization) ?? refuse(401, 'token-expired');
    const place = request.params['*'];
    if (!mayUpload(services, user.uid, place)) refuse(403, 'no-permission');
    if (!Buffer.isBuffer(request.body)) refuse(400, 'bad-request');
    return { url: files.put(place, request.headers['content-type'] ?? 'application/octet-stream', request.body) };
  });
  app.get<{ Params: { '*': string }; Querystring: { key?: string } }>('/files/*', (request, reply) => {
    const size = Number(/=s(\d+)$/.exec(request.url)?.[1] ?? Infinity);
    const file = files.get(request.params['*'], request.query.key ?? '', size <= TILE);
    if (!file) {
      const { accept = '', 'accept-language': language } = request.headers;
      if (!accept.includes('text/html')) refuse(404, 'not-found');
      return reply.status(404).type('text/html').send(endedLinkPage(language));
    }
    // Prevent uploaded files from running scripts on this origin.
    return reply
      .headers({
        'content-type': file.type,
        'cache-control': NEVER_CHANGES.test(file.type) ? 'private, max-age=31536000, immutable' : 'private, no-cache',
        'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
        'x-content-type-options': 'nosniff',
      })
      .send(file.content);
  });
}

function startClock(services: Services): NodeJS.Timeout {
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
  return clock;
}
