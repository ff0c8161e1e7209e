/*
 * Serves the built showcase from a server that is started once per worker, and passes its address
 * on as baseURL, which lets openShowcase use a path alone. The client must have been built into
 * dist/showcase beforehand.
 */
import type { Page } from '@playwright/test';
import { test as base } from '#e2e/faults';
import { createServer } from '#local/server';

/** For walks through the showcase of all widgets, which `node tools/build.ts showcase` builds. */
export const test = base.extend<object, { showcase: string }>({
  showcase: [
    async ({}, use) => {
      const { app } = await createServer({
        folder: ':memory:',
        demoPassword: 'nobody-signs-in',
        client: 'dist/showcase',
      });
      // Port 0 takes any free port, so workers running side by side don't collide. The server is
      // closed after the worker's last test.
      await use(await app.listen({ port: 0, host: '127.0.0.1' }));
      await app.close();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ showcase }, use) => use(showcase),
});

export async function openShowcase(page: Page, section: string): Promise<void> {
  await page.goto(`/#/showcase/${section}`);
  await page.locator(`${section}-showcase`).waitFor();
}

export { expect } from '@playwright/test';
