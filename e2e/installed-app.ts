import { type BrowserContext, expect, type Page } from '@playwright/test';
import { test } from '#e2e/faults';
import type { Settings } from '#platform/settings';
import { filesToKeep } from '#tools/build';

const KEEPING = 90_000;

/**
 * The pages that open from now on have these settings. They are written into the page as it arrives: to a start page
 * that a route has made up, a current browser refuses the socket of the local services.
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

/** A browser that takes the installed app's road. */
export const actAsInstalledApp = (context: BrowserContext): Promise<void> =>
  useSettings(context, { actAsInstalledApp: true });

/** A phone that starts the app from its icon on the home screen. */
export async function startFromHomeScreen(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const ask = matchMedia.bind(window);
    window.matchMedia = (query) => ask(query === '(display-mode: standalone)' ? 'all' : query);
  });
}

/** The service worker has all of the app, so that every screen opens without a connection. */
export async function appIsKept(page: Page): Promise<void> {
  const kept = async (): Promise<number> => {
    const caches = await Promise.all(
      (await self.caches.keys()).map(async (name) => (await self.caches.open(name)).keys()),
    );
    return Math.max(0, ...caches.map((files) => files.length));
  };
  // A thousand files take their time on a busy machine.
  test.info().setTimeout(test.info().timeout + KEEPING);
  await expect.poll(() => page.evaluate(kept), { timeout: KEEPING }).toBe(filesToKeep().length);
}
