/*
 * Tests the forms for partners, applications and webhooks, and the support chat. A typical test
 * opens a form, provokes a refusal, corrects it, saves, and then compares the record in the local
 * services with what was entered. Several tests change a record behind the back of an open form,
 * to see that saving keeps the colleague's change. Contents of a record are read only after the
 * screen has confirmed the save, for instance by closing the form.
 */
import { integrationOf, saveIntegration } from '#local/integrations/entries';
import { thirdPartyApps } from '#local/integrations/third-party-apps';
import { webhooks } from '#local/integrations/webhooks';
import { expect, test } from '#e2e/product';
import { AGENCY, button, loseNextWrite, openPartner, saveAndClose, start } from './steps.ts';

/**
 * Shared by the tests, because the forms of different partners have a switch with this same name.
 */
const ON = { name: 'Integração ativa' };

test('a new agency sees all partners, and activates some', async ({ page, product }) => {
  await start(page, product, '', 'diego');
  await page.getByRole('navigation', { name: 'Menu' }).getByRole('button', { name: 'Integrações' }).click();
  await expect(page.locator('native-integrations button')).toHaveCount(17);

  // The locator isn't tied to this partner: it is used again below for the form of WhatsApp.
  const form = await openPartner(page, 'Mailchimp');
  await form.getByRole('switch', ON).check();
  await button(form, 'Salvar').click();
  await expect(form.getByText('3 campos precisam de atenção').first()).toBeVisible();
  // Fills the field, so the form itself no longer objects, but the partner refuses the key. This
  // is a second check after the one for empty fields.
  await form.getByLabel('Chave de API').fill('curta');
  await form.getByLabel('ID do público').fill('a1b2');
  await form.getByLabel('Prefixo do servidor').fill('us21');
  await button(form, 'Salvar').click();
  await expect(form.getByText('O parceiro não reconhece esta chave').first()).toBeVisible();
  await form.getByLabel('Chave de API').fill('uma-chave-us21');
  await saveAndClose(form);
  await expect(page.getByRole('group', { name: 'Ativas' })).toContainText('Mailchimp');

  await openPartner(page, 'WhatsApp');
  await form.getByRole('switch', ON).check();
  await form.getByRole('switch', { name: 'para quem quer comprar' }).check();
  await form.getByRole('group', { name: 'Avisar o fiador' }).getByRole('textbox').fill('10');
  await form.getByRole('switch', { name: 'Confirmação de visita' }).check();
  await form.getByLabel('Quem pode enviar').click();
  await page.locator('users-select').getByText('Diego').click();
  await page.locator('users-select .main').click();
  // A colleague saves the same entry while the form is open.
  saveIntegration(product.services, 'vale-grande', 'whatsapp', { send_invoice_to_tenant: true });
  // The form was opened before the colleague's save and doesn't know about it. If it sent back all
  // its values, it would overwrite `send_invoice_to_tenant`.
  await button(form, 'Salvar').click();
  await page.getByLabel('Li e estou de acordo').check();
  await button(page, 'Continuar').click();
  await expect(form).toBeHidden();
  // Combines both saves. The 3 for `property_match_buy` was never typed: switching the message on
  // sets it. The 10 was typed into the field for the guarantor.
  expect(integrationOf(product.services, 'vale-grande', 'whatsapp')).toMatchObject({
    active: true,
    property_match_buy: 3,
    send_invoice_to_tenant: true,
    notification_overdue_invoice_to_sponsor: 10,
    users_allowed_send_notification_visit: ['diego-vale'],
  });
});

