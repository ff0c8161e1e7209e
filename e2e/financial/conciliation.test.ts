/*
 * Matches bank statement lines with transactions in the browser. Each test saves an account named
 * Obras and opens Conciliação from that account's card. The lines come either from a generated OFX
 * file that is uploaded on the page or from addLines, which writes them before the page is opened.
 * Amounts are chosen so that a line fits one transaction, several together or none, and the checks
 * then look at the line, the balances or the stored record.
 */
import type { Locator } from '@playwright/test';
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import { expect, test } from '#e2e/product';
import { newAccount, saveAccount } from '#local/financial/account-records';
import { bookTransaction } from '#local/financial/cash-book';
import { writeOfx } from '#local/financial/demo/sample-statement';
import { addLines } from '#local/financial/conciliation/statement-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { agencyDay } from '#local/settings/agency-day';
import { AGENCY, button, form, openAt, save, stored } from './steps.ts';

/**
 * The first day of the month two months back: on 15 May this is 1 March. Accounts that start here
 * are older than the lines dated this month.
 */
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
  // The 80 equals Areia, the 50 needs Cimento and Tijolos together (30 + 20), and the 7.50 has no
  // transaction yet.
  const lines = [
    { day, value: -80, description: 'PIX AREAL' },
    { day, value: -50, description: 'BOLETO DEPOSITO' },
    { day, value: -7.5, description: 'TARIFA P&D' },
  ];
  await openAt(page, product, 'financial/accounts');
  const card = page.getByRole('group', { name: 'Obras' });
  await button(card, 'Conciliação').click();
  await expect(page.getByText('Selecione um arquivo OFX')).toBeVisible();
  // 1,000 - 80 - 50 - 7.50 = 862.50, the closing balance that the book reaches once all three
  // lines are dealt with.
  const buffer = writeOfx(lines, { day, value: 862.5 });
  await page.locator('#inputFile').setInputFiles({ name: 'extrato.ofx', mimeType: 'application/x-ofx', buffer });

  const line = (text: string): ReturnType<typeof button> => page.locator('statement-line', { hasText: text });
  // Areia has the same day and amount, and the line arrives already linked to it. The test waits
  // until nothing in the line is busy before it undoes that link.
  await button(line('AREAL'), 'Desfazer a conciliação').waitFor();
  await expect(line('AREAL').locator('[aria-busy=true]')).toHaveCount(0);
  await button(line('AREAL'), 'Desfazer a conciliação').dblclick();
  await expect.poll(() => stored(product, 'Areia')[0]!.paid).toBe(false);
  await expect(line('AREAL').locator('[aria-busy=true]')).toHaveCount(0);
  await button(line('AREAL'), 'Conciliar: Areia').click();

  const search = page.locator('conciliation-transaction-search');
  await button(line('BOLETO'), 'Buscar lançamento e conciliar').click();
  // A new search replaces the former text, yet the row chosen before stays chosen: both names are
  // on the line after Conciliar.
  for (const name of ['Cimento', 'Tijolos']) {
    await search.getByRole('searchbox').fill(name);
    await search.locator('.row', { hasText: name }).click();
  }
  await button(search, 'Conciliar').click();
  await expect(line('BOLETO')).toContainText(/Cimento.*Tijolos/);
  // The book is at 1,000 - 80 - 50 = 870 and the bank at 862.50, so the fee that isn't booked yet
  // makes the difference of 7.50.
  await expect(page.locator('statement-line balance-comparison')).toContainText(/Diferença de R\$\s7,50/);

  await button(line('TARIFA P&D'), 'Buscar lançamento e conciliar').click();
  await button(search, 'Novo lançamento').click();
  await page.getByRole('menuitem', { name: 'Despesa' }).click();
  // The description is preset from the line, and its ampersand has come through the OFX file
  // unchanged.
  await expect(form(page).getByLabel('Descrição')).toHaveValue('TARIFA P&D');
  await save(page);
  // With the fee booked the book is at 862.50 too, and the sign that the balances agree shows in
  // two places.
  await expect(page.getByRole('img', { name: 'Os saldos conferem' })).toHaveCount(2);
  await button(page.locator('conciliation-page'), 'Fechar').click();
  await expect(card).toContainText('862,50');
});

