/*
 * Changes running leases in the wizard and checks what the new terms do to rent and invoices. Each
 * test first picks a lease from the store, edits it on the page through the shared steps, saves,
 * and then reads the stored lease or invoices again. The store is read only after the wizard has
 * gone, since its disappearance shows that the save is done.
 */
import { addDays, addMonths, daysBetween } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { expect, test } from '#e2e/product';
import { invoiceRecords, STANDING } from '#local/invoices/invoice-records';
import { nextInvoiceOf } from '#local/leases/billing/next-invoice';
import { leaseRecords } from '#local/leases/lease-records';
import { agencyDay } from '#local/settings/agency-day';
import { AGENCY, button, choose, field, leases, next, openWizard, save, typed, wizard } from './wizard-steps.ts';

const today = agencyDay();

test('a new year of the index begins with a rent that is agreed', async ({ page, product }) => {
  const { db_id, code } = leases(product).find((one) => one.status === 'active' && one.value === 4200)!;
  // The year of the index ends one month from now: the last readjustment was 11 months ago, in a
  // term that began 23 months ago.
  const begun = { start_at: addMonths(today, -23), last_annual_readjustment_at: addMonths(today, -11) };
  const { next_invoice_start_at: next } = leaseRecords(product.services).update(AGENCY, db_id, begun)!;
  await openWizard(page, product, code);
  await field(page, 'Valor do aluguel').fill('4500');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  const lease = leaseRecords(product.services).get(AGENCY, db_id)!;
  // The agreed rent opens a new year that counts from the next invoice, not from today, so no
  // index is applied on top of 4500.
  expect(lease).toMatchObject({ value: 4500, last_annual_readjustment_at: next });
  expect(nextInvoiceOf(product.services, AGENCY, lease)!.rent).toBe(4500);
});

test('guests of a paid stay come earlier, stay longer, and pay for the added nights', async ({ page, product }) => {
  const stay = leases(product).find((one) => one.lease_type === 'vacation_rental' && one.status === 'active')!;
  const [start, end] = [stay.start_at, stay.end_at].map((moment) => moment.slice(0, 10)) as [string, string];
  await openWizard(page, product, stay.code);
  await field(page, 'Início *').fill(typed(addDays(start, -1)));
  await expect(field(page, 'Duração')).toHaveValue(String(stay.duration + 1));
  await expect(field(page, 'Fim *')).toHaveValue(typed(end));
  await field(page, 'Fim *').fill(typed(addDays(end, 1)));
  await expect(wizard(page)).toContainText(/Valor total: R\$\s[\d.,]+ → R\$\s[\d.,]+/);
  await save(page);
  await button(page.getByRole('alertdialog'), 'Gerar agora').click();
  await expect(wizard(page)).toHaveCount(0);
  const last = invoiceRecords(product.services).all(AGENCY, { lease: stay.db_id }).at(-1);
  // One night before and one after make two added nights; the nights already paid are not charged
  // again.
  expect(last).toMatchObject({ original_value: 2 * stay.daily_value, status: 'pending' });
});

test('guests who leave early pay for their nights, and a fee for canceling', async ({ page, product }) => {
  // A timestamp sorts after the bare day it begins with, so a stay that starts today does not fit
  // and at least one night has been spent.
  const stay = leases(product).find(
    (one) => one.lease_type === 'vacation_rental' && one.status === 'active' && one.start_at < today,
  )!;
  await openWizard(page, product, stay.code);
  await choose(page, 'Situação', 'Cancelado');
  // Move the end of the stay to now.
  await button(page.getByRole('alertdialog'), 'Sim').click();
  await next(page);
  await button(page.locator('lease-item-list'), /Adicionar item/).click();
  const item = page.locator('invoice-item').last();
  await item.getByLabel('Descrição').first().fill('Taxa de cancelamento');
  await item.getByLabel('Valor').first().fill('300');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  const invoices = invoiceRecords(product.services).all(AGENCY, { lease: stay.db_id, status: STANDING });
  // Three nights spent at 200, for instance, must leave 3 * 200 + 300 = 900 over all standing
  // invoices together.
  const nights = daysBetween(stay.start_at.slice(0, 10), today);
  expect(sumMoney(invoices.map(({ original_value }) => original_value))).toBe(nights * stay.daily_value + 300);
});
