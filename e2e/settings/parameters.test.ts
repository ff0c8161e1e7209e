/*
 * Changes the settings of an agency in the browser and compares them with what the server has
 * stored, read through agencyParameters. The tests cover company data, lease defaults, the
 * watermark, codes and online rentals, and follow the lease defaults into a new lease. Several
 * steps provoke a refusal or a lost write first, to show that the form keeps its answers and can
 * be saved again. The first test is one long chain: its look at the revision at the end relies on
 * the values saved earlier in it.
 */
import { addProperty, addTenant, contact, field, next } from '#e2e/leases/wizard-steps';
import { expect, test } from '#e2e/product';
import {
  addPicture,
  AGENCY,
  button,
  choose,
  loseNextWrite,
  openAdministrator,
  openEntry,
  profileOf,
  save,
} from '#e2e/users/steps';
import { agencyParameters } from '#local/settings/parameters';

test('agency data and lease defaults are changed, and their revision is read-only', async ({ page, product }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Empresa');
  const agency = page.locator('real-estate-form');
  await agency.getByLabel('Nome fantasia').fill('Serra Azul Prime');
  await agency.getByLabel('Site').fill('https://prime.exemplo/');
  await agency.getByRole('combobox', { name: 'Endereço' }).pressSequentially('capote 43');
  await page.getByRole('option', { name: 'Rua Capote Valente, 43' }).click();
  // The neighborhood was not typed but comes with the chosen address, so this also waits until the
  // suggestion has been applied.
  await expect(agency.getByLabel('Bairro')).toHaveValue('Pinheiros');
  await addPicture(page);
  await agency.getByLabel('E-mail', { exact: true }).fill('sem-arroba');
  await button(agency, 'Salvar').click();
  // An address without an at sign is refused, and the focus must go to the field at fault.
  await expect(agency.getByLabel('E-mail', { exact: true })).toBeFocused();
  await agency.getByLabel('E-mail', { exact: true }).fill('oi@prime.exemplo');
  await agency.getByLabel('Moeda').click();
  await page.getByRole('option', { name: /Dollar/ }).click();
  await save(agency);
  expect(agencyParameters(product.services, AGENCY).real_estate_data).toMatchObject({
    site: 'prime.exemplo',
    email: ['oi@prime.exemplo'],
    latitude: expect.any(Number),
    logotype_image_url: expect.stringMatching(/^\/files\//),
    regional_settings: { language: 'pt-BR', currency: 'USD', country: 'Brasil' },
  });
  // The profile of a user holds a copy of the agency's name, so saving the company data must reach
  // that copy too.
  expect(profileOf(product, 'bruno-nakamura').databases_config[0]!.name).toBe('Serra Azul Prime');

  // Read again after the save above, then written back with one value changed. The spread keeps
  // the other lease defaults in the object, and the write comes before the form is opened, so that
  // the form starts from it.
  const { rental } = agencyParameters(product.services, AGENCY);
  // Too long, and not changed by the user.
  product.services.documents.update('parameters', AGENCY, {
    rental: { ...rental, guarantee_expiring_notify_days: 120 },
  });
  await openEntry(page, 'Aluguel');
  const lease = page.locator('lease-parameters');
  await lease.getByLabel('Taxa de administração').fill('9,5');
  await lease.getByLabel('Juros ao dia').fill('0,066');
  await lease.getByLabel('Antecedência da fatura').fill('');
  await lease.getByLabel('Aviso do fim do seguro').fill('91');
  // Leaves the lease without a person in charge, which makes the next save fail until another one
  // is chosen.
  await button(lease, 'Remover Letícia Prado').click();
  await button(lease, 'Salvar').click();
  await expect(lease).toContainText('Escolha o responsável pelos aluguéis');
  await lease.getByLabel('Responsável pelos aluguéis').pressSequentially('Thia');
  await page.getByRole('option', { name: /Thiago/ }).click();
  await lease.getByLabel('Quem atende temporada').click();
  await page.locator('users-select').getByText('Sofia').click();
  await page.locator('users-select .main').click();
  await lease.getByLabel('Despesas administradas').click();
  // Takes the third category, whichever it is, which is why the check below accepts any text as
  // its name.
  await page.locator('transaction-categories').getByRole('option').nth(2).click();
  // Set up only after the refused save, right before the one that should reach the server. The
  // second save follows without any new input, so the stored values prove that the form kept them
  // all.
  await loseNextWrite(page, 'parameters');
  await button(lease, 'Salvar').click();
  await expect(lease).toContainText('As configurações não foram salvas');
  await save(lease);
  // Values out of range are replaced on saving: the 120 stored beforehand and the 91 typed both
  // end as 30, and the emptied invoice field ends as 1. The decimal comma is understood, so
  // "0,066" is stored as the number 0.066.
  expect(agencyParameters(product.services, AGENCY).rental).toMatchObject({
    interest_percent: 0.066,
    billing_days: 1,
    guarantee_expiring_notify_days: 30,
    insurance_expiring_notify_days: 30,
    user_default: { db_id: 'thiago-barreto', fullname: 'Thiago Barreto' },
    users_to_vacation_rental: ['sofia-camargo'],
    categories: { managed_expenses: { name: expect.any(String) }, rent_receipt: { name: 'Locação' } },
  });

  await openEntry(page, "Marca d'água");
  await page.getByRole('radio', { name: 'No centro' }).check();
  await save(page.locator('page-watermark'));
  expect(agencyParameters(product.services, AGENCY).watermark?.position).toBe('CENTER');

  await openEntry(page, 'Backup');
  await choose(page, page.getByLabel('Tipo de registro'), 'Parâmetros');
  // The first row has to be a revision that already includes the saves above, as the new name and
  // the new interest are looked for in it.
  await page.locator('revisions-page [role=rowgroup] [data-column=date]').first().click();
  const revision = page.locator('parameters-revision');
  // The label for daily interest occurs in two sections with different values, 0,066 and 0,033.
  // This shows that the fields follow the chosen section, and that changing the lease defaults
  // left those of the contracts alone.
  for (const [section, label, value] of [
    ['Padrões de aluguel e fatura', 'Juros ao dia', '0,066'],
    ['Dados da empresa', 'Nome fantasia', 'Serra Azul Prime'],
    ['Imobiliária digital', 'Dias de vencimento', '1,5,10,15'],
    ['Padrões de contratos', 'Juros ao dia', '0,033'],
  ] as const) {
    await choose(page, revision.getByLabel('Seção'), section);
    await expect(revision.getByLabel(label)).toHaveValue(value);
    // Counts the controls that can still be used, leaving aside those of the map. It comes after
    // the check of a value because an empty section would also count zero.
    await expect(revision.locator('.section :is(input, textarea, button):enabled:not(map-view *)')).toHaveCount(0);
  }
});

test('a new lease starts from the defaults', async ({ page, product }) => {
  await openAdministrator(page, product);
  await openEntry(page, 'Aluguel');
  await page.getByLabel('Taxa de administração').fill('9,5');
  await save(page.locator('lease-parameters'));
  await page.goto(`${product.address}/#/leases/all`);
  await page.locator('add-button button').click();
  await addProperty(page);
  // Picks a tenant from the test data by what is needed, a person with a cpf, instead of by a
  // fixed name.
  await addTenant(page, contact(product, (one) => one.type === 'person' && one.values['cpf']).name);
  await field(page, 'Valor do aluguel').fill('3000');
  await next(page);
  await next(page);
  // The fee comes from the default saved at the start: 9.5 percent of 3000 is 285.
  await expect(field(page, 'Valor da taxa')).toHaveValue('285,00');
});

test('a switch of the codes is saved at once, or switched back after a failure', async ({ page, product }) => {
  await openAdministrator(page, product);
  await page.goto(`${product.address}/#/administrator/codes`);
  const counted = page.getByRole('group', { name: 'Imóvel' }).getByRole('switch');
  await loseNextWrite(page, 'parameters');
  await counted.click();
  await expect(page.getByText('As configurações não foram salvas').first()).toBeVisible();
  // The switch starts out on. The click turns it off, the write is lost, and it must return to on;
  // the next click turns it off for good.
  await expect(counted).toBeChecked();
  await counted.click();
  await page.getByRole('switch', { name: 'Bloquear contatos duplicados' }).click();
  // The button here only closes the page, since each switch has been saved by its own click.
  // Opening the page again below shows that the state outlasted it.
  await save(page.locator('codes-parameters'), 'Fechar');
  await expect(page).toHaveURL(/administrator\/home/);
  await openEntry(page, 'Códigos e outros');
  await expect(counted).not.toBeChecked();
  expect(agencyParameters(product.services, AGENCY).block_duplicate_contacts).toBe(false);
});

test('an agency sets up online rentals for the first time', async ({ page, product }) => {
  // Signs in as a user of another agency, so the stored result is read under that agency's key
  // instead of AGENCY.
  await openAdministrator(page, product, 'diego');
  await page.locator('#menu-digital_real_estate').click();
  const form = page.locator('digital-real-estate-settings');
  await form.getByRole('switch', { name: 'Locação online' }).check();
  await form.getByLabel('Responsável').pressSequentially('Die');
  await page.getByRole('option', { name: /Diego/ }).click();
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Escolha o modelo do contrato comercial');
  // The kind serves as the label of the field and, in lower case, as the end of the template's
  // title: "Comercial *" leads to "Contrato de locação comercial".
  for (const kind of ['Residencial', 'Comercial']) {
    await form.getByLabel(`${kind} *`).click();
    await page.getByRole('dialog').getByText(`Contrato de locação ${kind.toLowerCase()}`, { exact: true }).click();
  }
  await form.getByLabel('Como retirar as chaves').fill('Na recepção.');
  await form.getByLabel('Dias de vencimento').click();
  await page.getByRole('checkbox', { name: 'Todos' }).uncheck();
  await expect(page.locator('billing-days').getByRole('checkbox', { checked: true })).toHaveCount(0);
  for (const name of ['10', '5']) await page.getByRole('checkbox', { name, exact: true }).check();
  await save(page.locator('billing-days'), 'Confirmar');
  await button(form, 'Salvar').click();
  await expect(page.getByText('Configurações da imobiliária digital salvas')).toBeVisible();
  expect(agencyParameters(product.services, 'vale-grande').digital_real_estate).toMatchObject({
    active: true,
    allowed_billing_days: ['5', '10'],
    agreement_commercial_default: { title: 'Contrato de locação comercial' },
  });
  await button(form, 'Abrir o modelo').first().click();
  await expect(page.locator('text-template-form')).toContainText(/LOCA|loca/);
});
