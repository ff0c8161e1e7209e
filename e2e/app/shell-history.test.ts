import { test as base } from '#e2e/faults';
import { createServer } from '#local/server';
import { expect, PASSWORD, type Product, signIn } from '#e2e/product';

/** The client with the widgets' page, which opens beside the product's own. */
const test = base.extend<object, { product: Product }>({
  product: [
    async ({}, use) => {
      const { app } = await createServer({
        folder: ':memory:',
        demoPassword: PASSWORD,
        crowd: 100,
        client: 'dist/showcase',
      });
      await app.listen({ port: 0, host: '127.0.0.1' });
      await use({ address: `http://localhost:${(app.server.address() as { port: number }).port}` } as Product);
      await app.close();
    },
    { scope: 'worker' },
  ],
});

test('back and forward lead through pages and close what lies above them', async ({ page, product }) => {
  await signIn(page, product);
  const home = page.getByRole('heading', { name: /, Ana/ });
  const widgets = page.getByRole('heading', { name: 'Widgets' });
  await expect(home).toBeVisible();

  await page.goto(`${product.address}/#/showcase/fields`);
  await expect(widgets).toBeVisible();
  await page.goBack();
  await expect(home).toBeVisible();
  await page.goForward();
  await expect(widgets).toBeVisible();
  await page.goBack();

  const menu = page.getByRole('menuitemradio', { name: 'English (US)' });
  const open = page.getByRole('button', { name: /Sua conta/ });
  await open.click();
  await expect(menu).toBeVisible();
  await page.goBack();
  await expect(menu).toBeHidden();
  await expect(home).toBeVisible();

  // What has closed by itself leaves nothing to go back to.
  await open.click();
  await page.keyboard.press('Escape');
  await expect(menu).toBeHidden();
  await page.goto(`${product.address}/#/showcase/fields`);
  await expect(widgets).toBeVisible();
  await page.goBack();
  await expect(home).toBeVisible();
});
