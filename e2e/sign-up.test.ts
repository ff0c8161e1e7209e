/*
 * Follows the ways into an account: signing up a new agency, replacing a forgotten password and
 * accepting an invitation. The sign-up has steps for the address, the person and the agency, and
 * begin() and introduce() fill in the first two. The tests interrupt these steps with bad input,
 * lost connections, server errors and the browser's back button, and check that the answers
 * survive. Where the page can't show the result, or a clash has to be staged, they use the
 * server's store directly.
 */
import type { Page } from '@playwright/test';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserProfile } from '#core/user/user-profile';
import { expect, type Product, test } from './product.ts';

/**
 * Finds the button by its place, because its label changes with the step and the language.
 */
const main = (page: Page) => page.locator('form .main');

/**
 * Sends the address with Enter and does not wait for the outcome, since callers expect different
 * ones: the next step, a complaint or a failed connection.
 */
async function begin(page: Page, product: Product, email: string): Promise<void> {
  await page.goto(product.address);
  await page.getByRole('button', { name: 'Cadastre-se' }).click();
  await page.getByLabel('E-mail').fill(email);
  await page.getByLabel('E-mail').press('Enter');
}

async function introduce(page: Page, firstname: string, lastname: string): Promise<void> {
  await page.getByLabel('Nome *', { exact: true }).fill(firstname);
  await page.getByLabel('Sobrenome').fill(lastname);
  await page.getByLabel('Telefone').fill('11987654321');
  await page.getByLabel('Crie uma senha').fill('segredo');
  await page.getByLabel('Repita a senha').fill('segredo');
  // The nickname is filled in by the page, not by the test. Going on before it has arrived could
  // send the form without one.
  await expect(page.getByLabel('Apelido')).not.toHaveValue('');
}

