/*
 * Checks what is still billed when a contract ends, and which periods a resting contract skips.
 * Ending is tested both by saving the form through the server and by calling `writeLastInvoices`
 * directly, and the amounts are compared with those that the form's own code computes, so both
 * sides have to agree. All tests share one server, and each one that needs a stored contract
 * inserts its own, copied from the first known one with other terms.
 */
import { type Contract, fillContract } from '#contracts/contract';
import { newContractItem } from '#contracts/inputs/item-rules';
import { owedByEnding } from '#contracts/form/saving';
import { type BilledPart, owedAtEnd } from '#contracts/last-invoices';
import { periodAfter } from '#contracts/next-invoice';
import type { Day } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { sumMoney } from '#core/money/money';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import { startTestServer, type TestServer } from '#local/test-client';
import { writesContractInvoices } from './contract-hooks.ts';
import { type ContractInvoice, writeLastInvoices } from './contract-invoices.ts';
import { contractRecords, type StoredContract } from './contract-records.ts';
import { behindRests, restsAfter } from './contract-rests.ts';

const database = 'porto-servicos';
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
// Only some tests set the clock, and the others must not inherit it.
afterEach(() => void vi.useRealTimers());
afterAll(() => server.close());

/** 1,800.00 a month, from the 10th on, paid after the period. */
const monthly = fillContract({
  ...{ contract_type: 'monthly_signature', start_at: '2026-01-10', end_at: '2027-01-10', due_day: '10' },
  ...{ monthly_value: 1800, value: 21_600, has_invoice: true },
  ...{ next_invoice_start_at: '2026-12-10', next_invoice_end_at: '2027-01-09', next_invoice_due_date: '2027-01-10' },
});
/**
 * Its next period ended on 24 November but is due only on 5 December, so on 27 November a whole
 * month and the begun one are both open.
 */
const waiting: Contract = {
  ...monthly,
  ...{ due_day: '25', start_at: '2026-01-25' },
  ...{ next_invoice_start_at: '2026-10-25', next_invoice_end_at: '2026-11-24', next_invoice_due_date: '2026-12-05' },
};
/**
 * The price of 1000 is split into three installments that don't come out even, which shows whether
 * the last cents are billed.
 */
const sale: Contract = { ...monthly, contract_type: 'sale', duration: 3, value: 1000, monthly_value: 1000 / 3 };
const daily: Contract = {
  ...monthly,
  ...{ contract_type: 'daily_signature', has_invoice: false, duration: 30, value: 300, daily_value: 10 },
  ...{ start_at: '2026-12-10', end_at: '2027-01-09' },
};
/**
 * `material` is owed once, but `uniforms` twice, so together they add 40 + 2 × 10 = 60.
 */
const material = { ...newContractItem('2026-12-10'), db_id: '1', description: 'Material', value: 40 };
const uniforms = { ...material, db_id: '2', value: 10, recurrent: true, repeat_total: 2 };

// Both rows stop the contract on 14 September, within the period from 10 September to 9 October.
// The second has no list of rests, so the day must come from `updated_at`.
it.each<[string, Partial<StoredContract>]>([
  ['its rest', { rests: [{ from: '2026-09-14', to: null }] }],
  ['only its last change', { updated_at: '2026-09-14T12:00:00.000Z' }],
])('bills a contract that is ended while it rests to the last day before, from %s', async (_, stopped) => {
  const [known] = contractRecords(server.services).all(database);
  const period = {
    next_invoice_start_at: '2026-09-10',
    next_invoice_end_at: '2026-10-09',
    next_invoice_due_date: '2026-10-10',
  };
  // Id and code are dropped so that the insert gives new ones. The known contract supplies the
  // remaining stored fields, and what is spread later overrides it.
  const { db_id: _id, code: _code, ...terms } = { ...known!, ...(monthly as unknown as StoredContract), ...period };
  const { db_id, code } = contractRecords(server.services).insert(database, {
    ...{ ...terms, contacts: known!.contacts, status: 'suspended' },
    ...stopped,
  });
  const ana = server.as('ana', database);
  const { body: opened } = await ana.get<Contract>(`/contract/code/${code}`);
  // The form is filled from what the server returned and sent back with only the status and the
  // answer changed, as when a user ends the contract.
  const ended = { ...fillContract(opened), status: 'ended' as const, next_invoice: 'generate_now' as const };
  expect((await ana.post(`/contract/code/${code}`, ended)).status).toBe(200);
  // 10 to 14 September are five days at 1800 / 30 = 60. The form is asked with a day in December,
  // and the server's clock isn't set, so the amount must depend on the stop and not on today.
  const invoices = invoiceRecords(server.services).all(database, { contract: db_id });
  // Five days, as the form has said
  expect([owedByEnding(ended, opened, '2026-12-28'), ...invoices.map((one) => one.original_value)]).toEqual([300, 300]);
});

