import { addDays } from '#core/dates/day';
import { fillInvoice, fillInvoiceItem } from '#invoices/invoice';
import { fillLease, type Lease, type LeaseOwner, type LeaseTenant, type VacationRentalInstallment } from '../../lease';
import { fillLeaseGuarantee } from '../../lease-guarantee';
import { fillLeaseItem } from '../../lease-item';
import { chargedAfter, itemsPaidAfter, withReceipts } from './after-end';
import { firstStepFaults, withholdingApplies } from './first-step-faults';
import {
  dueDaysOfStay,
  insertInstallmentDescription,
  keepingWords,
  owedAtEnd,
  terminationInstallments,
} from './installments';
import { statusChoices, withKind } from './lease-kind';
import { durationBetween, withDuration, withEnd } from './lease-term';

const TODAY = '2026-03-10';
const owner = (percentage: number, more = {}): LeaseOwner =>
  ({ id: '1', name: 'Helena', type: 'person', percentage, ...more }) as LeaseOwner;
const part = (value: number, more = {}): VacationRentalInstallment => ({
  ...{ value, due_date: '2026-04-05', description: '', invoice_id: null },
  ...more,
});
const lease = (more: Partial<Lease> = {}): Lease =>
  fillLease({
    ...{ start_at: '2026-03-01', end_at: '2028-08-31', value: 3000 },
    property: { rental_value: 400, owners: [owner(100)] },
    tenants: [{ type: 'person', payer: true } as LeaseTenant],
    ...more,
  });
const stay = (installments: VacationRentalInstallment[], more: Partial<Lease> = {}): Lease =>
  lease({
    ...{ lease_type: 'vacation_rental', value: 100, daily_value: 20, duration: 5, duration_type: 'day' },
    ...{ start_at: '2026-03-10T14:00:00.000Z', end_at: '2026-03-15T12:00:00.000Z' },
    vacation_rental_receipt_option: { method: 'installments', installments },
    ...more,
  });

it.each([
  ['2026-03-01', '2028-08-31', 'month', 30],
  ['2026-01-31', '2026-02-27', 'month', 1],
  ['2026-03-10', '2026-09-20', 'month', 6],
  ['2026-03-10', '2026-09-30', 'month', 7],
  ['2026-03-10', '2026-03-12', 'month', 1],
  ['2026-03-01', '2029-02-28', 'year', 3],
  ['2026-03-10', '2026-03-15', 'day', 5],
  ['2026-03-10', '2026-03-10', 'day', 1],
])('from %s to %s is in %ss %i', (start, end, unit, duration) =>
  expect(durationBetween(start, end, unit)).toBe(duration),
);

it('prices a stay by its nights, until a part of it is billed', () => {
  expect(withDuration(stay([part(100)]), 7)).toEqual({ duration: 7, value: 140 });
  expect(withDuration(stay([part(100, { invoice_id: '9' })]), 4)).toEqual({ duration: 4 });
  expect(withDuration(lease(), 12)).toEqual({ duration: 12 });
  expect(withEnd(stay([]), '2026-03-12T09:30:00.000Z', true)).toEqual({
    ...{ duration: 2, end_at: '2026-03-12T09:30:00.000Z' },
  });
});

it('keeps the price when the kind changes, except to or from a vacation rental', () => {
  expect(withKind(lease(), 'commercial', {})).toEqual({ lease_type: 'commercial' });
  expect(withKind(lease({ irrf: true }), 'vacation_rental', {})).toMatchObject({
    ...{ daily_value: 400, value: 2800, duration_type: 'day', indeterminate: false, irrf: false },
    start_at: '2026-03-01T14:00:00.000Z',
  });
  expect(withKind(stay([part(100)]), 'residential', { first_management_fee_percent: 50 })).toMatchObject({
    ...{ value: 400, daily_value: 0, start_at: '2026-03-10', duration_type: 'month' },
    management_fee: { first_rent_percent: 50 },
    vacation_rental_receipt_option: { installments: [] },
  });
});

it.each([
  ['active', false, 'active ended in_progress suspended'],
  ['active', true, 'active ended canceled suspended'],
  ['in_progress', true, 'active ended canceled suspended not_approved'],
] as const)('offers a lease that is %s (saved: %s) %s', (status, saved, offered) =>
  expect(statusChoices(status, saved).join(' ')).toBe(offered),
);

it("updates a stay's descriptions, except billed ones and those that the user wrote", () => {
  const before = [part(1, { description: 'Sinal' }), part(1, { description: 'Parcela 2/2, antiga' })];
  const parts = insertInstallmentDescription(keepingWords([part(1), part(1), part(1)], before), stay([]));
  expect(parts.map(({ description }) => description)).toEqual([
    'Sinal',
    'Parcela 2/3, ref. Locação temporada do(s) dia(s) 10/03/26 14:00h à 15/03/26 12:00h',
    'Parcela 3/3, ref. Locação temporada do(s) dia(s) 10/03/26 14:00h à 15/03/26 12:00h',
  ]);
  const billed = [part(1, { description: 'Parcela 1/1, antiga', invoice_id: '9' })];
  expect(insertInstallmentDescription(billed, stay([]))).toEqual(billed);
});

