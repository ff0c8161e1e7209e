/*
 * Pays off one overdue invoice by touch while two answers are made to fail, and reads the
 * landlord's balance from the store to show that the money was booked once. Afterwards it goes
 * from the invoice to the landlord's account and back to the list.
 */
import { addButton } from '#e2e/add-button';
import { button, openAt, row } from '#e2e/financial/steps';
import { expect, test } from '#e2e/product';
import { balanceOf, details, expectStatus } from './steps.ts';

test("on a phone an overdue rent is paid off once though answers are lost, and reaches its landlord's account", async ({
  page,
  product,
}) => {
  await openAt(page, product, 'invoices', 'ana');
  const before = balanceOf(product, 'Marina Bittencourt');
  await page.locator('status-choice button').tap();
  await page.getByRole('option', { name: 'Vencido' }).tap();
  await row(page, 'Luiza Sampaio').tap();
  // The server never sees this request; as the handler works once, the next load of the accounts
  // succeeds.
  await page.route('**/financial/accounts?**', (route) => route.fulfill({ status: 503, json: {} }), { times: 1 });
  await button(details(page), 'Dar baixa').tap();
  // The payment can't be booked before the accounts have loaded.
  const account = page.getByLabel('Conta de destino');
  await expect(page.locator('invoice-pay-off')).toContainText('As contas não foram carregadas.');
  // This press books nothing: it has the accounts loaded again, which fills the account field.
  await button(page, 'Confirmar').tap();
  await expect(account).toHaveValue(/Conta digital/);
  // Unlike the handler above, this one lets the server process the payment and hides only its
  // answer, so the next press repeats a payment that is already booked.
  await page.route('**/pay-off', (route) => route.fetch().then(() => route.fulfill({ status: 503, json: {} })), {
    times: 1,
  });
  await button(page, 'Confirmar').tap();
  await expect(page.locator('invoice-pay-off')).toContainText('A baixa não foi registrada.');
  await button(page, 'Confirmar').tap();
  await expectStatus(page, 'Pago');
  // A second booking would have added 1426 once more.
  expect(balanceOf(product, 'Marina Bittencourt')).toBeCloseTo(before + 1426);

  await details(page).getByRole('button', { name: 'Marina' }).tap();
  const landlord = page.locator('landlord-account-details');
  await expect(addButton(landlord)).toBeInViewport();
  await button(landlord, 'Voltar').tap();
  await expect(page.locator('invoices-page')).toBeVisible();
  // The list still shows only overdue invoices, so the paid one has left it.
  await expect(row(page, 'Luiza Sampaio')).toHaveCount(0);
});
