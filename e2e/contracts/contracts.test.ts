/*
 * Drives the contract pages in a browser and compares what they show with the records of the local
 * server. A test picks its contract by a trait such as status or invoices, acts on it through the
 * page, and often reads the record again with stored. Records changed directly through the
 * services play the part of a colleague whose work the open page has not seen yet. For a failure,
 * the test first announces the expected status to faults, lets a request be refused, checks what
 * the page kept or took back, and in several cases repeats the action to see it succeed.
 */
import type { Page, Route } from '@playwright/test';
import { addDays } from '#core/dates/day';
import { expect, signIn, test } from '#e2e/product';
import { writeNextInvoice } from '#local/contracts/contract-invoices';
import { contractRecords } from '#local/contracts/contract-records';
import { add, form, openCalendar } from '../calendar/steps.ts';
import { AGENCY, button, contact, typed } from '../leases/wizard-steps.ts';
import {
  contracts,
  details,
  field,
  openContracts,
  refuseNextSave,
  rowOf,
  rows,
  save,
  stored,
  useMenu,
} from './contract-steps.ts';

/**
 * Opens the list menu by its title and picks an entry. The exact match keeps a name from also
 * hitting a longer entry that contains it.
 */
async function chooseList(page: Page, name: string): Promise<void> {
  await page.locator('list-head .title').click();
  await page.locator('smart-list').getByText(name, { exact: true }).click();
}

test('a contract is found from the menu by list, range and search, and its link reopens it', async ({
  page,
  product,
  faults,
}) => {
  // The first contract with a property serves as the sale. Its end is moved to 10 May 2090 before
  // sign-in, so that the range from 1 to 31 May 2090 used below can single it out.
  const sale = contracts(product).find(({ property_id }) => property_id)!;
  contractRecords(product.services).update(AGENCY, sale.db_id, { end_at: '2090-05-10' });
  await signIn(page, product);
  await page.locator('#menu-contracts_management_title').hover();
  await page.locator('menu-title-popover').getByText('Contratos e vendas').click();
  await expect(rows(page)).toHaveCount(contracts(product).filter(({ status }) => status === 'active').length);
  await expect(rows(page).locator('status-badge')).toHaveCount(0);
  await expect(details(page)).toHaveCount(0);

  faults.expect(/500/);
  const end = page.getByLabel('Data final', { exact: true });
  // When the last route ends, the browser may lose code that is still on its way, such as that of the date fields.
  const refuse = (route: Route): Promise<void> => end.waitFor().then(() => route.fulfill({ status: 500, json: {} }));
  // Only one request is refused, so choosing the same list a second time reaches the server.
  await page.route(/smart_list=/, refuse, { times: 1 });
  const active = await rows(page).count();
  await chooseList(page, 'A vencer');
  await expect(page.getByText('Os contratos não foram carregados')).toBeVisible();
  // A list that fails to load must leave the earlier rows and the earlier title in place, which is
  // why the rows were counted before the choice.
  await expect(rows(page)).toHaveCount(active);
  await expect(page.locator('list-head .title')).toContainText('Contratos');
  await chooseList(page, 'A vencer');
  await end.fill('31/05/2090');
  await page.getByLabel('Data inicial', { exact: true }).fill('01/05/2090');
  await page.keyboard.press('Tab');
  // An array with one pattern also demands exactly one row, so this fails if the date range lets a
  // second contract through.
  await expect(rows(page)).toHaveText([/Ativo\s*Venda/]);
  // The total is forty times 56.200,00, the amount that a later test looks for among the invoices
  // of the first contract with a property.
  await expect(page.locator('list-totals')).toContainText('2.248.000,00');

  const buyer = contact(product, ({ db_id }) => db_id === sale.contacts[0]!.id);
  await button(page.locator('list-head'), 'Buscar').click();
  await page.locator('contracts-search-header input').fill(String(buyer.values['cpf']));
  await page.getByRole('option', { name: /CPF ou CNPJ/ }).click();
  await expect(page.locator('list-head .title')).toContainText('Contratos');
  await rowOf(page, sale.code).click();
  await expect(page).toHaveURL(new RegExp(`#/contracts/${sale.code}$`));
  // After the reload nothing but the address can tell the page which contract to show, so the
  // buyer's name proves that the link is enough.
  await page.reload();
  await expect(details(page).locator('party-row')).toContainText(buyer.name);
});

