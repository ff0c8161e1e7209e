/*
 * Walks through two account journeys by tapping: opening a new agency, and asking for a new
 * password from the sign-in page. Besides the outcome, the tests check that the layout fits,
 * either by requiring a button to be fully in view or by collecting layout flaws.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '#e2e/product';
import { layoutFlawsOf } from './layout-flaws.ts';

const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name });

test('a new agency signs up on a phone', async ({ page, product }) => {
  await page.goto(`${product.address}/#/welcome`);
  await page.getByRole('button', { name: 'Cadastre-se grátis' }).tap();
  await field(page, 'E-mail').fill('davi@correio.exemplo');
  await page.getByRole('button', { name: 'Começar' }).tap();
  const goOn = page.getByRole('button', { name: 'Continuar' });
  // A ratio of 1 needs the whole button inside the viewport. A tap alone would scroll to the
  // button first and hide that it had been out of sight.
  await expect(goOn).toBeInViewport({ ratio: 1 });
  await field(page, /^Nome/).fill('Davi');
  await field(page, 'Sobrenome').fill('Rocha');
  await field(page, 'Telefone').fill('11987654321');
  await field(page, 'Crie uma senha').fill('segredo');
  await field(page, 'Repita a senha').fill('segredo');
  await goOn.tap();
  await page.getByRole('textbox', { name: /descreve você/ }).tap();
  await page.getByRole('option', { name: 'Corretor autônomo' }).tap();
  const open = page.getByRole('button', { name: 'Abrir minha imobiliária' });
  await expect(open).toBeInViewport({ ratio: 1 });
  await open.tap();
  await expect(page.getByRole('heading', { name: /, Davi/ })).toBeVisible();
});

test('the sign-in page opens after asking for a new password', async ({ page, product }) => {
  await page.goto(product.address);
  await field(page, 'E-mail').fill('ana@kavori.local');
  expect(await layoutFlawsOf(page)).toEqual([]);
  await page.getByRole('button', { name: 'Esqueci a senha' }).tap();
  // The address typed for signing in is carried over to the request.
  await expect(field(page, 'E-mail')).toHaveValue('ana@kavori.local');
  await page.getByRole('button', { name: 'Enviar' }).tap();
  await expect(page.getByText(/O link está a caminho/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
});
