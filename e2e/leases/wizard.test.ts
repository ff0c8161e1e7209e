/*
 * Takes leases through their life in the wizard: written, passed to new owners, canceled, ended,
 * resumed and extended. Most tests start from the same running lease, and some first shift its
 * dates or items in the store to reach the situation they need. They then edit it on the page,
 * wait until the wizard has gone, and check the stored lease and invoices; several sums follow
 * from its rent of 4200. Invoices that a test needs beforehand are written directly, without the
 * page.
 */
import { addDays, addMonths, firstOfMonth, lastOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { expect, type Product, test } from '#e2e/product';
import { fillLeaseItem } from '#leases/lease-item';
import { agencyDay } from '#local/settings/agency-day';
import { invoiceRecords, type StoredInvoice } from '#local/invoices/invoice-records';
import { writeNextInvoice } from '#local/leases/billing/invoice-writing';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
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
  next,
  openWizard,
  save,
  typed,
  useMenu,
  wizard,
} from './wizard-steps.ts';

const today = agencyDay();
/**
 * The rent of 4200 is part of the choice because later tests count on it, as in 4200 / 3 = 1400.
 * The store is read again at each call, so this must run before the lease is changed.
 */
const running = (product: Product): StoredLease =>
  leases(product).find((lease) => lease.status === 'active' && lease.has_invoice && lease.value === 4200)!;

test('a lease is written with an item and a split fee, and gets its first invoice', async ({
  page,
  product,
  faults,
}) => {
  const start = firstOfMonth(addMonths(today, -2));
  await openWizard(page, product);
  await addProperty(page);
  await addTenant(page, contact(product, (one) => one.type === 'person' && one.values['cpf']).name);
  await field(page, 'Valor do aluguel').fill('3000');
  await choose(page, 'Tipo de aluguel', 'Comercial');
  await expect(field(page, 'Valor do aluguel')).toHaveValue('3.000,00');
  // The invoice was calculated for a start today, and must follow the new start.
  await expect(page.locator('next-invoice-box')).toContainText(`Ref. ${typed(today)}`);
  await field(page, 'Início *').fill(typed(start));
  // A double click must go on by one step only.
  await page.locator('#next-btn').dblclick();

  const box = page.locator('next-invoice-box');
  await expect(box).toContainText(`${typed(start)} a ${typed(lastOfMonth(start))}`);
  await button(page, /Adicionar item/).click();
  await next(page);
  // An item without a description holds the wizard on this step, so the fields below are still
  // there to be filled.
  await expect(wizard(page).locator('.complaint')).toHaveText('Descreva o item.');
  await field(page, 'Descrição').fill('Pintura');
  await choose(page, 'Tipo', 'Creditar ao inquilino');
  await field(page, 'Valor do crédito').fill('200');
  await expect(box).toContainText('2.800,00');
  await next(page);

  await expect(field(page, 'Valor da taxa')).toHaveValue('240,00');
  await choose(page, 'Número de parcelas', '3');
  await expect(field(page, 'Parcela 3')).toHaveValue('1.000,00');

  // Nothing is stored if the user closes the question or the server refuses the lease.
  const before = leases(product).length;
  await save(page);
  await expect(page.getByRole('alertdialog')).toContainText('Gerar a fatura agora?');
  // Escape answers neither yes nor no, so the lease must not be stored.
  await page.keyboard.press('Escape');
  faults.expect(/400/);
  // Only one request is refused here; with times: 1 the next attempt reaches the real server.
  await page.route(
    '**/v1/leases',
    (route) => route.fulfill({ status: 400, json: { message: 'Property not active' } }),
    {
      times: 1,
    },
  );
  await save(page);
  await button(page, 'Não gerar').click();
  // The refusal leaves the wizard open with its entries, and the server's message is shown in the
  // user's language.
  await expect(wizard(page).locator('.complaint')).toContainText('O imóvel está inativo');
  await save(page);
  await button(page, 'Gerar agora').click();
  await expect(wizard(page)).toHaveCount(0);

  // One more lease than before shows that neither the closed question nor the refused attempt left
  // one behind.
  expect(leases(product)).toHaveLength(before + 1);
  // The first invoice covers the first month, so the next begins a month after the start. Only the
  // first of the three installments has an invoice by now.
  expect(newest(product)).toMatchObject({
    lease_type: 'commercial',
    value: 3000,
    has_invoice: true,
    in_progress: false,
    next_invoice_start_at: addMonths(start, 1),
    annual_readjustment: { name: 'IGP-M' },
    first_rental_installment: [
      { value: 1000, invoice_id: expect.any(String) },
      { invoice_id: null },
      { invoice_id: null },
    ],
  });
});

