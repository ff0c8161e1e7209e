import { expect, signIn, test } from '#e2e/product';

test('a window from before a release reloads when it needs code that no longer exists', async ({ page, product }) => {
  await signIn(page, product);
  const reports = page.locator('#menu-reports');
  await expect(reports).toBeVisible();

  let isOld = true;
  await page.route('**/chunk-*.js', (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  await page.route(`${product.address}/`, async (route) => {
    if (route.request().isNavigationRequest()) isOld = false;
    if (!isOld) return route.continue();
    const reply = await route.fetch();
    return route.fulfill({ body: (await reply.text()).replaceAll(/main-[\w-]+\.js/g, 'main-newer.js') });
  });
  await reports.click();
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
    await contacts.click();
    await expect(page.getByRole('grid', { name: 'Contatos' })).toBeVisible({ timeout: 5000 });
  }).toPass();
});
