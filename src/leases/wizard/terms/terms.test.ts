/*
 * Checks the functions behind the first step of the lease wizard: durations, prices, installments,
 * status choices and the faults that stop the step. The functions get a draft lease and mostly
 * return just the fields that change, so the tests spread results over a draft or compare them
 * whole with toEqual, which also catches an unwanted extra field. The builders below make a valid
 * monthly lease and a valid stay, and a case overrides only what it is about. Today is passed in
 * as an argument, so due dates don't depend on the clock.
 */
import {
  fillLease,
  type Lease,
  type LeaseOwner,
  type LeaseProperty,
  type LeaseTenant,
  type VacationRentalInstallment,
} from '../../lease';
import { fillLeaseGuarantee } from '../../lease-guarantee';
import { firstStepFaults, withholdingApplies } from './first-step-faults';
import { withPrice } from '../../stay-installments';
import { endInstallments, insertInstallmentDescription, keepingWords } from './installments';
import { pricedBy, statusChoices, withKind } from './lease-kind';
import { durationBetween, withAgreedPrice, withDuration, withEnd, withNights } from './lease-term';

const TODAY = '2026-03-10';
const owner = (percentage: number, more = {}): LeaseOwner =>
  ({ id: '1', name: 'Helena', type: 'person', percentage, ...more }) as LeaseOwner;
/**
 * Not billed unless a case sets invoice_id, and due after TODAY, so the date alone causes no
 * fault.
 */
const part = (value: number, more = {}): VacationRentalInstallment => ({
  ...{ value, due_date: '2026-04-05', description: '', invoice_id: null },
  ...more,
});
/**
 * Runs for 30 months with one owner at 100 percent and one paying tenant. `more` is spread last
 * and replaces whole properties, so a case that passes `tenants` or `property` loses the default
 * ones.
 */
const lease = (more: Partial<Lease> = {}): Lease =>
  fillLease({
    ...{ start_at: '2026-03-01', end_at: '2028-08-31', value: 3000 },
    property: { rental_value: 400, owners: [owner(100)] },
    tenants: [{ type: 'person', payer: true } as LeaseTenant],
    ...more,
  });
/**
 * Five nights at 20 make the price of 100. Cases that override one of duration, value or
 * daily_value must keep the three in step, unless the mismatch is what they test.
 */
const stay = (installments: VacationRentalInstallment[], more: Partial<Lease> = {}): Lease =>
  lease({
    ...{ lease_type: 'vacation_rental', value: 100, daily_value: 20, duration: 5, duration_type: 'day' },
    ...{ start_at: '2026-03-10T14:00:00.000Z', end_at: '2026-03-15T12:00:00.000Z' },
    vacation_rental_receipt_option: { method: 'installments', installments },
    ...more,
  });

// Months count the last day: January 31 to February 27 is one. A remainder goes to the nearest
// month, so 6 months and 11 days give 6, and 6 months and 21 days give 7. Days count nights, so
// the 10th to the 15th is 5. No unit goes below 1, even if both dates are the same.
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

it('prices a stay by its nights', () => {
  expect(withDuration(stay([part(100)]), 7)).toEqual({ duration: 7, value: 140 });
  // A monthly lease has no daily rate to multiply, so only the duration changes.
  expect(withDuration(lease(), 12)).toEqual({ duration: 12 });
  // Less than 48 hours lie between the two times, yet they make 2 nights: the dates count, not the
  // hours. No value is returned here, so the price stays as it was.
  expect(withEnd(stay([]), '2026-03-12T09:30:00.000Z', true)).toEqual({
    ...{ duration: 2, end_at: '2026-03-12T09:30:00.000Z' },
  });
});

it('prices as many nights as before by their typed total, and others by the daily rate', () => {
  // Must live as long as the editing does: withNights fills it with the total of each number of
  // nights and reads it on the way back.
  const totals = new Map<string, number>();
  let edited = stay([], { duration: 7, value: 2500, daily_value: 357.14 });
  const prices = [8, 7, 6, 7].map((nights) => {
    edited = { ...edited, ...withNights(edited, withDuration(edited, nights), totals) };
    return edited.value;
  });
  // 2500 over 7 nights is 357.14 a night after rounding, and 7 × 357.14 would be 2499.98. The
  // remembered total gives back the exact 2500, while 8 and 6 nights use the rate.
  expect(prices).toEqual([2857.12, 2500, 2142.84, 2500]);
});

it('keeps the price when the kind changes, except to or from a vacation rental', () => {
  expect(withKind(lease(), 'commercial', {})).toEqual({ lease_type: 'commercial' });
  // The property's rental value of 400 becomes the daily rate, and a new stay gets 7 nights: 7 ×
  // 400 = 2800. Withholding is switched off, and the start gains a time of day.
  expect(withKind(lease({ irrf: true }), 'vacation_rental', {})).toMatchObject({
    ...{ daily_value: 400, value: 2800, duration_type: 'day', indeterminate: false, irrf: false },
    start_at: '2026-03-01T14:00:00.000Z',
  });
  // On the way back the rent is again the property's 400, the time is dropped from the start, and
  // the stay's installments go, as they would add up to the old price. The fee percentage comes
  // from the third argument.
  expect(withKind(stay([part(100)]), 'residential', { first_management_fee_percent: 50 })).toMatchObject({
    ...{ value: 400, daily_value: 0, start_at: '2026-03-10', duration_type: 'month' },
    management_fee: { first_rent_percent: 50 },
    vacation_rental_receipt_option: { installments: [] },
  });
});

