/*
 * Follows people into an account: signing up in two steps, signing in from the sign-up page,
 * setting a new password and accepting an invitation. Several tests submit an address with begin,
 * fill the first step with introduce, and then take their own turn, such as a lost connection or a
 * taken nickname. Intercepted requests imitate failures, while product.services gives direct
 * access to the stored records, to prepare a conflict or to check what was saved.
 */
import type { Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { expect, PASSWORD, type Product, signIn, test } from '#e2e/product';

const field = (page: Page, name: string | RegExp) => page.getByRole('textbox', { name });
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

async function begin(page: Page, product: Product, email: string): Promise<void> {
  await page.goto(product.address);
  await button(page, 'Cadastre-se').click();
  // The sign-in page has an "E-mail" field too, so the address is typed only once the heading
  // proves that the page has changed.
  await expect(page.getByRole('heading', { name: 'Abra a conta da sua imobiliária' })).toBeVisible();
  await field(page, 'E-mail').fill(email);
  // Enter submits the address, so callers go on with the reply to it: an error, a hint or the next
  // step.
  await field(page, 'E-mail').press('Enter');
}

/**
 * Fills the first step but doesn't submit it, so that callers can choose between Enter and the
 * button.
 */
async function introduce(page: Page, firstname: string, lastname: string): Promise<void> {
  // A plain string would match part of a name regardless of case, and "Sobrenome" contains "nome".
  // The anchor keeps the two fields apart.
  await field(page, /^Nome/).fill(firstname);
  await field(page, 'Sobrenome').fill(lastname);
  await field(page, 'Telefone').fill('11987654321');
  await field(page, 'Crie uma senha').fill('segredo');
  await field(page, 'Repita a senha').fill('segredo');
  // The nickname isn't typed here: the page suggests it. Waiting for it keeps a caller from
  // submitting the step too early.
  await expect(field(page, 'Apelido')).not.toHaveValue('');
}

test('a new agency signs up and gets an empty account', async ({ page, product }) => {
  await begin(page, product, 'vera@correio');
  await expect(page.getByText(/provavelmente inválido \(escreva como/)).toBeVisible();
  await field(page, 'E-mail').fill('vera@correio.exemplo');
  await button(page, 'Começar').click();

  // Submitting the empty step must not go on, but put the focus on the first field to fill.
  await button(page, 'Continuar').click();
  await expect(field(page, /^Nome/)).toBeFocused();
  await introduce(page, 'Vera', 'Lúcia');
  await expect(field(page, 'Apelido')).toHaveValue('vera.lucia');
  await field(page, 'Repita a senha').press('Enter');

  await button(page, 'Abrir minha imobiliária').click();
  await expect(field(page, /descreve você/)).toBeFocused();
  // From here the choice is made by keyboard alone: Enter opens the list, and typing "corr" moves
  // to "Corretor autônomo", which Enter accepts.
  await page.keyboard.press('Enter');
  await expect(page.getByRole('listbox')).toBeFocused();
  await page.keyboard.type('corr');
  await page.keyboard.press('Enter');

  // The browser's "back" opens the first step, and both steps keep their answers.
  await page.goBack();
  await expect(field(page, 'Sobrenome')).toHaveValue('Lúcia');
  await button(page, 'Continuar').click();
  await expect(field(page, /descreve você/)).toHaveValue('Corretor autônomo');
  await button(page, 'Abrir minha imobiliária').click();

  await expect(page.getByRole('heading', { name: /, Vera/ })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Início' })).toBeVisible();
  // Once the account is open, going back must not lead into the sign-up form again.
  await page.goBack();
  await expect(page.getByRole('heading', { name: /, Vera/ })).toBeVisible();
});

test('a broker who has an account signs in and opens an agency', async ({ page, product }) => {
  await begin(page, product, 'bruno@kavori.local');
  await expect(page.getByText('Alguém já se cadastrou com este endereço')).toBeVisible();
  await button(page, /Clique aqui/).click();
  await expect(field(page, 'E-mail')).toHaveValue('bruno@kavori.local');
  await field(page, 'Senha').fill(PASSWORD);
  await button(page, 'Entrar').click();
  // The surname was never typed in this test; it comes from the profile of the account that signed
  // in.
  await expect(field(page, 'Sobrenome')).toHaveValue('Nakamura');
  await field(page, 'Senha').fill(PASSWORD);
  await button(page, 'Continuar').click();
  await field(page, /descreve você/).click();
  await page.getByRole('option', { name: 'Corretor autônomo' }).click();
  await button(page, 'Abrir minha imobiliária').click();
  await expect(page.locator('home-page')).toContainText('Bruno Nakamura');
  // The agency is added to the existing profile, whose list of databases then has two entries.
  expect(product.services.documents.get<UserProfile>('usersProfile', 'bruno-nakamura')?.databases).toHaveLength(2);
});

test('a refused sign-up shows the reason and keeps all answers', async ({ page, product }) => {
  // Answers the address check with a refusal. The exact match below tells the short message from
  // the longer one with a hint on how to write an address.
  await page.route('**/emailvalid*', (route) => route.fulfill({ status: 400 }));
  await begin(page, product, 'caio@correi.exemplo');
  await expect(page.getByText('Endereço provavelmente inválido', { exact: true })).toBeVisible();
  await page.unroute('**/emailvalid*');
  // An aborted request looks like a lost connection, which must be reported as such and not as an
  // invalid address. Once the route is gone, the same button succeeds without retyping.
  await page.route('**/emailvalid*', (route) => route.abort());
  await field(page, 'E-mail').fill('caio@correio.exemplo');
  await button(page, 'Começar').click();
  await expect(page.getByRole('alert')).toHaveText(/Não há conexão/);
  await page.unroute('**/emailvalid*');
  await button(page, 'Começar').click();
  await introduce(page, 'Caio', 'Prado');
  await button(page, 'Continuar').click();
  await field(page, /descreve você/).click();
  await page.getByRole('option', { name: 'Imobiliária', exact: true }).click();
  await field(page, 'Algo mais').fill('Temos duas lojas');

  // Fails just the final request, after both steps are filled, so that the later attempts can show
  // whether the answers survived.
  await page.route('**/v1/signup', (route) => route.fulfill({ status: 500, body: '{"message":"500"}' }));
  await button(page, 'Abrir minha imobiliária').click();
  await expect(page.getByText(/Nada se perdeu/)).toBeVisible();
  await page.unroute('**/v1/signup');

  // Another user has taken the nickname in the meantime.
  product.services.documents.set('usersProfile', 'quicker', { nickname: 'caio.prado' });
  await button(page, 'Abrir minha imobiliária').click();
  await expect(page.getByText(/Outra pessoa já usa este apelido/)).toBeVisible();
  // The nickname belongs to the first step, so the refusal of the last step leads back there. The
  // answers of the second step must still be there afterwards.
  await expect(field(page, 'Apelido')).toBeFocused();
  await field(page, 'Apelido').fill('caio');
  await button(page, 'Continuar').click();
  await expect(field(page, 'Algo mais')).toHaveValue('Temos duas lojas');
  await button(page, 'Abrir minha imobiliária').click();
  await expect(page.getByRole('heading', { name: /, Caio/ })).toBeVisible();
});

test('a user can set a new password with the link from the e-mail', async ({ page, product, faults }) => {
  // Announces the 404 that the unknown address causes further down.
  faults.expect(/404 POST \/identity\/password-reset/);
  const signup = {
    email: 'lia@correio.exemplo',
    profile: { firstname: 'Lia', lastname: 'Melo' },
    password: 'esquecida',
  };
  // Creates the account by a direct request, since the sign-up form plays no part in this test.
  await page.request.post(`${product.address}/v1/signup`, {
    data: { signup, initial_config: { account_type: 'estate_agent' } },
  });
  await page.goto(product.address);
  await button(page, 'Esqueci a senha').click();
  const email = field(page, 'E-mail');
  await button(page, 'Enviar').click();
  await expect(page.getByText('Preencha este campo')).toBeVisible();
  // With Enter, the focus stays in the field.
  await email.fill('lea@correio');
  await email.press('Enter');
  await expect(page.getByText('Este endereço de e-mail não está completo')).toBeVisible();
  // This address is complete but has no account: it differs from the registered one by a single
  // letter.
  await email.fill('lea@correio.exemplo');
  await email.press('Enter');
  await expect(page.getByText(/Não foi possível enviar um e-mail para este endereço/)).toBeVisible();
  await expect(button(page, /Ainda não tem conta/)).toBeVisible();
  await email.fill('lia@correio.exemplo');
  await email.press('Enter');
  await expect(page.getByText(/O link está a caminho/)).toBeVisible();

  // The sent mails can be read at this address of the product, so the link is followed as its
  // recipient would do.
  await page.goto(`${product.address}/identity/mails`);
  await page.getByRole('link').first().click();
  await field(page, /Senha nova/).fill('lembrada');
  await button(page, 'Salvar').click();
  await page.getByRole('link', { name: 'Entrar no Kavori' }).click();
  await field(page, 'E-mail').fill('lia@correio.exemplo');
  await page.getByRole('textbox', { name: 'Senha' }).fill('lembrada');
  await button(page, 'Entrar').click();
  await expect(page.getByRole('heading', { name: /, Lia/ })).toBeVisible();
});

test('an invitation can be used once to join the agency', async ({ page, elsewhere, product }) => {
  const { accounts, documents } = product.services;
  // The invitation carries a code from a password reset, taken directly from the accounts so that
  // no mail has to be read.
  const { code } = accounts.startPasswordReset('marcos@kavori.local');
  const invitation = `${product.address}/#/initial-config/invitation/${code}`;
  const colleague = await elsewhere();
  await signIn(colleague, product);
  await expect(colleague.locator('home-page')).toBeVisible();
  // Opening the link while signed in as somebody else shows whom it is for, and must not use it
  // up: the invited person still joins with it below.
  await colleague.goto(invitation);
  await expect(colleague.locator('app-notices')).toContainText('Este convite é para marcos@kavori.local');

  await page.goto(invitation);
  await expect(field(page, 'Sobrenome')).toHaveValue('Vidal');
  await field(page, 'Telefone').fill('11987654321');
  await field(page, 'Crie uma senha').fill('segredo');
  await field(page, 'Repita a senha').fill('segredo');
  await button(page, 'Entrar no Kavori').click();
  await expect(page.locator('home-page')).toContainText('Serra Azul Imóveis');
  // The digits 11987654321 are stored in their formatted form.
  expect(documents.get<UserProfile>('usersProfile', 'marcos-vidal')?.phones?.[0]?.number).toBe('(11) 98765-4321');

  await page.evaluate(() => localStorage.clear());
  // Going from one address to another that differs only after the "#" doesn't reload the page. The
  // blank page in between forces a fresh start without the cleared storage.
  await page.goto('about:blank');
  await page.goto(invitation);
  await expect(page.getByText(/Este convite não vale mais/)).toBeVisible();
  await button(page, 'Entrar').click();
  await expect(page.locator('login-page')).toBeVisible();
});