test('a task is linked to a contract that is picked by its search', async ({ page, product, faults }) => {
  // The picker first lists active contracts only, so an ended one can be reached by nothing but
  // the search.
  const { code } = contracts(product).find(({ status }) => status === 'ended')!;
  await openCalendar(page, product);
  await add(page, 'Tarefa');
  await button(page, 'Vincular contrato').click();
  const found = page.locator('contract-search contracts-list-item');
  const active = contracts(product).filter(({ status }) => status === 'active').length;
  await expect(found).toHaveCount(active);
  const search = async (): Promise<void> => {
    await page.locator('contract-search input').fill(code);
    await page.getByRole('option', { name: /Código/ }).click();
  };
  faults.expect(/500/);
  await page.route(/\/v1\/contracts\?/, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await search();
  await expect(page.getByText('Os contratos não foram carregados')).toBeVisible();
  // The refused search keeps the active contracts on show and empties the input. That is why
  // search types the code again instead of just choosing the option.
  await expect(found).toHaveCount(active);
  await expect(page.locator('contract-search input')).toHaveValue('');
  await search();
  await expect(found).toHaveText([/Encerrado/]);
  await found.click();
  // No digit may stand between the label and the code, so another number shown after the label
  // cannot make this pass.
  await expect(form(page)).toContainText(new RegExp(`Contrato\\D*${code}`));
});

test('ticks are saved, and refused ones are taken back', async ({ page, product, faults }) => {
  const { code, db_id, checklist } = contracts(product).find(({ status }) => status === 'in_review')!;
  await openContracts(page, product, code);
  const card = page.locator('contract-checklist');
  await button(card, /Expandir/).click();
  // A colleague has checked another item since the page was opened.
  contractRecords(product.services).update(AGENCY, db_id, {
    checklist: checklist.map((step) => ({ ...step, checked: step.name === 'Assinatura de Contrato' })),
  });
  await card.getByLabel('Documentos do cliente').check();
  await expect(card.getByLabel('Assinatura de Contrato')).toBeChecked();
  await expect.poll(() => stored(product, code).checklist.filter((step) => step.checked).length).toBe(2);

  faults.expect(/500/);
  await refuseNextSave(page);
  // A plain click is used because check() throws when the box does not end up ticked, and this
  // tick is taken back once the save is refused.
  await card.getByLabel('Dados para a nota fiscal').click();
  await expect(page.getByText('O checklist não foi salvo')).toBeVisible();
  // Two ticks are stored, so 50% means a list of four items. Had the refused third tick stayed,
  // the card would show 75%.
  await expect(card).toContainText('50%');
});

test('the next invoice is generated once, and only the one that was shown', async ({ page, product, faults }) => {
  const { code } = contracts(product).find((one) => one.has_invoice && one.indeterminate)!;
  // The double click checks that a hasty second press does not bill twice. The last assertion on
  // the stored start date would be one period off if it did.
  const generate = async (): Promise<void> => {
    await button(page, 'Gerar agora').dblclick();
    await button(page, 'Sim').click();
  };
  await openContracts(page, product, code);
  await expect(button(page, 'Gerar agora')).toBeVisible();
  // Bills the period on the server while the page still offers it. The page's own attempt must
  // then be turned down rather than bill the next period, which the user has not seen.
  const billed = writeNextInvoice(product.services, AGENCY, stored(product, code), '');
  await generate();
  await expect(page.getByText('Essa fatura já tinha sido gerada')).toBeVisible();

  faults.expect(/500/);
  await refuseNextSave(page);
  await generate();
  await expect(page.getByText('A fatura não foi gerada')).toBeVisible();
  await generate();
  // billed holds the contract as it stands after the first invoice, so its next period is the one
  // the last attempt bills. If that period ends on 31 May, the contract must go on from 1 June.
  const following = addDays(billed.next_invoice_end_at!, 1);
  await expect(page.locator('contract-info')).toContainText(`Ref. ${typed(following)}`);
  await expect(button(page, 'Gerar agora')).toBeDisabled();
  expect(stored(product, code).next_invoice_start_at).toBe(following);
});

// The status is the answer to the reading that follows the save. After a 500 the contract stays on
// show, and after a 404 its details disappear.
for (const [status, outcome, shown] of [
  [500, 'stays if it is not read again', 1],
  [404, 'goes if a colleague has deleted it meanwhile', 0],
] as const)
  test(`a contract ${outcome} after an edit`, async ({ page, product, faults }) => {
    await openContracts(page, product, contracts(product).find((one) => one.indeterminate)!.code);
    await useMenu(page, 'Editar');
    await field(page, 'Descrição').fill('Portaria noturna');
    let saved = false;
    await page.route(/\/v1\/contract\/code\//, async (route) => {
      // Readings pass untouched until the edit has been answered, since the page needs them to
      // open the contract and its form. From then on they get the status under test, while the
      // edit itself does reach the server.
      if (route.request().method() === 'GET') return saved ? route.fulfill({ status, json: {} }) : route.fallback();
      await route.fulfill({ response: await route.fetch() });
      saved = true;
    });
    faults.expect(new RegExp(String(status)));
    await save(page);
    await expect(page.getByText('O contrato não foi carregado').first()).toBeVisible();
    await expect(details(page).locator('contract-info')).toHaveCount(shown);
  });