// In the first row the period from 10 April is billed to the typed end: 21 days at 1200 / 30 = 40
// are 840. In the second, the end only moves along with the start, so the contract ends today, 2
// April, before the next period begins, and nothing is owed.
it.each<[string, Partial<Contract>, number[]]>([
  // 21 days
  ['to an end that is typed with the status', { end_at: '2027-04-30', duration: 14 }, [840]],
  ['to today if only its start was corrected', { start_at: '2026-03-12', end_at: '2028-03-12' }, []],
])('bills a contract that is ended %s', async (_, edits, expected) => {
  const [known] = contractRecords(server.services).all(database);
  const { db_id: _id, code: _code, ...terms } = { ...known!, ...(monthly as unknown as StoredContract) };
  const { db_id, code } = contractRecords(server.services).insert(database, {
    ...{ ...terms, contacts: known!.contacts, start_at: '2026-03-10', end_at: '2028-03-10', duration: 24 },
    ...{ monthly_value: 1200, value: 28_800, indeterminate: false, next_invoice_generate_in: '2027-04-30' },
    ...{ next_invoice_start_at: '2027-04-10', next_invoice_end_at: '2027-05-09', next_invoice_due_date: '2027-05-10' },
  });
  // Only `Date` is replaced, so the server's timers go on as usual. Noon in the agency's zone
  // keeps the day the same in UTC.
  vi.useFakeTimers({ toFake: ['Date'], now: instantOf('2027-04-02', '12:00', AGENCY_ZONE) });
  const ana = server.as('ana', database);
  const { body: opened } = await ana.get<Contract>(`/contract/code/${code}`);
  const ended = { ...fillContract(opened), ...edits, status: 'ended' as const, next_invoice: 'generate_now' as const };
  const { status } = await ana.post(`/contract/code/${code}`, ended);
  const invoices = invoiceRecords(server.services).all(database, { contract: db_id });
  expect([status, ...invoices.map((one) => one.original_value)]).toEqual([200, ...expected]);
});

// A day of the monthly contract costs 60, so 10 to 27 December are 18 days or 1080, and 1120 with
// the material. `waiting` owes 1800 for its full month and 3 × 60 for 25 to 27 November. The sale
// owes 1000 - 333.33 after one billed installment. The daily contract costs 10 a day, and no more
// than its 30 days are billed.
it.each<[string, Contract, Day, number, billed?: BilledPart]>([
  ['18 days', monthly, '2026-12-27', 1080],
  ['its items too', { ...monthly, items: [material] }, '2026-12-27', 1120],
  ['a month and 3 days', waiting, '2026-11-27', 1980],
  ['its last month', { ...monthly, indeterminate: false }, '2027-01-20', 1800],
  ['nothing more than a month that was billed ahead', { ...monthly, current_installment: 2 }, '2026-12-27', 0],
  ['nothing if that time is paid', monthly, '2026-12-09', 0],
  ['the rest of the price', { ...sale, current_installment: 2 }, '2026-12-27', 666.67, { count: 1, sum: 333.33 }],
  ['the items of each installment', { ...sale, items: [material, uniforms] }, '2026-12-27', 1060],
  ['5 of 30 days', daily, '2026-12-14', 50],
  ['all its days', daily, '2027-01-20', 300],
])('bills %s when a contract ends', (_, contract, today, total, billed = { count: 0, sum: 0 }) => {
  const { services } = server;
  const [known] = contractRecords(services).all(database);
  const { db_id: _id, code: _code, ...terms } = { ...known!, ...(contract as unknown as StoredContract) };
  const written: ContractInvoice[] = [];
  // Collects the invoices instead of storing them; `push` returns the new length, which serves as
  // the id. The handler stays set on the shared services, so tests that read stored invoices have
  // to come before this one.
  writesContractInvoices.set(services, (_database, invoice) => String(written.push(invoice)));
  const ended = contractRecords(services).insert(database, { ...terms, contacts: known!.contacts, status: 'ended' });
  const after = writeLastInvoices(services, database, ended, '', today);
  // The first sum is what the server writes, the second what the form announces.
  expect([sumMoney(written.map((invoice) => invoice.total)), owedAtEnd(contract, today, billed)]).toEqual([
    total,
    total,
  ]);
  // Ending bills a part of the term but must leave the agreed terms as they were.
  const { status, duration, end_at, value } = after;
  expect({ status, duration, end_at, value }).toEqual({
    status: 'ended',
    duration: contract.duration,
    end_at: contract.end_at,
    value: contract.value,
  });
});

// The period from 10 March to 9 April is paid on 25 April.
it.each([
  ['two days', '2026-04-14', '2026-04-16', ['2026-03-10', '2026-04-10', '2026-05-10']],
  ['three months', '2026-04-14', '2026-07-16', ['2026-03-10', '2026-04-10', '2026-07-10']],
  ['two months before the next period', '2026-03-05', '2026-05-12', ['2026-05-10', '2026-06-10', '2026-07-10']],
])('skips only whole periods of a contract that rests for %s', (_, from, to, starts) => {
  // In the second row the rest covers the periods from 10 May and 10 June completely, so these are
  // skipped. Those from 10 April and 10 July are only touched by it and stay. In the third row the
  // rest begins before 10 March, so the first two periods are dropped.
  const period = { next_invoice_start_at: '2026-03-10', next_invoice_end_at: '2026-04-09' };
  const active = {
    ...monthly,
    ...period,
    next_invoice_due_date: '2026-04-25',
    due_day: '10',
  } as unknown as StoredContract;
  // The inner call opens the rest on the day of the suspension, and the outer one closes it on the
  // day the contract is active again.
  const rests = restsAfter(
    { ...active, status: 'suspended', rests: restsAfter(active, 'suspended', from) },
    'active',
    to,
  );
  let next = behindRests({ ...active, rests }, to);
  // `starts` only sets the number of rounds. Each notes the start of the present period before
  // moving on, and rests are applied again after every step, since the following period may lie in
  // one too.
  const found = starts.map(() => {
    const start = next.next_invoice_start_at;
    next = behindRests({ ...next, ...periodAfter(next) }, to);
    return start;
  });
  expect(found).toEqual(starts);
});
