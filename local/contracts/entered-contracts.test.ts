/*
 * Enters contracts through the form's own functions and the server, then lets four months pass day
 * by day and compares all invoices that came up. Some contracts are changed once on the way, for
 * example activated or ended. The clock is faked for the whole run, and each case sets it back to
 * the day of entry. The cases share one server, so each reads only the invoices of its own
 * contract.
 */
import type { Contract } from '#contracts/contract';
import { edit, toCreate, toEdit } from '#contracts/form/contract-edits';
import { asksAboutInvoice, owedByEnding, toSent } from '#contracts/form/saving';
import { addDays, type Day } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { AGENCY_ZONE } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { contractRecords } from './contract-records.ts';
import { contracts } from './contracts.ts';

const AGENCY = 'porto-servicos';
const ENTERED = '2026-12-28';
/**
 * Replaces `Date` alone, as requests to the server still need real timers. Calling it again moves
 * the day.
 */
const setClock = (day: Day): void =>
  void vi.useFakeTimers({ toFake: ['Date'], now: instantOf(day, '12:00', AGENCY_ZONE) });

let server: TestServer;
beforeAll(async () => {
  // The clock comes first, so that the server already starts on the day of entry.
  setClock(ENTERED);
  server = await startTestServer();
});
afterAll(async () => {
  await server.close();
  vi.useRealTimers();
});

/**
 * Changes are applied one after another, as a user types them, so their order counts: the contract
 * type comes before the daily value, the start before `in_progress`.
 */
type Edits = Partial<Contract>[];
const MONTHLY: Edits = [{ monthly_value: 300 }, { due_day: '10' }];
const RUNS: Edits = [...MONTHLY, { start_at: '2026-02-10' }, { in_progress: true }, { initial_value: 3600 }];
const AUGUST: Edits = [...MONTHLY, { start_at: '2026-08-10' }, { next_invoice_due_date: '2027-01-10' }];
const TWO_MONTHS: Edits = [...MONTHLY, { duration: 2 }, { indeterminate: false }];
const DAYS: Edits = [{ contract_type: 'daily_signature' }, { daily_value: 10 }, { duration: 5 }];
const SUSPENDED = { status: 'suspended' } as const;
const IN_REVIEW = { status: 'in_review' } as const;
const ACTIVE = { status: 'active' } as const;
const ENDED = { status: 'ended' } as const;

/** Saves the form as a user does who answers the question about the next invoice. */
async function save(path: string, edits: Edits, opened: Contract, today: Day, generate: boolean): Promise<string> {
  const ana: TestClient = server.as('ana', AGENCY);
  // Each change passes through `edit` on top of the result of the one before.
  const edited = edits.reduce<Contract>((contract, changes) => edit(contract, changes, today), opened);
  // The answer is sent only if the form would ask for it; otherwise it is undefined.
  const asks = owedByEnding(edited, opened, today) > 0 || asksAboutInvoice(edited, today);
  const { status, body } = await ana.post<{ code: string }>(path, toSent(edited, today, asks ? generate : undefined));
  expect(status).toBe(200);
  // Generates what is due by now.
  await ana.get(`/contract/code/${body.code}`);
  return body.code;
}

/**
 * Each line holds start, end, amount and due day of an invoice, without the years.
 */
const january = ['12-10 01-09 300 01-10', '01-10 02-09 300 02-10'];
const march = ['02-10 03-09 300 03-10', '03-10 04-09 300 04-10'];
const since = (due: string): string[] =>
  ['08-10 09-09', '09-10 10-09', '10-10 11-09', '11-10 12-09', '12-10 01-09'].map((period) => `${period} 300 ${due}`);