test("a request to a partner is only sent with one save, and the banks get the agency's accounts", async ({
  page,
  product,
}) => {
  await start(page, product, 'integrations');
  const form = await openPartner(page, 'Devolus Vistoria');
  await form.getByRole('switch', ON).check();
  // The save that carries the request to the partner fails. The form must stay open with its
  // changes, so that saving again is enough.
  await loseNextWrite(page, 'integrations');
  await button(form, 'Enviar imóveis agora').click();
  await button(page, 'Sim').click();
  await expect(form.getByText('A integração não foi salva')).toBeVisible();
  await saveAndClose(form);
  await expect(page.getByText('A integração foi salva')).toBeVisible();
  // Nobody typed this key; it is in the record once the save has succeeded.
  expect(integrationOf(product.services, AGENCY, 'devolusVistoria')?.api_key).toBe('simulado-serra-azul');

  await openPartner(page, 'Boletos Kavori');
  // Types key by key instead of setting the value at once, so the field handles each digit as it
  // would for a user. The record below must hold the bare 14 digits.
  await form.getByRole('textbox', { name: 'Chave Pix', exact: true }).pressSequentially('12345678000195');
  await button(form, 'Solicitar aprovação').click();
  // The Pix key alone isn't enough: approval can't be requested until an account has been chosen.
  await expect(form.getByText('1 campo precisa de atenção').first()).toBeVisible();
  await form.getByLabel('Conta no financeiro').click();
  await page.getByRole('option').first().click();
  await button(form, 'Solicitar aprovação').click();
  await expect(page.getByRole('button', { name: 'Boletos Kavori' })).toContainText('Em aprovação');
  expect(integrationOf(product.services, AGENCY, 'kavoriBankSlip')?.pix.pix_key).toBe('12345678000195');

  await openPartner(page, 'PJBank');
  await form.getByRole('switch', ON).check();
  await form.getByLabel('Credencial').fill('credencial');
  await form.getByLabel('Chave de API').fill('chave-do-banco');
  await form.getByLabel('Conta no financeiro').click();
  await page.getByRole('option').first().click();
  await form.getByLabel('Categoria das tarifas').click();
  await page.getByRole('option').last().click();
  await saveAndClose(form);
  // The category for the bank's fees must be one for expenses, so the stored type is checked along
  // with the choice.
  expect(integrationOf(product.services, AGENCY, 'PJBank')).toMatchObject({
    active: true,
    categories: { bank_fee: { category_type: 'expense' } },
  });
});

test("service invoices follow the rules of their city, and the certificate's password is only sent with the file", async ({
  page,
  product,
}) => {
  await start(page, product, 'integrations');
  const form = await openPartner(page, 'eNotas');
  await form.getByRole('button', { name: 'Buscar outra cidade' }).click();
  // While another city is being searched for, none is chosen, and saving has to be refused instead
  // of keeping the previous one.
  await button(form, 'Salvar').click();
  await expect(form.getByText('Escolha a cidade e aguarde').first()).toBeVisible();
  await form.getByRole('combobox', { name: 'Cidade' }).fill('campin');
  await page.getByRole('option', { name: 'Campinas - SP' }).click();
  await form.getByLabel('Usuário na prefeitura').fill('serra');
  await form.getByLabel('Senha na prefeitura').fill('da-prefeitura');
  await button(form, 'Alterar certificado').click();
  await form
    .locator('input[type=file]')
    .setInputFiles({ name: 'novo.pfx', mimeType: 'application/x-pkcs12', buffer: Buffer.from('1') });
  // The file can't be sent without its password, so the button waits for both.
  await expect(button(form, 'Enviar certificado')).toBeDisabled();
  await form.getByLabel('Senha do certificado').fill('do-certificado');
  // Must be set up before saving. The end of the address is compared so that a request to a longer
  // address, such as one below `/integrations/`, isn't taken for the save.
  const saved = page.waitForRequest(
    (request) => request.method() === 'POST' && request.url().endsWith('/integrations'),
  );
  await saveAndClose(form);
  // The certificate's password must not travel with the entry itself. The password for the city is
  // different: it belongs to the entry and is expected in the record below.
  expect((await saved).postData()).not.toContain('do-certificado');
  // The codes come with the chosen city and aren't typed. The state's 35 is also how the city's
  // code 3509502 begins.
  expect(integrationOf(product.services, AGENCY, 'eNotas')).toMatchObject({
    endereco: { cidade: 'Campinas', codigoIbgeCidade: 3509502, codigoIbgeUf: 35 },
    certificadoDigital: { nome: 'novo.pfx' },
    configuracoesNFSeHomologacao: { senhaAcessoProvedor: 'da-prefeitura' },
  });
});

test('a template is chosen for a message, and a user signs in to the network of buildings', async ({
  page,
  product,
}) => {
  await start(page, product, 'integrations');
  const form = await openPartner(page, 'OpenAI');
  await button(form, 'Remover: Título no site').click();
  await form.getByRole('textbox', { name: 'Descrição no site' }).click();
  await page.locator('ai-text-templates').getByText('Descrição completa').click();
  await saveAndClose(form);
  expect(integrationOf(product.services, AGENCY, 'openai')).toMatchObject({
    template_site_title: { db_key: '' },
    template_site_description: { name: 'Descrição completa' },
  });

  await openPartner(page, 'Órulo');
  await button(form, 'Autorizar acesso').click();
  await button(page, 'Entrar na Órulo').click();
  await expect(page.getByText('Autorizado (simulação)')).toBeVisible();
});