test('a new agency signs itself up and lands in its own empty account', async ({ page, product }) => {
  await begin(page, product, 'vera@correio');
  await expect(page.getByText(/não está completo \(escreva como/)).toBeVisible();
  await page.getByLabel('E-mail').fill('vera@correio.exemplo');
  await main(page).click();

  // This second click submits the next step while it is still empty, and the focus must land on
  // the name.
  await main(page).click();
  await expect(page.getByLabel('Nome *', { exact: true })).toBeFocused();
  await introduce(page, 'Vera', 'Lúcia');
  // The proposal is made from both names in lower case, joined by a dot and without the accent:
  // "Vera" and "Lúcia" give "vera.lucia".
  await expect(page.getByLabel('Apelido')).toHaveValue('vera.lucia');
  await page.getByLabel('Repita a senha').press('Enter');

  await page.getByRole('button', { name: /Moeda/ }).click();
  await page.getByRole('option', { name: /Dollar/ }).click();
  await page.getByRole('button', { name: /País/ }).click();
  await page.getByLabel('Buscar').fill('portugal');
  await page.keyboard.press('Enter');
  await main(page).click();
  // The unanswered question receives the focus, so the keyboard alone can go on: Enter opens the
  // list, "corr" finds the entry and Enter takes it. The choice is verified only after the trip
  // back and forth below.
  await expect(page.getByRole('button', { name: /descreve você/ })).toBeFocused();
  await page.keyboard.press('Enter');
  await page.keyboard.type('corr');
  await page.keyboard.press('Enter');

  // The browser's own way back leads to the first step, and nothing has been lost on either.
  await page.goBack();
  await expect(page.getByLabel('Sobrenome')).toHaveValue('Lúcia');
  await main(page).click();
  await expect(page.getByRole('button', { name: /descreve você/ })).toContainText('Corretor autônomo');
  await page.getByRole('button', { name: /Idioma/ }).click();
  await page.getByRole('option', { name: 'English (US)' }).click();
  // The label is already English, as the language chosen a moment ago applies to the form at once.
  await page.getByRole('button', { name: 'Open my agency' }).click();

  await expect(page.getByRole('heading', { name: /, Vera/ })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Home' })).toBeVisible();
  const parameters = product.services.documents.get<AgencyParameters>('parameters', 'vera-lucia');
  // Currency and country were chosen before the step back and the language after it, so this shows
  // that answers from both visits were sent together. toEqual would also fail on an additional
  // setting.
  expect(parameters?.real_estate_data?.regional_settings).toEqual({ language: 'en-US', currency: 'USD', country: 'Portugal' });
  // Once the account exists, the way back must not lead into the sign-up form again.
  await page.goBack();
  await expect(page.getByRole('heading', { name: /, Vera/ })).toBeVisible();
});

test('an address that somebody has leads to the sign-in', async ({ page, product }) => {
  await begin(page, product, 'ana@kavori.local');
  await expect(page.getByText('Alguém já se cadastrou com este endereço')).toBeVisible();
  await page.getByRole('button', { name: /Clique aqui/ }).click();
  await expect(page.getByRole('button', { name: 'Entrar' })).toBeVisible();
  // The address is carried over to the sign-in, so it need not be typed twice.
  await expect(page.getByLabel('E-mail')).toHaveValue('ana@kavori.local');
});

test('a refused sign-up says why and keeps every answer', async ({ page, product }) => {
  // Must be in place before begin(), whose Enter sends the request for checking the address.
  // Aborting it looks to the page like a lost connection.
  await page.route('**/emailvalid*', (route) => route.abort());
  await begin(page, product, 'caio@correio.exemplo');
  await expect(page.getByRole('alert')).toHaveText(/Não há conexão/);
  await page.unroute('**/emailvalid*');
  // Tries again with the address still in the field, now that the request gets through.
  await main(page).click();
  await introduce(page, 'Caio', 'Prado');
  await main(page).click();
  await page.getByRole('button', { name: /descreve você/ }).click();
  await page.getByRole('option', { name: 'Imobiliária', exact: true }).click();
  await page.getByLabel('Algo mais').fill('Temos duas lojas');

  // The server's answer is replaced by an error for the last step only. The route is removed
  // before the retry, which would otherwise fail in the same way.
  await page.route('**/v1/signup', (route) => route.fulfill({ status: 500, body: '{"message":"500"}' }));
  await main(page).click();
  await expect(page.getByText(/Nada se perdeu/)).toBeVisible();
  await page.unroute('**/v1/signup');

  // Somebody was quicker with the nickname.
  product.services.documents.set('usersProfile', 'quicker', { nickname: 'caio.prado' });
  // The nickname was still free when the page proposed it, so the clash shows up only when
  // everything is sent. The form must then return to the step with the nickname and put the focus
  // there.
  await main(page).click();
  await expect(page.getByText(/Outra pessoa já usa este apelido/)).toBeVisible();
  await expect(page.getByLabel('Apelido')).toBeFocused();
  await page.getByLabel('Apelido').fill('caio');
  await main(page).click();
  // Correcting the earlier step must not clear the later one, so the remark typed before both
  // failures is still there.
  await expect(page.getByLabel('Algo mais')).toHaveValue('Temos duas lojas');
  await main(page).click();
  await expect(page.getByRole('heading', { name: /, Caio/ })).toBeVisible();
});

test('a forgotten password is replaced through the mail', async ({ page, product }) => {
  const signup = { email: 'lia@correio.exemplo', profile: { firstname: 'Lia', lastname: 'Melo' }, password: 'esquecida' };
  // Creates the account with a direct request instead of the form, as this test is only about the
  // password.
  await page.request.post(`${product.address}/v1/signup`, { data: { signup, initial_config: { account_type: 'estate_agent' } } });
  await page.goto(product.address);
  await page.getByRole('button', { name: 'Esqueci a senha' }).click();
  const email = page.getByLabel('E-mail');
  await page.getByRole('button', { name: 'Enviar' }).click();
  await expect(page.getByText('Preencha este campo')).toBeVisible();
  // Nobody has signed up with this address, which differs by one letter from the one just created.
  // The page must refuse it and offer the way to a new account.
  await email.fill('lea@correio.exemplo');
  await page.getByRole('button', { name: 'Enviar' }).click();
  await expect(page.getByText(/Não foi possível enviar um e-mail para este endereço/)).toBeVisible();
  await expect(page.getByRole('button', { name: /Ainda não tem conta/ })).toBeVisible();
  await email.fill('lia@correio.exemplo');
  await email.press('Enter');
  await expect(page.getByText(/O link está a caminho/)).toBeVisible();

  // The server lists its mails on a page of its own, so the test can follow the link without a
  // mailbox.
  await page.goto(`${product.address}/identity/mails`);
  await page.getByRole('link').first().click();
  await page.getByLabel(/Senha nova/).fill('lembrada');
  await page.getByRole('button', { name: 'Salvar' }).click();
  await page.getByRole('link', { name: 'Entrar no Kavori' }).click();
  await page.getByLabel('E-mail').fill('lia@correio.exemplo');
  await page.getByRole('textbox', { name: 'Senha' }).fill('lembrada');
  await page.getByRole('button', { name: 'Entrar' }).click();
  await expect(page.getByRole('heading', { name: /, Lia/ })).toBeVisible();
});

test('an invited user joins the agency, once', async ({ page, product }) => {
  const { accounts, documents } = product.services;
  // The invitation link carries a code for resetting the password, so the test can start a reset
  // on the server and build the link itself.
  const { code } = accounts.startPasswordReset('marcos@kavori.local');
  const invitation = `${product.address}/#/initial-config/invitation/${code}`;
  await page.goto(invitation);
  await expect(page.getByLabel('Sobrenome')).toHaveValue('Vidal');
  await page.getByLabel('Telefone').fill('11987654321');
  await page.getByLabel('Crie uma senha').fill('segredo');
  await page.getByLabel('Repita a senha').fill('segredo');
  await page.getByRole('button', { name: 'Entrar no Kavori' }).click();
  await expect(page.locator('home-page')).toContainText('Serra Azul Imóveis');
  // The phone was typed as bare digits, and is stored in its written form: 11987654321 becomes
  // (11) 98765-4321.
  expect(documents.get<UserProfile>('usersProfile', 'marcos-vidal')?.phones?.[0]?.number).toBe('(11) 98765-4321');

  // The storage is cleared while the page is still open, because it belongs to that page's
  // address. The blank page in between forces a full load, as a change behind the # alone would
  // keep the running page. The used invitation must then be refused.
  await page.evaluate(() => localStorage.clear());
  await page.goto('about:blank');
  await page.goto(invitation);
  await expect(page.getByText(/Este convite não vale mais/)).toBeVisible();
});
