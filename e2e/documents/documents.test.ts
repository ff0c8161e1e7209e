import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { documentRecords } from '#local/documents/document-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import * as contracts from '../contracts/contract-steps.ts';
import { AGENCY, button, leases, openWizard, pickContact, wizard } from '../leases/wizard-steps.ts';
import {
  answer,
  choose,
  complaint,
  conclude,
  form,
  linkLeaseOf,
  openDocuments,
  paper,
  rows,
  signers,
  stored,
  unlinkLease,
  useMenu,
} from './steps.ts';

test('a document is made from a template, linked to a lease and sent to be signed', async ({ page, product }) => {
  const name = 'Renovação do aluguel';
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
  await button(page.getByRole('navigation', { name: 'Menu' }), 'Documentos').click();
  await page.locator('documents-page add-button button').click();
  await choose(form(page), 'Tipo', 'Assinatura eletrônica');
  await form(page).getByLabel('Nome do documento').fill(name);
  await form(page).locator('#next-btn').click();
  await expect(complaint(page)).toContainText('Falta o documento');

  // The wrong lease and its home take their people along.
  await linkLeaseOf(page, 'Gabriel Saraiva');
  await unlinkLease(page);
  await expect(form(page).locator('document-links')).toContainText('Ninguém ainda');

  // The text is filled in again after a lease is linked.
  await button(form(page), 'Usar um modelo de texto').click();
  await page.locator('text-templates button.open').filter({ hasText: 'Contrato de locação comercial' }).click();
  await expect(form(page).locator('rich-editor')).toContainText('{{locacao.pagamento}}');
  await linkLeaseOf(page, 'Caio Ferreira');
  await expect(form(page).locator('rich-editor')).toContainText(/Locatário: Caio Ferreira.*4\.200,00/s);
  await form(page).locator('#next-btn').click();

  await expect(signers(page)).toHaveCount(2);
  await button(form(page), /Signatários: Adicionar/).click();
  await pickContact(page, 'Tatiana Moreira');
  await choose(signers(page).nth(2), 'Autenticação', 'SMS');
  await choose(signers(page).first(), 'Autenticação', 'WhatsApp');
  const fees = form(page).locator('.document-fee-values');
  await expect(fees).toContainText(/Total.*8,15/s);
  await button(signers(page).nth(2), /^Remover/).click();
  await expect(fees).toContainText(/Total.*7,80/s);

  const email = signers(page).nth(1).getByLabel('E-mail');
  await email.fill('sem-arroba');
  await conclude(page);
  await expect(complaint(page)).toContainText('e-mail válido');
  await email.fill('dona@exemplo.com.br');
  await conclude(page);
  const question = page.locator('document-fee-confirmation');
  await expect(question).toContainText(/6,90.*0,90.*7,80/s);
  await button(question, 'Cancelar').click();
  await expect(question).toHaveCount(0);
  expect(stored(product, name)).toEqual([]);
  await conclude(page);
  await button(question, 'Confirmar e enviar').click();
  await expect(form(page).getByLabel('Situação')).toHaveValue('Aguardando assinaturas');
  await button(form(page), 'Fechar').click();
  await expect(rows(page).filter({ hasText: name })).toContainText('Aguardando assinaturas');
  expect(stored(product, name)).toMatchObject([
    {
      text_templates: [{ content: expect.not.stringContaining('{{') }],
      signers: [{ authentication_method: 'whats' }, { signer_email: 'dona@exemplo.com.br' }],
    },
  ]);
});