// At 300 a month a day costs 10, so 28 December to 4 January are 8 days or 80. Suspension skips
// the periods that lie wholly within it, while a contract in review is billed for them later. What
// is overdue at a change is due five days after it, for instance on 20 March after 15 March. The
// contract for two months costs 600 in all, so its last part is 600 - 130 - 300 = 170; when
// extended, the other 130 of that month follow.
it.each<[string, Edits, [Day, Partial<Contract>] | undefined, boolean, string[]]>([
  ['running', RUNS, undefined, true, [...january, ...march]],
  [
    'running, and billed elsewhere until its next due day',
    [...RUNS, { due_day: '5' }],
    undefined,
    false,
    [...['01-05 02-04 300 02-05', '02-05 03-04 300 03-05', '03-05 04-04 300 04-05', '04-05 05-04 300 05-05']],
  ],
  [
    'new, with a first invoice that has to wait',
    [...MONTHLY, { due_day: '5' }],
    undefined,
    false,
    [
      ...['12-28 01-04 80 02-05', '01-05 02-04 300 02-05', '02-05 03-04 300 03-05', '03-05 04-04 300 04-05'],
      '04-05 05-04 300 05-05',
    ],
  ],
  [
    'paid in advance, weeks after its start',
    [...MONTHLY, { start_at: '2026-12-10' }, { billing_mode: 'early' }],
    undefined,
    true,
    [
      ...['12-10 01-09 300 12-28', '01-10 02-09 300 01-10', '02-10 03-09 300 02-10', '03-10 04-09 300 03-10'],
      '04-10 05-09 300 04-10',
    ],
  ],
  ['running and suspended', [...RUNS, SUSPENDED], ['2027-03-15', ACTIVE], true, ['12-10 01-09 300 03-20', march[1]!]],
  ['running and suspended, and ends', [...RUNS, SUSPENDED], ['2027-01-14', ENDED], true, ['12-10 12-28 190 01-19']],
  [
    'running and in review',
    [...RUNS, IN_REVIEW],
    ['2027-02-15', ACTIVE],
    true,
    [...['12-10 01-09 300 02-20', '01-10 02-09 300 02-20'], ...march],
  ],
  [
    'suspended since August',
    [...AUGUST, SUSPENDED],
    ['2027-01-12', ACTIVE],
    true,
    [...since('01-17'), ...[january[1]!, ...march]],
  ],
  [
    'in review since August',
    [...AUGUST, IN_REVIEW],
    ['2027-01-12', ACTIVE],
    true,
    [...since('01-17'), ...[january[1]!, ...march]],
  ],
  ['for two months', TWO_MONTHS, undefined, true, ['12-28 01-09 130 01-10', january[1]!, '02-10 02-27 170 03-10']],
  [
    'for two months, and is extended after its end',
    TWO_MONTHS,
    ['2027-04-10', { ...ACTIVE, duration: 4 }],
    true,
    [
      ...['12-28 01-09 130 01-10', january[1]!, '02-10 02-27 170 03-10'],
      ...['02-28 03-09 130 04-15', '03-10 04-09 300 04-15'],
    ],
  ],
  ['for days', DAYS, undefined, true, ['12-28 01-01 50 01-28']],
  ['for days, in review', [...DAYS, IN_REVIEW], ['2027-01-20', ACTIVE], true, ['12-28 01-01 50 01-28']],
])('bills each day once if a contract was entered as %s', async (_, edits, change, generate, expected) => {
  let today = ENTERED;
  setClock(today);
  const [known] = contractRecords(server.services).all(AGENCY);
  // The payer is borrowed from a known contract, as the new one needs an existing contact.
  const contacts = [{ db_id: String(known!.contacts[0]!.id), payer: true }] as Contract['contacts'];
  const terms = [{ contacts, description: 'Portaria' }, ...edits];
  const code = await save('/contracts', terms, toCreate('saas', today), today, generate);
  // The last day that is played is 28 April 2027. The clock must move before the job runs, as the
  // job is called directly here, once for each day.
  while (today < '2027-04-28') {
    today = addDays(today, 1);
    setClock(today);
    contracts.everyMinute!(server.services);
    // The change is saved after that day's job, on a contract that is opened afresh, so it
    // includes what has been billed meanwhile.
    if (today !== change?.[0]) continue;
    const { body } = await server.as('ana', AGENCY).get<Contract>(`/contract/code/${code}`);
    await save(`/contract/code/${code}`, [change[1]], toEdit(body, today), today, generate);
  }
  const { db_id, status } = contractRecords(server.services).byCode(AGENCY, code)!;
  const invoices = invoiceRecords(server.services).all(AGENCY, { contract: db_id });
  const billed = invoices.map((one) => [one.start_at, one.end_at, one.original_value, one.due_date].join(' '));
  expect(billed.map((line) => line.replaceAll(/202\d-/g, ''))).toEqual(expected);
  // Contracts that have run out don't count as active.
  const over = terms.includes(DAYS[0]!) || (terms.includes(TWO_MONTHS.at(-1)!) && !change) || change?.[1] === ENDED;
  // `over` finds the presets by identity, which works because the rows spread the very objects of
  // `DAYS` and `TWO_MONTHS`.
  expect(status).toBe(over ? 'ended' : 'active');
});
