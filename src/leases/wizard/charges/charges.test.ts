/*
 * Checks the rules behind the charges step without rendering a component: the amounts of a stay's
 * invoices, the items that follow from insurances, and the next invoice after a chosen period or a
 * new answer. Several functions return only the changed fields, which the tests spread over the
 * lease before the next call.
 */
import type { Day } from '#core/dates/day';
import { withInsurance } from '../../guarantee/insurance/insurance-rules';
import { fillLease, type Lease } from '../../lease';
import { fillLeaseInsurance, type LeaseInsurance } from '../../lease-guarantee';
import { fillLeaseItem as item, type LeaseItem } from '../../lease-item';
import {
  createLeaseItemForNewInsurances,
  hasPastInstallment,
  stayInvoices,
  withTotal,
  withoutItemOfFireInsurance,
} from './lease-items';
import { withAnswer, withReference } from './next-invoice';

const TODAY = '2024-02-10';
/**
 * `more` comes last in each installment, so it can replace `due_date` or `invoice_id`.
 */
const stay = (values: number[], items: LeaseItem[] = [], more = {}): Lease =>
  fillLease({
    lease_type: 'vacation_rental',
    items,
    vacation_rental_receipt_option: {
      method: 'installments',
      installments: values.map((value) => ({ value, due_date: TODAY, description: '', invoice_id: null, ...more })),
    },
  });
const each = (repeat_value: number, repeat_total: number, more = {}): LeaseItem =>
  item({ recurrent: true, repeat_value, repeat_total, ...more });

// Two installments of 500 with an item of 50 in two parts give 550 each, so nothing differs. Three
// parts don't fit two installments, and a single charge of 80 raises only one invoice to 580. The
// last case adds the item's whole 150, not its part of 50.
it.each([
  [stay([500, 500], [each(50, 2)]), 550, false],
  [stay([500, 500], [each(50, 3)]), 550, true],
  [stay([500, 500], [each(-50, 2, { behavior: 'credit_tenant' })]), 450, false],
  [stay([500, 500], [item({ value: 80 })]), 580, true],
  [stay([500, 500], [each(50, 3, { action: 'DELETE' })]), 500, false],
  [stay([500, 400]), 500, true],
  [stay([500], [each(50, 3, { value: 150 })]), 650, true],
])("a stay's invoices (case %#)", (lease, invoicesValue, diferenceValues) =>
  expect(stayInvoices(lease)).toEqual({ invoicesValue, diferenceValues }),
);

it('counts the months of an item that is charged as long as the lease lasts', () => {
  const lease = fillLease({ start_at: '2026-12-28', end_at: '2029-06-27', next_invoice_start_at: '2026-12-28' });
  const parts = { recurrent: true, repeat_total: 0 };
  // From 2026-12-28 through 2029-06-27 are two and a half years, thus 30 charges. Without
  // `ongoing` the total of 0 stays.
  const totals = [{ ongoing: true }, {}].map((more) => withTotal(lease, item({ ...parts, ...more })).repeat_total);
  expect(totals).toEqual([30, 0]);
});

it.each([
  [{ due_date: '2024-02-09' }, true],
  [{ due_date: TODAY }, false],
  [{ due_date: '2024-02-09', invoice_id: '7' }, false],
])('an installment %o is too late for a bank slip: %s', (part, late) =>
  expect(hasPastInstallment(stay([500], [], part), TODAY)).toBe(late),
);

it('charges an insurance that was entered by hand once, and removes the charge of a hired one', () => {
  // Only the first one may give an item: the second has `migra` as its source, and the third isn't
  // marked as new.
  const insurances = [
    fillLeaseInsurance({ action: 'POST', description: 'Vida', value: 40 }),
    fillLeaseInsurance({ action: 'POST', source: 'migra', value: 300 }),
    fillLeaseInsurance({ value: 90 }),
  ];
  const given = fillLease({ insurances });
  const once = { ...given, ...createLeaseItemForNewInsurances(given, TODAY) };
  expect(once.items).toMatchObject([{ description: 'Vida', value: 40, action: 'POST', behavior: 'charge_tenant' }]);
  // An empty object means no change, so a second run doesn't charge the insurance twice.
  expect(createLeaseItemForNewInsurances(once, TODAY)).toEqual({});
  const running = {
    ...once,
    in_progress: true,
    insurances: once.insurances.map((one) => ({ ...one, start_at: '2023-09-01' })),
  };
  // In a lease in progress, an insurance that began months ago loses its new item.
  const charged = createLeaseItemForNewInsurances(running, TODAY);
  expect([charged.items, createLeaseItemForNewInsurances({ ...running, ...charged }, TODAY)]).toEqual([[], {}]);
  const dearer = { ...once, ...withInsurance(once, 0, { value: 50 }) };
  expect(dearer.items).toMatchObject([{ description: 'Vida', value: 50, action: 'POST' }]);
  expect(withInsurance(dearer, 0, { action: 'DELETE' }).items).toEqual([]);
  // An item changed by hand to 45 no longer matches the insurance's 40, so it outlives the
  // insurance.
  const edited = { ...once, items: [{ ...once.items[0]!, value: 45 }] };
  expect(withInsurance(edited, 0, { action: 'DELETE' }).items).toEqual(edited.items);

  const fire = item({ description: 'Seguro Incêndio 2024', value: 30 });
  const hired = (insurance_id: string, installment_value = 30, status: 'active' | 'canceled' = 'active') =>
    fillLeaseInsurance({ insurance_id, installment_value, status });
  const left = (items: LeaseItem[], policies: LeaseInsurance[], which = policies[0]!): LeaseItem[] | undefined =>
    withoutItemOfFireInsurance({ items, insurances: policies }, which);
  // A stored item is marked for deletion, while one still marked "POST" just leaves the list. A
  // policy of 31 doesn't match the item of 30.
  expect(left([fire], [hired('a')])).toMatchObject([{ action: 'DELETE' }]);
  expect(left([{ ...fire, action: 'POST' }], [hired('a')])).toEqual([]);
  expect(left([fire], [hired('a', 31)])).toBeUndefined();

  // Both policies cost 30, so the amount can't tell their items apart: the later policy takes the
  // later item.
  const renewal = { ...fire, repeat_index: 2 };
  const [old, fresh] = [hired('a'), hired('b')];
  expect(left([fire, renewal], [old, fresh], fresh)).toEqual([fire, { ...renewal, action: 'DELETE' }]);
  expect(left([fire, renewal], [old, fresh], old)).toEqual([{ ...fire, action: 'DELETE' }, renewal]);
  // The last installment of the old insurance was billed long ago.
  expect(left([renewal], [old, fresh], old)).toBeUndefined();
  expect(left([renewal], [hired('a', 30, 'canceled'), fresh], fresh)).toMatchObject([{ action: 'DELETE' }]);
});

