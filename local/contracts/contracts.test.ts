/*
 * Runs the contract routes, the invoice hook and the minute job against one test server filled
 * with the demo data. The helpers build a contract, post it and read it back as a client would,
 * while some tests go to the records directly to avoid the side effects of reading a page.
 * Invoices aren't stored anywhere but in a shared array, filled by a replaced hook. Server, array
 * and records are shared by all tests, so contracts made by one are still there for the next.
 */
import { type Contract, type ContractItem, type ContractListReply, fillContract } from '#contracts/contract';
import { firstReference } from '#contracts/next-invoice';
import { addDays, addMonths, partsOf } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { Revisions } from '#timeline/revision';
import { contractRecords } from './contract-records.ts';
import { contracts } from './contracts.ts';
import { type ContractInvoice, nextInvoiceOf, pastInvoicesOf } from './contract-invoices.ts';
import { writesContractInvoices } from './contract-hooks.ts';

let server: TestServer;
let ana: TestClient;
/**
 * Grows over the whole run. Tests compare it with a length taken earlier, filter it by contract
 * code, or empty it first.
 */
const written: ContractInvoice[] = [];
const now = agencyDay();

beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana', 'porto-servicos');
  // push returns the new length, so the first invoice is answered with '1', the second with '2'
  // and so on.
  writesContractInvoices.set(server.services, (_, invoice) => String(written.push(invoice)));
});
afterAll(() => server.close());

/**
 * The last name given becomes the payer, so contacts('Embaré', 'Gonzaga') lets Gonzaga pay. Each
 * name must find at least one contact, of which the first is taken.
 */
const contacts = (...names: string[]): Contract['contacts'] =>
  names.map((name) => {
    const [contact] = contactRecords(server.services).page('porto-servicos', { search: name }).rows;
    return { db_id: String(contact!.db_id), payer: name === names.at(-1) } as Contract['contacts'][number];
  });
/**
 * Needs the running server to look contacts up, so it can be called only inside tests; the table
 * of refused changes below holds plain changes for that reason. The value of 3600 is twelve months
 * of 300, and change comes last so that it can replace any field.
 */
const given = (change: Partial<Contract> = {}): object => {
  const contract = {
    contract_type: 'monthly_signature',
    monthly_value: 300,
    value: 3600,
    contacts: contacts('Embaré', 'Gonzaga'),
  } as const;
  return fillContract({
    ...contract,
    start_at: now,
    due_day: String(partsOf(now).day),
    description: 'Zeladoria',
    ...change,
  });
};
/**
 * Reading the contract back is more than a check: that route also generates invoices that are due,
 * so a contract created with a past or present generation date may be billed before this returns.
 */
const create = async (change: Partial<Contract> = {}): Promise<Contract> => {
  const { code } = (await ana.post<{ code: string }>('/contracts', given(change))).body;
  return read(code);
};
const read = async (code: string | null): Promise<Contract> => (await ana.get<Contract>(`/contract/code/${code}`)).body;
/**
 * Sends the whole contract back with the change on top, as a form does. Fields that a test doesn't
 * name therefore go back with the values the client last saw.
 */
const save = async (contract: Contract, change: Partial<Contract>): Promise<Contract> => {
  const { status } = await ana.post(`/contract/code/${contract.code}`, { ...contract, ...change });
  expect(status).toBe(200);
  return read(contract.code);
};
/**
 * By default a single charge of 40 that is due today and new to the contract, which is what the
 * action 'POST' says.
 */
const item = (change: Partial<ContractItem>): ContractItem => ({
  action: 'POST',
  description: 'Material',
  value: 40,
  due_date: now,
  start_date: now,
  recurrent: false,
  repeat_total: 1,
  repeat_index: 1,
  until_due_date: false,
  ...change,
});

// Each row spoils one thing in a contract that is otherwise accepted. The daily contract fails
// because given sets a monthly price but no daily one.
it.each<[Partial<Contract>, string]>([
  [{ contacts: [] }, 'The contract must have a contact'],
  [{ value: 0 }, "'value' should be greater than zero."],
  [{ monthly_value: 0 }, "'monthly_value' should be greater than zero."],
  [{ contract_type: 'daily_signature' }, "'daily_value' should be greater than zero."],
  [{ end_at: '2020-01-01' }, "The params 'end_at' can not be less than params 'start_at'"],
  [{ contract_type: 'sale' }, 'The params property is required'],
  [{ due_day: 'logo' }, "Params 'due_day' is invalid"],
])('refuses %o', async (change, message) => {
  expect(await ana.post('/contracts', given(change))).toMatchObject({ status: 400, body: { message } });
});

