/*
 * Works with the accounts of landlords in the browser. One test starts at a contact, books a
 * debit, pays out what is left and follows the payout into the statement and the cash book. The
 * other starts at the list of accounts and edits, deletes and filters entries. The first derives
 * its amounts from the balance read at the start; the second keeps the balance text and expects it
 * unchanged after a deletion and under a filter.
 */
import { addButton } from '#e2e/add-button';
import { toCents } from '#core/money/money';
import { balanceOf, contactNamed, fromMenu } from '#e2e/invoices/steps';
import { expect, signIn, test } from '#e2e/product';
import { changeLandlordEntry } from '#local/financial/landlords/landlord-book';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { AGENCY, button, openAt, stored } from './steps.ts';

test("from a contact's finances a debit is booked, the balance paid out once, and the statement tells both", async ({
  page,
  product,
}) => {
  await openAt(page, product, `contacts/person-${contactNamed(product, 'Helena Prado').code}`, 'ana');
  await page.getByRole('tab', { name: 'Financeiro' }).click();
  await button(page, 'Ver detalhes').click();
  // Here form is the landlord's own entry form, not the transaction form that the helper of that
  // name in steps.ts finds.
  const [account, form] = [page.locator('landlord-account-details'), page.locator('landlord-transaction-form')];
  const before = balanceOf(product, 'Helena Prado');
  await addButton(account).click();
  await page.getByRole('menuitem', { name: 'Débito' }).click();
  await page.locator('#inputValueFinancial').fill('120,55');
  await button(form, 'Salvar').click();
  await expect(form).toContainText('Informe a descrição.');
  // The markup has to survive as plain text: the statement is searched for the literal tags
  // further down.
  await form.getByLabel('Descrição').fill('Vidro <b>Zeta</b>');
  // The first Salvar was refused for want of a description. This double click must book one debit;
  // two would take off 241.10 instead of 120.55.
  await button(form, 'Salvar').dblclick();
  await expect(account.getByRole('row').filter({ hasText: 'Zeta' })).toHaveCount(1);
  // Subtracting decimals can leave a tiny binary remainder, so the result is brought to cents
  // before the exact comparison with toBe.
  const left = toCents(before - 120.55);
  expect(balanceOf(product, 'Helena Prado')).toBe(left);

  await button(account.locator('landlord-account-details-header'), 'Ações').click();
  // Two clicks must still open one form, since the locators below fail when they match more than
  // one field.
  await page.getByRole('menuitem', { name: 'Repassar' }).dblclick();
  // The lease's account is preset, and the user may choose another.
  await expect(form.getByLabel('Pix ou conta bancária')).toHaveValue(/CPF ou CNPJ: /);
  await form.getByLabel('Pix ou conta bancária').click();
  const choice = page.locator('onlending-account-select');
  await choice.getByText('0367').click();
  await button(choice, 'Salvar').click();
  await expect(form.getByLabel('Pix ou conta bancária')).toHaveValue(/0367/);
  await form.getByLabel('Observação').fill('Repasse Zeta');
  await button(form, 'Salvar').dblclick();
  await expect(account.locator('.sum')).toHaveText(/\s0,00/);
  // A single record with the whole remaining balance shows that the double click on Salvar paid
  // out once.
  expect(stored(product, 'Repasse Zeta')).toMatchObject([
    { value: left, paid: true, subcategory: 'Repasse ao proprietário' },
  ]);
  await button(account, 'Extrato de repasse').click();
  // The class [^] matches line breaks too, so the debit and the payout can be in different rows,
  // but the debit has to come first.
  await expect(page.locator('onlending-container .statement')).toContainText(/Vidro <b>Zeta<\/b>[^]*Repasse Zeta/);
  await page.keyboard.press('Escape');

  await account.getByRole('row').filter({ hasText: 'Repasse Zeta' }).getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Ver no financeiro' }).click();
  // The note typed as Observação has become the description of the transaction in the cash book.
  await expect(page.locator('transaction-form').getByLabel('Descrição')).toHaveValue('Repasse Zeta');
});