test('a change of owners creates a new lease with them as beneficiaries', async ({ page, product }) => {
  // Read before the change: the old lease is found again by its db_id, and the new one must take
  // over its next invoice day.
  const lease = running(product);
  const [owner] = propertyRecords(product.services).get(AGENCY, lease.property_id!)!.owners;
  const heir = contact(product, (one) => one.type === 'person' && one.db_id !== owner!.id && one.pix.length);
  await openWizard(page, product, lease.code);
  await expect(button(page.locator('chosen-property'), /^Remover/)).toBeDisabled();
  await button(page, /Alterar$/).click();
  const editor = page.locator('property-form-owners');
  // The owner keeps 60, which leaves 40 percent for the one who is added; both figures return in
  // the beneficiaries.
  await field(page, 'Participação').first().fill('60');
  await button(editor, /Adicionar/).click();
  await editor.locator('link-search input').last().fill(heir.name);
  await page.getByRole('option').filter({ hasText: heir.name }).first().click();
  await expect(page.locator('lease-owners')).toContainText('continua em um novo aluguel');

  await button(page, 'Administração e repasse').click();
  await choose(page, 'Forma de repasse', 'Manual');
  const payee = page.locator('lease-beneficiary-item').filter({ hasText: heir.name });
  await button(payee, /Pix ou conta/).click();
  const picker = page.locator('onlending-account-select');
  await picker.getByRole('radio').first().check();
  await button(picker, 'Salvar').click();
  await expect(payee).toContainText(heir.pix[0]!.pix_key);
  await save(page);
  await expect(wizard(page)).toHaveCount(0);

  // The old lease ends and the new one bills from the same day, so no period is charged twice or
  // left out.
  expect(leases(product).find(({ db_id }) => db_id === lease.db_id)!.status).toBe('ended');
  expect(newest(product)).toMatchObject({
    status: 'active',
    next_invoice_start_at: lease.next_invoice_start_at,
    beneficiaries: [
      { id: owner!.id, percent: 60 },
      { id: heir.db_id, percent: 40, split_pix: { pix_key: heir.pix[0]!.pix_key } },
    ],
  });
});

test('a lease is canceled with termination installments, and goes on after the days that they charged', async ({
  page,
  product,
}) => {
  const lease = running(product);
  await openWizard(page, product, lease.code);
  await choose(page, 'Situação', 'Cancelado');
  const controls = page.locator('lease-termination-controls');
  // The end closes one whole month that is not billed yet: with a next invoice on 1 March, it is
  // 31 March. The rent still owed is thus exactly 4200.
  await controls.getByLabel('Fim *').fill(typed(addDays(addMonths(lease.next_invoice_start_at!, 1), -1)));
  await expect(controls).toContainText(/Aluguel de .*R\$\s4\.200,00/);
  await field(page, 'Número de parcelas').fill('3');
  await expect(controls.getByRole('textbox', { name: 'Parcela 3' })).toHaveValue('1.400,00');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);

  const { status, termination } = leases(product).find(({ db_id }) => db_id === lease.db_id)!;
  expect(status).toBe('canceled');
  // All three parts of 1400 must have their invoices at once, unlike the fee of a new lease, where
  // only the first has one.
  expect(termination.installments.map(({ value, invoice_id }) => [value, !!invoice_id])).toEqual(
    Array(3).fill([1400, true]),
  );

  await useMenu(page, 'Editar');
  await choose(page, 'Situação', 'Ativo');
  await next(page);
  // The termination charged the month from the next invoice day, so billing goes on one month
  // after it.
  const start = addMonths(lease.next_invoice_start_at!, 1);
  await expect(wizard(page).locator('next-invoice-box')).toContainText(`Ref. ${typed(start)}`);
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  expect(leases(product).find(({ db_id }) => db_id === lease.db_id)).toMatchObject({
    status: 'active',
    next_invoice_start_at: start,
  });
});

