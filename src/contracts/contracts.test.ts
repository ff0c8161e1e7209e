/*
 * Checks how contracts move from invoice to invoice, what an invoice amounts to, what a new
 * contract starts with, and which requests the service sends. The first three parts call plain
 * functions with contracts from the helpers below, where each row states only what differs. The
 * service's tests run against Angular's HTTP testing backend and set up the injector anew for each
 * test.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type Contract, type ContractItem, fillContract, newContract } from './contract';
import { ContractService } from './contract.service';
import { afterNextInvoice, nextInvoiceValue } from './next-invoice';

/**
 * A recurring item on number 2 of 12, worth 20 and without an `action`, so it counts unless a row
 * changes that.
 */
const item = (change: Partial<ContractItem>): ContractItem => ({
  description: 'Uniformes',
  value: 20,
  due_date: '2024-01-01',
  start_date: '2024-01-01',
  recurrent: true,
  repeat_total: 12,
  repeat_index: 2,
  until_due_date: false,
  ...change,
});
/**
 * The invoice is due on the period's last day unless a row names another day.
 */
const period = (start: string, end: string, due = end): Partial<Contract> => ({
  next_invoice_start_at: start,
  next_invoice_end_at: end,
  next_invoice_due_date: due,
});
/**
 * A contract over 12 months of 100 each, hence the total of 1200; the duration is the default of
 * `fillContract`. `has_invoice` is true, so rows about a first invoice must reset it. The changes
 * are spread last and win.
 */
const monthly = (change: Partial<Contract>): Contract =>
  fillContract({
    contract_type: 'monthly_signature',
    start_at: '2023-01-10',
    due_day: '10',
    monthly_value: 100,
    value: 1200,
    has_invoice: true,
    ...change,
  });

// The expected dates are the next period's start and end, its due date and the day of generation.
// The start is the day after the former end. The last date lies 10 days before the due date, the
// default of `fillContract`, except in the first row, which sets 5: 10 March gives 5 March. Due
// day "30" runs over in February 2023, to 2 March, while the last-day setting stays within the
// month.
it.each<[string, Partial<Contract>, string[]]>([
  [
    'by a month',
    { ...period('2024-01-11', '2024-02-10'), next_invoice_generate_days_before: 5 },
    ['2024-02-11', '2024-03-10', '2024-03-10', '2024-03-05'],
  ],
  [
    'by calendar months where it was entered on the first of one',
    period('2024-01-01', '2024-01-31'),
    ['2024-02-01', '2024-02-29', '2024-02-10', '2024-01-31'],
  ],
  [
    'to the last day of a month',
    { ...period('2024-01-01', '2024-01-31'), due_day: 'last_day_of_month' },
    ['2024-02-01', '2024-02-29', '2024-02-29', '2024-02-19'],
  ],
  [
    'to its first day where it is billed early',
    { ...period('2024-03-05', '2024-04-04'), due_day: '5', billing_mode: 'early' },
    ['2024-04-05', '2024-05-04', '2024-04-05', '2024-03-26'],
  ],
  [
    'to its due day where it is billed early, but from another day on',
    { ...period('2024-07-05', '2024-08-04', '2024-07-15'), due_day: '15', billing_mode: 'early' },
    ['2024-08-05', '2024-09-04', '2024-08-15', '2024-08-05'],
  ],
  [
    'to the due day before it where that was chosen',
    { ...period('2024-07-25', '2024-08-24', '2024-07-20'), due_day: '20', billing_mode: 'early' },
    ['2024-08-25', '2024-09-24', '2024-08-20', '2024-08-10'],
  ],
  [
    'to the due day in the month after its start where the former one was too',
    { ...period('2024-01-25', '2024-02-24', '2024-02-05'), due_day: '5', billing_mode: 'early' },
    ['2024-02-25', '2024-03-24', '2024-03-05', '2024-02-24'],
  ],
  [
    'to the nearer due day where the former invoice was due with its period',
    { ...period('2024-04-25', '2024-05-24', '2024-04-25'), due_day: '5', billing_mode: 'early' },
    ['2024-05-25', '2024-06-24', '2024-06-05', '2024-05-26'],
  ],
  [
    'from due day to due day of a sale',
    { ...period('2024-04-01', '2024-04-30', '2024-05-15'), due_day: '15', contract_type: 'sale' },
    ['2024-05-01', '2024-05-31', '2024-06-15', '2024-06-05'],
  ],
  [
    'past a day that a month lacks',
    { ...period('2023-01-01', '2023-01-28'), due_day: '30' },
    ['2023-01-29', '2023-02-28', '2023-03-02', '2023-02-20'],
  ],
  [
    'from the first of a month to the first of the next, also behind a short one',
    { ...period('2025-06-01', '2025-06-30', '2025-07-01'), due_day: '1' },
    ['2025-07-01', '2025-07-31', '2025-08-01', '2025-07-22'],
  ],
  [
    'by calendar months where the first is paid ahead',
    { ...period('2025-02-01', '2025-02-28', '2025-02-01'), due_day: '1', billing_mode: 'early' },
    ['2025-03-01', '2025-03-31', '2025-03-01', '2025-02-19'],
  ],
  [
    'from last day to last day',
    { ...period('2024-12-31', '2025-01-30', '2025-01-31'), due_day: 'last_day_of_the_month' },
    ['2025-01-31', '2025-02-27', '2025-02-28', '2025-02-18'],
  ],
  [
    "to March's installment where February's fell into March",
    { ...period('2025-01-30', '2025-03-01', '2025-03-02'), due_day: '30', contract_type: 'sale' },
    ['2025-03-02', '2025-03-29', '2025-03-30', '2025-03-20'],
  ],
  [
    'from a due date that ran over the end of its month to the next one',
    { ...period('2026-03-31', '2026-04-30', '2026-05-01'), due_day: '30', contract_type: 'sale' },
    ['2026-05-01', '2026-05-30', '2026-05-30', '2026-05-20'],
  ],
])('moves the next invoice on %s', (_, change, dates) => {
  const next = afterNextInvoice(monthly(change));
  expect([
    next.next_invoice_start_at,
    next.next_invoice_end_at,
    next.next_invoice_due_date,
    next.next_invoice_generate_in,
  ]).toEqual(dates);
});

