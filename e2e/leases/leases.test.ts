/*
 * Tests the page of leases with its list, its details and its menu: finding, ticking, billing,
 * editing, deleting and missing permissions. Most tests prepare a lease straight in the records,
 * with change or by picking one that fits, then act in the browser and read the record again with
 * stored. refuseNextSave makes a single save fail, to show that page and record agree again
 * afterwards.
 */
import type { Locator, Page } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { expect, type Product, signIn, test } from '#e2e/product';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { writeNextInvoice } from '#local/leases/billing/invoice-writing';
import { AGENCY, button, contact, field, leases, openLeases, save, typed, useMenu } from './wizard-steps.ts';

const rows = (page: Page): Locator => page.locator('lease-list [role=row]');
const details = (page: Page): Locator => page.locator('lease-details');
/**
 * Gives undefined for a lease that no longer exists, in spite of its type; the test that deletes a
 * lease relies on this.
 */
const stored = (product: Product, code: string): StoredLease => leaseRecords(product.services).byCode(AGENCY, code)!;
/**
 * The same rule as that of the list which opens first: its count is compared with the number of
 * these leases.
 */
const isRunning = (lease: StoredLease): boolean => lease.status === 'active' && lease.lease_type !== 'vacation_rental';

/**
 * Changes the first lease that fits, directly in the records, so it belongs before the page is
 * opened. It throws if none fits. `fits` may return any truthy value, such as a lease's source.
 */
function change(product: Product, fits: (lease: StoredLease) => unknown, changes: Partial<StoredLease>): StoredLease {
  return leaseRecords(product.services).update(AGENCY, leases(product).find(fits)!.db_id, changes)!;
}

async function chooseList(page: Page, name: string): Promise<void> {
  await page.locator('list-head .title').click();
  await page.locator('smart-list').getByText(name, { exact: true }).click();
}

async function refuseNextSave(page: Page): Promise<void> {
  let refused = false;
  await page.route('**/v1/lease/*', (route) => {
    // Only the first POST is refused; reads and later saves pass. A limit by `times: 1` wouldn't
    // do, as a read of the lease could use it up before the save comes.
    if (refused || route.request().method() !== 'POST') return route.fallback();
    refused = true;
    return route.fulfill({ status: 500, json: {} });
  });
}

test('a lease is found from the menu by smart list, range and search, and its link reopens it', async ({
  page,
  product,
}) => {
  // The distant end makes this the only lease in the range of May 2090 that is searched below.
  const lease = change(product, isRunning, { end_at: '2090-05-10' });
  await signIn(page, product);
  await page.locator('#menu-contracts_management_title').hover();
  await page.locator('menu-title-popover').getByText('Aluguéis', { exact: true }).click();
  await expect(page.locator('list-head .count')).toHaveText(String(leases(product).filter(isRunning).length));
  await expect(page.locator('list-totals')).toContainText('Taxas de administração');
  await expect(details(page)).toHaveCount(0);

  await chooseList(page, 'A vencer');
  await page.getByLabel('Data final', { exact: true }).fill('31/05/2090');
  await page.getByLabel('Data inicial', { exact: true }).fill('01/05/2090');
  await page.keyboard.press('Tab');
  // The `$` after the code keeps a code like 12 from also matching "Cód 123".
  await expect(rows(page)).toHaveText([new RegExp(`Cód ${lease.code}\\s*$`)]);

  const tenant = contact(product, ({ db_id }) => db_id === lease.tenants[0]!.id);
  await button(page.locator('list-head'), 'Buscar').click();
  await page.locator('lease-search-header input').fill(tenant.name);
  await page.getByRole('option', { name: /Nome do inquilino/ }).click();
  await expect(page.locator('list-head .title')).toContainText('Aluguéis');
  await expect(details(page)).toContainText(tenant.name);
  // The address must name the open lease, or the reload would lose it.
  await page.reload();
  await expect(details(page).locator('lease-contact').filter({ hasText: 'Pagador' })).toContainText(tenant.name);
});

test('ticks are saved together, and refused ones are taken back', async ({ page, product, faults }) => {
  const checklist = ['Vistoria', 'Chaves', 'Contas'].map((name) => ({ name, checked: false }));
  const { code } = change(product, isRunning, { checklist });
  await openLeases(page, product, code);
  const card = page.locator('lease-checklist');
  await button(card, /Expandir/).click();
  await card.getByLabel('Vistoria').check();
  await card.getByLabel('Chaves').check();
  // Two of three steps are 66.7 percent, shown as 67%.
  await expect(card).toContainText('67%');
  // The page can show the ticks before they are stored, so the record is read until it matches.
  await expect.poll(() => stored(product, code).checklist.map((step) => step.checked)).toEqual([true, true, false]);

  faults.expect(/500/);
  await refuseNextSave(page);
  // A plain click, because check() insists that the box stays ticked, and this tick is taken back
  // after the refused save.
  await card.getByLabel('Contas').click();
  await expect(page.getByText('O checklist não foi salvo')).toBeVisible();
  await expect(card).toContainText('67%');

  // A tick is saved on its own lease, even if the user opens another one at once.
  await button(card, /Expandir/).click();
  await card.getByLabel('Vistoria').uncheck();
  // Another lease is opened without waiting for the save, which must still reach the first one.
  // "Contas" stays unticked there, since its save was refused before.
  await rows(page)
    .filter({ hasNotText: `Cód ${code}` })
    .first()
    .click();
  await expect.poll(() => stored(product, code).checklist.map((step) => step.checked)).toEqual([false, true, false]);
});

