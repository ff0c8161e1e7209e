/*
 * Runs credit analyses that start from the analysis page, from a deal and from a lease. The tests
 * act in the browser and then check the records with lastAnalysis and paidFees, because a fee may
 * be stored only when an analysis is really sent. The first test also changes records while the
 * page is open, to play a colleague and to get a finished report. Failing replies come from
 * page.route, and faults.expect names the errors that a test causes itself.
 */
import { addButton } from '#e2e/add-button';
import { openDeal, STUDIO } from '#e2e/deals/deal-page-steps';
import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { finishAllAnalyses } from '#local/leases/analyses/analyses';
import { analysisRecords } from '#local/leases/analyses/analysis-records';
import { answer, applicant, choose, closeForm, form, input, lastAnalysis, paidFees, rows } from './analysis-steps.ts';
import { AGENCY, button, contact, leases, openWizard, pickContact, wizard } from './wizard-steps.ts';

test('applicants go to analysis once the fee is confirmed, and the report is read', async ({
  page,
  product,
  faults,
}) => {
  const { services } = product;
  const { db_id, values } = contact(product, ({ name }) => name === 'Beatriz Nogueira');
  // Must happen before the page loads the contact. The other values are spread back in, so only
  // the CPF changes, which leads to the button "Falta o CPF" further down.
  contactRecords(services).update(AGENCY, db_id, { values: { ...values, cpf: '' } });
  await signIn(page, product);
  await page.locator('#menu-analysis_financing').click();
  await expect(rows(page)).toHaveCount(6);
  await addButton(page.locator('analysis-financing-page')).click();
  // Sending too early must only ask for the property and leave the form open, as the next steps go
  // on in it.
  await button(form(page), 'Enviar').click();
  await expect(page.getByText('Vincule o imóvel antes de enviar')).toBeVisible();

  await button(form(page), 'Vincular aluguel').click();
  await page.locator('lease-list-item', { hasText: 'Luiza Sampaio' }).click();
  // The lease brings its people along as applicants. Once Regina is removed, the array with a
  // single pattern makes sure that Luiza alone is left.
  await button(form(page), 'Remover Regina Sampaio').click();
  await expect(form(page).locator('analysis-suitor')).toHaveText([/Luiza Sampaio/]);
  await button(form(page), 'Vincular contatos').click();
  await pickContact(page, 'Beatriz Nogueira');
  const beatriz = applicant(page, 'Beatriz Nogueira');
  await button(beatriz, /Falta o CPF/).click();
  await input(page.locator('person-form'), 'CPF').fill('15350946056');
  await button(page.locator('person-form'), 'Salvar').click();
  await expect(page.locator('person-form')).toHaveCount(0);
  await expect(beatriz).not.toContainText('Falta o CPF');
  // Declared income needs an amount, so the next attempt to send is refused at this applicant
  // until the monthly income is filled in.
  await choose(beatriz, 'Comprovação de renda', 'Renda declarada');
  await button(form(page), 'Enviar').click();
  await expect(beatriz).toContainText('Informe o valor da renda');
  await input(beatriz, 'Renda mensal').fill('12.000,00');

  await button(form(page), 'Enviar').click();
  // Luiza and Beatriz cost 29,90 each, which makes 59,80. After a "Não" the form must be ready
  // again, and no fee may have been stored.
  await answer(page, '59,80', 'Não');
  await expect(button(form(page), 'Enviar')).toHaveAttribute('aria-busy', 'false');
  // The test never typed this name. The form has filled it in, and the list and the notification
  // are searched for it later.
  await expect(input(form(page), 'Nome da análise (opcional)')).toHaveValue(/^Análise do aluguel/);
  expect(paidFees(product)).toEqual([]);
  // The analysis is sent even if it can't be read again.
  faults.expect(/500/);
  // The pattern ends with the number of a single analysis, and `times: 1` lets just the first such
  // request fail. Later reads get the real reply.
  const reading = /\/v1\/cf-analysis\/\d+$/;
  await page.route(reading, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await button(form(page), 'Enviar').click();
  await answer(page, '59,80', 'Sim');
  await expect(form(page)).toContainText('O parecer está sendo preparado');
  expect(paidFees(product)).toMatchObject([{ value: 59.8 }]);
  await closeForm(page);
  await expect(rows(page).first()).toContainText(/Aguardando análise.*Análise do aluguel/);

  // The form must report that a colleague has sent the draft, not that the changes were saved.
  await rows(page).filter({ hasText: 'André Kawasaki' }).click();
  await choose(applicant(page, 'André Kawasaki'), 'Papel no aluguel', 'Fiador');
  const { db_id: draft } = analysisRecords(services).all(AGENCY, { name: 'andré kawasaki' })[0]!;
  // The record changes while the form still holds the new role unsaved, so the save meets an
  // analysis that is no longer a draft.
  analysisRecords(services).update(AGENCY, draft, { status: 'waiting_analysis', sent_at: new Date().toISOString() });
  await button(form(page), 'Salvar e sair').click();
  await expect(page.getByText('Esta análise já foi enviada').first()).toBeVisible();
  // closeForm would wait in vain here: the refused change is still in the form, which asks whether
  // to discard it.
  await button(form(page), 'Fechar').click();
  await button(page.getByRole('alertdialog'), 'Descartar').click();
  await expect(form(page)).toHaveCount(0);

  // The newest analysis is the one sent above, since André's draft already existed. Both calls go
  // straight to the records and services, so the test gets its report without waiting in real
  // time.
  analysisRecords(services).update(AGENCY, lastAnalysis(product).db_id, { sent_at: '2020-01-01T00:00:00.000Z' });
  finishAllAnalyses(services);
  await page.locator('#menu-notifications').click();
  await page.locator('notification-item', { hasText: 'Análise do aluguel' }).click();
  // The pattern also fixes the order: the declared income comes before Beatriz's score.
  await expect(page.locator('analysis-report')).toContainText(/12\.000,00.*Serasa: \d+ - Beatriz Nogueira/);
  await button(form(page), /^Ações: Parecer/).click();
  // The wait for the download has to begin before the click, or a quick download could be missed.
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('menuitem', { name: 'Baixar' }).click(),
  ]);
  expect(file.suggestedFilename()).toMatch(/^Parecer \d+\.pdf$/);

  // Only the applicant who is analyzed again is charged again.
  await button(beatriz, 'Refazer a consulta').click();
  await button(form(page), 'Analisar novamente').click();
  await answer(page, '29,90', 'Sim');
  await expect(form(page)).toContainText('O parecer está sendo preparado');
  // The 29,90 for Beatriz comes on top of the 59,80 paid before. Sorting makes the check
  // independent of the order of the records; toSorted compares as text, which is right for these
  // two amounts.
  expect(
    paidFees(product)
      .map(({ value }) => value)
      .toSorted(),
  ).toEqual([29.9, 59.8]);
});

