/*
 * Lets two people edit the same record at the same time, one in the default browser and one on a
 * phone, and checks how their changes are merged. Both forms are opened before either is saved, so
 * the second save always starts from outdated data. Changes to different parts must both survive;
 * where both change the same value, the second person is told. The results are read from the
 * stored records, and notices from the page.
 */
import { type BrowserContextOptions, devices, type Locator, type Page } from '@playwright/test';
import { expect, signIn, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { contractRecords } from '#local/contracts/contract-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { leaseRecords } from '#local/leases/lease-records';

const AGENCY = 'serra-azul';
const PHONE: BrowserContextOptions = devices['Pixel 7'];

/**
 * A string must match the whole name and a pattern may match a part. Hidden buttons are left out,
 * so they can't make a match ambiguous.
 */
const button = (within: Page | Locator, name: string | RegExp): Locator =>
  within.getByRole('button', { name, exact: typeof name === 'string' }).filter({ visible: true });
/**
 * A label can name other elements as well. The :scope selector keeps the labelled element itself,
 * and only if it takes text.
 */
const field = (within: Page | Locator, name: string): Locator =>
  within.getByLabel(name, { exact: true }).locator(':scope:is(input, textarea)').filter({ visible: true });
const notice = (page: Page): Locator => page.locator('app-notices');

// This signs in the first person only; each test opens and signs in the second one itself.
test.beforeEach(async ({ page, product }) => {
  await signIn(page, product);
  await expect(page.locator('home-page')).toBeVisible();
});

test('two people add items to an invoice, and both are billed', async ({ page, elsewhere, product }) => {
  const invoices = invoiceRecords(product.services);
  const open = invoices.all(AGENCY, { status: 'pending' }, [], {}).find(({ lease }) => lease)!;
  const phone = await elsewhere(PHONE);
  await signIn(phone, product);
  const edit = async (on: Page): Promise<void> => {
    await on.goto(`${product.address}/#/invoices`);
    // On phones the search opens with a button.
    const search = on.getByRole('searchbox');
    // isVisible answers at once without waiting, so one of the two must be on the page before it
    // is asked.
    await expect(search.or(button(on, 'Buscar')).first()).toBeVisible();
    if (!(await search.isVisible())) await button(on, 'Buscar').click();
    await search.fill(open.code);
    // The tenant may have other open invoices.
    const rows = on.locator('data-table .row', { hasText: open.payer_name });
    await rows.filter({ hasText: open.description }).first().click();
    await button(on.locator('invoice-details'), 'Ações').click();
    await on.getByRole('menuitem', { name: 'Editar' }).click();
  };
  const add = async (on: Page, description: string, value: string): Promise<void> => {
    // count doesn't wait either, hence the check for a first item. The count is taken before the
    // click, so it is the index of the new item: with three items, the new one is at index 3.
    const items = on.locator('invoice-item');
    await expect(items.first()).toBeVisible();
    const item = items.nth(await items.count());
    await button(on.locator('invoice-form'), /Adicionar item/).click();
    await field(item, 'Descrição').fill(description);
    await field(item, 'Valor').fill(value);
  };
  const save = async (on: Page): Promise<void> => {
    await button(on.locator('invoice-form'), 'Salvar').click();
    // The form closes when the save is through, so the next save can't overtake this one.
    await expect(on.locator('invoice-form')).toHaveCount(0);
  };
  await expect(phone.locator('home-page')).toBeVisible();
  // Both forms must be open before the first save; otherwise the second person would already see
  // the first one's item.
  for (const on of [page, phone]) await edit(on);
  await add(page, 'Condomínio Zeta', '500,00');
  await add(phone, 'Água Zeta', '80,00');
  await save(page);
  await save(phone);
  const after = invoices.get(AGENCY, open.db_id)!;
  expect(after.items.map(({ description }) => description).slice(-2)).toEqual(['Condomínio Zeta', 'Água Zeta']);
  // Both items are billed: 500 + 80 = 580 on top of the original value.
  expect(after.original_value).toBe(open.original_value + 580);
  await expect(phone.locator('invoice-details')).toContainText('Condomínio Zeta');

  // Both change the same item: the second one is told.
  for (const on of [page, phone]) {
    // Starts both again from the merged invoice, whose last item is now "Água Zeta" with 80,00.
    await on.reload();
    await edit(on);
  }
  const amount = (on: Page): Locator =>
    on
      .locator('invoice-item')
      .nth(after.items.length - 1)
      .getByLabel('Valor', { exact: true });
  await amount(page).fill('90,00');
  await amount(phone).fill('95,00');
  // The order is reversed this time, so the notice has to follow the later save and not a
  // particular device.
  await save(phone);
  await expect(notice(phone)).not.toContainText('Outra pessoa');
  await save(page);
  await expect(notice(page)).toContainText('Outra pessoa também alterou “Água Zeta”');
  // The later save wins: the item rises from 80 to 90, so 580 becomes 590. With the phone's 95 it
  // would be 595.
  expect(invoices.get(AGENCY, open.db_id)!.original_value).toBe(open.original_value + 590);
});

test('two people add items to a lease', async ({ page, elsewhere, product }) => {
  const leases = leaseRecords(product.services);
  const lease = leases
    .all(AGENCY, { status: 'active' })
    .find((one) => one.has_invoice && one.lease_type !== 'vacation_rental')!;
  const phone = await elsewhere(PHONE);
  await signIn(phone, product);
  // Fills in both forms without saving, so that both are based on the lease as it was before.
  for (const [on, description] of [
    [page, 'Chaves Zeta'],
    [phone, 'Pintura Zeta'],
  ] as const) {
    await expect(on.locator('home-page')).toBeVisible();
    await on.goto(`${product.address}/#/leases/${lease.code}`);
    await button(on.locator('lease-details'), 'Ações').first().click();
    await on.getByRole('menuitem', { name: 'Editar' }).click();
    await on.locator('#next-btn').click();
    await button(on, /Adicionar item/).click();
    // The new item is the last one in the list, so its fields are the last with these labels.
    await field(on, 'Descrição').last().fill(description);
    await field(on, 'Valor').last().fill('80');
  }
  for (const on of [page, phone]) {
    // The number of remaining steps isn't fixed here: the loop goes on until the concluding button
    // exists. The short timeout and the ignored error let it look again when the next button
    // disappears during a click.
    const [next, conclude] = [on.locator('#next-btn'), on.locator('#conclude-btn')];
    await next.click();
    // The last step has no such button, and may not be drawn yet.
    while (!(await conclude.count())) await next.click({ timeout: 1000 }).catch(() => undefined);
    await conclude.click();
    await expect(on.locator('lease-form')).toHaveCount(0);
  }
  // Skips as many items as the lease had at the start, which leaves the added ones in the order of
  // saving.
  const added = leases.get(AGENCY, lease.db_id)!.items.slice(lease.items.length);
  expect(added.map(({ description }) => description)).toEqual(['Chaves Zeta', 'Pintura Zeta']);
});

test('a price that a colleague corrects in a contract stays', async ({ page, elsewhere, product }) => {
  const contracts = contractRecords(product.services);
  const contract = contracts
    .all(AGENCY)
    .find((one) => one.contract_type === 'monthly_signature' && one.status === 'active')!;
  const phone = await elsewhere(PHONE);
  await signIn(phone, product);
  for (const on of [page, phone]) {
    await expect(on.locator('home-page')).toBeVisible();
    await on.goto(`${product.address}/#/contracts/${contract.code}`);
    await button(on.locator('contract-details'), 'Ações').first().click();
    await on.getByRole('menuitem', { name: 'Editar' }).click();
  }
  // Each person changes a different field, and neither form shows the other's change.
  await field(page, 'Valor mensal').fill('1.234,00');
  await field(phone, 'Duração').fill('24');
  for (const on of [page, phone]) {
    const [next, conclude] = [on.locator('#next-btn'), on.locator('#conclude-btn')];
    await next.click();
    // The last step has no such button, and may not be drawn yet.
    while (!(await conclude.count())) await next.click({ timeout: 1000 }).catch(() => undefined);
    await conclude.click();
    const later = on.getByRole('alertdialog').getByRole('button').first();
    // Waits until both the form and the dialog are gone. If a dialog opens, it stays attached, the
    // check times out, and the fallback clicks its first button. Without a dialog, nothing is
    // clicked.
    await expect(on.locator('contract-form').or(later).first())
      .toBeAttached({ attached: false })
      .catch(() => later.click());
    await expect(on.locator('contract-form')).toHaveCount(0);
  }
  // The total must be calculated from the merged fields, 1234 × 24 = 29,616, although neither
  // person saw both numbers together.
  expect(contracts.get(AGENCY, contract.db_id)).toMatchObject({ monthly_value: 1234, duration: 24, value: 29_616 });
});

test('two people add phones to a contact, and the second is told that both have changed its name', async ({
  page,
  elsewhere,
  product,
}) => {
  const contacts = contactRecords(product.services);
  const helena = contacts.page(AGENCY, { search: 'Helena Prado' }).rows[0]!;
  const phone = await elsewhere(PHONE);
  await signIn(phone, product);
  for (const [on, number, lastname] of [
    [page, '11970001111', 'Prado Lima'],
    [phone, '11970002222', 'Prado Luz'],
  ] as const) {
    await expect(on.locator('home-page')).toBeVisible();
    await on.goto(`${product.address}/#/contacts/person-${helena.code}`);
    await button(on, 'Ações').first().click();
    await on.getByRole('menuitem', { name: 'Editar' }).click();
    await button(on, 'Adicionar telefone').last().click();
    await field(on, 'Telefone').last().fill(number);
    // The phones are separate additions, but the surname is one value that both change, so only it
    // can cause a conflict.
    await field(on, 'Sobrenome *').fill(lastname);
  }
  for (const on of [page, phone]) {
    await button(on, 'Salvar').click();
    await expect(on.locator('contact-fields')).toHaveCount(0);
  }
  await expect(notice(phone)).toContainText('Outra pessoa também alterou “Sobrenome”');
  await expect(notice(page)).not.toContainText('Outra pessoa');
  // Compares digits only, so that formatting doesn't matter: (11) 97000-1111 becomes 11970001111.
  const numbers = (contacts.get(AGENCY, helena.db_id)!.values['phone'] as { number: string }[]).map((one) =>
    one.number.replace(/\D/g, ''),
  );
  expect(numbers.slice(-2)).toEqual(['11970001111', '11970002222']);
});
