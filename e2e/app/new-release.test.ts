/*
 * Checks that the client keeps working when its files change or go missing under an open window.
 * The first tests imitate this with routes in front of the product's server. The others copy
 * `dist/client`, which must have been built, to a temporary folder, serve it themselves and edit
 * the copy to play a new release or a half-finished one. Their order of edits and page loads
 * matters, because the browser and the service worker both keep files in between.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import serveFiles from '@fastify/static';
import fastify from 'fastify';
import { expect, signIn, test } from '#e2e/product';

test('a window from before a release reloads when it needs code that no longer exists', async ({ page, product }) => {
  await signIn(page, product);
  const reports = page.locator('#menu-reports');
  await expect(reports).toBeVisible();

  // Stays true until the start page is navigated to again. Until then every chunk is missing, and
  // afterwards all requests pass through.
  let isOld = true;
  await page.route('**/chunk-*.js', (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  await page.route(`${product.address}/`, async (route) => {
    if (route.request().isNavigationRequest()) isOld = false;
    if (!isOld) return route.continue();
    const reply = await route.fetch();
    // A script that fetches the start page, without navigating, sees another name for the main
    // file, as it would after a release.
    return route.fulfill({ body: (await reply.text()).replaceAll(/main-[\w-]+\.js/g, 'main-newer.js') });
  });
  await reports.click();
  // Only a navigation to the start page clears the flag, so this shows that the window has
  // reloaded.
  await expect.poll(() => isOld).toBe(false);

  await expect(page.locator('home-page')).toBeVisible();
  await reports.click();
  await expect(page.locator('home-page')).toBeHidden();
});

test('a page whose code failed opens when the connection is back', async ({ page, product }) => {
  await signIn(page, product);
  const contacts = page.locator('#menu-contacts');
  await expect(contacts).toBeVisible();
  const code = '**/chunk-*.js';
  await page.route(code, (route) => route.abort('internetdisconnected'));
  await contacts.click();
  await expect(page.getByText('A página não pôde ser carregada')).toBeVisible();
  await page.unroute(code);
  // The browser remembers the failure, so the first click reloads the page.
  await expect(async () => {
    // `toPass` repeats both steps until the grid appears. The shorter limit inside ends an attempt
    // that only reloaded the page, so that the next one can click again.
    await contacts.click();
    await expect(page.getByRole('grid', { name: 'Contatos' })).toBeVisible({ timeout: 5000 });
  }).toPass();
});

