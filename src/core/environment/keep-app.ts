/**
 * Registers the service worker once the page is at rest. On phones it keeps the whole app, so that
 * it also opens without a connection.
 */
export function keepApp(everything: boolean): void {
  if (!('serviceWorker' in navigator) || !isSecureContext) return;
  const workers = navigator.serviceWorker;
  let asked: ServiceWorker | null = null;
  const ask = (worker: ServiceWorker | null): void => {
    if (!everything || !worker || worker === asked) return;
    asked = worker;
    worker.postMessage({ keep: 'everything' });
  };
  // A new release takes over with a worker of its own, which throws away what the one before has kept.
  workers.addEventListener('controllerchange', () => ask(workers.controller));
  const register = async (): Promise<void> => {
    await workers.register('service-worker.js');
    ask((await workers.ready).active);
  };
  setTimeout(() => void register().catch(() => undefined), 3000);
}
