/*
 * Walks through the life of invoices in the browser and compares the pages with the records in the
 * store. One test takes a lease invoice from creation to cancellation, one pays an invoice from
 * the contact's page without interest, and one corrects a denied service invoice and goes on to
 * the yearly declaration. The landlord's balance is read before the first change, so that later
 * checks can compare with it and not with a fixed sum.
 */
import { addButton } from '#e2e/add-button';
import { addDays, addYears } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { AGENCY, button, openAt, row, stored } from '#e2e/financial/steps';
import { expect, signIn, test } from '#e2e/product';
import { saveIntegration } from '#local/integrations/entries';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { act, balanceOf, contactNamed, details, expectStatus, fromMenu } from './steps.ts';

test('an invoice of a lease is created, sent, paid off, reversed, duplicated and canceled, and updates the accounts', async ({
  page,
  product,
}) => {
  await signIn(page, product, 'ana');
  await fromMenu(page, 'Faturas');
  const before = balanceOf(product, 'Helena Prado');
  // The day of the agency is the base here, as in the forms, so the due date stays ahead whatever
  // the clock of the test machine says.
  const later = addDays(agencyDay(), 20);
  await addButton(page.locator('invoices-page')).click();
  const form = page.locator('invoice-form');
  // Saving without a payer must leave the form open with a message, and the same form is then
  // filled in.
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Escolha quem paga a fatura.');
  await form.getByLabel('Origem').click();
  await page.getByRole('option', { name: 'Aluguel' }).click();
  await page.getByRole('dialog').last().getByRole('searchbox').fill('Caio Ferreira');
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').last().getByText('Capote Valente').first().click();
  const item = form.locator('invoice-item');
  await item.getByLabel('Descrição').fill('Vaga Zeta');
  await item.getByLabel('Valor').fill('333,33');
  await item.getByLabel('Tipo').click();
  await page.getByRole('option', { name: 'repassar ao proprietário' }).click();
  // The switch follows the administration fee of the item: off at first, on once the fee is
  // ticked, and off again when it is unticked.
  const nota = form.getByRole('switch', { name: 'Emitir nota fiscal' });
  await expect(nota).not.toBeChecked();
  await button(item, 'Mais opções').click();
  await item.getByLabel('Incide taxa de administração').check();
  await expect(nota).toBeChecked();
  await item.getByLabel('Incide taxa de administração').uncheck();
  await expect(nota).not.toBeChecked();
  // The double click must create one invoice; the search for its item below expects exactly one
  // record.
  await button(form, 'Salvar').dblclick();
  await expectStatus(page, 'Pendente');
  const invoices = invoiceRecords(product.services);
  // The store is read only after the page shows the status, because by then the invoice has been
  // saved.
  const made = invoices.all(AGENCY, {}, [], { search: 'Zeta' });
  expect(made).toHaveLength(1);

  await act(page, 'Editar', false);
  await form.getByLabel('Descrição da fatura').fill('Garagem Zeta');
  const category = 'Escolhida por outra pessoa';
  // Writes straight to the store while the form is open, as another user might, so the form holds
  // an older category when it is saved.
  invoices.update(AGENCY, made[0]!.db_id, { category });
  await button(form, 'Salvar').click();
  await expect(details(page)).toContainText('Garagem Zeta');
  // Saving the new description must keep both the category written meanwhile and the items as they
  // were first stored.
  expect(invoices.get(AGENCY, made[0]!.db_id)).toMatchObject({ category, items: made[0]!.items });

  await button(details(page), 'Enviar').click();
  await page.getByRole('menuitem', { name: 'e-mail' }).click();
  await button(page.getByRole('alertdialog'), 'Enviar').click();
  await expect(page.getByText('Fatura enviada')).toBeVisible();

  await button(details(page), 'Dar baixa').click();
  await page.getByLabel('Valor recebido').fill('100,00');
  // 333,33 less the 100,00 typed leaves 233,33 open.
  await expect(page.locator('invoice-pay-off')).toContainText('233,33 continuam em aberto');
  // If the second click booked another payment, the list of stored values below would hold 100
  // twice.
  await button(page, 'Confirmar').dblclick();
  await expectStatus(page, 'Pago em parte');
  await act(page, 'Editar', false);
  const hint = page.getByText('Confira o ano da data.');
  // A due date one year too early brings up the hint, and the intended date removes it; the
  // payment date is tested the same way below.
  await form.getByLabel('Vencimento').fill(writtenDay(addYears(later, -1)));
  await expect(hint).toBeVisible();
  await form.getByLabel('Vencimento').fill(writtenDay(later));
  await expect(hint).toHaveCount(0);
  await button(form, 'Salvar').click();
  await expect(details(page)).toContainText(writtenDay(later));
  // No amount is typed this time, so the form's own proposal, the remaining 233,33, is paid.
  await button(details(page), 'Dar baixa').click();
  await page.getByLabel('Pagamento *').fill(writtenDay(addYears(agencyDay(), -1)));
  await expect(hint).toBeVisible();
  await page.getByLabel('Pagamento *').fill(writtenDay(agencyDay()));
  await expect(hint).toHaveCount(0);
  await button(page, 'Confirmar').click();
  await expectStatus(page, 'Pago');
  expect(stored(product, 'Zeta').map(({ value }) => value)).toEqual([100, 233.33]);
  // Adding decimals can leave a tiny remainder in floating point, and toBe compares exactly, so
  // the expected sum goes through toCents.
  expect(balanceOf(product, 'Helena Prado')).toBe(toCents(before + 333.33));

  await act(page, 'Estornar');
  await expectStatus(page, 'Pendente');
  // Reversing removes both payments, not just the last one, and brings the balance back to where
  // it began.
  expect([stored(product, 'Zeta'), balanceOf(product, 'Helena Prado')]).toEqual([[], before]);
  // Editing and duplicating open the form directly, so act must not wait for a question.
  await act(page, 'Duplicar', false);
  await button(form, 'Salvar').click();
  await expect(form).toHaveCount(0);
  await act(page, 'Cancelar fatura');
  await expectStatus(page, 'Cancelado');
  await button(details(page), 'Fechar').click();
  await page.getByRole('searchbox').fill('zeta');
  // The lower-case search finds the invoice and its copy. Canceling must change one of them only,
  // and the list of texts also fixes their number and order.
  await expect(row(page, 'Zeta').locator('invoice-status')).toHaveText(['Pendente', 'Cancelado']);
});