it('writes the next invoice when it is asked to, for who pays, and then keeps the contract', async () => {
  const items = [
    item({ recurrent: true, repeat_total: 3 }),
    item({ description: 'Bonificação até o vencimento', value: -15, until_due_date: true }),
  ];
  // The payer was sent last but is expected first in the reply.
  const contract = await create({ items, next_invoice: 'generate_now', fine_percent_late_payment: 2 });
  const invoice = written.at(-1)!;
  expect(contract.contacts.map((contact) => [contact.name, contact.payer])).toEqual([
    ['Condomínio Edifício Gonzaga', true],
    ['Condomínio Praia do Embaré', false],
  ]);
  // The total is 300 + 40 = 340. The bonus of -15 isn't taken off, because it holds only until the
  // due date; it is carried apart as a discount of 15.
  expect(invoice).toMatchObject({
    payer: Number(contract.contacts[0]!.db_id),
    start: now,
    value: 300,
    total: 340,
    discount: 15,
    fine_percent: 2,
  });
  // The next period begins the day after the billed one ends. Its value is again 340, now without
  // any discount, since the bonus was for one invoice only.
  expect(contract).toMatchObject({
    has_invoice: true,
    next_invoice_start_at: addDays(invoice.end, 1),
    next_invoice_value: 340,
  });
  // The material moved from 1 to 2 of 3, and the bonus is gone from the list.
  expect(contract.items.map((one) => one.repeat_index)).toEqual([2]);
  expect(await ana.delete(`/contract/${contract.db_id}`)).toMatchObject({
    status: 400,
    body: { message: 'Contract has invoice' },
  });

  // A page that was opened earlier asks for an invoice that exists by now.
  const count = written.length;
  // The start date sent here is that of the period already billed. The save still succeeds, but no
  // second invoice is written for that period.
  await save(contract, { next_invoice_start_at: now, next_invoice: 'generate_now' });
  expect(written.length).toBe(count);
  const next = await save(contract, { next_invoice: 'generate_now' });
  expect([written.length, next.next_invoice_start_at]).toEqual([count + 1, addDays(written.at(-1)!.end, 1)]);
});

it('generates due invoices automatically, once', async () => {
  // The generation date is today, so the reading inside create already finds the invoice due. The
  // list requested afterwards must not add another.
  const contract = await create({ ...firstReference(now), next_invoice_generate_in: now });
  const own = (): ContractInvoice[] => written.filter((invoice) => invoice.contract.code === contract.code);
  await ana.get('/contracts');
  expect(own()).toHaveLength(1);
  // With 'not_generate' the generation date moves past today although no invoice came of it.
  const later = await create({
    ...firstReference(now),
    next_invoice_due_date: addDays(now, 2),
    next_invoice_generate_in: now,
    next_invoice: 'not_generate',
  });
  expect([later.next_invoice_generate_in! > now, later.has_invoice]).toEqual([true, false]);
});

it('generates due invoices every minute, even if one contract fails', async () => {
  const ids = [(await create()).db_id!, (await create()).db_id!];
  // The records are changed directly, because saving and reading through the routes would bill the
  // contracts before the minute job gets to them. For the same reason billed looks at the records
  // instead of asking for a page.
  for (const id of ids)
    contractRecords(server.services).update('porto-servicos', id, { next_invoice_generate_in: now });
  const write = writesContractInvoices.get(server.services)!;
  const log = vi.spyOn(console, 'error').mockReturnValue();
  writesContractInvoices.set(server.services, (database, invoice, by) => {
    // The id in the record and the one sent to clients differ in type, hence the conversion to a
    // string.
    if (String(invoice.contract.db_id) === ids[0]) throw new Error('full');
    return write(database, invoice, by);
  });
  const billed = (): boolean[] =>
    ids.map((id) => contractRecords(server.services).get('porto-servicos', id)!.has_invoice);
  contracts.everyMinute!(server.services);
  // The failure of the first contract is logged once and doesn't keep the second from being
  // billed.
  expect([billed(), log.mock.calls.length]).toEqual([[false, true], 1]);
  writesContractInvoices.set(server.services, write);
  const count = written.length;
  // With the working hook back, the first round catches up on the contract that failed and the
  // second finds nothing left, so just one invoice is added.
  for (let i = 0; i < 2; i++) contracts.everyMinute!(server.services);
  expect([billed(), written.length]).toEqual([[true, true], count + 1]);
  log.mockRestore();
});