test("a deal's contact is analyzed, and its history and the fee lead back to the analysis", async ({
  page,
  product,
}) => {
  await openDeal(page, product, STUDIO);
  await page.locator('deal-data').getByRole('button', { name: 'Análise de crédito' }).click();
  await page.getByRole('option', { name: 'FC Análise' }).click();
  await expect(applicant(page, 'Tatiana Moreira')).toBeVisible();
  // The deal's reserve has expired, so only the deal's value is taken.
  await expect(input(form(page), 'Valor do aluguel')).toHaveValue('2.950,00');
  await button(form(page), 'Vincular imóvel').click();
  // More than one dialog can be open here, and the last one in the page is the property picker.
  await page.getByRole('dialog').last().locator('property-item').first().click();
  await button(page, 'Confirmar').click();
  await expect(input(form(page), 'IPTU (mensal)')).not.toHaveValue('');
  await input(form(page), 'Nome da análise (opcional)').fill('Segunda consulta');
  await button(form(page), 'Enviar').click();
  await answer(page, '29,90', 'Sim');
  await expect(form(page)).toContainText('O parecer está sendo preparado');
  // An analysis that starts from a deal is tied to that deal and to no lease.
  expect(lastAnalysis(product)).toMatchObject({ deal: { title: STUDIO }, lease: null });
  await closeForm(page);

  await page.locator('timeline-item-analysis').getByText('Segunda consulta').click();
  await expect(input(form(page), 'Situação')).toHaveValue('Aguardando análise');
  await closeForm(page);

  // Only one analysis was sent in this test, so the first paid fee belongs to it.
  await page.goto(`${product.address}/#/financial/transactions/${paidFees(product)[0]!.db_id}`);
  await button(page, 'Ver a análise de crédito').click();
  await button(form(page), STUDIO).click();
  await expect(page.locator('deal-toolbar').last()).toBeVisible();
  // Following the link to the deal must also close the form, not just open the deal beneath it.
  await expect(form(page)).toHaveCount(0);
});

test("a lease's guarantee starts an analysis, which isn't sent while its fee is unknown", async ({
  page,
  product,
  faults,
}) => {
  faults.expect(/analysis-fee|503/);
  // Without a limit by `times`, the fee stays unknown until the test ends.
  await page.route('**/analysis-fee*', (route) => route.fulfill({ status: 503, json: {} }));
  const luiza = contact(product, ({ name }) => name === 'Luiza Sampaio');
  // The lease is found by its first tenant only; Luiza as a second tenant wouldn't count.
  const lease = leases(product).find(({ tenants }) => tenants[0]?.id === luiza.db_id)!;
  await openWizard(page, product, lease.code);
  await wizard(page)
    .locator('lease-value-controls')
    .evaluate((values) => values.scrollIntoView());
  await button(wizard(page), /Análise de crédito$/).click();
  await expect(input(applicant(page, 'Regina Sampaio'), 'Papel no aluguel')).toHaveValue('Fiador');
  await button(form(page), 'Enviar').click();
  await expect(page.getByText('A análise não foi enviada').first()).toBeVisible();

  await choose(form(page), 'Situação', 'Rascunho');
  await button(form(page), 'Salvar e sair').click();
  await expect(form(page)).toHaveCount(0);
  // The draft must keep its link to the lease and the lease's value although the sending failed,
  // and it must not cost anything.
  expect(lastAnalysis(product)).toMatchObject({
    status: 'draft',
    lease: { code: lease.code },
    lease_value: lease.value,
  });
  expect(paidFees(product)).toEqual([]);
});
