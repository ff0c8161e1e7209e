/*
 * Tests the narrow layout, where the menu stays hidden until its button is pressed, and a refused
 * sign-in. The menu is closed by a step back and by the choice of an agency, and each time the
 * page underneath is checked too. The last opening leads to the sign-out.
 */
import { expect, signIn, test } from '#e2e/product';

test('the menu covers the page until an entry is chosen', async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.getByRole('heading', { name: /, Ana/ })).toBeVisible();
  const menu = page.getByRole('navigation', { name: 'Menu' });
  const open = page.getByRole('button', { name: 'Menu' });
  await expect(menu).toBeHidden();

  await open.click();
  await expect(menu).toBeVisible();
  await page.goBack();
  await expect(menu).toBeHidden();
  await expect(page.getByRole('heading', { name: /, Ana/ })).toBeVisible();

  await open.click();
  await page.getByRole('button', { name: /^Imobiliária:/ }).click();
  await page.getByRole('button', { name: 'Porto Serviços Condominiais' }).click();
  await expect(menu).toBeHidden();
  await expect(page.locator('home-page')).toContainText('Porto Serviços Condominiais');

  await open.click();
  await page.getByRole('button', { name: 'Sair' }).click();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
});

test('a wrong password keeps the address', async ({ page, product }) => {
  await page.goto(product.address);
  await page.getByLabel('E-mail').fill('ana@kavori.local');
  await page.getByRole('textbox', { name: 'Senha' }).fill('wrong');
  await page.getByRole('button', { name: 'Entrar' }).click();
  // Waiting for the message comes first, because before the reply the address would still be in
  // its field anyway.
  await expect(page.getByText(/A senha não confere/)).toBeVisible();
  await expect(page.getByLabel('E-mail')).toHaveValue('ana@kavori.local');
});
