/*
 * Fills in the contract form the way a user would and checks the amounts and periods it works out,
 * first on the page and then in the stored record. New contracts start from newContract, and
 * newest reads the result, so it has meaning only after the save has shown its effect. Edits start
 * from a record that is picked by its traits and sometimes prepared through the services before
 * the page opens. Expected dates are either far in the future or derived from agencyDay, which
 * keeps the tests independent of the day they run on.
 */
import type { Contract } from '#contracts/contract';
import { addDays, partsOf } from '#core/dates/day';
import { expect, type Product, test } from '#e2e/product';
import { contactRecords } from '#local/contacts/contact-records';
import { nextInvoiceOf } from '#local/contracts/contract-invoices';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { AGENCY, button, contact, next, typed } from '../leases/wizard-steps.ts';
import {
  choose,
  contracts,
  details,
  field,
  form,
  newContract,
  openContracts,
  refuseNextSave,
  rowOf,
  save,
  stored,
  useMenu,
} from './contract-steps.ts';

/**
 * Takes a contact that already has a CPF, so the form has no reason to ask for one.
 */
const customer = (product: Product): string => contact(product, (one) => one.values['cpf']).name;
/**
 * Takes the last record of the list, so it is the new contract only once the save is done. Each
 * test waits for the details on the page before calling it.
 */
const newest = (product: Product): StoredContract => contracts(product).at(-1)!;

test('a monthly contract gets a proportional first invoice with a bonus', async ({ page, product, faults }) => {
  await newContract(page, product, customer(product));
  await choose(page, 'Tipo de contrato', 'Contrato mensal');
  await field(page, 'Início *').fill('10/05/2090');
  await field(page, 'Valor mensal').fill('900,00');
  await choose(page, 'Dia de vencimento', '20');
  await expect(field(page, 'Fim *')).toHaveValue('10/05/2091');
  // Twelve months of 900,00, from the suggested end one year after the start.
  await expect(field(page, 'Valor total')).toHaveValue(/10\.800,00/);
  await next(page);
  // Without a description the form refuses to go on and stays on this step.
  await expect(form(page).locator('.complaint')).toHaveText('Descreva o que é contratado.');
  await field(page, 'Descrição').fill('Portaria noturna');
  await form(page).getByLabel('Proporcional no mês seguinte').check();
  await next(page);
  const box = form(page).locator('next-invoice-box');
  // The first invoice runs to the day before the due day of the following month. From 10 May to 19
  // June are 41 days, and at 30,00 a day, a thirtieth of 900,00, they make 1.230,00. The s flag
  // lets the dots run across line breaks.
  await expect(box).toContainText(/1\.230,00.*20\/06\/2090.*10\/05\/2090 a 19\/06\/2090/s);

  await button(page, 'Anterior').click();
  await form(page).getByLabel('Proporcional no mês seguinte').uncheck();
  await next(page);
  await button(form(page), /Adicionar item/).click();
  await page.getByRole('option', { name: 'Bonificação', exact: true }).click();
  await field(page, 'Valor do item').pressSequentially('50,00');
  // Without that option the period ends on 19 May. Ten days make 300,00, and the bonus of 50,00 is
  // taken off, which leaves 250,00.
  await expect(box).toContainText(/250,00.*20\/05\/2090.*10\/05\/2090 a 19\/05\/2090/s);

  await button(box, 'Alterar período e vencimento').click();
  await page.getByLabel('Vencimento da próxima fatura').fill('25/05/2090');
  await button(page.locator('invoice-reference'), 'Salvar').click();
  // Moving the due date to 25 May stretches the period to 24 May. Fifteen days make 450,00, less
  // the bonus 400,00.
  await expect(box).toContainText(/400,00.*25\/05\/2090.*10\/05\/2090 a 24\/05\/2090/s);

  faults.expect(/500/);
  await refuseNextSave(page);
  await save(page);
  // The refused save must leave the form open with its contents, because the next save is made
  // without filling in anything again.
  await expect(form(page).locator('.complaint')).toContainText('O contrato não foi salvo.');
  await save(page);
  await expect(details(page).locator('contract-info')).toContainText('400,00');
  await expect(rowOf(page, newest(product).code)).toContainText('Portaria noturna');
  // The value is the amount before the bonus and the total the amount after it.
  expect(nextInvoiceOf(newest(product))).toMatchObject({ value: 450, total: 400, due: '2090-05-25' });
  // The test never chooses an index, so this is what the form fills in by itself.
  expect(newest(product).annual_readjustment?.name).toBe('IGP-M');
});

