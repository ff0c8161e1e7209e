import type { PushPayload } from '#platform/push/push';
import { answerFrom, isNamedByContent } from './answer-from';

declare const self: ServiceWorkerGlobalScope;
declare const BUILD_FILES: readonly string[];
declare const BUILD_VERSION: string;

const CACHE = `kavori-${BUILD_VERSION}`;
/** What the first screen needs. The installed app on phones keeps all files. */
const FIRST = BUILD_FILES.filter((file) => /^(index\.html|main|styles|assets\/i18n)/.test(file));
const MAIN = FIRST.find((file) => file.startsWith('main'))!;
const AT_A_TIME = 24;
const scope = new URL(self.registration.scope).pathname;
/** The start page has the scope's own address: hosts may redirect "index.html", and browsers refuse a redirected page. */
const addressOf = (file: string): string => scope + (file === 'index.html' ? '' : file);

self.addEventListener('install', (event) => {
  // Where the last release was kept whole, keep this one whole before it takes over, so that the app always opens
  // offline.
  event.waitUntil(
    hasWholeRelease()
      .then((whole) => keep(whole ? BUILD_FILES : FIRST))
      .then(() => self.skipWaiting()),
  );
});

self.addEventListener('activate', (event) => {
  const old = oldCaches().then((names) => Promise.all(names.map((name) => caches.delete(name))));
  event.waitUntil(old.then(() => self.clients.claim()));
});

/** Pages ask again after a lost connection. One request at a time, so that no file is loaded twice. */
let keeping: Promise<void> = Promise.resolve();
const hasNewRelease = (): boolean => !!(self.registration.installing ?? self.registration.waiting);

self.addEventListener('message', (event) => {
  const wish = event.data as { keep?: string; push?: string } | null;
  // Phones send this after their first screen, to keep the whole app for offline use.
  if (wish?.keep === 'everything')
    event.waitUntil((keeping = keeping.catch(() => undefined).then(() => keep(BUILD_FILES, hasNewRelease))));
  if (wish?.push === 'listening' && tapped) {
    event.source?.postMessage(tapped);
    tapped = undefined;
  }
});

self.addEventListener('push', (event) => event.waitUntil(showMessage(event.data)));

self.addEventListener('notificationclick', (event) => {
  if (event.action !== 'dismiss') event.waitUntil(openMessage(event.notification.data as PushPayload));
});

self.addEventListener('fetch', (event) => {
  const { request } = event;
  const url = new URL(request.url);
  if (request.method !== 'GET' || url.origin !== self.location.origin) return;
  const road = answerFrom(url.pathname.slice(scope.length), request.mode === 'navigate', BUILD_FILES);
  if (road === 'cache') event.respondWith(fromCache(request));
  if (road === 'network') event.respondWith(fromNetwork(request));
});

/** The tapped message for a window that is still opening. The new page asks for it. */
let tapped: PushPayload | undefined;

/**
 * Shows a push message unless the app is in view. Safari would then withdraw the permission, so there it appears without
 * a sound.
 */
async function showMessage(message: PushMessageData | null): Promise<void> {
  const { data = {} } = (message?.json() ?? {}) as { data?: PushPayload };
  const silent = (await appWindows()).some((window) => window.visibilityState === 'visible');
  if (silent && /Chrome|Firefox/.test(navigator.userAgent)) return;
  const options: NotificationOptions & { actions: object[] } = {
    body: data.body ?? '',
    silent,
    icon: new URL('assets/images/logo.png', self.registration.scope).href,
    data: { ...data, open_page: true },
    actions: [
      { action: 'view', title: 'Visualizar' },
      { action: 'dismiss', title: 'Ignorar' },
    ],
  };
  await self.registration.showNotification(data.title ?? 'Kavori', options);
}

/** Sends a tapped message to an open window, or opens one. The page shows what the message points to. */
async function openMessage(message: PushPayload): Promise<void> {
  const [window] = await appWindows();
  if (window) {
    // The browser may refuse to focus the window, but the user still wants to see the message.
    await window.focus().catch(() => undefined);
    window.postMessage(message);
  } else {
    tapped = message;
    await self.clients.openWindow(new URL('#/home/', self.registration.scope));
  }
}

async function appWindows(): Promise<WindowClient[]> {
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  return windows.filter((window) => window.url.startsWith(self.registration.scope));
}

async function oldCaches(): Promise<string[]> {
  return (await caches.keys()).filter((name) => name.startsWith('kavori-') && name !== CACHE);
}

/**
 * Whether an old cache holds a whole release, which has about as many files as this one. Desktops cache only what they
 * have loaded.
 */
async function hasWholeRelease(): Promise<boolean> {
  const kept = await Promise.all((await oldCaches()).map(async (name) => (await caches.open(name)).keys()));
  return kept.some((files) => files.length > BUILD_FILES.length / 2);
}

/** Stops when `isReplaced`: a new release takes over only when the old worker has nothing left to do. */
async function keep(files: readonly string[], isReplaced = (): boolean => false): Promise<void> {
  const cache = await caches.open(CACHE);
  const known = new Set((await cache.keys()).map((request) => new URL(request.url).pathname));
  const missing: Request[] = [];
  for (const address of files.map(addressOf).filter((one) => !known.has(one))) {
    const same = isNamedByContent(address) && (await caches.match(address));
    if (same && isSound(address, same)) await cache.put(address, same);
    // The browser's own cache may still have the file of the last release.
    else missing.push(new Request(address, { cache: 'no-cache' }));
  }
  // In small groups, so that requests of the page don't wait, and a lost connection loses only one group.
  while (missing.length && !isReplaced())
    await Promise.all(
      missing.splice(0, AT_A_TIME).map(async (request) => {
        const reply = await fetch(request);
        // While a release is being copied, the server may still send the former start page, whose code will be gone.
        const isFormer = request.url === self.registration.scope && !(await reply.clone().text()).includes(MAIN);
        if (isFormer || !isSound(request.url, reply)) throw new Error(`${request.url} is missing`);
        await cache.put(request, reply);
      }),
    );
}

/**
 * Whether a reply can be kept. While a release is being copied, a server may answer missing files with the start page; and a
 * company's proxy may answer with its sign-in page.
 */
const isSound = (address: string, { ok, headers }: Response): boolean =>
  ok && !(isNamedByContent(address) && headers.get('content-type')?.startsWith('text/html'));

async function fromCache(request: Request): Promise<Response> {
  const cache = await caches.open(CACHE);
  const kept = await cache.match(request);
  if (kept && isSound(request.url, kept)) return kept;
  let reply = await fetch(request);
  // The browser's own cache may have a page that the server has sent while the file was missing.
  if (!isSound(request.url, reply)) reply = await fetch(request.url, { cache: 'reload' });
  // Caching fails when the device's storage is full.
  if (isSound(request.url, reply)) await cache.put(request, reply.clone()).catch(() => undefined);
  return reply;
}

/** For the start page and pictures: the network first, the cache when it fails or doesn't answer for five seconds. */
async function fromNetwork(request: Request): Promise<Response> {
  const { url, headers, redirect } = request;
  // By address, because browsers answer the requests of restored tabs from their own cache, whatever `cache` says.
  const reply = fetch(url, { headers, redirect, cache: 'no-cache' });
  const timeout = new Promise<undefined>((resolve) => setTimeout(resolve, 5000));
  const answer = await Promise.race([reply, timeout]).catch(() => undefined);
  if (answer?.ok || answer?.type === 'opaqueredirect') return answer;
  const cache = await caches.open(CACHE);
  return (await cache.match(request.mode === 'navigate' ? scope : request)) ?? reply;
}
