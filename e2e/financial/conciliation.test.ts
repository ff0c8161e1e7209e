import type { Locator } from '@playwright/test';
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import { expect, test } from '#e2e/product';
import { newAccount, saveAccount } from '#local/financial/account-records';
import { bookTransaction } from '#local/financial/cash-book';
import { writeOfx } from '#local/financial/demo/sample-statement';
import { bookLandlordEntry, landlordBalance } from '#local/financial/landlords/landlord-book';
import { landlordAccounts } from '#local/financial/landlords/landlord-records';
import { addLines } from '#local/financial/conciliation/statement-records';
import { transactionRecords } from '#local/financial/transaction-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { agencyDay } from '#local/settings/agency-day';
import { AGENCY, button, form, openAt, save, stored } from './steps.ts';

const start = addMonths(firstOfMonth(agencyDay()), -2);

test('a statement is uploaded, and lines are linked, unlinked, searched and booked until bank and book agree', async ({
  page,
  product,
}) => {
  const { services } = product;
  const day = addDays(start, 9);
  const debit = saveAccount(
    services,
    AGENCY,
    newAccount({ name: 'Obras', initial_value: 1000, start_at: addDays(start, -5) }),
  ).db_id;
  for (const [description, value] of [
    ['Areia', 80],
    ['Cimento', 30],
    ['Tijolos', 20],
  ] as const)
    bookTransaction(services, AGENCY, { transaction_type: 'expense', description, value, due_date: day, debit });
  const lines = [
    { day, value: -80, description: 'PIX AREAL' },
    { day, value: -50, description: 'BOLETO DEPOSITO' },
    { day, value: -7.5, description: 'TARIFA P&D' },
  ];
  await openAt(page, product, 'financial/accounts');
  const card = page.getByRole('group', { name: 'Obras' });
  await button(card, 'Conciliação').click();
  await expect(page.getByText('Selecione um arquivo OFX')).toBeVisible();
  const buffer = writeOfx(lines, { day, value: 862.5 });
  await page.locator('#inputFile').setInputFiles({ name: 'extrato.ofx', mimeType: 'application/x-ofx', buffer });

  const line = (text: string): ReturnType<typeof button> => page.locator('statement-line', { hasText: text });
  await button(line('AREAL'), 'Desfazer a conciliação').waitFor();
  await expect(line('AREAL').locator('[aria-busy=true]')).toHaveCount(0);
  await button(line('AREAL'), 'Desfazer a conciliação').dblclick();
  await expect.poll(() => stored(product, 'Areia')[0]!.paid).toBe(false);
  await expect(line('AREAL').locator('[aria-busy=true]')).toHaveCount(0);
  await button(line('AREAL'), 'Conciliar: Areia').click();

  const search = page.locator('conciliation-transaction-search');
  await button(line('BOLETO'), 'Buscar lançamento e conciliar').click();
  for (const name of ['Cimento', 'Tijolos']) {
    await search.getByRole('searchbox').fill(name);
    await search.locator('.row', { hasText: name }).click();
  }
  await button(search, 'Conciliar').click();
  await expect(line('BOLETO')).toContainText(/Cimento.*Tijolos/);
  await expect(page.locator('statement-line balance-comparison')).toContainText(/Diferença de R\$\s7,50/);

  await button(line('TARIFA P&D'), 'Buscar lançamento e conciliar').click();
  await button(search, 'Novo lançamento').click();
  await page.getByRole('menuitem', { name: 'Despesa' }).click();
  await expect(form(page).getByLabel('Descrição')).toHaveValue('TARIFA P&D');
  await save(page);
  await expect(page.getByRole('img', { name: 'Os saldos conferem' })).toHaveCount(2);
  await button(page.locator('conciliation-page'), 'Fechar').click();
  await expect(card).toContainText('862,50');
});

