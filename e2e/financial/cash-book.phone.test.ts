/*
 * Takes one expense through the transaction form with taps on a phone: a rejected save, a search,
 * a copy and a deletion, with the stored records read to confirm the outcome.
 */
import { expect, test } from '#e2e/product';
import { begin, button, form, openAt, row, save, stored } from './steps.ts';

test('on a phone an expense outlives a failed save, is found, duplicated and deleted', async ({ page, product }) => {
  await openAt(page, product, 'financial/transactions');
  await begin(page, 'Despesa', '35,9', 'Chaveiro Zeta');
  await form(page).getByLabel('Fornecedor').fill('Zé das Chaves');
  await form(page).getByRole('switch', { name: 'Pago' }).check();
  // The 503 answers a single request, so the tap on Salvar fails while the save after it goes
  // through with the values still in the form.
  await page.route('**/financial/transactions', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await button(form(page), 'Salvar').tap();
  await expect(form(page)).toContainText('O lançamento não foi salvo');
  await save(page);
  expect(stored(product, 'Zeta')).toMatchObject([{ value: 35.9, paid: true, contact: { name: 'Zé das Chaves' } }]);

  await button(page, 'Buscar').tap();
  await page.getByRole('searchbox').fill('zeta');
  await expect(page.locator('transaction-period')).toContainText('Todas as datas');
  await row(page, 'Zeta').tap();
  await button(form(page), 'Duplicar').tap();
  await save(page);
  await expect(row(page, 'Zeta')).toHaveCount(2);
  // The copy is unpaid, so the text Pago singles out the first transaction, and the one that
  // remains has paid false.
  await row(page, 'Pago').tap();
  await button(form(page), 'Excluir').tap();
  await button(page.getByRole('alertdialog'), 'Excluir').tap();
  await expect(row(page, 'Zeta')).toHaveCount(1);
  expect(stored(product, 'Zeta')).toMatchObject([{ paid: false }]);
});