test('a long month keeps its place after a link', async ({ page, product }) => {
  const { services } = product;
  const day = firstOfMonth(agencyDay());
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Obras', start_at: start })).db_id;
  // Values run from -1 to -120, so LINHA 40. has -41, the amount of both bills below. The dot
  // after the number keeps LINHA 1. from also matching LINHA 10.
  const lines = Array.from({ length: 120 }, (_, i) => ({
    key: String(i),
    day,
    value: -1 - i,
    description: `LINHA ${i}.`,
  }));
  addLines(services, AGENCY, debit, lines);
  // Two bills of the same amount give the line two candidates, so the user has to choose one.
  for (const description of ['Areia', 'Brita'])
    bookTransaction(services, AGENCY, { transaction_type: 'expense', description, value: 41, due_date: day, debit });
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const wanted = page.locator('statement-line', { hasText: 'LINHA 40.' });
  // The line may not be in the document until the list is scrolled near it, so the list moves down
  // 600 pixels per try. The short timeout and the zero interval keep the tries quick.
  await expect(async () => {
    await page.locator('conciliation-page .scroller').evaluate((list) => (list.scrollTop += 600));
    await expect(wanted).toBeAttached({ timeout: 50 });
  }).toPass({ intervals: [0] });
  const link = button(wanted, 'Conciliar: Brita');
  await link.scrollIntoViewIfNeeded();
  // Lines that are still loading could change their height and shift the list, so the position is
  // measured after the last one is done.
  await expect(page.locator('statement-line .loading')).toHaveCount(0);
  const before = (await wanted.boundingBox())!.y;
  await link.click();
  await expect(page.getByText('Saldo atualizado')).toBeVisible();
  // With 0 digits toBeCloseTo accepts a shift of less than half a pixel.
  expect((await wanted.boundingBox())!.y).toBeCloseTo(before, 0);
});

test("another account's statement is undone whole, and the right one is imported", async ({ page, product }) => {
  const day = firstOfMonth(agencyDay());
  saveAccount(product.services, AGENCY, newAccount({ name: 'Obras', initial_value: 100 }));
  // The two files differ in the description alone. The second import thus also shows that the
  // undone one doesn't stand in the way of a line with the same day and amount.
  const file = (description: string): Parameters<Locator['setInputFiles']>[0] => {
    const buffer = writeOfx([{ day, value: -7, description }], { day, value: 5000 });
    return { name: 'extrato.ofx', mimeType: 'application/x-ofx', buffer };
  };
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const chooser = page.locator('#inputFile');
  await chooser.setInputFiles(file('OUTRA CONTA'));
  await expect(page.locator('statement-line')).toContainText('OUTRA CONTA');
  await button(page, 'Desfazer a última importação').click();
  await button(page, 'Desfazer').click();
  await expect(page.getByText('Selecione um arquivo OFX')).toBeVisible();
  await chooser.setInputFiles(file('CONTA CERTA'));
  await expect(page.locator('statement-line')).toContainText('CONTA CERTA');
});

test("a bill is linked to a smaller payment, and a customer's Pix pays an open invoice", async ({ page, product }) => {
  const { services } = product;
  const day = agencyDay();
  const debit = saveAccount(services, AGENCY, newAccount({ name: 'Obras', start_at: start })).db_id;
  bookTransaction(services, AGENCY, { transaction_type: 'expense', value: 500, description: 'Reforma', debit });
  // Takes the earliest pending invoice that is due today or later. Its value goes into the second
  // line, so that the payment covers it exactly.
  const invoice = invoiceRecords(services).all(AGENCY, { status: 'pending', due: { from: day } }, ['due'])[0]!;
  addLines(services, AGENCY, debit, [
    { key: '1', day, value: -300, description: 'PIX PRIMEIRO' },
    { key: '2', day, value: invoice.original_value, description: 'PIX RECEBIDO' },
  ]);
  await openAt(page, product, 'financial/accounts');
  await button(page.getByRole('group', { name: 'Obras' }), 'Conciliação').click();
  const line = (text: string): Locator => page.locator('statement-line', { hasText: text });
  const search = page.locator('conciliation-transaction-search');
  await button(line('PRIMEIRO'), 'Buscar lançamento e conciliar').click();
  await search.getByRole('searchbox').fill('Reforma');
  await search.locator('.row', { hasText: 'Reforma' }).click();
  // 500 for the bill - 300 on the line = 200. The difference is shown but doesn't prevent the
  // link.
  await expect(search).toContainText(/Diferença de R\$\s200,00/);
  await button(search, 'Conciliar').click();
  // The bill takes the amount that was paid.
  await expect(line('PRIMEIRO')).toContainText(/Reforma.*-300,00/);

  await button(line('RECEBIDO'), 'Buscar lançamento e conciliar').click();
  const bill = search.locator('payable-invoices li', { hasText: `Fatura ${invoice.code} ` });
  await button(bill, 'Dar baixa').click();
  await button(page.locator('invoice-pay-off'), 'Confirmar').click();
  // Paying off the invoice from the search also links the line, which now offers to undo it.
  await expect(button(line('RECEBIDO'), 'Desfazer a conciliação')).toBeVisible();
  // The test chooses no payment method anywhere, and the invoice still ends up with Pix.
  expect(invoiceRecords(services).get(AGENCY, invoice.db_id)).toMatchObject({ status: 'paid', payment_method: 'Pix' });
});