test('ticking the signature activates an online lease after a confirmation', async ({ page, product }) => {
  const checklist = ['Assinatura de Contrato', 'Chaves'].map((name) => ({ name, checked: false }));
  // A truthy source is what marks the lease as an online one here.
  const { code } = change(product, (one) => one.status === 'in_progress' && one.source, { checklist });
  await openLeases(page, product, code);
  await button(page, /Expandir/).click();
  const signature = page.getByLabel('Assinatura de Contrato');
  // A click instead of check(), as the box mustn't be ticked before the question is answered.
  // After "Não" it has to be empty, and only "Sim" activates the lease.
  await signature.click();
  await button(page, 'Não').click();
  await expect(signature).not.toBeChecked();
  await signature.click();
  await button(page, 'Sim').click();
  await expect(details(page).locator('header status-badge')).toHaveText('Ativo');
  expect(stored(product, code)).toMatchObject({ status: 'active', checklist: [{ checked: true }, { checked: false }] });
});

test('the next invoice is generated once, and only the one that was shown', async ({ page, product, faults }) => {
  const { code } = leases(product).find((one) => isRunning(one) && one.has_invoice && one.indeterminate)!;
  const generate = async (): Promise<void> => {
    // The second click of the double click must neither generate another invoice nor leave a
    // second question open, which the count of zero below makes sure of.
    await button(page, 'Gerar agora').dblclick();
    await button(page, 'Sim').click();
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  };
  await openLeases(page, product, code);
  await expect(button(page, 'Gerar agora')).toBeVisible();
  // The invoice is written while the page still shows it as the next one. Confirming it then must
  // not bill the following period unseen, but report that it exists and move on to the new period.
  const billed = writeNextInvoice(product.services, AGENCY, stored(product, code), '');
  await generate();
  await expect(page.getByText('Essa fatura já tinha sido gerada')).toBeVisible();
  await expect(page.locator('lease-info')).toContainText(`Ref. ${typed(billed.next_invoice_start_at!)}`);

  faults.expect(/500/);
  await refuseNextSave(page);
  await generate();
  await expect(page.getByText('A fatura não foi gerada')).toBeVisible();
  // After the refused save the next invoice is unchanged, so the same one can be generated in the
  // next step.
  expect(stored(product, code).next_invoice_start_at).toBe(billed.next_invoice_start_at);

  await generate();
  await expect(button(page, 'Gerar agora')).toBeDisabled();
  // The next period begins the day after the billed one ends: if that is 31/05, the new one starts
  // on 01/06.
  const following = addDays(billed.next_invoice_end_at!, 1);
  await expect(page.locator('lease-info')).toContainText(`Ref. ${typed(following)}`);
  expect(stored(product, code).next_invoice_start_at).toBe(following);
});

test('an edit shows in details and list; only a lease without invoices is deleted', async ({ page, product }) => {
  // This lease has invoices, so deleting it must be refused even after the confirmation.
  const billed = leases(product).findLast((one) => isRunning(one) && one.has_invoice)!;
  await openLeases(page, product, billed.code);
  await useMenu(page, 'Excluir');
  await button(page, 'Excluir').click();
  await expect(page.getByText('O aluguel tem faturas')).toBeVisible();

  const { code } = leases(product).findLast((one) => one.status === 'in_progress')!;
  // A lease in preparation isn't in the list that opens first, so the list of all leases is needed
  // to find its row.
  await chooseList(page, 'Todos');
  const row = rows(page).filter({ hasText: new RegExp(`Cód ${code}\\s*$`) });
  await row.click();
  await useMenu(page, 'Editar');
  await field(page, 'Valor do aluguel').fill('7.777,00');
  await save(page);
  await expect(details(page)).toContainText('7.777,00');
  // The row must show the new rent without a reload, and the chosen list must survive the edit.
  await expect(row).toContainText('7.777,00');
  await expect(page.locator('list-head .title')).toContainText('Todos');

  await useMenu(page, 'Excluir');
  await button(page, 'Excluir').click();
  await expect(row).toHaveCount(0);
  // With the deleted lease gone, the first remaining row becomes the current one.
  await expect(rows(page).first()).toHaveAttribute('aria-current');
  expect(stored(product, code)).toBeUndefined();
});

test('users who may only read leases can change nothing', async ({ page, product }) => {
  // The replies are real and only their access header is changed, so this test covers how the page
  // behaves, not what the server would refuse. The pattern matches both a single lease and the
  // list.
  await page.route(/\/v1\/leases?(\/|\?|$)/, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, headers: { ...response.headers(), 'x-access-level': 'read' } });
  });
  await openLeases(page, product, leases(product).find(isRunning)!.code);
  await button(page, /Expandir/).click();
  await expect(page.locator('lease-checklist input').first()).toBeDisabled();
  await expect(button(page, 'Gerar agora')).toBeDisabled();
  // These buttons have to be missing altogether, whereas the entries of the menu below stay
  // visible but disabled.
  await expect(page.getByRole('button', { name: /^(Editar|Adicionar|Ver parcelas)$/ })).toHaveCount(0);
  await button(details(page), 'Ações').click();
  for (const name of ['Editar', 'Excluir']) await expect(page.getByRole('menuitem', { name })).toBeDisabled();
});

test('users who may not read leases see neither search nor lists', async ({ page, product, faults }) => {
  // The refusal comes from the server itself this time, as this user lacks the permission; no
  // route is replaced.
  faults.expect(/403/);
  await signIn(page, product, 'bruno');
  // Signing in has to be finished before the address of the leases is opened directly.
  await expect(page.locator('home-page')).toBeVisible();
  await page.goto(`${product.address}/#/leases`);
  await expect(page.locator('leases-page')).toContainText('Você não tem permissão');
  await expect(page.locator('leases-page input, split-page')).toHaveCount(0);
});