it('ends a sale with its last installment, to the cent', async () => {
  const sales = server.as('ana');
  const sale = (await sales.get<ContractListReply>('/contracts?search_text=Jurema&search_type=property_address')).body
    .contracts[0]!;
  // Puts the sale at installment 3 of 3 with a price of 333.333..., which isn't a whole number of
  // cents. The invoice is expected to total 333.33.
  const change = {
    ...sale,
    current_installment: 3,
    duration: 3,
    value: 1000,
    monthly_value: 1000 / 3,
    has_invoice: true,
  };
  await sales.post(`/contract/code/${sale.code}`, change);
  const stored = contractRecords(server.services).byCode('serra-azul', sale.code!)!;
  expect(nextInvoiceOf(stored)).toMatchObject({ description: 'Parcela 3 de 3', total: 333.33 });
  await sales.post(`/contract/code/${sale.code}`, { ...change, next_invoice: 'generate_now' });
  const after = (await sales.get<Contract>(`/contract/code/${sale.code}`)).body;
  // After the last installment the number stays at 3 instead of moving to 4, and the due date is
  // null because no invoice follows. Asking for one more is refused with 400.
  expect([after.current_installment, after.next_invoice_due_date]).toEqual([3, null]);
  expect((await sales.post(`/contract/code/${sale.code}`, { ...after, next_invoice: 'generate_now' })).status).toBe(
    400,
  );
});

it('lets a price follow its index with the first period that begins after a year', async () => {
  // Thirteen months and three days ago leaves room for twelve monthly periods at the old price and
  // for at least one that begins after the first year.
  const start_at = addDays(addMonths(now, -13), -3);
  const terms = {
    start_at,
    last_annual_readjustment_at: start_at,
    due_day: String(partsOf(start_at).day),
    annual_readjustment: { name: 'IGP-M', db_id: '1' },
  };
  const from = written.length;
  // The generation date lies as far back as the start, so all overdue periods are billed by the
  // time create returns. Only invoices added after from belong to this contract.
  const late = await create({ ...terms, ...firstReference(start_at), next_invoice_generate_in: start_at });
  const prices = written.slice(from).map((invoice) => invoice.value);
  // The first twelve invoices cost 300. Those after them have the price that the contract shows
  // now.
  expect([prices.slice(0, 12), prices.slice(12).every((price) => price === late.monthly_value)]).toEqual([
    Array(12).fill(300),
    true,
  ]);
  expect([late.monthly_value > 300, late.next_invoice_value]).toEqual([true, late.monthly_value]);
  // The readjustment raises the current price but leaves the initial value at 12 x 300 = 3600.
  expect(late).toMatchObject({ initial_value: 3600 });

  // Paid in advance, the invoice for the new year is generated before the year is over, and has the new price.
  const renewed = addDays(now, 9);
  // The next period begins in nine days, exactly twelve months after the start, which makes it the
  // first one with a new price. Its invoice is already due for generation today.
  const begun = addMonths(renewed, -12);
  const ahead = await create({
    ...terms,
    start_at: begun,
    last_annual_readjustment_at: begun,
    due_day: String(partsOf(renewed).day),
    billing_mode: 'early',
    next_invoice_start_at: renewed,
    next_invoice_end_at: addDays(addMonths(renewed, 1), -1),
    next_invoice_due_date: renewed,
    next_invoice_generate_in: now,
  });
  expect([written.at(-1)!.value > 300, ahead.monthly_value]).toEqual([true, written.at(-1)!.value]);

  // A contract that was entered while running has the present price.
  const running = await create({ ...terms, ...firstReference(now), in_progress: true, initial_value: 1 });
  expect(running.monthly_value).toBe(300);
});