test("a colleague's change stays, and neither a filter nor a deleted predicted entry changes the balance", async ({
  page,
  product,
}) => {
  await signIn(page, product, 'ana');
  await fromMenu(page, 'Contas de proprietários');
  await button(page.locator('list-head'), 'Contas de proprietários').click();
  await page.getByRole('option', { name: 'Com saldo a repassar' }).click();
  // With this filter on, an amount without the positive class may not be left in the list.
  await expect(page.locator('landlord-account-list-item money-amount:not(.positive)')).toHaveCount(0);
  await button(page.locator('list-head'), 'Buscar').click();
  await page.getByRole('searchbox').fill('Helena Prado');
  await page.locator('contact-search-bar').getByRole('row').filter({ hasText: 'Helena Prado' }).click();
  await page.getByRole('searchbox').press('Escape');
  await expect(page.locator('result-strip')).toContainText('Helena Prado');
  await expect(page.getByRole('row').locator('landlord-account-list-item')).toHaveCount(1);
  await page.getByRole('row').click();
  const account = page.locator('landlord-account-details');
  // A locator is looked up anew at each use, so it can be made before the Previstos tab shows the
  // row.
  const predicted = account.getByRole('row').filter({ hasText: 'ar-condicionado' });
  await page.getByRole('tab', { name: 'Previstos' }).click();
  const [entry] = landlordEntries(product.services)
    .all(AGENCY, {})
    .filter(({ description }) => description.includes('ar-condicionado'));
  await predicted.getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Editar' }).click();
  const form = page.locator('landlord-transaction-form');
  const category = form.getByRole('textbox', { name: 'Categoria' });
  // Moves the focus out of the description before it reads the category, then compares it with the
  // one expected for that text.
  const describe = async (description: string, expected: string): Promise<void> => {
    await form.getByLabel('Descrição').fill(description);
    await category.focus();
    await expect(category).toHaveValue(expected);
  };
  const before = await category.inputValue();
  // As long as the user hasn't chosen a category it follows the description, and the original text
  // brings the original category back.
  await describe('Taxa de administração', 'Taxa de administração');
  await describe('Revisão anual do ar-condicionado', before);
  await describe('Taxa de administração', 'Taxa de administração');
  // A category that the user chooses stays with its description.
  await category.click();
  await page.getByRole('option', { name: 'Vistoria' }).click();
  await describe('Revisão anual do ar-condicionado', 'Vistoria');
  // This text set the category before, but must now leave the user's choice alone.
  await describe('Taxa de administração', 'Vistoria');
  await describe('Revisão anual do ar-condicionado', 'Vistoria');
  // Changes the value behind the open form, which was filled before. The save below must not write
  // the former value back, so 333,33 has to be in the row afterwards.
  changeLandlordEntry(product.services, AGENCY, entry!.db_id, { value: 333.33 });
  const date = form.getByRole('textbox', { name: 'Pagamento' });
  const known = await date.inputValue();
  // A day without a year is not accepted: the save stops and the focus goes to the field. The
  // known date is then put back.
  await date.fill('15/12');
  await button(form, 'Salvar').click();
  await expect(date).toBeFocused();
  await date.fill(known);
  await button(form, 'Salvar').click();
  await expect(predicted).toContainText(/anual[^]*333,33/);

  // Read while the predicted entry still exists. It doesn't count towards the balance, so the same
  // text must be there after the deletion.
  const balance = await account.locator('.sum').innerText();
  await predicted.getByRole('button').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await button(page.getByRole('alertdialog'), 'Excluir').click();
  await expect(predicted).toHaveCount(0);
  await expect(account.locator('.sum')).toHaveText(balance);

  const filter = page.locator('landlord-transaction-filter');
  await button(account, 'Filtrar').click();
  await filter.getByRole('textbox', { name: 'Início' }).fill('05/03/2020');
  await button(filter, 'Aplicar').click();
  await expect(account).toContainText('Nenhum lançamento aqui.');
  await expect(account.locator('.sum')).toHaveText(balance);
  await button(account, 'Filtrar').click();
  // The test filled in the start alone, and the end now has the same day, so the filter covers one
  // day.
  await expect(filter.getByRole('textbox', { name: 'Fim' })).toHaveValue('05/03/2020');
  // Emptying the start is enough to remove the whole filter, although the end was filled too.
  await filter.getByRole('textbox', { name: 'Início' }).fill('');
  await button(filter, 'Aplicar').click();
  await expect(account.locator('result-strip')).toHaveCount(0);

  await button(page.locator('list-head'), 'Buscar').click();
  await page.getByRole('searchbox').fill('Ipê Amarelo');
  await page.locator('contact-search-bar').getByRole('row').filter({ hasText: 'Ipê Amarelo' }).click();
  await page.getByRole('row').filter({ hasText: 'Ipê Amarelo' }).click();
  // The details were open on another landlord until now. Waiting for the new heading keeps the
  // Ações menu from being opened on the former account.
  await expect(account.getByRole('heading', { name: 'Ipê Amarelo' })).toBeVisible();
  await button(account.locator('landlord-account-details-header'), 'Ações').click();
  await page.getByRole('menuitem', { name: 'Ir para o contato' }).click();
  await expect(page.locator('contact-pane').getByRole('heading', { name: 'Ipê Amarelo' })).toBeVisible();
});