it('takes along the items that go on, and counts the installments of a sale alone', () => {
  // Of these three only the first goes on, from number 2 to 3. The second has reached 12 of 12 and
  // the third isn't recurrent.
  const items = [item({}), item({ repeat_index: 12 }), item({ recurrent: false })];
  const next = afterNextInvoice(monthly({ items, ...period('2024-01-11', '2024-02-10') }));
  // The 120 are the monthly 100 and the remaining item's 20. The installment stays at 1, because
  // the contract isn't a sale.
  expect([next.items.map((one) => one.repeat_index), nextInvoiceValue(next), next.current_installment]).toEqual([
    [3],
    120,
    1,
  ]);
  // A sale's count goes up by one but stops at the duration: 3 becomes 4, while 12 of 12 stays 12.
  const sale = (current_installment: number): number =>
    afterNextInvoice(monthly({ contract_type: 'sale', duration: 12, current_installment })).current_installment;
  expect([sale(3), sale(12)]).toEqual([4, 12]);
});

// Partial months count in thirtieths of the monthly value. From 10 to 31 March are 22 days, and 22
// × 30 = 660 of 900; the term's last month has 27 thirtieths, 810. The former price of 90 applies
// because the period begins before its `until`. A daily contract bills its `value` of 1500 and
// ignores the monthly 70. In the last row 100 - 50 = 50, as the item marked "DELETE" doesn't
// count.
it.each<[string, Partial<Contract>, number]>([
  [
    'the days until the first due day',
    {
      has_invoice: false,
      start_at: '2025-03-10',
      due_day: '1',
      monthly_value: 900,
      ...period('2025-03-10', '2025-03-31'),
    },
    660,
  ],
  [
    'the former price of a month before the new one counts',
    { ...period('2024-01-11', '2024-02-10'), former_price: { value: 90, until: '2024-02-11' } },
    90,
  ],
  [
    'the same days if only its last month has an invoice',
    { start_at: '2025-03-10', due_day: '1', monthly_value: 900, ...period('2025-03-10', '2025-03-31') },
    660,
  ],
  [
    'what a term leaves of the months between two due days',
    {
      indeterminate: false,
      start_at: '2026-12-28',
      end_at: '2027-03-28',
      duration: 3,
      due_day: 'last_day_of_the_month',
      monthly_value: 900,
      ...period('2027-02-28', '2027-03-30', '2027-03-31'),
    },
    810,
  ],
  [
    'all days of a daily contract',
    { contract_type: 'daily_signature', daily_value: 50, value: 1500, monthly_value: 70 },
    1500,
  ],
  [
    'the items, less those that were removed',
    { items: [item({ value: -50 }), item({ value: 7, action: 'DELETE' })] },
    50,
  ],
])('bills %s', (_, change, value) => expect(nextInvoiceValue(monthly(change))).toBe(value));