it('changes the items that say so, and leaves hired insurances to the insurer', async () => {
  const contract = await create({ items: [item({}), item({ value: 60 }), item({ value: 80 })] });
  const [first, second, third] = contract.items;
  // The action decides, not the difference in values. The first item comes back with a value of 1
  // but keeps 40, the second is set to 2, the third is removed and the last one is added.
  const items = [
    { ...first!, value: 1 },
    { ...second!, value: 2, action: 'PUT' as const },
    { ...third!, action: 'DELETE' as const },
    item({ value: 3 }),
  ];
  const insurance = {
    description: 'x',
    start_at: now,
    end_at: now,
    value: 1,
    notes: '',
    source: 'migra',
    insurance_id: 'made up',
  } as Contract['insurances'][number];
  // The next invoice is 300 + 40 + 2 + 3 = 345. The insurance with an insurer's number that came
  // from the client isn't kept.
  const after = await save(contract, { items, insurances: [insurance] });
  expect([after.items.map((one) => one.value), after.insurances, after.next_invoice_value]).toEqual([
    [40, 2, 3],
    [],
    345,
  ]);
});

it('does not bill the time in which a contract was suspended', async () => {
  const { body } = await ana.get<ContractListReply>('/contracts?search_text=suspended&search_type=status');
  const [resting] = body.contracts;
  const stored = contractRecords(server.services).get('porto-servicos', resting!.db_id!)!;
  // Makes sure that the case is a real one: the stored period ran out while the contract was
  // suspended.
  expect(stored.next_invoice_end_at! < now).toBe(true);
  // Emptied so that written[0] below can only be an invoice caused by this save.
  written.length = 0;
  const after = await save(resting!, { status: 'active' });
  // The period moved up to the present: it ends today or later and began less than a month ago.
  expect([after.next_invoice_end_at! >= now, after.next_invoice_start_at! > addMonths(now, -1)]).toEqual([true, true]);
  // The form shows the period that is billed next. On some days its invoice is already due.
  expect(written[0]?.start ?? after.next_invoice_start_at).toBe(resting!.next_invoice_start_at);
});

it.each([
  ['search_text=gonzaga&search_type=contact_fullname', 'Condomínio Edifício Gonzaga'],
  ['search_text=60.746.948&search_type=contacts_cnpj', 'Condomínio Edifício Gonzaga'],
  ['search_text=sindico@embare&search_type=contact_email', 'Condomínio Praia do Embaré'],
  ['smart_list=contracts_to_finish&start_at=2020-01-01&end_at=2099-01-01', 'Condomínio Edifício Gonzaga'],
  [
    'smart_list=insurance_and_additional_to_expire&start_at=2020-01-01&end_at=2099-01-01',
    'Condomínio Edifício Gonzaga',
  ],
])('lists %s', async (query, name) => {
  const { contracts, count, value_total } = (await ana.get<ContractListReply>(`/contracts?${query}`)).body;
  expect(contracts.map((contract) => contract.contacts[0]!.name)).toContain(name);
  // The count equals the rows received because each of these lists fits on one page; the total is
  // summed in money, not with plain additions.
  expect([count, value_total]).toEqual([contracts.length, sumMoney(contracts.map((contract) => contract.value))]);
});

it('goes on with the list that a cursor belongs to, whatever list the page has chosen', async () => {
  // A page holds 30 contracts, so 30 more on top of the demo data make sure that there is a second
  // page.
  for (let i = 0; i < 30; i++) await create();
  const first = (await ana.get<ContractListReply>('/contracts')).body;
  // Asks for all contracts together with a cursor from the default list. The cursor wins: the
  // second page goes on with active contracts only.
  const next = (await ana.get<ContractListReply>(`/contracts?smart_list=all&start_at=&end_at=&cursor=${first.cursor}`))
    .body;
  const all = [...first.contracts, ...next.contracts];
  // As many different codes as the count says means that nothing is missing or repeated between
  // the pages. The empty cursor marks the end.
  expect([first.contracts.length, new Set(all.map((contract) => contract.code)).size, next.cursor]).toEqual([
    30,
    first.count,
    '',
  ]);
  expect(all.every((contract) => contract.status === 'active')).toBe(true);
});