test('a running contract leaves out the month that was billed elsewhere', async ({ page, product }) => {
  // Picks a day three or four days ahead that is not a 31st, as it is then chosen as the due day.
  // Two days in a row cannot both be a 31st: on 28 May the first candidate is 31 May, so 1 June is
  // taken.
  const soon = [3, 4].map((days) => addDays(agencyDay(), days)).find((day) => partsOf(day).day < 31)!;
  await newContract(page, product, customer(product));
  await choose(page, 'Tipo de contrato', 'Contrato mensal');
  await field(page, 'Início *').fill('10/02/2024');
  await form(page).getByLabel('Continua por prazo indeterminado após o fim').check();
  await field(page, 'Descrição').fill('Zeladoria');
  await field(page, 'Valor mensal').fill('300,00');
  await choose(page, 'Dia de vencimento', String(partsOf(soon).day));
  await form(page).getByLabel('Contrato já em andamento').check();
  await field(page, 'Valor original do contrato').fill('3.600,00');
  await next(page);
  await button(form(page), /Adicionar item/).click();
  await field(page, 'Descrição').fill('Uniformes');
  await field(page, 'Valor do item').fill('20,00');
  await button(form(page), 'Mais opções').click();
  await form(page).getByLabel('Recorrente').check();
  await next(page);
  // A recurring item is not accepted until the number of invoices it goes into is given.
  await expect(form(page).locator('.complaint')).toHaveText('Informe em quantas faturas o item entra.');
  await field(page, 'Total de parcelas').fill('6');
  await save(page);
  const question = page.getByRole('alertdialog', { name: 'Gerar a fatura agora?' });
  // The time up to the day before the coming due day counts as billed elsewhere, so the first
  // invoice from here starts on the due day itself.
  await expect(question).toContainText(`a ${typed(addDays(soon, -1))} conta como já cobrado fora do sistema`);
  await button(question, 'Não gerar').click();
  // The monthly 300,00 and the recurring item of 20,00.
  await expect(details(page).locator('contract-info')).toContainText('320,00');
  expect(newest(product)).toMatchObject({ has_invoice: false, next_invoice_start_at: soon });
});

test('a daily contract that is paid ahead is billed at once, for all its days', async ({ page, product }) => {
  await newContract(page, product, customer(product));
  await choose(page, 'Tipo de contrato', 'Contrato por dia');
  await field(page, 'Descrição').fill('Limpeza depois da obra');
  await field(page, 'Valor da diária').fill('200,00');
  await field(page, 'Duração').fill('5');
  await choose(page, 'Cobrança', 'Antes do período');
  await button(page, 'Adicionar seguro ou adicional').click();
  await page.getByRole('option', { name: 'Seguro incêndio' }).click();
  await field(page, 'Valor').fill('80,00');
  await next(page);
  // Five days at 200,00. The insurance of 80,00 is not part of this amount, and the record below
  // keeps it apart from the value too.
  await expect(form(page).locator('next-invoice-box')).toContainText(/1\.000,00.*Será gerada ao salvar/s);
  await save(page);
  await button(page.getByRole('alertdialog'), 'Gerar agora').click();
  await expect(details(page).locator('contract-info')).toContainText('5 diárias');
  expect(newest(product)).toMatchObject({
    has_invoice: true,
    value: 1000,
    insurances: [{ description: 'Seguro incêndio', value: 80 }],
  });
});

test('a monthly contract that ends is billed to its last day', async ({ page, product }) => {
  const { code, db_id } = contracts(product).find((one) => one.monthly_value === 1800)!;
  // Builds a period of 30 days that is in its tenth day and not billed yet. If today is 15 May, it
  // runs from 6 May to 4 June, is due on 5 June and would be generated on 20 May. Ending the
  // contract today must cut the invoice to 6 to 15 May.
  const [today, start] = [agencyDay(), addDays(agencyDay(), -9)];
  contractRecords(product.services).update(AGENCY, db_id, {
    ...{
      next_invoice_start_at: start,
      next_invoice_end_at: addDays(start, 29),
      next_invoice_due_date: addDays(start, 30),
    },
    next_invoice_generate_in: addDays(today, 5),
  });
  await openContracts(page, product, code);
  await useMenu(page, 'Editar');
  await choose(page, 'Situação', 'Encerrado');
  await save(page);
  await button(page.getByRole('alertdialog', { name: 'Gerar a fatura agora?' }), 'Gerar agora').click();
  // The invoices are read only once below, without retrying, so the test must first wait until the
  // form has closed.
  await expect(form(page)).toHaveCount(0);
  const last = invoiceRecords(product.services).all(AGENCY, { contract: db_id }).at(-1);
  expect(last).toMatchObject({ start_at: start, end_at: today });
});