it.each([
  ['two days after it', '2026-05-03', ['2026-04-05', '2026-05-05'], ['2026-04-05', '2026-05-03']],
  ['in time', '2026-06-10', ['2026-04-05', '2026-05-05'], ['2026-04-05', '2026-05-05']],
  [
    'after the arrival',
    '2026-04-15',
    ['2026-04-05', '2026-05-05', '2026-06-05'],
    ['2026-04-05', '2026-04-10', '2026-04-15'],
  ],
  ['only after the arrival', '2026-03-20', ['2026-04-05', '2026-05-05'], [TODAY, '2026-03-20']],
  ['after the guests have left', '2026-03-08', ['2026-04-05'], ['2026-03-13']],
  ['for a stay that is over', '2026-03-01', ['2026-04-05'], ['2026-04-05']],
])('spreads installments that are due %s', (_, arrival, usual, days) => {
  const guests = { start_at: `${arrival}T14:00:00.000Z`, end_at: `${addDays(arrival, 5)}T12:00:00.000Z` };
  expect(dueDaysOfStay(usual, guests, TODAY)).toEqual(days);
});

it.each([
  [100, 3, '2026-03-31', '33.33 2026-03-31, 33.33 2026-04-30, 33.34 2026-05-31'],
  [100, 1, '2026-03-01', '100 2026-03-11'],
  [-50, 2, '2026-03-31', '-50 2026-03-31'],
  [0, 2, '2026-03-31', ''],
])('%d in %i parts after moving out on %s', (total, count, moveOut, parts) => {
  const made = terminationInstallments(total, count, moveOut, TODAY);
  expect(made.map(({ value, due_date }) => `${value} ${due_date}`).join(', ')).toBe(parts);
});

it('charges the days at the end only where that was agreed', () => {
  const answer = { days: 10, rental_value: 1000, items_value: 80.1, value: 1080.1 };
  expect([owedAtEnd(answer, true), owedAtEnd(answer, false)]).toEqual([1080.1, 80.1]);
});

it.each([
  ['paid', 0, [['2026-03-01', '2026-03-31', 3500, 3500]], [-10, -967.74]],
  ['open', 0, [['2026-03-01', '2026-03-31', 3500, 0]], [0, 0]],
  ['paid only for the days until then', 0, [['2026-03-01', '2026-03-31', 3500, 2532.26]], [0, 0]],
  ['paid for half of the days after it', 0, [['2026-03-01', '2026-03-31', 3500, 3016.13]], [-10, -483.87]],
  ['paid at another rent', 0, [['2026-03-01', '2026-03-31', 2790, 2790]], [-10, -900]],
  ['paid late, with a fine', 0, [['2026-04-01', '2026-04-30', 3000, 3300]], [-10, -3000]],
  // 2,700 × 10 / 31
  ['paid in time, with a discount', 0, [['2026-03-01', '2026-03-31', 3000, 2700, 'paid']], [-10, -870.97]],
  ['for no month yet', 0, [], [0, 0]],
  ['elsewhere, before it was registered', 1, [], [-10, -967.74]],
] as const)('gives back nothing but what came in for a lease that was billed and %s', (_, running, billed, back) => {
  const invoices = billed.map(([start_at, end_at, original_value, value, status = 'pending' as const]) =>
    fillInvoice({
      status,
      start_at,
      end_at,
      original_value,
      items: [
        fillInvoiceItem({
          ...{ value: Math.min(original_value, 3000), charge_management_fee: true },
          behavior: 'charge_tenant_and_onlend',
        }),
      ],
      payments: [{ paid_at: end_at, value, payment_method: '', transaction_id: '' }],
    }),
  );
  const answer = { days: -10, rental_value: -967.74, items_value: 100, value: -867.74 };
  const { days, rental_value, value } = withReceipts(answer, lease({ in_progress: !!running }), invoices, '2026-03-21');
  expect([days, rental_value]).toEqual(back);
  expect(value).toBeCloseTo(100 + back[1], 2);
});

