/*
 * Tests how a lease gets its guarantee and its fire insurance: the quote, the confirmation, the
 * hiring, the cancellation, and what is stored when a step fails. Many tests first complete a
 * tenant with knownLease, then work in the wizard with helpers such as hire and addFireInsurance,
 * and compare the page with the record from stored. A quote may save a new lease, but it must
 * neither charge anything nor change the guarantee of an existing lease.
 */
import type { Locator, Page } from '@playwright/test';
import { addMonths } from '#core/dates/day';
import { openDeal, STUDIO } from '#e2e/deals/deal-page-steps';
import { expect, type Product, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { saveIntegration } from '#local/integrations/entries';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { agencyDay } from '#local/settings/agency-day';
import {
  addProperty,
  addTenant,
  AGENCY,
  button,
  choose,
  contact,
  field,
  leases,
  newest,
  openWizard,
  save,
  typed,
  wizard,
} from './wizard-steps.ts';

const TENANT = 'Caio Ferreira';
const PORTO = 'Seguro-fiança pela Porto Seguro';

const stored = (product: Product, code: string): StoredLease => leaseRecords(product.services).byCode(AGENCY, code)!;
const question = (page: Page): Locator => page.getByRole('alertdialog');
/**
 * Picks the billing items with exactly this description. A hired insurance leaves one item here,
 * whose repetitions are its installments.
 */
const charged = (lease: StoredLease, name: string): unknown[] =>
  lease.items.filter((item) => item.description === name);

/** The lease of a tenant with all data that the insurer needs. */
function knownLease(product: Product): StoredLease {
  const { db_id, values } = contact(product, ({ name }) => name === TENANT);
  const known = { birthday: '1990-05-17', zipcode: '05409-000', city: 'São Paulo' };
  // The contact must be complete before the page loads it. Tests that enter a new lease call this
  // function just for that effect and ignore the lease it returns.
  contactRecords(product.services).update(AGENCY, db_id, { values: { ...values, ...known } });
  return leases(product).find(({ tenants }) => tenants[0]?.id === db_id)!;
}

async function openAtGuarantee(page: Page, product: Product, code: string): Promise<void> {
  await openWizard(page, product, code);
  await wizard(page)
    .locator('lease-value-controls')
    .evaluate((values) => values.scrollIntoView());
}

/**
 * Returns right after the confirmation, because the outcome differs: the insurance may be hired,
 * or more data may be asked for first. Callers have to wait for the result they expect.
 */
async function hire(page: Page, section: Locator): Promise<void> {
  await button(section, /^Contratar/).click();
  await button(question(page), 'Sim').click();
}

async function addFireInsurance(page: Page): Promise<Locator> {
  await button(page.locator('lease-insurance'), /Adicionar/).click();
  await page.locator('insurance-fields').first().getByRole('combobox').first().click();
  await page.getByRole('option', { name: /Migra Seguros/ }).click();
  // Takes the first insurance for the new one, so a test that already has an insurance has to
  // remove it before adding another.
  return page.locator('fire-insurance').first();
}

test('a new lease is saved to get a quote, hires only after a confirmation, and keeps its policy', async ({
  page,
  product,
}) => {
  knownLease(product);
  await openWizard(page, product);
  await addProperty(page);
  await addTenant(page, TENANT);
  await field(page, 'Valor do aluguel').fill('3.000,00');
  await expect(button(await addFireInsurance(page), 'Contratar seguro')).toBeVisible();
  const refusal = { status: 400, json: { message: 'Property not available' } };
  // Only the first attempt to store the new lease is refused; the next one reaches the server.
  await page.route('**/v1/leases', (route) => route.fulfill(refusal), { times: 1 });
  // A quote needs a stored lease, so choosing this guarantee already tries to save, and the
  // refusal shows up as a complaint in the wizard.
  await choose(page, 'Tipo de garantia', PORTO);
  await expect(wizard(page).locator('.complaint').first()).toContainText('O imóvel não está disponível');
  const bond = page.locator('porto-bond');
  await button(bond, 'Calcular seguro').click();
  // nth counts from zero, so this is the second offer. It is the one that appears below as
  // "parcelado" with 12 installments.
  await bond.getByRole('radio').nth(1).check();
  // The lease has a code only now that the quote has stored it. It must have no billing items yet,
  // as asking for a price costs nothing.
  const { code } = newest(product);
  expect(stored(product, code)).toMatchObject({
    status: 'in_progress',
    items: [],
    insurances: [{ insurance_id: null }],
  });

  // The first attempt stops at data that is still missing. Once the mother's name is saved, hiring
  // has to be started and confirmed again.
  await hire(page, bond);
  await expect(question(page)).toContainText('Nome da mãe do inquilino');
  await button(page, 'Sim').click();
  await page.getByLabel('Nome da mãe do inquilino').fill('Marta Ferreira');
  await button(page.locator('guarantee-hiring'), 'Salvar').click();
  await hire(page, bond);
  await expect(bond).toContainText('Número da apólice');
  // With a policy the kind of guarantee is locked, but hiring alone doesn't make the lease active.
  await expect(field(page, 'Tipo de garantia')).toBeDisabled();
  await expect(field(page, 'Situação')).toHaveValue('Em preparação');

  const notActive = page.getByText('Para ativá-lo, salve com a situação "Ativo"');
  // The hint must be absent before the save, or its presence afterwards would prove nothing.
  await expect(notActive).toHaveCount(0);
  await save(page);
  await expect(notActive.first()).toBeVisible();
  await expect(page.locator('lease-details-guarantee')).toContainText('SIMULADO');
  const lease = stored(product, code);
  expect(lease.guarantee.details).toMatchObject({ payment_condition: 'parcelado', recurrent_total: 12 });
  expect(charged(lease, 'Seguro fiança')).toHaveLength(1);
  // The fire insurance was added but never hired, so it is kept without an insurance_id.
  expect(lease.insurances).toMatchObject([{ source: 'migra', insurance_id: null }]);
});

test('a new lease that only asked for a price is billed, with its question about invoices', async ({
  page,
  product,
}) => {
  knownLease(product);
  await openWizard(page, product);
  await addProperty(page);
  await addTenant(page, TENANT);
  await field(page, 'Valor do aluguel').fill('3.000,00');
  await choose(page, 'Tipo de garantia', PORTO);
  await expect(page.locator('porto-bond').getByRole('radio').first()).toBeChecked();
  // Record and form differ here: the quote has stored the lease as in progress, while the form
  // still holds "Ativo", which takes effect with the real save below.
  expect(newest(product).status).toBe('in_progress');
  await expect(field(page, 'Situação')).toHaveValue('Ativo');
  // The first invoice is due by now, on any day of the month.
  const start_at = addMonths(agencyDay(), -1);
  await page.locator('term-fields day-field input').first().fill(typed(start_at));
  await choose(page, 'Tipo de garantia', 'Sem garantia');
  await save(page);
  // The question comes from the save, as the lease is active and its first invoice is already due.
  await button(question(page), 'Gerar agora').click();
  await expect(page.locator('lease-details-guarantee')).toBeVisible();
  // Both dates must have followed the start, which was changed after the quote had already stored
  // the lease.
  expect(newest(product)).toMatchObject({
    ...{ status: 'active', has_invoice: true, guarantee: { guarantee_type: 'none' } },
    ...{ start_at, last_annual_readjustment_at: start_at },
  });
  // The quote saved this lease while the form was open. The final save must not take that for a
  // change by someone else.
  await expect(page.getByText('Outra pessoa também alterou')).toHaveCount(0);
});

test('a fire insurance is quoted, hired and cancelled', async ({ page, product }) => {
  const { code } = knownLease(product);
  await openAtGuarantee(page, product, code);
  // The lease comes with an insurance of its own, which has to go because addFireInsurance works
  // on the first one.
  await button(page.locator('lease-insurance'), /^Remover/).click();
  // The user can change the kind of insurance afterwards.
  await (await addFireInsurance(page)).getByLabel('Descrição').click();
  await page.getByRole('option', { name: 'Seguro incêndio', exact: true }).click();
  await button(page.locator('lease-insurance'), 'Remover Seguro incêndio').click();
  const fire = await addFireInsurance(page);
  // 40.000,00 is below the minimum of 50.000,00 and is refused in the form. 200.000,00 is accepted
  // and costs 198,00 in total.
  await fire.getByLabel('Cobertura').fill('40.000,00');
  await expect(fire.locator('.failure')).toContainText('ao menos R$ 50.000,00');
  await fire.getByLabel('Cobertura').fill('200.000,00');
  await expect(fire.getByLabel('Total')).toHaveValue('198,00');
  await button(fire, 'Contratar seguro').click();
  await button(question(page), 'Não').click();
  // The removal above exists only in the form, so after a "Não" the record still holds the
  // insurance it had before.
  expect(stored(product, code).insurances).toMatchObject([{ source: 'kavori' }]);

  await hire(page, fire);
  await expect(fire).toContainText('Contratado');
  expect(stored(product, code).insurances).toMatchObject([{ status: 'active', base_value: 200_000 }]);
  // The total of 198,00 is split into 11 installments of 18, as 11 × 18 = 198.
  expect(charged(stored(product, code), 'Seguro incêndio')).toMatchObject([{ value: 18, repeat_total: 11 }]);

  // A tenant who moves out owes the remaining installments, unless the insurance is canceled.
  await choose(page, 'Situação', 'Cancelado');
  await button(question(page), 'Não').click();
  const termination = page.locator('lease-termination-controls');
  // The whole total is still open at this point. `\s` also matches a no-break space, which
  // formatted amounts often have after "R$".
  await expect(termination).toContainText(/Seguro incêndio\s*R\$\s198,00/);
  await button(fire, 'Cancelar seguro incêndio').click();
  await button(page, 'Sim').click();
  // Two questions follow each other: the cancellation itself, then the installments in the coming
  // invoices. Waiting for the second text keeps the next "Sim" from hitting the first question.
  await expect(question(page)).toContainText('Remover das próximas faturas');
  await button(page, 'Sim').click();
  await expect(termination).not.toContainText('Seguro incêndio');
  // The record may change a little later than the page, so it is read repeatedly until the
  // installments are gone.
  await expect.poll(() => charged(stored(product, code), 'Seguro incêndio')).toEqual([]);
  expect(stored(product, code).insurances).toMatchObject([{ status: 'canceled' }]);
  await expect(page.getByText('Outra pessoa também alterou')).toHaveCount(0);
});

test('a failed quote says so, a broker that is off gives an estimate, and CredPago is hired', async ({
  page,
  product,
}) => {
  const { code, guarantee } = knownLease(product);
  await openAtGuarantee(page, product, code);
  await choose(page, 'Tipo de garantia', PORTO);
  const bond = page.locator('porto-bond');
  // The first quote has to be complete before the route below is set, or the refusal would hit
  // that quote instead of the one after the new rent.
  await expect(bond.getByRole('radio').first()).toBeChecked();
  const refusal = { status: 400, json: { message: 'CEP fora da área atendida' } };
  await page.route(/type=guarantee/, (route) => route.fulfill(refusal), { times: 1 });
  // A new rent makes the offers outdated, so this alone asks for another quote, the one that is
  // refused.
  await field(page, 'Valor do aluguel').fill('5000');
  await expect(bond.locator('.failure')).toHaveText('CEP fora da área atendida');
  // The last offers are shown again.
  await expect(bond.getByRole('radio').first()).toBeChecked();
  saveIntegration(product.services, AGENCY, 'migraSeguros', { active: false });
  await button(bond, 'Calcular seguro').click();
  await expect(bond).toContainText('Prêmio aproximado');
  // For a lease that already exists, neither the quotes nor the estimate may touch the stored
  // guarantee before something is hired or saved.
  expect(stored(product, code).guarantee).toEqual(guarantee);

  await choose(page, 'Tipo de garantia', 'CredPago');
  const plans = page.locator('credpago-fields');
  await plans.getByRole('radio', { name: /Smart/ }).check();
  await plans.getByLabel('Número de parcelas').fill('6');
  await expect(page.locator('lease-guarantee links')).toContainText('CredPago');
  await hire(page, plans);
  await expect(plans).toContainText('Enviada à CredPago');
  // Hiring stores the plan and makes CredPago's own contact the sponsor. The 6 typed as text must
  // arrive as a number.
  expect(stored(product, code).guarantee).toMatchObject({
    sponsors: [contact(product, ({ name }) => name === 'CredPago').db_id],
    details: { credpago_type: 'Smart', guarantee_installment: 6, property_id: expect.any(String) },
  });
});

test('a deal asks the price of a guarantee, and a manual analysis leads to its lease', async ({ page, product }) => {
  await openDeal(page, product, STUDIO);
  await page.locator('deal-data').getByRole('button', { name: 'Análise de crédito' }).click();
  await page.getByRole('option', { name: 'CredPago' }).click();
  const modal = page.locator('guarantee-quotation');
  await expect(modal.getByRole('radio')).toHaveCount(3);
  await modal.getByLabel('CPF ou CNPJ').fill('52998224725');
  await modal.getByLabel('Valor do aluguel').fill('12.000,00');
  await button(modal, 'Análise de crédito').click();
  // The confirmation ends the quotation and opens the lease wizard, which must already contain the
  // deal's contact.
  await expect(question(page)).toContainText('Será necessária uma análise manual');
  await button(page, 'Sim').click();
  await expect(wizard(page)).toContainText('Tatiana Moreira');
});
