/**
 * Registers the service worker when the page is idle. With `everything`, on phones, it caches the whole app, which then
 * opens without a connection.
 */
export function registerServiceWorker(everything: boolean): void {
  if (!('serviceWorker' in navigator) || !isSecureContext) return;
  const workers = navigator.serviceWorker;
  let asked: ServiceWorker | null = null;
  const ask = (worker: ServiceWorker | null): void => {
    if (!everything || !worker || worker === asked) return;
    asked = worker;
    worker.postMessage({ keep: 'everything' });
  };
  // A new release has its own worker, which deletes the old worker's cache. Ask it to cache the whole app, too.
  workers.addEventListener('controllerchange', () => ask(workers.controller));
  // The connection may have broken before all files were cached. The worker loads only those that are missing.
  const askAgain = (): void => {
    if (!asked || document.hidden) return;
    asked = null;
    ask(workers.controller);
  };
  window.addEventListener('online', askAgain);
  document.addEventListener('visibilitychange', askAgain);
  const register = async (): Promise<void> => {
    await workers.register('service-worker.js');
    ask((await workers.ready).active);
  };
  setTimeout(() => void register().catch(() => undefined), 3000);
}