test('a lease that ends is billed to its last day, and names the deposit', async ({ page, product }) => {
  const { db_id, code, guarantee, tenants } = running(product);
  // The open period began nine days ago and would run for 20 more. Ending the lease today cuts it
  // to ten days, both ends included.
  const next_invoice_start_at = addDays(today, -9);
  const deposit = { bail_type: 'Depósito em conta', value: 9150 };
  leaseRecords(product.services).update(AGENCY, db_id, {
    ...{ next_invoice_start_at, next_invoice_end_at: addDays(today, 20), next_invoice_due_date: addDays(today, 25) },
    // No later invoice is due yet when the lease goes on.
    next_invoice_generate_days_before: 0,
    guarantee: { ...guarantee, guarantee_type: 'bail', sponsors: [tenants[0]!.id], details: deposit },
  });
  await openWizard(page, product, code);
  await choose(page, 'Situação', 'Encerrado');
  await expect(wizard(page)).toContainText(/Há uma caução de R\$\s9\.150,00/);
  await expect(wizard(page)).toContainText(`O aluguel termina em ${typed(today)}`);
  await save(page);
  const question = page.getByRole('alertdialog', { name: 'Gerar a fatura agora?' });
  await expect(question).toContainText(`Aluguel de ${typed(next_invoice_start_at)} a ${typed(today)}: R$`);
  await button(question, 'Gerar agora').click();
  await expect(wizard(page)).toHaveCount(0);
  const last = invoiceRecords(product.services).all(AGENCY, { lease: db_id }).at(-1);
  expect(last).toMatchObject({ start_at: next_invoice_start_at, end_at: today });

  // The tenant stays after all.
  await useMenu(page, 'Editar');
  await choose(page, 'Situação', 'Ativo');
  await next(page);
  // Today is billed already, so the lease goes on from tomorrow.
  const start = addDays(today, 1);
  await expect(wizard(page).locator('next-invoice-box')).toContainText(`Ref. ${typed(start)}`);
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  expect(leases(product).find((lease) => lease.db_id === db_id)!.next_invoice_start_at).toBe(start);
  // Equality with the invoice read earlier proves that going on neither changed it nor added
  // another after it.
  expect(invoiceRecords(product.services).all(AGENCY, { lease: db_id }).at(-1)).toEqual(last);
});

test('a lease that is canceled before it begins owes nothing back, and its open invoice goes with it', async ({
  page,
  product,
}) => {
  const { db_id, code } = running(product);
  const start_at = addDays(today, 20);
  // The stored end and due date belong to the old start, so they are cleared along with the move.
  const first = { next_invoice_start_at: start_at, next_invoice_end_at: null, next_invoice_due_date: null };
  const lease = leaseRecords(product.services).update(AGENCY, db_id, { start_at, has_invoice: false, ...first })!;
  const invoices = (): string[] =>
    invoiceRecords(product.services)
      .all(AGENCY, { lease: db_id })
      .filter((invoice) => invoice.start_at === start_at)
      .map(({ status }) => status);
  writeNextInvoice(product.services, AGENCY, lease, '');
  // The invoice must be open before the page is used, so that the later 'canceled' is the work of
  // the wizard.
  expect(invoices()).toEqual(['pending']);
  await openWizard(page, product, code);
  await choose(page, 'Situação', 'Cancelado');
  const controls = page.locator('lease-termination-controls');
  await expect(controls).toContainText('em aberto, é cancelada');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  expect(invoices()).toEqual(['canceled']);
});

test('a tenant who has paid the month gets the rent and the condominium fee of the days after moving out', async ({
  page,
  product,
}) => {
  const { services } = product;
  // Today is the tenth day of a paid month, so the days from tomorrow to its end are to be given
  // back.
  const start = addDays(today, -9);
  const behavior = 'charge_tenant_and_real_estate_manage';
  const lease = leaseRecords(services).update(AGENCY, running(product).db_id, {
    ...{ next_invoice_start_at: start, next_invoice_end_at: addDays(addMonths(start, 1), -1) },
    items: [fillLeaseItem({ description: 'Condomínio', value: 840, behavior, recurrent: true, ongoing: true })],
  })!;
  writeNextInvoice(services, AGENCY, lease, '');
  const last = (): StoredInvoice => invoiceRecords(services).all(AGENCY, { lease: lease.db_id }).at(-1)!;
  const { db_id, original_value } = last();
  const payments = [{ paid_at: today, value: original_value, payment_method: '', transaction_id: '' }];
  invoiceRecords(services).update(AGENCY, db_id, { status: 'paid', payments });
  await openWizard(page, product, lease.code);
  await choose(page, 'Situação', 'Cancelado');
  await expect(page.locator('lease-termination-controls')).toContainText('A devolver ao inquilino');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  const [rent, condominium, ...more] = last().items.map(({ value }) => value);
  expect(more).toEqual([]);
  expect(rent).toBeLessThan(0);
  // The fee of 840 is a fifth of 4200, and both are given back for the same days. For 21 of 30
  // days that is -588 and -2940. One decimal leaves room for the rounding of cents.
  expect(condominium).toBeCloseTo(rent! / 5, 1);
});

