/*
 * The last stages follow one rent of 3000 through the books. It is invoiced, paid, and passed on
 * to the owner less the fee; a bank statement is then reconciled with both movements, and home and
 * a report must show matching figures. The invoice stays open between the first two stages, while
 * the later ones find their own way through the menu. The amounts depend on each other, so a new
 * rent or fee changes the checks throughout.
 */
import type { Page } from '@playwright/test';
import { addButton } from '#e2e/add-button';
import { card } from '#e2e/home/steps';
import { details, expectStatus, fromMenu } from '#e2e/invoices/steps';
import { expect } from '#e2e/product';
import { choose, chooseColumns, rows as reportRows } from '#e2e/reports/steps';
import { save } from '#e2e/users/steps';
import { writeOfx } from '#local/financial/demo/sample-statement';
import { button, fill, openEmpty } from './steps.ts';

export async function generateInvoice(page: Page): Promise<void> {
  await fromMenu(page, 'Aluguéis');
  await page
    .locator('lease-list')
    .getByRole('row', { name: /Tina Moura/ })
    .click();
  const lease = page.locator('lease-details');
  await lease.getByRole('tab', { name: 'Detalhes' }).click();
  // The lease starts next month, so its invoice has to be asked for by hand.
  await button(lease, 'Gerar agora').click();
  await button(page.getByRole('alertdialog'), 'Sim').click();
  await lease.getByRole('tab', { name: 'Faturas' }).click();
  await lease.getByRole('row', { name: /Pendente.*3\.000,00/ }).click();
  // The owner gets the rent of 3.000,00 less the fee of 300,00.
  await expect(details(page)).toContainText(/Olga Ribeiro.*2\.700,00/s);
}

export async function payInvoice(page: Page): Promise<void> {
  await button(details(page), 'Dar baixa').click();
  // The form must propose the account whose statement is reconciled later.
  await expect(page.getByLabel('Conta de destino')).toHaveValue('Conta principal');
  await button(page, 'Confirmar').click();
  await expectStatus(page, 'Pago');
  await save(details(page), 'Fechar');
}

export async function passRentOn(page: Page): Promise<void> {
  await fromMenu(page, 'Contas de proprietários');
  await page.locator('landlord-account-list-item', { hasText: 'Olga Ribeiro' }).click();
  const [account, form] = [page.locator('landlord-account-details'), page.locator('landlord-transaction-form')];
  // Paying the invoice has credited the owner with 2.700,00; passing it on below brings the
  // balance to zero.
  await expect(account.locator('.sum')).toHaveText(/\s2\.700,00/);
  await button(account.locator('landlord-account-details-header'), 'Ações').click();
  await page.getByRole('menuitem', { name: 'Repassar' }).click();
  await expect(form.getByLabel('Categoria')).toHaveValue(/Repasse ao proprietário/);
  await save(form);
  await expect(account.locator('.sum')).toHaveText(/\s0,00/);
}

/** Reads the day of a transaction from the cash book, because midnight may have passed during the walk. */
async function dayBooked(page: Page, amount: string): Promise<string> {
  // The row is found by any text in it, and the callers pass a contact's name, which has to match
  // one row only.
  const row = page.locator('financial-transaction-page data-table .row', { hasText: amount });
  // Turns the day around for the statement: 05/03/2031 is captured as 05, 03 and 2031 and returned
  // as 2031-03-05.
  return /(\d\d)\/(\d\d)\/(\d{4})/
    .exec(await row.innerText())!
    .slice(1)
    .toReversed()
    .join('-');
}

export async function reconcile(page: Page): Promise<void> {
  await fromMenu(page, 'Lançamentos');
  // Both days are read before leaving the cash book, and each line of the statement gets the day
  // of its own booking.
  const [received, passedOn] = [await dayBooked(page, 'Tina Moura'), await dayBooked(page, 'Olga Ribeiro')];
  const lines = [
    { day: received, value: 3000, description: 'BOLETO TINA' },
    { day: passedOn, value: -2700, description: 'PIX OLGA' },
  ];
  // The closing balance must agree with the lines: 3000 received less 2700 passed on leaves 300,
  // which is also what the account shows below.
  const buffer = writeOfx(lines, { day: passedOn, value: 300 });

  await fromMenu(page, 'Contas e bancos');
  const account = page.getByRole('group', { name: 'Conta principal' });
  await expect(account).toContainText(/\s300,00/);
  await button(account, 'Conciliação').click();
  await expect(page.getByText('Selecione um arquivo OFX')).toBeVisible();
  // The file is handed over from memory, so nothing is written to disk.
  await page.locator('#inputFile').setInputFiles({ name: 'extrato.ofx', mimeType: 'application/x-ofx', buffer });
  await expect(page.locator('statement-line', { hasText: 'BOLETO TINA' })).toContainText('Aluguel de');
  await expect(page.locator('statement-line', { hasText: 'PIX OLGA' })).toContainText('Repasse ao proprietário');
  // Two buttons for undoing mean that both lines were matched on import, without a choice by the
  // user.
  await expect(button(page, 'Desfazer a conciliação')).toHaveCount(2);
  await expect(page.getByRole('img', { name: 'Os saldos conferem' }).first()).toBeVisible();
  // An agreeing balance is shown above; this makes sure that no line reports a difference as well.
  await expect(page.getByText('Diferença de')).toHaveCount(0);
  await save(page.locator('conciliation-page'), 'Fechar');
}

export async function findFiguresOnHome(page: Page): Promise<void> {
  await page.locator('#menu-dashboard').click();
  // The amounts are those typed into the deal, 3000 and its commission of 1500, not the agency's
  // fee on the rent.
  await expect(await card(page, 'billing')).toContainText(
    /Faturamento total\s*R\$\s3\.000,00.*Comissões\s*R\$\s1\.500,00/s,
  );
  await expect(await card(page, 'done_deal')).toContainText(/Vera Lúcia\s*R\$\s3\.000,00/);
  // A list of texts demands exactly these cells in this order, so a second member in the table
  // would fail the check too.
  await expect((await card(page, 'team')).getByRole('cell')).toHaveText(['V', '1', '1', '0', '1', '2']);
}

export async function findFiguresInReport(page: Page): Promise<void> {
  await openEmpty(page, 'reports', 'Ainda não há relatórios. Crie o primeiro');
  await addButton(page).click();
  const wizard = page.locator('report-wizard');
  await fill(wizard, { 'Título *': 'Caixa' });
  await choose(wizard, 'Fonte dos dados', 'Financeiro');
  // The columns have to include the contact and the total, because the rows are found by the one
  // and checked by the other.
  await chooseColumns(page, 'Subcategoria', 'Contato', 'Valor Total');
  await button(wizard, 'Próximo').click();
  await expect(wizard.getByText('Escolha o tipo de gráfico')).toBeVisible();
  await button(wizard, 'Próximo').click();
  await save(wizard);
  await expect(reportRows(page).filter({ hasText: 'Tina Moura' })).toHaveText(/Aluguel recebido.*3\.000,00/);
  // The money passed on counts as negative, so the two rows can be added up.
  await expect(reportRows(page).filter({ hasText: 'Olga Ribeiro' })).toHaveText(/Repasse ao prop.*-2\.700,00/);
  // The foot adds both rows, 3000 less 2700, and so repeats the balance of the bank account.
  await expect(page.locator('report-finances-table .line.foot')).toContainText('300,00');
}
