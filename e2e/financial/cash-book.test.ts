/*
 * Runs the cash book in a browser against a product whose services the tests can also reach
 * directly. Data is entered through the pages or booked beforehand with bookTransaction; the test
 * then acts as a user would and compares the page with what the records hold. Descriptions carry
 * rare words such as Zeta or Andaime, because rows and stored records are both found by that text.
 * Steps within a test build on each other, so a balance, a selection or an open form left by one
 * step is the starting point of the next.
 */
import { addButton } from '#e2e/add-button';
import { addMonths, firstOfMonth } from '#core/dates/day';
import type { UserRules } from '#core/user/user-rules';
import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { financialAccounts } from '#local/financial/account-records';
import { attachmentsOf } from '#local/financial/attachments';
import { bookTransaction } from '#local/financial/cash-book';
import { transactionRecords } from '#local/financial/transaction-records';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { AGENCY, begin, button, form, openAt, pick, row, save, stored } from './steps.ts';

test('a new account gets an income, an expense in installments and a transfer, and the balances follow', async ({
  page,
  product,
}) => {
  await signIn(page, product, 'rafael');
  await page.locator('#menu-contracts_management_title').hover();
  await page.getByText('Contas e bancos').last().click();
  await addButton(page).click();
  await page.getByLabel('Nome da conta').fill('Obras');
  await page.getByRole('textbox', { name: 'Saldo inicial', exact: true }).fill('1000');
  await page.getByRole('textbox', { name: 'Banco' }).click();
  await page.getByRole('searchbox').fill('237');
  await page.getByRole('option', { name: 'Bradesco' }).click();
  await button(page, 'Selecionar').click();
  await button(page, 'Salvar').click();
  const card = page.getByRole('group', { name: 'Obras' });
  await expect(card).toContainText(/Bradesco.*1\.000,00/);
  await button(card, 'Lançamentos').click();

  await begin(page, 'Receita', '500,5', 'Vistoria Zeta');
  await pick(page, 'Categoria', 'Vistoria');
  await form(page).getByRole('switch', { name: 'Recebido' }).check();
  // The double click must book one income: the expected array has one element, and a second record
  // would make the comparison fail.
  await button(form(page), 'Salvar').dblclick();
  await expect(row(page, 'Vistoria Zeta')).toContainText('Recebido');
  expect(stored(product, 'Zeta')).toMatchObject([{ value: 500.5, subcategory: 'Vistoria' }]);

  await begin(page, 'Despesa', '100', 'Andaime');
  await form(page).getByText('Parcelada').click();
  await form(page).getByLabel('Parcelas').fill('3');
  await form(page).getByRole('switch', { name: 'Pago' }).check();
  // A payment day in the far future is refused and the form stays open. With Pago switched off the
  // same form can be saved.
  await form(page).getByLabel('Data do pagamento').fill('01/01/2100');
  await button(form(page), 'Salvar').click();
  await expect(form(page)).toContainText('Escolha um dia até hoje');
  await form(page).getByRole('switch', { name: 'Pago' }).uncheck();
  await save(page);
  // Three installments become three records, and stored returns them by due_date, so their
  // repeat_index reads 1, 2, 3.
  expect(stored(product, 'Andaime').map((one) => one.repeat_index)).toEqual([1, 2, 3]);

  await begin(page, 'Transferência', '200', 'Sobra');
  await pick(page, 'Conta de destino', 'Obras');
  // The form was opened from the Obras account, which is already the source, so choosing it as the
  // destination too is refused.
  await button(form(page), 'Salvar').click();
  await expect(form(page)).toContainText('Escolha duas contas diferentes');
  await pick(page, 'Conta de destino', 'Caixa do escritório');
  await save(page);
  const balance = page.locator('cash-book-sums .cash_book_balance');
  // 1,000 at the start + 500.50 received - 200 transferred = 1,300.50. Previsto also takes off the
  // one unpaid installment of 100 in the shown period, which gives 1,200.50.
  await expect(balance).toContainText(/1\.300,50\s*Previsto R\$\s1\.200,50/);

  // The double click must count as one payment: 1,300.50 - 100 = 1,200.50. If the second click
  // took the payment back, the balance would be 1,300.50 again.
  await row(page, 'Andaime').locator('transaction-status-bubble').dblclick();
  await expect(balance).toContainText(/1\.200,50\s*Previsto/);
  await row(page, 'Andaime').getByText('Andaime').click();
  await page.locator('#inputValueFinancial').fill('110');
  await button(form(page), 'Salvar').click();
  // The new value goes to the installment that is open and to those after it. As this is the
  // first, all three become 110, and the paid one lowers the balance by 10 more, to 1,190.50.
  await page.getByLabel('Este e os próximos').check();
  await button(page, 'Atualizar').click();
  await expect(balance).toContainText('1.190,50');
  expect(stored(product, 'Andaime').map((one) => one.value)).toEqual([110, 110, 110]);

  await button(page, 'Voltar').first().click();
  await expect(card).toContainText('1.190,50');
  await button(card, 'Ações: Obras').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await button(page, 'Excluir').click();
  // Confirming is not enough: the account has transactions by now, and the page answers that it
  // can't be deleted.
  await expect(page.getByText('não pode ser excluída')).toBeVisible();
});

