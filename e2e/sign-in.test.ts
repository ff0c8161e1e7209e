/*
 * Checks the sign-in page from both sides: a full round of signing in, changing the language and
 * signing out, and the refusals with their reasons. The refusals run in one test without
 * reloading, so each attempt builds on what the last one left in the fields.
 */
import { expect, PASSWORD, signIn, test } from './product.ts';

test('a person signs in, switches the language and signs out', async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.getByRole('heading', { name: 'Início' })).toBeVisible();
  await page.getByRole('button', { name: /Sua conta/ }).click();
  await page.getByRole('menuitemradio', { name: 'English (US)' }).click();
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  await page.getByRole('button', { name: /Your account/ }).click();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  // Going back in the history after signing out must not bring the signed-in page back.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
});

test('a refused sign-in says why and keeps the address', async ({ page, product }) => {
  await page.goto(product.address);
  const email = page.getByLabel('E-mail');
  const password = page.getByRole('textbox', { name: 'Senha' });
  await page.getByRole('button', { name: 'Entrar' }).click();
  await expect(page.getByText('Preencha este campo')).toHaveCount(2);

  await email.fill('ana@kavori.local');
  await password.fill('wrong');
  await password.press('Enter');
  await expect(page.getByText(/A senha não confere/)).toBeVisible();
  await expect(email).toHaveValue('ana@kavori.local');
  // The focus returns to the password while the address stays, so a user can retype at once.
  await expect(password).toBeFocused();

  await email.fill('nobody@kavori.local');
  // The password is still the wrong one from before, yet the message must be about the unknown
  // address.
  await password.press('Enter');
  await expect(page.getByText(/Ninguém se cadastrou/)).toBeVisible();

  await email.fill('carla@kavori.local');
  // With the right password, the inactive account is the only reason left for a refusal.
  await password.fill(PASSWORD);
  await password.press('Enter');
  await expect(page.getByText(/não tem uma conta ativa/)).toBeVisible();
});