it('saves the checklist separately, and shows contracts only to users with access', async () => {
  const contract = await create();
  // Only the second step is checked, so a mix-up of steps would show.
  const checklist = contract.checklist.map((step, i) => ({ ...step, checked: i === 1 }));
  await ana.post(`/contract/code/${contract.code}/checklist`, { checklist });
  expect((await read(contract.code)).checklist).toEqual(checklist);
  expect((await server.as('bruno').get('/contracts')).status).toBe(403);
});

it('restores a contract without billing anything again', async () => {
  const items = [
    item({ description: 'Uniformes', recurrent: true, repeat_total: 5 }),
    item({ description: 'Chaves' }),
    item({ description: 'Ronda', recurrent: true, repeat_total: 5 }),
  ];
  const first = await create({ items, next_invoice: 'generate_now' });
  // Two items are left, because the keys were charged once and went with the first invoice.
  const [uniforms, round] = first.items;
  const changed = await save(first, {
    monthly_value: 500,
    value: 6000,
    items: [
      { ...round!, action: 'DELETE' },
      { ...uniforms!, value: 1, action: 'PUT' },
    ],
  });
  // This second invoice is written while the round is deleted and the uniforms cost 1.
  const billed = await save(changed, { next_invoice: 'generate_now' });
  await save(billed, { items: [...billed.items, item({ description: 'Estorno', value: -20, action: 'POST' })] });
  const { revisions } = (await ana.get<Revisions>(`/revision/signature_and_sale?code=${first.code}`)).body;
  // Revisions come newest first, so the last one is the contract as it was created.
  await ana.post(`/revision/signature_and_sale/${revisions.at(-1)!.revision_key}`);
  const back = await read(first.code);
  // Values return to 40, but the counters don't return to 1: both recurring items stand at 3 after
  // two invoices, even the round that was deleted before the second. The keys stay away as they
  // were billed, and the credit added later survives.
  expect(back.items.map((one) => [one.description, one.value, one.repeat_index])).toEqual([
    ['Uniformes', 40, 3],
    ['Ronda', 40, 3],
    ['Estorno', -20, 1],
  ]);
  // The next invoice is 300 + 40 + 40 - 20 = 360.
  expect([back.monthly_value, back.next_invoice_value]).toEqual([300, 360]);
});

it('restores a deleted contract', async () => {
  const contract = await create();
  expect((await ana.delete(`/contract/${contract.db_id}`)).status).toBe(200);
  const { revisions } = (await ana.get<Revisions>(`/revision/signature_and_sale?code=${contract.code}`)).body;
  expect(revisions.map((revision) => revision.action)).toEqual(['deleted', 'created']);
  // Restoring the newest revision, the deletion itself, brings the contract back with the same
  // code and content.
  expect((await ana.post(`/revision/signature_and_sale/${revisions[0]!.revision_key}`)).body).toMatchObject({
    details: { code: contract.code },
  });
  expect(await read(contract.code)).toEqual(contract);
});

it('tells a story that holds together', () => {
  // Goes through both agencies, including what the tests above left behind: contacts and
  // properties must exist, and has_invoice must agree with the past invoices worked out from the
  // contract.
  for (const database of ['porto-servicos', 'serra-azul'])
    for (const contract of contractRecords(server.services).all(database)) {
      for (const { id } of contract.contacts) expect(contactRecords(server.services).get(database, id)).toBeDefined();
      if (contract.property_id)
        expect(propertyRecords(server.services).get(database, contract.property_id)).toBeDefined();
      expect(contract.has_invoice).toBe(pastInvoicesOf(contract).length > 0);
    }
});

it('charges what the agency usually does if a new contract says nothing about it', async () => {
  // given fills in both rates, so they are taken out here to let the server choose: 2 percent once
  // and 0.033 percent as interest.
  const { fine_percent_late_payment: _, interest_percent_late_payment: _perDay, ...sent } = given() as Contract;
  const { code } = (await ana.post<{ code: string }>('/contracts', sent)).body;
  expect(await read(code)).toMatchObject({ fine_percent_late_payment: 2, interest_percent_late_payment: 0.033 });
});