test('a payment that goes to somebody else forgets the former key, and a save waits for its file', async ({
  page,
  product,
}) => {
  const { services } = product;
  const [first, second] = contactRecords(services).page(AGENCY, { where: { type: 'person' }, limit: 2 }).rows;
  const pix = [{ pix_key: 'nova@exemplo.com.br', pix_key_type: 'email' as const, default: true }];
  // The second contact gets a key that differs from the one on the transaction, so the test can
  // tell whose key the form holds after the contact is changed.
  contactRecords(services).update(AGENCY, second!.db_id, { pix });
  const { db_id } = bookTransaction(services, AGENCY, {
    transaction_type: 'expense',
    value: 90,
    description: 'Pintura Zeta',
    contact: { db_id: String(first!.db_id), type: 'person', name: first!.name },
    payment_method: 'Pix',
    pix_key: 'antiga@exemplo.com.br',
    pix_key_type: 'email',
  });
  await openAt(page, product, `financial/transactions/${db_id}`, 'ana');
  const key = form(page).getByRole('textbox', { name: 'Chave Pix de destino' });
  await expect(key).toHaveValue(/antiga@/);
  await button(form(page), `Remover ${first!.name}`).click();
  await form(page).getByLabel('Fornecedor').fill(second!.name);
  await page.getByRole('option', { name: second!.name }).first().click();
  await expect(form(page).getByText('Clique para adicionar')).toBeVisible();
  // The former key must not stay with the new contact. The field reads Nenhuma even though that
  // contact has a default key, and the user picks the key by hand.
  await expect(key).toHaveValue('Nenhuma');
  await key.click();
  await page.getByText('nova@exemplo.com.br').click();
  await page.getByRole('dialog').last().locator('.button.main').click();
  await save(page);
  expect(stored(product, 'Zeta')).toMatchObject([{ pix_key: 'nova@exemplo.com.br', contact: { name: second!.name } }]);

  const upload = Promise.withResolvers<void>();
  // Holds the upload back until the promise is resolved, which leaves time to see the form waiting
  // for its file.
  await page.route('**/attachments', (route) => upload.promise.then(() => route.continue()));
  await begin(page, 'Despesa', '10', 'Recibo Ypsilon');
  await form(page)
    .locator('[type=file]')
    .setInputFiles({ name: 'recibo.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') });
  await button(form(page), 'Salvar').click();
  // The save is under way but not finished: the button stays busy, and the form closes after
  // upload.resolve() lets the request go on.
  await expect(button(form(page), 'Salvar')).toHaveAttribute('aria-busy', 'true');
  upload.resolve();
  await expect(form(page)).toHaveCount(0);
  const id = stored(product, 'Ypsilon')[0]!.db_id;
  // attachmentsOf takes a list of ids and returns a lookup by id, which is why the id is passed
  // twice.
  expect(attachmentsOf(services, AGENCY, 'transaction', [id])(id)).toMatchObject([{ name: 'recibo.pdf' }]);
});

