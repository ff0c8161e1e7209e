import { type BrowserContext, expect, type Page } from '@playwright/test';
import { test } from '#e2e/faults';
import type { Settings } from '#platform/settings';
import { filesToKeep } from '#tools/build';

const KEEPING = 90_000;

/**
 * Opens all further pages with these settings. An init script writes them into the page, because browsers refuse the
 * socket of the local services to a start page that a route has mocked.
 */
export async function useSettings(context: BrowserContext, settings: Partial<Settings>): Promise<void> {
  await context.addInitScript((given) => {
    new MutationObserver((_, observer) => {
      const block = document.getElementById('settings');
      if (!block) return;
      observer.disconnect();
      block.textContent = JSON.stringify({ ...JSON.parse(block.textContent || '{}'), ...given });
    }).observe(document, { childList: true, subtree: true });
  }, settings);
}

/** Lets the client behave like the installed app. */
export const actAsInstalledApp = (context: BrowserContext): Promise<void> =>
  useSettings(context, { actAsInstalledApp: true });

/** Simulates a start from the icon on a phone's home screen. */
export async function startFromHomeScreen(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const ask = matchMedia.bind(window);
    window.matchMedia = (query) => ask(query === '(display-mode: standalone)' ? 'all' : query);
  });
}

/** The number of files that the service worker has cached. */
export const countKept = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const caches = await Promise.all(
      (await self.caches.keys()).map(async (name) => (await self.caches.open(name)).keys()),
    );
    return Math.max(0, ...caches.map((files) => files.length));
  });

/** Waits until the service worker has cached the whole app, so that all screens open without a connection. */
export async function appIsKept(page: Page): Promise<void> {
  // Caching a thousand files can take long on a busy machine.
  test.info().setTimeout(test.info().timeout + KEEPING);
  await expect.poll(() => countKept(page), { timeout: KEEPING }).toBe(filesToKeep().length);
}

/** All records and choices on the device, as text. */
export function keptOnDevice(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const read = (name: string): Promise<unknown[]> =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open(name);
        opening.onerror = () => reject(new Error(name));
        opening.onsuccess = () => {
          const reading = opening.result.transaction('documents').objectStore('documents').getAll();
          reading.onsuccess = () => {
            opening.result.close();
            resolve(reading.result);
          };
        };
      });
    const names = (await indexedDB.databases()).flatMap(({ name }) => name ?? []);
    return JSON.stringify([await Promise.all(names.map(read)), { ...localStorage }, { ...sessionStorage }]);
  });
}
