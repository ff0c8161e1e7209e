/*
 * Walks back and forward between the home page and a second page, then repeats the step back with
 * a menu open. An open menu uses up one step back, while a menu closed with Escape must not cost
 * an extra one.
 */
import { expect, signIn, test } from '#e2e/product';

// This build also has the page that shows all widgets.
test.use({ client: 'dist/showcase' });

test('back and forward move through the pages and close menus', async ({ page, product }) => {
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
  // The heading is still there, so the step back was spent on the menu and not on the page.
  await expect(home).toBeVisible();

  // A closed menu leaves no entry in the history.
  await open.click();
  await page.keyboard.press('Escape');
  await expect(menu).toBeHidden();
  await page.goto(`${product.address}/#/showcase/fields`);
  await expect(widgets).toBeVisible();
  await page.goBack();
  await expect(home).toBeVisible();
});
