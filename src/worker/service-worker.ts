import { answerFrom } from './answer-from';

declare const self: ServiceWorkerGlobalScope;
declare const BUILD_FILES: readonly string[];
declare const BUILD_VERSION: string;

const CACHE = `kavori-${BUILD_VERSION}`;
/** What the first screen needs; everything else is kept where the app must open without a connection. */
const FIRST = BUILD_FILES.filter((file) => /^(index\.html|main|styles|assets\/i18n)/.test(file));
const scope = new URL(self.registration.scope).pathname;

self.addEventListener('install', (event) => {
  event.waitUntil(keep(FIRST).then(() => self.skipWaiting()));
});

self.addEventListener('activate', (event) => {
  const old = caches
    .keys()
    .then((names) => Promise.all(names.filter((name) => name.startsWith('kavori-') && name !== CACHE).map((name) => caches.delete(name))));
  event.waitUntil(old.then(() => self.clients.claim()));
});

/** Phones keep all of the app; they ask for it once their first screen stands. */
self.addEventListener('message', (event) => {
  if ((event.data as { keep?: string } | null)?.keep === 'everything') event.waitUntil(keep(BUILD_FILES));
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const url = new URL(request.url);
  if (request.method !== 'GET' || url.origin !== self.location.origin) return;
  const road = answerFrom(url.pathname.slice(scope.length), request.mode === 'navigate', BUILD_FILES);
  if (road === 'cache') event.respondWith(fromCache(request));
  if (road === 'network') event.respondWith(fromNetwork(request));
});

async function keep(files: readonly string[]): Promise<void> {
  const cache = await caches.open(CACHE);
  const known = new Set((await cache.keys()).map((request) => new URL(request.url).pathname.slice(scope.length)));
  await cache.addAll(files.filter((file) => !known.has(file)));
}

/** A file whose name changes with its content never goes stale. */
async function fromCache(request: Request): Promise<Response> {
  const cache = await caches.open(CACHE);
  const kept = await cache.match(request);
  if (kept) return kept;
  const reply = await fetch(request);
  if (reply.ok) await cache.put(request, reply.clone());
  return reply;
}

/** The start page and the texts come fresh; what was kept steps in when the network doesn't answer. */
async function fromNetwork(request: Request): Promise<Response> {
  const cache = await caches.open(CACHE);
  const kept = (): Promise<Response | undefined> => cache.match(request.mode === 'navigate' ? new URL('index.html', self.registration.scope) : request);
  try {
    const reply = await fetch(request, { signal: AbortSignal.timeout(5000) });
    if (reply.ok) return reply;
    return (await kept()) ?? reply;
  } catch (error) {
    const answer = await kept();
    if (answer) return answer;
    throw error;
  }
}