// 19 of 31 days after the 12th: 1,838.71 of rent, 367.74 of the condominium and 55.16 of the taxes
it.each([
  ['paid', 3790, [367.74, 55.16, 0]],
  ['open', 0, [0, 0, 0]],
  ['paid for half of the items', 1528.39 + 211.45, [183.87, 27.58, 0]],
])('gives back monthly items of an invoice that is %s', (_, received, back) => {
  const repeated = { recurrent: true, repeat_index: 3, repeat_total: 12 };
  const items = [
    fillLeaseItem({ description: 'Condomínio', value: 650, ...repeated }),
    fillLeaseItem({ description: 'IPTU 2026', value: 90, ...repeated }),
    fillLeaseItem({ description: 'Reparo do portão', value: 100, ...repeated }),
  ];
  const billed = { 'Taxa de condomínio': 600, IPTU: 90, 'Reparo do portão': 100 };
  const invoice = fillInvoice({
    ...{ start_at: '2026-01-01', end_at: '2026-01-31', original_value: 3790 },
    items: [
      fillInvoiceItem({ value: 3000, charge_management_fee: true, behavior: 'charge_tenant_and_onlend' }),
      ...Object.entries(billed).map(([description, value]) => fillInvoiceItem({ description, value })),
    ],
    payments: [{ paid_at: '2026-01-05', value: received, payment_method: '', transaction_id: '' }],
  });
  expect(itemsPaidAfter([invoice], items, '2026-01-12', '2026-02-01')).toEqual(back);
  expect(chargedAfter(invoice, items, '2026-01-12')).toBe(2261.61);
});

// The rent of 3,000.00 less 100.00, and 600.00 of the condominium
it.each([
  ['the 12th', '2026-01-12', -1777.42, 367.74],
  ['the last day but one', '2026-01-30', -93.54, 19.35],
])('gives back rent with its discount for paying in time, and whole items, after %s', (_, end, rent, item) => {
  const fee = { description: 'Condomínio', value: 600 };
  const invoice = fillInvoice({
    ...{ status: 'paid', start_at: '2026-01-01', end_at: '2026-01-31', original_value: 3600 },
    items: [
      fillInvoiceItem({ value: 3000, charge_management_fee: true, behavior: 'charge_tenant_and_onlend' }),
      fillInvoiceItem(fee),
    ],
    payments: [{ paid_at: '2026-01-05', value: 3500, payment_method: '', transaction_id: '' }],
  });
  const answer = { days: 1, items_value: 0, rental_value: -1, value: -1 };
  expect(withReceipts(answer, { in_progress: false }, [invoice], end).rental_value).toBe(rent);
  const items = [fillLeaseItem({ ...fee, recurrent: true, ongoing: true })];
  expect(itemsPaidAfter([invoice], items, end, '2026-02-01')).toEqual([item]);
});

const canceled = (installments: VacationRentalInstallment[]): Lease =>
  lease({ status: 'canceled', termination: { ...fillLease().termination, move_out_date: TODAY, installments } });

it.each<[string | undefined, Lease, LeaseOwner[]?]>([
  [undefined, lease({ value: 1 })],
  ['lease_value_higher_zero', lease({ value: 0.5, tenants: [] })],
  ['lease_end_before_start', lease({ end_at: '2026-02-28' })],
  ['initial_value_higher_zero', lease({ in_progress: true })],
  [
    'last_annual_reajustment_must_be_greater_than',
    lease({ in_progress: true, initial_value: 1, last_annual_readjustment_at: '1999-12-31' }),
  ],
  ['missing_property_owner', lease(), []],
  ['lease_tenant_missing', lease({ tenants: [] })],
  ['percentage_should_be_100', lease(), [owner(60), owner(30)]],
  ['percentage_should_not_be_0', lease(), [owner(100), owner(0)]],
  ['owner_name_not_set', lease(), [owner(50), owner(50, { name: '' })]],
  [undefined, stay([part(33.3), part(33.3), part(33.3)])],
  ['installments_sum_invalid', stay([part(99.4)])],
  ['termination_installment_due_date_greater', canceled([part(10, { due_date: TODAY })])],
  [undefined, canceled([part(10, { due_date: '2026-01-05', invoice_id: '9' })])],
  [
    'responsible_sponsor_missing',
    { ...canceled([part(10, { due_date: TODAY })]), guarantee: fillLeaseGuarantee({ guarantee_type: 'guarantor' }) },
    [owner(60)],
  ],
  ['installment_value_missing', { ...stay([part(0)]), due_day: '', tenants: [] }],
])('the first step says %s (case %#)', (message, written, owners = [owner(100)]) =>
  expect(firstStepFaults(written, owners, TODAY)[0]?.message).toBe(message),
);

it.each([
  ['organization', 'person', true],
  ['organization', 'organization', false],
  ['person', 'person', false],
])('where an %s pays an %s, withholding applies: %s', (payer, landlord, applies) => {
  const tenants = [{ type: 'person' }, { type: payer, payer: true }] as LeaseTenant[];
  expect(withholdingApplies(lease({ tenants }), [owner(100, { type: landlord })])).toBe(applies);
});