// `former` is the price of the home chosen before. If the draft still has it, the user typed
// nothing, and the new home's price replaces it: 5 nights × 30 = 150. If it differs, as 20 does
// from 25, the price was typed and no value is returned. Stays compare the daily rate, rents the
// value.
it.each([
  ['a stay at the new home', stay([]), 30, 20, 150],
  ['a stay at 0 if the new home has no price', stay([], { duration: 4, value: 80 }), 0, 20, 0],
  ['a stay as it was typed', stay([]), 0, 25, undefined],
  ['a rent at 0 if the new home has no price', lease(), 0, 3000, 0],
  ['a rent as it was typed', lease(), 0, 2800, undefined],
])('prices %s', (_, draft, rental_value, former, value) =>
  expect(pricedBy(draft, { rental_value } as LeaseProperty, {}, former).value).toBe(value),
);

// What is missing goes to an unbilled installment if there is one (100 + 40 = 140), otherwise to a
// new one. Billed amounts change only when the price falls below their sum.
it.each([
  ['bills the rest of a new price', ['8', '9'], 240, [100, 100, 40]],
  ['lowers what is billed', ['8', '9'], 150, [75, 75]],
  ['leaves the installments in their places', [null, '9'], 240, [140, 100]],
])('%s', (_, invoices, price, values) => {
  const parts = invoices.map((invoice_id) => part(100, { invoice_id }));
  expect(withPrice(parts, price, TODAY).map(({ value }) => value)).toEqual(values);
});

it('keeps the agreed price of a stay that is canceled, whatever nights were typed before or after', () => {
  const agreed = fillLease({ ...stay([]), duration: 10, daily_value: 300, value: 3000 });
  const shorter = { ...agreed, ...withDuration(agreed, 4) };
  expect(shorter.value).toBe(1200);
  expect(withAgreedPrice(shorter, agreed)).toEqual({ value: 3000 });
  // Once the status is canceled, changing the nights returns no value, so the agreed 3000 isn't
  // replaced by 4 × 300.
  expect(withDuration({ ...agreed, status: 'canceled' }, 4)).toEqual({ duration: 4 });
});

// Only a lease that isn't saved yet can become in_progress, and only a saved one can be canceled.
// The order counts too, since the choices are compared as one string.
it.each([
  ['active', false, 'active ended in_progress suspended'],
  ['active', true, 'active ended canceled suspended'],
  ['in_progress', true, 'active ended canceled suspended not_approved'],
] as const)('offers a lease that is %s (saved: %s) %s', (status, saved, offered) =>
  expect(statusChoices(status, saved).join(' ')).toBe(offered),
);

it("updates a stay's descriptions, except billed ones and those that the user wrote", () => {
  const before = [part(1, { description: 'Sinal' }), part(1, { description: 'Parcela 2/2, antiga' })];
  // keepingWords copies the old descriptions by position before the new ones are written. 'Sinal'
  // is the user's own and stays, while 'Parcela 2/2, antiga' has the generated form and becomes
  // 2/3, as there are three parts now.
  const parts = insertInstallmentDescription(keepingWords([part(1), part(1), part(1)], before), stay([]));
  expect(parts.map(({ description }) => description)).toEqual([
    'Sinal',
    'Parcela 2/3, ref. Locação temporada do(s) dia(s) 10/03/26 14:00h à 15/03/26 12:00h',
    'Parcela 3/3, ref. Locação temporada do(s) dia(s) 10/03/26 14:00h à 15/03/26 12:00h',
  ]);
  // Generated Portuguese texts are recognized and rewritten when the language changes.
  expect(insertInstallmentDescription(parts, stay([]), 'en-US').map(({ description }) => description)).toEqual([
    'Sinal',
    'Installment 2/3, vacation rental from Mar 10, 2026 14:00 to Mar 15, 2026 12:00',
    'Installment 3/3, vacation rental from Mar 10, 2026 14:00 to Mar 15, 2026 12:00',
  ]);
  // This text has the generated form too, but an invoice already carries it, so it must not
  // change.
  const billed = [part(1, { description: 'Parcela 1/1, antiga', invoice_id: '9' })];
  expect(insertInstallmentDescription(billed, stay([]))).toEqual(billed);
});

// The last part takes the cents left over: 33.33 + 33.33 + 33.34. Due dates count months from the
// move-out day and fall back to the month's last day, so April 30 is followed by May 31. A
// move-out day in the past gives tomorrow. Zero or a refund is never split.
it.each([
  [100, 3, '2026-03-31', '33.33 2026-03-31, 33.33 2026-04-30, 33.34 2026-05-31'],
  [100, 1, '2026-03-01', '100 2026-03-11'],
  [-50, 2, '2026-03-31', '-50 2026-03-31'],
  [0, 2, '2026-03-31', '0 2026-03-31'],
])('%d in %i parts after moving out on %s', (total, count, moveOut, parts) => {
  const made = endInstallments(total, count, moveOut, TODAY);
  expect(made.map(({ value, due_date }) => `${value} ${due_date}`).join(', ')).toBe(parts);
});

const canceled = (installments: VacationRentalInstallment[]): Lease =>
  lease({ status: 'canceled', termination: { ...fillLease().termination, move_out_date: TODAY, installments } });

// Only the first fault is compared, so cases with several faults also fix the order of the checks:
// a value of 0.5 is reported before the missing tenant. Installments may miss the total by cents
// (99.9 of 100) but not by 0.6. An unbilled termination installment must be due after today, while
// a billed one may be overdue.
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
  // The payer comes second, so a check that looked at the first tenant would fail here.
  const tenants = [{ type: 'person' }, { type: payer, payer: true }] as LeaseTenant[];
  expect(withholdingApplies(lease({ tenants }), [owner(100, { type: landlord })])).toBe(applies);
});