test('an item is saved as shown, even within the debounce time, and typing asks the server once', async ({
  page,
  product,
}) => {
  const lease = running(product);
  // The agency has since begun to bill earlier. Stored leases go on as they were.
  product.services.documents.update('parameters', AGENCY, { rental: { billing_days: 365 } });
  await openWizard(page, product, lease.code);
  await next(page);
  // Counts requests whose address ends in type=invoice. The listener is set before the typing, and
  // a match adds 1 through Number(true).
  let asked = 0;
  page.on('request', (request) => (asked += Number(request.url().endsWith('type=invoice'))));
  await button(page, /Adicionar item/).click();
  // Six separate key strokes and an amount follow each other quickly, and all of them together may
  // cause one request only.
  await field(page, 'Descrição').last().pressSequentially('Chaves');
  await field(page, 'Valor').last().fill('80');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);

  expect(asked).toBe(1);
  const saved = leases(product).find(({ db_id }) => db_id === lease.db_id)!;
  expect(saved.items.at(-1)).toMatchObject({ description: 'Chaves', value: 80 });
  expect(saved.next_invoice_start_at).toBe(lease.next_invoice_start_at);
});

test('a new rent counts from the new term of a lease that is billed to its end, also if it is typed first', async ({
  page,
  product,
}) => {
  const { db_id, code, next_invoice_start_at } = running(product);
  const start = next_invoice_start_at!;
  // An end on the day before the next invoice means that the whole term is billed and nothing is
  // open.
  const end_at = addDays(start, -1);
  leaseRecords(product.services).update(AGENCY, db_id, { end_at, indeterminate: false });
  await openWizard(page, product, code);
  // The rent comes before the new end, and the order matters: at this moment there is no later
  // term yet that it could apply to.
  await field(page, 'Valor do aluguel').fill('5000');
  await field(page, 'Fim *')
    .first()
    .fill(typed(addMonths(end_at, 30)));
  await expect(wizard(page)).toContainText(`Novo valor a partir de ${typed(start)}`);
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  const { value, readjustments, last_annual_readjustment_at } = leaseRecords(product.services).get(AGENCY, db_id)!;
  // The rent counts from the first day after the old end, and the same day begins the new year of
  // the index.
  expect([value, readjustments.at(-1)!.day, last_annual_readjustment_at]).toEqual([5000, start, start]);
});

test('the landlord of a lease that ran before it was registered gets the last rent if the deposit covers it', async ({
  page,
  product,
}) => {
  const { db_id, code, value } = running(product);
  // Five rents, 21000 for 4200, stand to the tenant's credit, far more than the ten days of rent
  // still open.
  const deposit = fillLeaseItem({ description: 'Caução', value: -5 * value, behavior: 'credit_tenant' });
  const next_invoice_start_at = addDays(today, -9);
  const before = { in_progress: true, has_invoice: false, next_invoice_start_at, items: [deposit] };
  leaseRecords(product.services).update(AGENCY, db_id, before);
  await openWizard(page, product, code);
  await choose(page, 'Situação', 'Cancelado');
  await expect(page.locator('lease-termination-controls')).toContainText('A devolver ao inquilino');
  await save(page);
  await expect(wizard(page)).toHaveCount(0);
  const last = invoiceRecords(product.services).all(AGENCY, { lease: db_id }).at(-1)!;
  // The deposit pays for the days up to today, so the invoice is paid from the outset though no
  // payment was entered.
  expect(last).toMatchObject({ start_at: next_invoice_start_at, end_at: today, status: 'paid' });
  // The landlord's part must be above zero although the invoice as a whole gives money back.
  expect(sumMoney(last.shares.map(({ rent }) => rent))).toBeGreaterThan(0);
});