test('a long month keeps its place after a link', async ({ page, product }) => {
  const { services } = product;
  const day = firstOfMonth(agencyDay());
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Obras', start_at: start })).db_id;
  const lines = Array.from({ length: 120 }, (_, i) => ({
    key: String(i),
    day,
    value: -1 - i,
    description: `LINHA ${i}.`,
  }));
  addLines(services, AGENCY, debit, lines);
  for (const description of ['Areia', 'Brita'])
    bookTransaction(services, AGENCY, { transaction_type: 'expense', description, value: 41, due_date: day, debit });
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const wanted = page.locator('statement-line', { hasText: 'LINHA 40.' });
  await expect(async () => {
    await page.locator('conciliation-page .scroller').evaluate((list) => (list.scrollTop += 600));
    await expect(wanted).toBeAttached({ timeout: 50 });
  }).toPass({ intervals: [0] });
  const link = button(wanted, 'Conciliar: Brita');
  await link.scrollIntoViewIfNeeded();
  await expect(page.locator('statement-line .loading')).toHaveCount(0);
  const before = (await wanted.boundingBox())!.y;
  await link.click();
  await expect(page.getByText('Saldo atualizado')).toBeVisible();
  expect((await wanted.boundingBox())!.y).toBeCloseTo(before, 0);
});

test("another account's statement is imported only after a question, and undone whole", async ({ page, product }) => {
  const { services } = product;
  const day = firstOfMonth(agencyDay());
  saveAccount(services, AGENCY, newAccount({ name: 'Obras', initial_value: 100, account_number: '123-4' }));
  const file = (named: string, value: number): Parameters<Locator['setInputFiles']>[0] => {
    const text = writeOfx([{ day, value, description: `CONTA ${named}` }], { day, value: 5000 }).toString();
    const account = `<BANKACCTFROM><BANKID>341</BANKID><ACCTID>${named}</ACCTID></BANKACCTFROM>`;
    const buffer = Buffer.from(text.replace('<BANKTRANLIST>', `${account}$&`));
    return { name: 'extrato.ofx', mimeType: 'application/x-ofx', buffer };
  };
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const chooser = page.locator('#inputFile');
  await chooser.setInputFiles(file('888-8', -7));
  await expect(page.getByRole('alertdialog')).toContainText('Itaú Unibanco · 888-8');
  await button(page, 'Cancelar').click();
  await chooser.setInputFiles(file('888-8', -7));
  await button(page.getByRole('alertdialog'), 'Importar extrato').click();
  await expect(page.locator('statement-line')).toContainText('CONTA 888-8');
  await button(page, 'Desfazer a última importação').click();
  await button(page, 'Desfazer').click();
  await expect(page.getByText('Selecione um arquivo OFX')).toBeVisible();
  await chooser.setInputFiles(file('123-4', -8));
  await expect(page.locator('statement-line')).toContainText('CONTA 123-4');
});

test("a bill is paid in two transfers, and a customer's Pix pays an open invoice", async ({ page, product }) => {
  const { services } = product;
  const day = agencyDay();
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Obras', start_at: start })).db_id;
  bookTransaction(services, AGENCY, { transaction_type: 'expense', value: 500, description: 'Reforma', debit });
  const invoice = invoiceRecords(services).all(AGENCY, { status: 'pending', due: { from: day } }, ['due'])[0]!;
  addLines(services, AGENCY, debit, [
    { key: '1', day, value: -300, description: 'PIX PRIMEIRO' },
    { key: '2', day, value: -200, description: 'PIX SEGUNDO' },
    { key: '3', day, value: invoice.original_value, description: 'PIX RECEBIDO' },
  ]);
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const line = (text: string): Locator => page.locator('statement-line', { hasText: text });
  const search = page.locator('conciliation-transaction-search');
  await button(line('PRIMEIRO'), 'Buscar lançamento e conciliar').click();
  await search.getByRole('searchbox').fill('Reforma');
  await search.locator('.row', { hasText: 'Reforma' }).click();
  await button(search, 'Conciliar').click();
  await expect(page.getByLabel('Deixar o restante em aberto')).toBeChecked();
  await button(page.getByRole('alertdialog'), 'Conciliar').click();
  await expect(line('SEGUNDO')).toContainText(/Reforma.*200,00/);

  await button(line('RECEBIDO'), 'Buscar lançamento e conciliar').click();
  const bill = search.locator('payable-invoices li', { hasText: `Fatura ${invoice.code} ` });
  await button(bill, 'Dar baixa').click();
  await button(page.locator('invoice-pay-off'), 'Confirmar').click();
  await expect(button(line('RECEBIDO'), 'Desfazer a conciliação')).toBeVisible();
  expect(invoiceRecords(services).get(AGENCY, invoice.db_id)).toMatchObject({ status: 'paid', payment_method: 'Pix' });
});