test("an invoice is paid from a contact's finances tab, with waived interest", async ({ page, product }) => {
  // The integration is stored as inactive before the page opens, so choosing WhatsApp leads to a
  // question, which is declined below.
  saveIntegration(product.services, AGENCY, 'whatsapp', { active: false });
  await openAt(page, product, `contacts/person-${contactNamed(product, 'Luiza Sampaio').code}`, 'ana');
  await page.getByRole('tab', { name: 'Financeiro' }).click();
  // A locator is evaluated at each use, so after the payment the same one can prove that no
  // overdue row is left.
  const overdue = page.locator('contact-invoice', { hasText: 'Vencido' }).locator('dated-row');
  await overdue.click();
  await button(details(page), 'Enviar').click();
  await page.getByRole('menuitem', { name: 'WhatsApp' }).click();
  await expect(page.getByRole('alertdialog')).toContainText('A integração com o WhatsApp ainda não envia');
  await button(page, 'Não').click();
  await button(details(page), 'Dar baixa').click();
  // Waiving the interest changes the open amount, but not the amount that the user typed.
  const received = page.getByLabel('Valor recebido');
  await received.fill('1.000,00');
  await page.getByRole('textbox', { name: 'Multa e juros' }).click();
  await button(page, 'Não cobrar').click();
  // Without interest 3.100,00 is owed; the 1.000,00 typed before the waiver still counts, which
  // leaves 2.100,00.
  await expect(page.locator('invoice-pay-off')).toContainText('2.100,00 continuam em aberto');
  await button(page, 'Confirmar').click();
  // The invoice is partly paid but past its due date, so its status differs from the one in the
  // first test.
  await expectStatus(page, 'Saldo vencido');
  await button(details(page), 'Dar baixa').click();
  // The interest stays waived for the next payment: the proposal is the bare remainder.
  await expect(page.getByLabel('Valor recebido')).toHaveValue('2.100,00');
  await button(page, 'Confirmar').click();
  await expectStatus(page, 'Pago');
  await page.keyboard.press('Escape');
  await expect(details(page)).toHaveCount(0);
  // Leaving the tab and coming back checks the list as a new visit shows it.
  await page.getByRole('tab', { name: 'Dados' }).click();
  await page.getByRole('tab', { name: 'Financeiro' }).click();
  await expect(page.locator('contact-invoice', { hasText: 'Pago' }).first()).toBeVisible();
  await expect(overdue).toHaveCount(0);

  await page.locator('contact-invoice dated-row').nth(1).click();
  await details(page).getByRole('button', { name: 'Otávio' }).click();
  await expect(page.locator('landlord-account-details h2')).toContainText('Otávio');
});

test('a denied service invoice is corrected, and a notification leads to the declaration', async ({
  page,
  product,
}) => {
  await signIn(page, product, 'ana');
  await fromMenu(page, 'Notas Fiscais');
  await page.locator('status-choice button').click();
  await page.getByRole('option', { name: 'Negada' }).click();
  // The list is filtered by the denied status, so the row must disappear once the service invoice
  // has been issued.
  await expect(row(page, 'Otávio')).toHaveCount(1);
  await row(page, 'Otávio').click();
  const form = page.locator('nota-fiscal-form');
  await button(form, 'Emitir').click();
  await expect(form).toContainText('Confira o CPF ou CNPJ.');
  // The missing number is taken from the landlord's contact record, which keeps the test free of a
  // copy that could differ from it.
  await form.getByLabel('CPF ou CNPJ').fill(String(contactNamed(product, 'Otávio Bittencourt').values['cpf']));
  await button(form, 'Emitir').dblclick();
  await expect(page.getByText(/Nota fiscal \d+ emitida/)).toBeVisible();
  await expect(row(page, 'Otávio')).toHaveCount(0);

  await page
    .getByRole('button', { name: /^Notificações/ })
    .first()
    .click();
  await page.locator('notification-item').last().scrollIntoViewIfNeeded();
  await page.getByText('Confira a DIMOB').click();
  const declaration = page.locator('dimob-declaration');
  await button(declaration, 'Gerar arquivo').click();
  // The download is offered after the file has been generated, so this also waits for that work.
  await expect(button(declaration, 'Baixar')).toBeVisible();
  await page.getByRole('tab', { name: 'Informes de rendimentos' }).click();
  await row(page, 'Helena Prado').getByRole('checkbox').click();
  await button(page, 'Enviar aos selecionados').click();
  await button(page.getByRole('alertdialog'), 'Enviar').click();
  // Only the shape of the date is checked, so the day on which the test runs doesn't matter.
  await expect(row(page, 'Helena Prado')).toContainText(/\d\d\/\d\d\/\d{4}/);
});
