/*
 * Fills in the long registration form of an insurer on a phone, has the first attempt refused and
 * saves the second. The refusal comes from a route, the success from the local services, whose
 * record is checked at the end.
 */
import { integrationOf } from '#local/integrations/entries';
import { expect, test } from '#e2e/product';
import { AGENCY, button, openPartner, saveAndClose, start } from './steps.ts';

test('the insurer registers the agency, whose address is found by its postal code', async ({ page, product }) => {
  await start(page, product, 'integrations');
  const form = await openPartner(page, 'Migra Seguros');
  await form.getByRole('switch', { name: 'Integração ativa' }).check();
  // The keys are the labels of required fields, without their ` *`. The exact match keeps `CPF`
  // from also finding `CPF ou CNPJ`.
  const typed = {
    'Razão social': 'Serra Azul Ltda.',
    CNPJ: '12345678000195',
    'E-mail': 'contato@serraazul.exemplo',
    Telefone: '30629000',
    CEP: '01424001',
    Número: '1050',
    CPF: '52998224725',
    Agência: '0123',
    Conta: '45678',
    Titular: 'Serra Azul Ltda.',
    'CPF ou CNPJ': '12345678000195',
  };
  for (const [name, text] of Object.entries(typed))
    await form
      .getByRole('textbox', { name: `${name} *`, exact: true })
      .first()
      .fill(text);
  // The city was never typed; it follows from the postal code.
  await expect(form.getByLabel('Cidade')).toHaveValue('São Paulo');
  await form.getByRole('combobox', { name: 'Banco' }).fill('341');
  await page.getByRole('option').first().click();

  // Answers only one request. The `<baixada>` must appear as text and not be taken for markup.
  const refusal = { status: 400, json: { message: 'Migra Seguros: CNPJ: Empresa <baixada>' } };
  await page.route('**/v1/integrations', (route) => route.fulfill(refusal), { times: 1 });
  await button(form, 'Salvar').click();
  await expect(form.locator('.error-alert')).toContainText(
    'Confira o campo CNPJ no cadastro. A seguradora respondeu: Empresa <baixada>',
  );
  await expect(form.locator('.error-alert')).toBeInViewport();
  await saveAndClose(form);
  expect(integrationOf(product.services, AGENCY, 'migraSeguros')).toMatchObject({
    active: true,
    bank_code: '341',
    owner_name: 'Ana Martins',
  });
});
