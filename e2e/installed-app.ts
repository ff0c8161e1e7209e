import { type BrowserContext, expect, type Page } from '@playwright/test';

/** A browser that takes the installed app's road. */
export async function actAsInstalledApp(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    new MutationObserver((_, observer) => {
      const settings = document.getElementById('settings');
      if (!settings) return;
      observer.disconnect();
      settings.textContent = '{"actAsInstalledApp":true}';
    }).observe(document, { childList: true, subtree: true });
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
  // The first screen alone has a handful.
  await expect.poll(() => page.evaluate(kept), { timeout: 20_000 }).toBeGreaterThan(100);
}