test('of several transactions, one of a closed account stays open, is named, and is paid from another account', async ({
  page,
  product,
}) => {
  const { services } = product;
  const accounts = financialAccounts(services);
  // Names are given in lower case here, while the page shows them with capitals. A name that
  // matches no account throws at once, because the exclamation mark checks nothing at run time.
  const keyOf = (name: string): number => accounts.all(AGENCY, { name })[0]!.db_id;
  const [closed, open] = [keyOf('itaú – movimento'), keyOf('caixa do escritório')];
  const expense = { transaction_type: 'expense' as const, value: 30 };
  bookTransaction(services, AGENCY, { ...expense, description: 'Zeta 30', debit: closed });
  bookTransaction(services, AGENCY, { ...expense, description: 'Zeta 40', debit: open });
  // Closed after the booking, so that Zeta 30 is an unpaid expense whose account has since become
  // inactive.
  accounts.update(AGENCY, closed, { active: false });
  await openAt(page, product, 'financial/transactions');
  // Early in a month, today's transactions are at the end of a long list.
  await page.getByRole('searchbox').fill('Zeta');
  await expect(page.locator('data-table .row')).toHaveCount(2);
  for (const name of ['Zeta 30', 'Zeta 40']) await row(page, name).getByRole('checkbox').click();
  const selection = page.getByRole('toolbar', { name: 'Linhas selecionadas' });
  await selection.getByRole('button', { name: /Ações/ }).click();
  await page.getByRole('menuitem', { name: 'Marcar como pago' }).click();
  // One failure must not hold up the other transaction: the dialog counts one as unchanged and
  // names it with the reason. The s flag lets the dots run across line breaks.
  await expect(page.locator('bulk-failures')).toContainText(/Não alterados: 1.*Zeta 30.*está inativa/s);
  await button(page, 'OK').click();
  await expect(row(page, 'Zeta 40')).toContainText('Pago');
  // The row that failed keeps its selection after the dialog is closed, so the user can still see
  // which one is left to deal with.
  await expect(row(page, 'Zeta 30').getByRole('checkbox')).toBeChecked();

  await button(page, 'Ações: Zeta 30').click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  await pick(page, 'Conta', 'Caixa do escritório');
  await save(page);
  // Until the list is read again, the row has the closed account.
  await expect(row(page, 'Zeta 30')).toContainText('Caixa do escritório');
  await row(page, 'Zeta 30').locator('transaction-status-bubble').click();
  await expect(row(page, 'Zeta 30')).toContainText(/Caixa do escritório.*Pago/s);
  // Both pairs are the same, so the order in which the two records come back doesn't matter.
  expect(stored(product, 'Zeta').map(({ debit, paid }) => [debit, paid])).toEqual([
    [open, true],
    [open, true],
  ]);
});

test("a new subcategory takes over another's transactions, and the cash book finds them there", async ({
  page,
  product,
}) => {
  const count = (subcategory: string): number => transactionRecords(product.services).count(AGENCY, { subcategory });
  await openAt(page, product, 'settings/financial-categories', 'ana');
  await button(page, 'Adicionar subcategoria: Escritório').click();
  await page.getByLabel('Nome').fill('Limpeza');
  // Limpeza exists already, so the name is refused and stays in the field, where it can be
  // corrected and sent again.
  await page.keyboard.press('Enter');
  await expect(page.getByText('Já existe uma subcategoria').first()).toBeVisible();
  await expect(page.getByLabel('Nome')).toHaveValue('Limpeza');
  await page.getByLabel('Nome').fill('Conservação');
  await page.keyboard.press('Enter');
  await expect(button(page, 'Ações: Conservação')).toBeVisible();

  // Counted before the move, so the test needs no fixed number. Conservação is new and starts
  // empty, and must end up with exactly this many.
  const before = count('Limpeza');
  await button(page, 'Ações: Limpeza').click();
  await page.getByRole('menuitem', { name: 'Mover lançamentos' }).click();
  await page.getByRole('searchbox').fill('conserv');
  await page.keyboard.press('Enter');
  await button(page, 'Mover').click();
  // The counts below come straight from the records and are read once, so the test first waits for
  // the dialog to close.
  await expect(page.locator('move-transactions')).toHaveCount(0);
  expect([count('Limpeza'), count('Conservação')]).toEqual([0, before]);

  await page.goto(`${product.address}/#/financial/transactions`);
  await button(page, 'Filtrar').click();
  await page.getByRole('textbox', { name: 'Categoria' }).click();
  await page.getByRole('option', { name: 'Conservação' }).click();
  await button(page, 'OK').click();
  await button(page, 'Aplicar').click();
  // An array makes toHaveText expect exactly one row. Its text still speaks of Limpeza, while its
  // category is now Conservação.
  await expect(page.locator('data-table .row')).toHaveText([/Limpeza do escritório.*Conservação/]);
});

