/*
 * Drives the app and its service worker through lost connections and new releases, with taps as on
 * a phone. The tests share one pattern: start from the home screen, sign in, let files reach the
 * cache, then go offline and check that pages still open from it. The release test runs its own
 * server on a copy of the build, because it rewrites the worker script to make the browser see new
 * versions.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Locator, Page, Worker } from '@playwright/test';
import { appIsKept, countKept, startFromHomeScreen } from '#e2e/installed-app';
import { expect, Product, signIn, test } from '#e2e/product';
import { filesToKeep } from '#tools/build';

// Pages opened while the context is offline get their files through the service worker, so it must
// be allowed to register.
test.use({ serviceWorkers: 'allow' });

const button = (page: Page, name: string): Locator => page.getByRole('button', { name, exact: true });
const row = (page: Page, name: string): Locator => page.getByRole('row').filter({ hasText: name });

async function openContacts(page: Page): Promise<void> {
  await button(page, 'Menu').tap();
  await page.locator('#menu-contacts').tap();
}

test('the installed app starts without a connection, with the last agency and its contacts', async ({
  page,
  context,
  product,
}) => {
  await startFromHomeScreen(context);
  await signIn(page, product);
  await openContacts(page);
  await row(page, 'Helena Prado').tap();
  await expect(page.locator('note-editor')).toBeVisible();
  await appIsKept(page);
  await page.close();

  await context.setOffline(true);
  // A new page in the same context shares the storage and the service worker of the closed one, as
  // a restarted app would.
  const again = await context.newPage();
  await again.goto(product.address);
  await expect(again.locator('home-page')).toContainText('Serra Azul Imóveis');
  await expect(again.getByText('Sem conexão. O Kavori continua')).toBeVisible();
  await openContacts(again);
  await expect(row(again, 'Helena Prado')).toBeVisible();
  await row(again, 'Helena Prado').tap();
  await again.getByRole('tab', { name: 'Dados' }).tap();
  await expect(again.getByText('Dados cadastrais')).toBeVisible();
});

test('files that a lost connection left out are cached when it is back', async ({ page, context, product }) => {
  await startFromHomeScreen(context);
  await signIn(page, product);
  // Polling every 100 ms catches the download while it is under way. If it had already finished,
  // the comparison with the full list below would fail, instead of letting the test pass with no
  // gap to fill.
  await expect.poll(() => countKept(page), { intervals: [100], timeout: 60_000 }).toBeGreaterThan(50);
  await context.setOffline(true);
  await product.stop();
  expect(await countKept(page)).toBeLessThan(filesToKeep().length);
  await product.start();
  await context.setOffline(false);
  await appIsKept(page);
  await context.setOffline(true);
  await openContacts(page);
  await expect(page.getByRole('heading', { name: 'Contatos' })).toBeVisible();
});

test('a new release replaces the old one after it was downloaded', async ({ page, context, faults }) => {
  test.slow();
  faults.expect(/404 GET \/chunk-lostfile/);
  const client = mkdtempSync(path.join(tmpdir(), 'kavori-client-'));
  // The .gz files stay behind, since a compressed worker script would still hold the text from
  // before the edits.
  cpSync('dist/client', client, { recursive: true, filter: (file) => !file.endsWith('.gz') });
  const worker = path.join(client, 'service-worker.js');
  const first = readFileSync(worker, 'utf8');
  const product = new Product(client);
  await product.start();
  // Starts from the first script each time, so edits don't pile up: update('2',
  // ',"chunk-lostfile.js"') turns the 13 digits into 2 and the first "] into
  // ","chunk-lostfile.js"]. Then it waits until no worker is installing.
  const update = async (version: string, more = ''): Promise<void> => {
    writeFileSync(worker, first.replace(/kavori-\d{13}/, `kavori-${version}`).replace('"]', `"${more}]`));
    await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()));
    const installing = (): Promise<boolean> =>
      page.evaluate(async () => !!(await navigator.serviceWorker.ready).installing);
    await expect.poll(installing, { timeout: 90_000 }).toBe(false);
  };
  const releases = (opened: Pick<Worker, 'evaluate'>): Promise<string[]> =>
    opened.evaluate(async () => (await caches.keys()).filter((name) => name.startsWith('kavori-')));

  await startFromHomeScreen(context);
  await signIn(page, product);
  await appIsKept(page);
  const [old] = await releases(page);
  await update('2', ',"chunk-lostfile.js"');
  expect(await releases(page)).toEqual([old, 'kavori-2']);
  await context.setOffline(true);
  await page.reload();
  await openContacts(page);
  await expect(page.getByRole('heading', { name: 'Contatos' })).toBeVisible();

  await context.setOffline(false);
  await update('3');
  // The new service worker takes over when the app is closed. Ask the worker itself: with a debugger at the service
  // workers, as in walks, a page that is opened while one replaces the other may never load.
  await page.close();
  const newest = context.serviceWorkers().at(-1)!;
  // With a debugger, the browser may not notice that the old one has nothing left to do. It looks again when asked.
  const takeOver = (): Promise<void> =>
    newest.evaluate(() => (globalThis as unknown as { skipWaiting: () => Promise<void> }).skipWaiting());
  // Each poll calls skipWaiting again before it reads the names, and the caches of both earlier
  // releases must be gone.
  await expect.poll(() => takeOver().then(() => releases(newest)), { timeout: 60_000 }).toEqual(['kavori-3']);
  const again = await context.newPage();
  await again.goto(product.address);
  await appIsKept(again);
  await product.end();
  rmSync(client, { recursive: true });
});