test.describe('on an ordinary web server', () => {
  // The tests below wait for a service worker to take control, which can't happen where the
  // context blocks them.
  test.use({ serviceWorkers: 'allow' });

  test('a new release opens at once, also without a connection', async ({ page }) => {
    const client = mkdtempSync(path.join(tmpdir(), 'kavori-client-'));
    cpSync('dist/client', client, { recursive: true });
    // Many servers send the files' dates without Cache-Control, and redirect to the plain address.
    const server = fastify({ forceCloseConnections: true });
    server.get('/index.html', (_request, reply) => reply.redirect('/'));
    // Without Cache-Control, browsers estimate from the file's age how long a reply stays fresh,
    // commonly a tenth of it. A start page that is 100 days old may thus be reused for about 10
    // days without asking the server.
    await server.register(serveFiles, { root: client, cacheControl: false });
    const address = await server.listen({ port: 0, host: '127.0.0.1' });
    const start = path.join(client, 'index.html');
    const built = readFileSync(start, 'utf8');
    // Each release is made from the built text, so the attributes don't pile up. The date is set
    // last, since writing the file would reset it to now.
    const release = (version: string, daysAgo: number): void => {
      writeFileSync(start, built.replace('<html', `<html data-release="${version}"`));
      const date = new Date(Date.now() - daysAgo * 86_400_000);
      utimesSync(start, date, date);
    };

    release('1', 100);
    await page.goto(address);
    // The service worker is only about to cache the start page, which the browser has already cached by itself.
    release('2', 50);
    await page.waitForFunction(() => !!navigator.serviceWorker.controller);
    await page.goto('about:blank');
    await page.goto(address);
    await expect(page.locator('html')).toHaveAttribute('data-release', '2');
    // From here on the page can only come from what the browser or the service worker has kept,
    // and that must be release 2, not 1.
    await server.close();
    await page.goto(address);
    await expect(page.locator('html')).toHaveAttribute('data-release', '2');
    rmSync(client, { recursive: true });
  });

  test('a page that a server sends for a missing file is not kept as code', async ({ page }) => {
    const client = mkdtempSync(path.join(tmpdir(), 'kavori-client-'));
    cpSync('dist/client', client, { recursive: true });
    const server = fastify({ forceCloseConnections: true });
    // With `wildcard`, files are looked up at each request, so a file that is added while the
    // server runs is found.
    await server.register(serveFiles, { root: client, wildcard: true });
    server.setNotFoundHandler((_request, reply) => reply.sendFile('index.html'));
    const address = await server.listen({ port: 0, host: '127.0.0.1' });
    await page.goto(address);
    await page.waitForFunction(() => !!navigator.serviceWorker.controller);

    // The new release is being copied: its styles aren't there yet.
    const [former] = /styles-[\w-]{8}\.css/.exec(readFileSync(path.join(client, 'index.html'), 'utf8'))!;
    const styles = 'styles-NEWER234.css';
    // The start page and the worker must name the same new styles. The changed text of the
    // worker's file is also what makes the browser take it for a new version.
    for (const name of ['index.html', 'service-worker.js']) {
      const file = path.join(client, name);
      writeFileSync(file, readFileSync(file, 'utf8').replaceAll(former, styles));
    }
    await page.goto('about:blank');
    await page.goto(address);
    // The request is made in the page, so it passes through the service worker in control. The
    // content type tells whether the styles or the substitute page came back.
    const typeOfStyles = (): Promise<string | null> =>
      page.evaluate(async (name) => (await fetch(name)).headers.get('content-type'), styles);
    await expect.poll(typeOfStyles).toContain('text/html');
    // The new service worker tries to keep them.
    await page.evaluate(async () => {
      // `update` can resolve while the new worker is still installing. Its next change of state
      // means that the installation has either succeeded or failed. If no worker is installing,
      // there is nothing to wait for.
      const registration = await navigator.serviceWorker.ready;
      await registration.update();
      const worker = registration.installing;
      await new Promise<void>((resolve) => {
        if (!worker) return resolve();
        worker.onstatechange = () => resolve();
      });
    });
    // The copying is now complete. If the HTML had been stored under the name of the styles, it
    // would still be returned here.
    cpSync(path.join(client, former), path.join(client, styles));
    await expect.poll(typeOfStyles).toContain('text/css');
    await server.close();
    rmSync(client, { recursive: true });
  });

  test('a release that was opened while it was being copied works afterwards', async ({ page }) => {
    const client = mkdtempSync(path.join(tmpdir(), 'kavori-client-'));
    cpSync('dist/client', client, { recursive: true });
    const server = fastify({ forceCloseConnections: true });
    await server.register(serveFiles, { root: client, wildcard: true, cacheControl: false });
    // The explicit 200 makes the substitute page look like a successful reply, so its status
    // doesn't show that the file is missing.
    server.setNotFoundHandler((_request, reply) => reply.code(200).sendFile('index.html'));
    const address = await server.listen({ port: 0, host: '127.0.0.1' });
    const start = path.join(client, 'index.html');
    const built = readFileSync(start, 'utf8');

    // The start page is still the former one, and some code is missing.
    writeFileSync(start, built.replace(/main-[\w-]{8}/, 'main-FORMER23'));
    // An empty main file runs nothing, so this page doesn't register a service worker by itself
    // and the test does so below.
    writeFileSync(path.join(client, 'main-FORMER23.js'), '');
    const [worker, code] = [path.join(client, 'service-worker.js'), 'chunk-LATER234.js'];
    // Without the `g` flag only the first chunk name is replaced, so the worker refers to a single
    // file that doesn't exist yet.
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(/chunk-[\w-]{8}\.js/, code));
    await page.goto(address);
    const state = await page.evaluate(async () => {
      const { installing } = await navigator.serviceWorker.register('service-worker.js');
      await new Promise((resolve) => installing!.addEventListener('statechange', resolve));
      return installing!.state;
    });
    // A worker goes from installing straight to redundant if its installation fails. Otherwise the
    // state would be "installed".
    expect(state).toBe('redundant');

    writeFileSync(start, built);
    utimesSync(start, new Date('2026-01-01'), new Date('2026-01-01'));
    await page.reload();
    // Now that the start page is the built one, the worker takes control, although the chunk is
    // still missing.
    await page.waitForFunction(() => !!navigator.serviceWorker.controller);
    const typeOfCode = (): Promise<string | null> =>
      page.evaluate(async (name) => (await fetch(name)).headers.get('content-type'), code);
    // The browser keeps the start page that it gets instead.
    expect(await typeOfCode()).toContain('text/html');
    // An empty file is enough, as only the content type is compared. The next request must return
    // it at once, despite the HTML that the browser received under this name before.
    writeFileSync(path.join(client, code), '');
    expect(await typeOfCode()).toContain('javascript');
    await server.close();
    rmSync(client, { recursive: true });
  });
});