test('a draft keeps its text until another lease is linked', async ({ page, product }) => {
  const name = 'Contrato da loja';
  const text = form(page).locator('rich-editor');
  await openDocuments(page, product);
  await page.locator('add-button button').click();
  await choose(form(page), 'Tipo', 'Assinatura eletrônica');
  await form(page).getByLabel('Nome do documento').fill(name);
  await linkLeaseOf(page, 'Caio Ferreira');
  await button(form(page), 'Usar um modelo de texto').click();
  await page.locator('text-templates button.open').filter({ hasText: 'Contrato de locação comercial' }).click();
  await expect(text).toContainText('4.200,00');
  await choose(form(page), 'Situação', 'Rascunho');
  await conclude(page);
  await expect(form(page)).toHaveCount(0);

  const lease = leases(product).find(({ status, value }) => status === 'active' && value === 4200)!;
  leaseRecords(product.services).update(AGENCY, lease.db_id, { value: 4500 });
  const properties = propertyRecords(product.services);
  const { db_id: home, owners } = properties.get(AGENCY, lease.property_id!)!;
  const buyer = contactRecords(product.services).page(AGENCY, { search: 'Tatiana Moreira' }).rows[0]!;
  properties.update(AGENCY, home, { owners: [{ ...owners[0]!, id: buyer.db_id, percentage: 100 }] });
  await rows(page).getByText(name).click();
  await expect(text).toContainText('4.200,00');
  await form(page).locator('#next-btn').click();
  await expect(signers(page)).toHaveCount(stored(product, name)[0]!.signers.length);
  await expect(signers(page).filter({ hasText: buyer.name })).toHaveCount(0);
  // Nothing was edited, so closing asks no question.
  await button(form(page), 'Fechar').click();
  await expect(form(page)).toHaveCount(0);
  properties.update(AGENCY, home, { owners });

  await rows(page).getByText(name).click();
  await unlinkLease(page);
  await linkLeaseOf(page, 'Gabriel Saraiva');
  await expect(text).toContainText(/Locatário: Gabriel Saraiva/);
  // The first lease brings the saved text back.
  await unlinkLease(page);
  await linkLeaseOf(page, 'Caio Ferreira');
  await expect(text).toContainText(/Locatário: Caio Ferreira.*4\.200,00/s);
  await conclude(page);
  await expect(form(page)).toHaveCount(0);
  expect(stored(product, name)).toMatchObject([{ text_templates: [{ content: expect.stringContaining('4.200,00') }] }]);

  // Removed contacts aren't asked to sign.
  await rows(page).getByText(name).click();
  await button(form(page), 'Remover Caio Ferreira').click();
  await conclude(page);
  await expect(form(page)).toHaveCount(0);
  expect(stored(product, name)).toMatchObject([
    { signers: [{ signer: { name: expect.not.stringContaining('Caio') } }] },
  ]);
});

test('the list is sorted and filtered; a signer is reminded; documents are canceled, copied and deleted', async ({
  page,
  product,
  faults,
}) => {
  await openDocuments(page, product);
  await button(page.locator('documents-list'), 'Nome').click();
  await expect(rows(page).first()).toContainText('Autorização de');
  await button(page.locator('documents-list'), 'Nome').click();
  await expect(rows(page).first()).toContainText('Vistoria de');

  const filter = page.locator('document-filter');
  await button(page, 'Filtrar').click();
  await filter.getByLabel('Arquivos anexados').check();
  await button(filter, 'Fechar').click();
  await expect(filter).toHaveCount(0);
  await button(page, 'Filtrar').click();
  await expect(filter.getByLabel('Arquivos anexados')).not.toBeChecked();
  await filter.getByLabel('Assinatura eletrônica').check();
  await button(filter, 'Aplicar').click();
  await expect(page.locator('result-strip')).toContainText('Assinatura eletrônica');
  await expect(rows(page).first()).toContainText('Proposta de compra');

  faults.expect(/400/);
  const proposal = rows(page).filter({ hasText: 'Rua Cayowaá, 918' }).filter({ hasText: 'Proposta' });
  await proposal.getByText('Proposta de compra').click();
  await form(page).locator('#next-btn').click();
  await button(form(page), 'Reenviar e-mail').click();
  await expect(page.getByText('Lembrete enviado')).toBeVisible();
  await button(form(page), 'Reenviar e-mail').click();
  await expect(page.getByText(/Você pode enviar outro em \d+ min/)).toBeVisible();
  await button(form(page), 'Fechar').click();
  await expect(form(page)).toHaveCount(0);

  await useMenu(proposal, 'Cancelar');
  await answer(page, 'Sim');
  await expect(proposal).toContainText('Cancelado');

  const offers = rows(page).filter({ hasText: 'Proposta de compra – Rua Monte Alegre' });
  await useMenu(offers, 'Duplicar');
  const copy = offers.filter({ hasText: 'Rascunho' });
  await expect(copy).toBeVisible();
  await page.route('**/v1/document/*', (route) => route.fulfill({ status: 400, json: {} }), { times: 1 });
  await useMenu(copy, 'Excluir');
  await answer(page, 'Sim');
  await expect(page.getByText('O documento não foi excluído')).toBeVisible();
  await useMenu(copy, 'Excluir');
  await answer(page, 'Sim');
  await expect(offers).toHaveCount(1);

  await button(page, 'Buscar por contato').click();
  await page.locator('contact-search-bar input').fill('Caio Ferreira');
  await page.locator('contact-search-bar [role=row]').first().click();
  await expect(rows(page)).toHaveText([/Caio Ferreira/]);
  await rows(page).getByText('Contrato de locação').click();
  await form(page).locator('#next-btn').click();
  await button(signers(page).first(), /Caio Ferreira/).click();
  await expect(page.getByRole('heading', { name: 'Caio Ferreira' })).toBeVisible();
});