test('an API key is shown once, and a webhook is added and deleted', async ({ page, product }) => {
  await start(page, product, 'integrations');
  await page.getByRole('tab', { name: 'Chaves de API' }).click();
  await button(page, 'Adicionar aplicativo').click();
  await page.getByLabel('Nome').fill('Painel da diretoria');
  await button(page, 'Salvar').click();
  // The key has to be read before the form is closed, since the list afterwards shows only its
  // ending. For a key that ends in `x7k2`, the list says `terminada em x7k2`.
  const key = await page.locator('third-party-form code').innerText();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'Painel da diretoria' })).toContainText(
    `terminada em ${key.slice(-4)}`,
  );
  // A colleague deactivates the application while it is open here.
  const apps = thirdPartyApps(product.services);
  const app = apps.all(AGENCY).find(({ name }) => name === 'Painel da diretoria')!;
  await page.getByRole('button', { name: 'Painel da diretoria' }).click();
  // Has to happen after the form has been opened. Otherwise the form would already know the
  // application as inactive, and the test would prove nothing.
  apps.update(AGENCY, app.db_id, { active: false });
  await page.getByLabel('Nome').fill('Painel novo');
  await saveAndClose(page.locator('third-party-form'));
  // The new name comes from the form and `active: false` from the colleague, so the form must not
  // write back the state that it was opened with.
  expect(apps.get(AGENCY, app.db_id)).toMatchObject({ name: 'Painel novo', active: false });

  await page.getByRole('tab', { name: 'Webhooks' }).click();
  await button(page, 'Adicionar webhook').click();
  const form = page.locator('webhooks-form');
  await form.getByLabel('Nome').fill('Planilha');
  await form.getByLabel('Endereço').fill('planilha.exemplo');
  await button(form, 'Salvar').click();
  await expect(form.getByText('Informe o endereço completo').first()).toBeVisible();
  await form.getByLabel('Endereço').fill('https://planilha.exemplo/leads');
  await saveAndClose(form);
  // A colleague deactivates the webhook while it is open here.
  const records = webhooks(product.services);
  const { db_id } = records.all(AGENCY).find(({ name }) => name === 'Planilha')!;
  await page.getByRole('button', { name: 'Planilha' }).click();
  // The same order as for the application above: first the form opens, then the record changes.
  records.update(AGENCY, db_id, { active: false });
  await form.getByLabel('Nome').fill('Planilha nova');
  await saveAndClose(form);
  expect(records.get(AGENCY, db_id)).toMatchObject({ name: 'Planilha nova', active: false });
  await page.getByRole('button', { name: 'Planilha' }).click();
  await button(form, 'Excluir webhook').click();
  await button(page, 'Excluir').click();
  // Comparing with a list also checks number and order, so exactly the two other webhooks may
  // remain.
  await expect(page.locator('webhooks b')).toHaveText(['Leads para o plantão', 'Webhook 01']);
});

test("a contact's conversations open in the support chat", async ({ page, product }) => {
  await start(page, product, 'contacts');
  // Set on the context, because a route of the page wouldn't apply to the popups in which the chat
  // opens.
  await page.context().route('https://app.crisp.chat/**', (route) => route.fulfill({ body: 'Chat' }));
  await page.getByRole('row').filter({ hasText: 'Helena Prado' }).first().click();
  const started = page.waitForEvent('popup');
  await button(page.locator('chat-conversations'), 'Iniciar conversa').click();
  // The popup may open before its final address is known, so the test waits for the address and
  // not just for the window.
  await (await started).waitForURL(/\/website\/simulado-serra-azul\/inbox\/.+/);
  // After the reload, the conversation can only come from what was stored, not from the state of
  // the page.
  await page.reload();
  const opened = page.waitForEvent('popup');
  await page.locator('chat-conversations .rows button').first().click();
  // The same address as the first time shows that the existing conversation is opened and no
  // second one is started.
  await (await opened).waitForURL((await started).url());
});