test('a bill that cost more or less than expected takes the amount of the statement', async ({ page, product }) => {
  const { services } = product;
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Contas', start_at: start })).db_id;
  const bills = ['Luz da filial', 'Água da filial'].map((description) =>
    bookTransaction(services, AGENCY, { transaction_type: 'expense', value: 500, description, debit }),
  );
  addLines(services, AGENCY, debit, [
    { key: '1', day: agencyDay(), value: -470.1, description: 'PAGTO ENEL' },
    { key: '2', day: agencyDay(), value: -512.4, description: 'PAGTO SABESP' },
  ]);
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Contas' }), 'Conciliação').click();
  const search = page.locator('conciliation-transaction-search');
  const question = page.getByRole('alertdialog');
  const pay = async (line: string, bill: string): Promise<void> => {
    await button(page.locator('statement-line', { hasText: line }), 'Buscar lançamento e conciliar').click();
    await search.getByRole('searchbox').fill(bill);
    await search.locator('.row', { hasText: bill }).click();
    await button(search, 'Conciliar').click();
  };
  await pay('ENEL', 'Luz da filial');
  await question.getByLabel('Nada mais será pago').check();
  await button(question, 'Conciliar').click();
  await expect(page.locator('statement-line', { hasText: 'ENEL' })).toContainText(/Luz.*470,10/);
  await pay('SABESP', 'Água da filial');
  await expect(question).toContainText('R$ 12,40 a mais');
  await button(question, 'Conciliar').click();
  await expect(page.locator('statement-line', { hasText: 'SABESP' })).toContainText(/Água.*512,40/);
  const values = bills.map(({ db_id }) => transactionRecords(services).get(AGENCY, db_id)!.value);
  expect(values).toEqual([470.1, 512.4]);
});

test('a payout that the bank returns is credited to the landlord again', async ({ page, product }) => {
  const { services } = product;
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Conta de repasses', start_at: start })).db_id;
  const { db_id, contact_id } = landlordAccounts(services).all(AGENCY)[0]!;
  const before = landlordBalance(services, AGENCY, db_id).balance;
  const contact = { db_id: String(contact_id), type: 'person', name: 'Dona da casa' };
  bookLandlordEntry(services, AGENCY, db_id, { transaction_type: 'onlending', value: 912.34, debit, contact });
  addLines(services, AGENCY, debit, [{ key: '1', day: agencyDay(), value: 912.34, description: 'TED DEVOLVIDA' }]);
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Conta de repasses' }), 'Conciliação').click();
  const line = page.locator('statement-line', { hasText: 'DEVOLVIDA' });
  await button(line, 'Buscar lançamento e conciliar').click();
  await button(page.locator('returned-money li', { hasText: 'Dona da casa' }), 'Creditar ao proprietário').click();
  await button(page.getByRole('alertdialog'), 'Confirmar').click();
  await expect(line).toContainText('Devolvido: ');
  await expect(button(line, 'Desfazer a conciliação')).toBeVisible();
  expect(landlordBalance(services, AGENCY, db_id).balance).toBe(before);
  await button(line, 'Desfazer a conciliação').click();
  await button(line, 'Buscar lançamento e conciliar').click();
  const search = page.locator('conciliation-transaction-search');
  await search.getByRole('searchbox').fill('Devolvido');
  await expect(search.locator('transaction-item-mobile')).toHaveCount(1);
  await expect(search.locator('returned-money li')).toHaveCount(0);
});