test('a lease and a new contract go on to their document', async ({ page, product }) => {
  const lease = leases(product).find(({ status, value }) => status === 'active' && value === 4200)!;
  await openWizard(page, product, lease.code);
  await wizard(page).locator('nav button').last().click();
  await button(page, 'Concluir e adicionar documento').click();
  await expect(form(page).locator('document-links')).toContainText(
    new RegExp(`Aluguel ${lease.code}.*Caio Ferreira`, 's'),
  );
  await form(page).getByLabel('Nome do documento').fill('Recibo das chaves');
  await form(page).locator('input[type=file]').setInputFiles(paper('recibo.pdf'));
  await expect(button(form(page), 'Ações: recibo.pdf')).toBeVisible();
  await conclude(page);
  await expect(form(page)).toHaveCount(0);
  await page.locator('lease-details').getByText('Recibo das chaves').click();
  await expect(form(page).getByLabel('Nome do documento')).toHaveValue('Recibo das chaves');
  await button(form(page), 'Fechar').click();
  await expect(form(page)).toHaveCount(0);

  await page.goto(`${product.address}/#/contracts/all`);
  await page.locator('contracts-list add-button button').click();
  await button(page, 'Adicionar contato').click();
  await pickContact(page, 'Caio Ferreira');
  await contracts.choose(page, 'Tipo de contrato', 'Contrato mensal');
  await contracts.field(page, 'Início *').fill('10/05/2090');
  await contracts.field(page, 'Valor mensal').fill('900,00');
  await contracts.field(page, 'Descrição').fill('Portaria noturna');
  await contracts.form(page).locator('nav button').last().click();
  await button(page, 'Concluir e adicionar documento').click();
  await answer(page, 'Sim');
  await expect(form(page).locator('document-links')).toContainText(/Contrato \d+.*Caio Ferreira/s);
  await button(form(page), 'Fechar').click();
  await expect(form(page)).toHaveCount(0);
  await contracts.details(page).getByRole('tab', { name: 'Detalhes' }).click();
  await expect(contracts.details(page)).toContainText('Portaria noturna');
});

test('a file that did not arrive is sent again; a colleague only reads the document', async ({
  page,
  product,
  faults,
  elsewhere,
}) => {
  faults.expect(/500/);
  await openDocuments(page, product);
  await page.locator('add-button button').click();
  await form(page).getByLabel('Nome do documento').fill('Laudo do telhado');
  await page.route('**/files/users/**', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await form(page).locator('input[type=file]').setInputFiles(paper('telhado.pdf'));
  await expect(form(page).getByRole('img', { name: 'Não foi enviado' })).toBeVisible();
  await conclude(page);
  await expect(complaint(page)).toContainText('Tente de novo pelo menu');
  await button(form(page), 'Ações: telhado.pdf').click();
  await page.getByRole('menuitem', { name: 'Tentar de novo' }).click();
  await expect(form(page)).not.toContainText('Não foi enviado');
  await form(page).locator('#conclude-btn').dblclick();
  await expect(rows(page).first()).toContainText('Laudo do telhado');
  const [report, ...more] = stored(product, 'Laudo do telhado');
  expect(more).toEqual([]);

  product.services.documents.update('rules', `${AGENCY}:bruno-nakamura`, { 'document.other': 'read' });
  const colleague = await elsewhere();
  await signIn(colleague, product, 'bruno');
  await expect(colleague.locator('home-page')).toBeVisible();
  await colleague.goto(`${product.address}/#/documents`);
  await rows(colleague).getByText('Laudo do telhado').click();
  await expect(form(colleague).getByLabel('Nome do documento')).toHaveAttribute('readonly');
  await expect(form(colleague)).toContainText('Você pode ver este documento, mas não alterá-lo.');
  await expect(form(colleague).locator('#conclude-btn')).toHaveCount(0);

  // Opening a deleted document also removes it from the list.
  faults.expect(/404/);
  await button(form(colleague), 'Fechar').click();
  documentRecords(product.services).remove(AGENCY, report!.db_id);
  await rows(colleague).getByText('Laudo do telhado').click();
  await expect(form(colleague).getByRole('alert')).toHaveText('Este documento não existe mais.');
  await button(form(colleague), 'Fechar').click();
  await expect(rows(colleague).getByText('Laudo do telhado')).toHaveCount(0);
});