// The start on the 31st shows the cap on the due day, min(31, 30) = 30.
it('begins a new contract with what its kind of agency sells', () => {
  const { end_at, due_day, next_invoice_end_at, next_invoice_due_date, contract_type } = newContract(
    'estate_agent',
    '2025-01-31',
  );
  expect([end_at, due_day, next_invoice_end_at, next_invoice_due_date, contract_type]).toEqual([
    '2026-01-31',
    '30',
    '2025-03-02',
    '2025-03-03',
    'sale',
  ]);
  // A year after 29 February is 28 February. The price index must be null here, although
  // `fillContract` alone would set the option without readjustment.
  expect(newContract('saas', '2024-02-29')).toMatchObject({
    end_at: '2025-02-28',
    contract_type: 'monthly_signature',
    annual_readjustment: null,
  });
});

describe('the service', () => {
  let http: HttpTestingController;
  // A function, because the service can only be injected once `beforeEach` has configured the
  // providers. The rows below hold functions for the same reason: the table is built before that.
  const contracts = (): ContractService => TestBed.inject(ContractService);
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    http = TestBed.inject(HttpTestingController);
  });
  const contract = fillContract({ db_id: '70', code: '7', property: null });

  // Rows without a third value expect the parsed reply. Updates and deletions expect `true`
  // instead.
  it.each<[string, () => Observable<unknown>, unknown?]>([
    ['GET /contracts', () => contracts().getContracts()],
    ['GET /contracts?search_text=&search_type=&contact_id=&contact_type=', () => contracts().searchContracts({}, '')],
    [
      'GET /contracts?search_text=a%26b&search_type=code&contact_id=&contact_type=&cursor=x%3D',
      () => contracts().searchContracts({ search_text: 'a&b', search_type: 'code' }, 'x='),
    ],
    ['GET /contracts?smart_list=all&start_at=&end_at=', () => contracts().searchBySmartList('all')],
    ['GET /contract/code/7', () => contracts().getContractByCode('7')],
    ['POST /contracts', () => contracts().createContract(contract)],
    ['POST /contract/code/7', () => contracts().updateContract(contract), true],
    ['DELETE /contract/70', () => contracts().deleteContract('70'), true],
  ])('sends %s', (request, ask, result = { code: '7' }) => {
    let answer: unknown;
    ask().subscribe((value) => (answer = value));
    // `expectOne` fails unless exactly one request matches. The API's address is cut off, so the
    // rows are independent of it.
    const sent = http.expectOne(
      (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
    );
    // The contract's `property` is null, so it must be absent from the body and not sent as null.
    if (request.startsWith('POST')) expect(JSON.parse(sent.request.body as string)).not.toHaveProperty('property');
    sent.flush('{"code":"7"}');
    expect(answer).toEqual(result);
  });

  // The three reads build on each other, since the permission store keeps its state within a test.
  it("keeps the user's level on contracts, and none where a reply names none", () => {
    const may = (): boolean | undefined =>
      TestBed.inject(PermissionStoreService).hasOneDefined({
        permission_at: 'lease_management',
        permissions_needed: ['read_write'],
      });
    const read = (headers: Record<string, string>, status = 200): void => {
      // The empty error handler keeps the failed read from being reported as an unhandled error.
      contracts()
        .getContracts()
        .subscribe({ error: () => undefined });
      http.expectOne(() => true).flush('{}', { headers, status, statusText: 'x' });
    };
    // A failed reply defines nothing, so the answer is still undefined, not false.
    read({}, 500);
    expect(may()).toBeUndefined();
    read({ 'x-access-level': 'read_write' });
    expect(may()).toBe(true);
    // A successful reply without the header replaces the level from before, so access is
    // withdrawn.
    read({});
    expect(may()).toBe(false);
  });
});