test('a payment is taken back only after a question, and who sees only expenses gets no bank statements', async ({
  page,
  product,
}) => {
  const { services } = product;
  const key = `${AGENCY}:bruno-nakamura`;
  const finances: UserRules['finances'] = { finances: 'read_write', transaction_type: ['expense'] };
  // Replaces just the finances part of the user's rules and keeps the rest. It is done before the
  // sign-in, so the session starts with the right to read and write expenses alone.
  services.documents.set('rules', key, { ...services.documents.get<UserRules>('rules', key), finances });
  const day = firstOfMonth(agencyDay());
  const bill = { value: 9, description: 'Chaveiro Zeta', due_date: day, paid: true };
  bookTransaction(services, AGENCY, { transaction_type: 'expense', ...bill });
  await openAt(page, product, 'financial/transactions', 'bruno');
  await page.getByRole('searchbox').fill('Zeta');
  const status = row(page, 'Zeta').getByRole('button', { name: 'Pago' });
  await status.click();
  await button(page, 'Cancelar').click();
  // Once the button can be used again the cancelled question is over, and the record can be read.
  await expect(status).toBeEnabled();
  // No payment day was given when the bill was booked, and paid_at equals the due date. Cancelling
  // must leave both fields as they were.
  expect(stored(product, 'Zeta')).toMatchObject([{ paid: true, paid_at: day }]);

  const selection = page.getByRole('toolbar', { name: 'Linhas selecionadas' });
  await row(page, 'Zeta').getByRole('checkbox').click();
  await selection.getByRole('button', { name: /Ações/ }).click();
  // The command for several rows asks the same question, and cancelling it must keep the
  // selection.
  await page.getByRole('menuitem', { name: 'Marcar como em aberto' }).click();
  await button(page, 'Cancelar').click();
  await expect(selection).toContainText('1 de 1');

  await status.click();
  await button(page, 'Confirmar').click();
  // The write can finish after the click has returned, so the record is polled instead of read
  // once.
  await expect.poll(() => stored(product, 'Zeta')[0]!.paid).toBe(false);
  // A count of 0 would also pass on a page that is still loading, so this comes last, when the
  // page has long been in use.
  await expect(button(page, 'Conciliação')).toHaveCount(0);
});

test('a transaction that is saved outside the shown period is announced with its day', async ({ page, product }) => {
  const [today, later] = [agencyDay(), addMonths(agencyDay(), 2)];
  const notice = page.getByText(`Agora em ${writtenDay(later)}, fora do período mostrado.`);
  await openAt(page, product, 'financial/transactions');
  await begin(page, 'Despesa', '10', 'Conta Zeta');
  await form(page).getByLabel('Vencimento').fill(writtenDay(later));
  await save(page);
  await expect(notice).toBeVisible();
  // The notice goes away by itself. It has to be gone before the second half, which looks for the
  // same text and could otherwise find this one.
  await expect(notice).toHaveCount(0);

  // The second half covers an existing transaction: due today, opened by its address and then
  // moved to the later day.
  const { db_id } = bookTransaction(product.services, AGENCY, {
    transaction_type: 'expense',
    value: 20,
    description: 'Conta Ypsilon',
    due_date: today,
  });
  await page.goto(`${product.address}/#/financial/transactions/${db_id}`);
  await form(page).getByLabel('Vencimento').fill(writtenDay(later));
  await save(page);
  await expect(notice).toBeVisible();
});
