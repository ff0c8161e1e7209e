/**
 * Registers the service worker once the page is at rest. On phones it keeps the whole app, so that
 * it also opens without a connection.
 */
export function keepApp(everything: boolean): void {
  if (!('serviceWorker' in navigator) || !isSecureContext) return;
  const register = async (): Promise<void> => {
    await navigator.serviceWorker.register('service-worker.js');
    const registration = await navigator.serviceWorker.ready;
    if (everything) registration.active?.postMessage({ keep: 'everything' });
  };
  setTimeout(() => void register().catch(() => undefined), 3000);
}