it.each([
  ['2024-02-29', 'last_day_of_the_month', '2024-02-19'],
  ['2024-02-15', '15', '2024-02-05'],
  [TODAY, undefined, '2024-01-31'],
])('the due date %s makes the due day %s', (due, dueDay, generateIn) => {
  // The lease is already due on `TODAY`, so choosing it again leaves `due_day` out. Ten days
  // before it is 2024-01-31.
  const lease = fillLease({ next_invoice_due_date: TODAY, next_invoice_generate_days_before: 10 });
  const changes = withReference(lease, ['2024-01-01', '2024-01-31', due]);
  expect([changes.due_day, changes.next_invoice_generate_in]).toEqual([dueDay, generateIn]);
});

it('asks for the due date of the period that follows what was billed elsewhere', () => {
  const running = fillLease({ in_progress: true, next_invoice_start_at: '2024-01-01', next_invoice_due_date: TODAY });
  const due = (lease: Lease, start: Day, chosen = TODAY): unknown =>
    withReference(lease, [start, '2024-03-31', chosen]).next_invoice_due_date;
  // Null asks for a new date, as 2024-02-10 comes before a period from 2024-03-01. The old date
  // stays if the start doesn't move, if the lease has an invoice, or if early billing starts on
  // 2024-02-01.
  expect([
    due(running, '2024-03-01'),
    due(running, '2024-03-01', '2024-04-05'),
    due(running, '2024-01-01'),
    due({ ...running, has_invoice: true }, '2024-03-01'),
    due({ ...running, billing_mode: 'early' }, '2024-02-01'),
    due({ ...running, billing_mode: 'early' }, '2024-03-01'),
  ]).toEqual([null, '2024-04-05', TODAY, TODAY, TODAY, null]);
});

it.each([
  ['with the invoice', '2024-01-10', '2024-03-01', '2024-03-10'],
  ['also if it is due after the invoice', '2024-01-25', '2024-02-01', '2024-02-25'],
  ['back again', '2024-02-10', '2023-12-01', '2024-01-10'],
  ['not if it is the first one already', '2024-02-05', '2024-02-01', '2024-02-05'],
])('moves a monthly bill %s', (_, due_date, start, expected) => {
  // The bill moves by as many months as the period: January to March takes 2024-01-10 to
  // 2024-03-10. A bill of 2024-02-05 already falls in the period from 2024-02-01 and stays.
  const condominium = item({ behavior: 'charge_tenant_and_real_estate_manage', recurrent: true, due_date });
  const running = fillLease({
    in_progress: true,
    next_invoice_start_at: '2024-01-01',
    next_invoice_due_date: '2024-01-20',
  });
  // The copy that isn't recurrent must keep its date.
  const items = [condominium, { ...condominium, recurrent: false }];
  const moved = withReference({ ...running, items }, [start, start, '2024-01-20']).items;
  expect(moved?.map((one) => one.due_date)).toEqual([expected, due_date]);
});

it.each(['2024-02-05', '2024-01-25'])('keeps the period of a running lease that is first due on %s', (due) => {
  const dates = { next_invoice_start_at: '2023-12-15', next_invoice_end_at: '2023-12-31' };
  const lease = fillLease({ start_at: '2023-12-15', ...dates, next_invoice_due_date: '2024-01-05', in_progress: true });
  expect(withReference(lease, ['2023-12-15', '2023-12-31', due])).toMatchObject({
    ...dates,
    next_invoice_due_date: due,
  });
});

it('replaces the withheld taxes, and the due date only if it has passed', () => {
  const tax = { description: 'IRRF - Helena', value: -90, owner: { code: '1', db_id: '1' } };
  const answer = {
    ...{ next_invoice_value: 1, next_invoice_due_date: '2024-03-05', next_invoice_generate_in: '2024-02-24' },
    ...{ next_invoice_start_at: '2024-02-01', next_invoice_end_at: '2024-02-29', federal_income_tax: [tax] },
  };
  // With `irrf` the answer's -90 replaces the old -1; without it no tax item remains. A due date
  // of today still stands, but 2024-02-09 gives way to 2024-03-05.
  const taken = (next_invoice_due_date: string, irrf: boolean): Partial<Lease> =>
    withAnswer(fillLease({ irrf, next_invoice_due_date, items: [item({ ...tax, value: -1 })] }), answer, false, TODAY);
  expect(taken(TODAY, true)).toEqual({ next_invoice_value: 1, items: [expect.objectContaining(tax)] });
  expect(taken('2024-02-09', false)).toMatchObject({ items: [], next_invoice_due_date: '2024-03-05' });
});