test("a sale's last invoice is anticipated, and one fewer is to come", async ({ page, product }) => {
  const { code, current_installment } = contracts(product).find(({ property_id }) => property_id)!;
  await openContracts(page, product, code);
  await button(page, 'Antecipar a última parcela').click();
  await button(page.getByRole('dialog'), 'Salvar').click();
  await expect.poll(() => stored(product, code).current_installment).toBe(current_installment + 1);
  await page.getByRole('tab', { name: 'Faturas' }).click();
  const list = details(page).locator('invoices-list');
  // The installment number from before the action is the expected count of entries. Starting from
  // 3, the record moves on to 4 and the list shows 3.
  await expect(list.getByText(/parcela/i)).toHaveCount(current_installment);
  // An overdue one shows more.
  await expect(list.getByText('56.200,00').first()).toBeVisible();
});

test('only a contract without invoices is deleted, and a failure is told', async ({ page, product, faults }) => {
  const remove = async (): Promise<void> => {
    await useMenu(page, 'Excluir');
    await button(page, 'Sim').click();
  };
  await openContracts(page, product, contracts(product).find((one) => one.has_invoice)!.code);
  await remove();
  await expect(page.getByText('O contrato tem faturas')).toBeVisible();

  const { code } = contracts(product).find((one) => !one.has_invoice)!;
  // The contract without invoices is picked whatever its status, and the first list shows active
  // ones only, so the list of all contracts is needed to find its row.
  await chooseList(page, 'Todos');
  await rowOf(page, code).click();
  faults.expect(/500/);
  await refuseNextSave(page);
  await remove();
  // Accepts two wordings of the message, with and without "possível".
  await expect(page.getByText(/não foi (possível )?exclu/i)).toBeVisible();
  await remove();
  // The row must go without a reload, and the chosen list must stay as it was.
  await expect(rowOf(page, code)).toHaveCount(0);
  await expect(page.locator('list-head .title')).toContainText('Todos');
  expect(stored(product, code)).toBeUndefined();

  // The deleted contract's last revision can be viewed but not edited.
  await page.goto(`${product.address}/#/backup`);
  await page.getByLabel('Tipo de registro').click();
  await page.getByRole('option', { name: /Assinatura|Contratos/ }).click();
  await page.locator('revisions-page [role=rowgroup] [data-column=date]').first().click();
  await button(page, /Expandir/).click();
  await expect(page.locator('contract-checklist input').first()).toBeDisabled();
  await expect(button(details(page), 'Gerar agora')).toBeDisabled();
  await expect(button(details(page), 'Editar')).toHaveCount(0);
});

for (const [level, writes] of [
  ['read', false],
  ['read_write', true],
] as const)
  test(`the level "${level}" offers no more than it allows`, async ({ page, product }) => {
    // The real answer is passed on with only the access level replaced. The pattern takes the
    // singular and plural addresses of contracts and leases, but not a longer word that merely
    // begins with one of them.
    await page.route(/\/v1\/(contract|lease)s?(\/|\?|$)/, async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, headers: { ...response.headers(), 'x-access-level': level } });
    });
    await openContracts(page, product, contracts(product).find((one) => one.indeterminate)!.code);
    await button(page, /Expandir/).click();
    // With enabled set to false, the assertion demands a disabled control, so one line serves both
    // levels. The button for a new contract is instead absent when writing is not allowed.
    await expect(page.locator('contract-checklist input').first()).toBeEnabled({ enabled: writes });
    await expect(button(page, 'Gerar agora')).toBeEnabled({ enabled: writes });
    await expect(button(page, /^Novo: /)).toHaveCount(writes ? 1 : 0);
    await button(details(page), 'Ações').click();
    await expect(page.getByRole('menuitem', { name: 'Editar' })).toBeEnabled({ enabled: writes });
    await expect(page.getByRole('menuitem', { name: 'Excluir' })).toBeEnabled({ enabled: writes });
  });