test('a property is sold in installments, with its owner and the CPF added on the way', async ({ page, product }) => {
  const properties = propertyRecords(product.services);
  // Prepares all properties alike, because the test takes whichever comes first in the picker.
  // Without owners the form has to ask for one, and the sale value makes the installments
  // predictable.
  for (const { db_id } of properties.all(AGENCY)) properties.update(AGENCY, db_id, { owners: [], sale_value: 600_000 });
  const buyer = contact(product, (one) => one.type === 'person' && !one.values['cpf']);
  await newContract(page, product, buyer.name);
  await button(page, 'Adicionar imóvel').click();
  await page.locator('property-item').first().click();
  await button(page, 'Confirmar').click();
  // The form starts with 12 installments of the 600.000,00. Setting 6 doubles the amount of each.
  await expect(field(page, 'Valor da parcela')).toHaveValue(/50\.000,00/);
  await field(page, 'Parcelas').fill('6');
  await expect(field(page, 'Valor da parcela')).toHaveValue(/100\.000,00/);

  await button(page, /Falta o CPF/).click();
  // The number has valid check digits.
  await page.getByLabel('CPF', { exact: true }).fill('529.982.247-25');
  await page.getByText('Feminino', { exact: true }).click();
  // This dialog opens over the contract form, so the last one in the page is meant.
  await button(page.getByRole('dialog').last(), 'Salvar').click();
  await expect(button(page, /Falta o CPF/)).toHaveCount(0);
  await next(page);
  await expect(form(page).locator('.complaint')).toHaveText('Adicione um proprietário ao imóvel.');
  await button(page, /não tem proprietário/).click();
  const owners = page.locator('property-form-owners');
  await button(owners, /Adicionar/).click();
  await owners.getByRole('combobox').fill('Helena Prado');
  await page.getByRole('option', { name: 'Helena Prado' }).first().click();
  await button(page.getByRole('dialog').last(), 'Salvar').click();
  await expect(owners).toHaveCount(0);
  await expect(button(page, /não tem proprietário/)).toHaveCount(0);

  await save(page);
  // The \s also matches a non-breaking space between the currency sign and the amount.
  await expect(details(page).locator('contract-info')).toContainText(/Parcela: R\$\s100\.000,00/);
  // The CPF typed on the way must be saved with the contact itself.
  expect(contactRecords(product.services).get(AGENCY, buyer.db_id)!.values['cpf']).toBeTruthy();
});

test('an edit keeps the period of a contract with invoices, and saves a changed amount', async ({ page, product }) => {
  const { code } = contracts(product).find((one) => one.has_invoice && one.indeterminate)!;
  await openContracts(page, product, code);
  // The second round changes only the amount of the item, so it shows that such a small edit is
  // saved as well. With 1.000,00 a month, the totals become 1.030,00 and 1.045,00.
  for (const [amount, total] of [
    ['30,00', 1030],
    ['45,00', 1045],
  ] as const) {
    await useMenu(page, 'Editar');
    const before = stored(product, code);
    await field(page, 'Valor mensal').fill('1.000,00');
    // The start is changed on purpose. As the contract has invoices, the next period and its due
    // date must come out as they were before the edit.
    await field(page, 'Início *').fill('03/01/2024');
    await next(page);
    // The contract may have no item in the first round. By the second it has one, and its amount
    // field is simply filled again.
    if (!before.items.length) {
      await button(form(page), /Adicionar item/).click();
      await field(page, 'Descrição').fill('Uniformes');
    }
    await field(page, 'Valor do item').fill(amount);
    await save(page);
    await expect(details(page).locator('item-row')).toContainText(amount);
    const { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due } = before;
    expect(nextInvoiceOf(stored(product, code))).toMatchObject({ start, end, due, total });
  }
  await expect(rowOf(page, code)).toContainText('12.000,00');
});

test('a payer whose CPF is unknown is no change of the contract, and can be completed', async ({ page, product }) => {
  const ofPayer = ({ contacts: [payer] }: StoredContract): boolean =>
    contactRecords(product.services).get(AGENCY, payer!.id)?.type === 'person';
  const { code } = contracts(product).find((one) => one.contract_type !== 'sale' && ofPayer(one))!;
  await openContracts(page, product, code);
  // Other services may send no CPF.
  await page.route(/\/contract\/code\//, async (route) => {
    if (route.request().method() !== 'GET') return route.fallback();
    const reply = await route.fetch();
    const contract = (await reply.json()) as Contract;
    // Takes the CPF out of each contact and leaves the rest of the answer as the server sent it.
    const contacts = contract.contacts.map(({ cpf: _, ...contact }) => contact);
    return route.fulfill({ response: reply, json: { ...contract, contacts } });
  });
  const link = button(page, /Falta o CPF/);
  await useMenu(page, 'Editar');
  await expect(form(page).locator('contract-contact')).toBeVisible();
  // An absent link would satisfy the next check at once, even before the contact has been looked
  // up, so the requests must have finished first.
  await page.waitForLoadState('networkidle');
  await expect(link).toHaveCount(0);
  await page.keyboard.press('Escape');
  // Escape closes the form without a question about unsaved changes, so finding the CPF did not
  // count as an edit.
  await expect(form(page)).toHaveCount(0);

  // Now the person cannot be read either, so the CPF stays unknown and the form offers to complete
  // it.
  await page.route(/\/person\//, (route) => route.fulfill({ status: 503, json: {} }));
  await useMenu(page, 'Editar');
  await expect(link).toBeVisible();
});
