/*
 * Pins the billing arithmetic of leases with worked figures: which period an invoice covers, when
 * it falls due, how its amount divides between landlords and agency, and how a price is
 * readjusted. The groups on periods mostly derive from one open-ended lease that starts on
 * 2026-03-10, the groups on sums from one sample invoice; a case spreads its own changes over a
 * copy. Some tests feed a result back in as the next input, which also checks that it carries
 * enough to continue from.
 */
import { addMonths, lastOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { dueDays, type LeaseItemBehavior } from '#leases/lease-enums';
import { fillLeaseItem } from '#leases/lease-item';
import { rentFor } from './billing/rent.ts';
import { endDate, startDate, stayInstallments } from './billing/calculations.ts';
import {
  billAfter,
  dueDateOf,
  firstPeriod,
  isBeyond,
  periodAfter,
  periodAfterInvoice,
  periodDueFrom,
  type PeriodTerms,
} from './billing/invoice-periods.ts';
import { type InvoiceTerms, sumsOf } from './billing/invoice-sums.ts';
import { accumulatedIn, readjustedBy, readjustmentHistory } from './billing/readjustment.ts';
import { withheldTax } from './billing/withholding.ts';

const terms: PeriodTerms = {
  start_at: '2026-03-10',
  end_at: null,
  due_day: '5',
  billing_mode: 'normal',
  first_rental_in_next_invoice: false,
};

describe('periods', () => {
  it('bill the rest of the first month, then whole months', () => {
    const first = firstPeriod(terms);
    expect(first).toEqual({ start: '2026-03-10', end: '2026-03-31', due: '2026-04-05' });
    expect(periodAfter(terms, first)).toEqual({ start: '2026-04-01', end: '2026-04-30', due: '2026-05-05' });
    expect(firstPeriod({ ...terms, first_rental_in_next_invoice: true })).toEqual({
      start: '2026-03-10',
      end: '2026-04-30',
      due: '2026-05-05',
    });
    // A start on the 1st leaves no part-month to join to the next one, so the option has no
    // effect: the first period is March alone.
    const whole = { ...terms, start_at: '2026-03-01', first_rental_in_next_invoice: true };
    expect(firstPeriod(whole)).toMatchObject({ end: '2026-03-31' });
  });

  it('continue after a period that the user chose, and end with the lease', () => {
    const chosen = { start: '2026-03-10', end: '2026-04-09', due: '2026-04-10' };
    expect(periodAfter(terms, chosen)).toMatchObject({ start: '2026-04-10', end: '2026-05-09' });
    // The lease's end cuts the period short: 2026-05-09 becomes 2026-04-20.
    expect(periodAfter({ ...terms, end_at: '2026-04-20' }, chosen)).toMatchObject({ end: '2026-04-20' });
    // A period is beyond the lease once it starts after the last day. With an end on 2026-04-09,
    // the one from 2026-03-10 still counts and the one from 2026-04-10 doesn't.
    expect([chosen, periodAfter(terms, chosen)].map((period) => isBeyond({ end_at: '2026-04-09' }, period))).toEqual([
      false,
      true,
    ]);
  });

  // A row gives the last billed period, the remainder expected next, and the end of the period
  // after that. A billed part such as 1 to 15 January is first filled up to 31 January, so that
  // February is whole again. In the last row a full month from the 10th was billed, and that
  // rhythm stays.
  it.each([
    ['whose last part-month was billed', '2027-01-01', '2027-01-15', ['2027-01-16', '2027-01-31'], '2027-02-28'],
    ['that was prolonged by some days before', '2027-01-16', '2027-01-20', ['2027-01-21', '2027-01-31'], '2027-02-28'],
    ['that was over within its first month', '2026-03-10', '2026-03-20', ['2026-03-21', '2026-03-31'], '2026-04-30'],
    ['whose months begin on the 10th', '2026-12-10', '2027-01-09', ['2027-01-10', '2027-02-09'], '2027-03-09'],
  ])('of a lease %s are whole months again once it goes on', (_, start, end, [from, to], last) => {
    // The lease's end equals the billed period's end, yet the next period runs past it: an end
    // that is already reached doesn't cut what follows.
    const rest = periodAfter({ ...terms, end_at: end }, { start, end });
    expect(rest).toMatchObject({ start: from, end: to });
    expect(periodAfter({ ...terms, end_at: '2029-01-15' }, rest).end).toBe(last);
  });

  // A period that is due on the very day still counts. May is due on 2026-06-05, so that day gives
  // May and the day after gives June. The third day lies before the first due date, 2026-04-05,
  // and gives the short first period.
  it.each([
    ['2026-06-05', '2026-05-01'],
    ['2026-06-06', '2026-06-01'],
    ['2026-03-15', '2026-03-10'],
  ])('of a lease that runs already begin with the next one to fall due from %s', (day, start) => {
    expect(periodDueFrom(terms, day).start).toBe(start);
  });

  // For March, early billing keeps day 5 in March, but day 28 would come almost at the period's
  // end, so it moves to February.
  it.each([
    ['normal', '5', '2026-04-05'],
    ['normal', '30', '2026-04-30'],
    ['normal', 'last_day_of_the_month', '2026-04-30'],
    ['early', '5', '2026-03-05'],
    ['early', '28', '2026-02-28'],
    ['early', 'last_day_of_the_month', '2026-02-28'],
  ] as const)('billed %s fall due on day %s', (billing_mode, due_day, due) => {
    expect(dueDateOf({ billing_mode, due_day }, '2026-03-01', '2026-03-31')).toBe(due);
  });

  // Early billing may pick the period's own month or the one before. If that choice varied with
  // the length of a month, two periods could share a due month and another month would have none.
  // The 24 starts run to December 2028, past a leap February.
  it.each(dueDays)('fall due once a month if billed early on day %s', (due_day) => {
    const months = Array.from({ length: 24 }, (_, i) => addMonths('2027-01-01', i));
    const due = months.map((start) => dueDateOf({ billing_mode: 'early', due_day }, start, lastOfMonth(start)));
    expect(new Set(due.map((day) => day.slice(0, 7))).size).toBe(24);
  });

  // Moving an early due date into the period's own month sets a new rhythm: March due on
  // 2026-03-20 makes April due on 2026-04-20. Extra time under normal billing counts once: with
  // March due on 2026-05-20 instead of 2026-04-20, April is still due on 2026-05-20.
  it.each([
    ['as usual', 'early', '2026-02-20', ['2026-03-20', '2026-04-20']],
    ['if the user has chosen a day within the month', 'early', '2026-03-20', ['2026-04-20', '2026-05-20']],
    ['if the user has given more time once', 'normal', '2026-05-20', ['2026-05-20', '2026-06-20']],
  ] as const)('fall due after an invoice %s', (_, billing_mode, due, days) => {
    const own = { ...terms, billing_mode, due_day: '20' };
    const next = periodAfterInvoice(own, { start: '2026-03-01', end: '2026-03-31', due });
    expect([next, periodAfterInvoice(own, next)].map((one) => one.due)).toEqual(days);
  });
});

it.each([
  ['2026-12-31', ['2027-01-31', '2027-02-28', '2027-03-31', '2027-04-30', '2027-05-31']],
  ['2026-12-29', ['2027-01-29', '2027-02-28', '2027-03-29', '2027-04-29', '2027-05-29']],
  ['2027-01-28', ['2027-02-28', '2027-03-28', '2027-04-28', '2027-05-28', '2027-06-28']],
])('repeats a bill that is due on %s on its day of each month', (due_date, days) => {
  // Each turn starts from the last result. After 2027-02-28 the rows go on with the 31st, the 29th
  // and the 28th, so `billAfter` has to hand on the wanted day beside `due_date`.
  let bill: ReturnType<typeof billAfter> = { due_date };
  expect(days.map(() => (bill = billAfter(bill)).due_date)).toEqual(days);
});

// A part-month costs its share of that month's days: 22 of March's 31 days are 3000 × 22 / 31 =
// 2129.03.
it.each([
  ['a calendar month', '2026-02-01', '2026-02-28', 3000],
  ['a month from any day on', '2026-03-10', '2026-04-09', 3000],
  ['the rest of a month', '2026-03-10', '2026-03-31', 2129.03],
  ['the rest and a whole one', '2026-03-10', '2026-04-30', 5129.03],
  ['a single day', '2026-04-30', '2026-04-30', 100],
])('asks rent for %s', (_, start, end, rent) => {
  expect(rentFor(3000, start, end)).toBe(rent);
});

const invoice = { start: '2026-03-01', end: '2026-03-31', due: '2026-04-05' };
const item = (behavior: LeaseItemBehavior, value: number, more = {}): InvoiceTerms['items'][number] =>
  fillLeaseItem({ behavior, value, ...more });
/**
 * The charge of 999 starts a day after the due date and stays out. The item of -1 bears the
 * description of the calculated tax line and gives way to it. The 33.35 has no minus sign and is
 * still taken off, because its behavior is a credit.
 */
const sample: InvoiceTerms = {
  value: 12_000,
  first: false,
  management_fee: {
    management_type: 'administration',
    value: 0,
    percent: 8,
    first_rent_value: 12_000,
    first_rent_percent: 100,
  },
  first_rental_installment: [],
  irrf: true,
  irrf_simplified_discount: false,
  irrf_management_fee_discount: false,
  company_pays: true,
  landlords: [
    { db_id: '1', code: '1', name: 'Otávio', percentage: 70, person: true },
    { db_id: '2', code: '2', name: 'Ipê', percentage: 30, person: false },
  ],
  items: [
    item('charge_tenant', 80.1),
    item('charge_tenant_and_real_estate_manage', 500),
    item('charge_tenant_and_onlend', 100, { charge_management_fee: true }),
    item('credit_tenant', -50),
    item('credit_tenant_and_charge_landlord', 33.35, { landlords: ['2'] }),
    item('credit_tenant_and_charge_landlord', -600, { until_due_date: true }),
    item('charge_tenant', 999, { start_date: '2026-04-06' }),
    item('credit_tenant_and_charge_landlord', -1, { description: 'IRRF - Otávio' }),
  ],
};

// The total is 12,000 + 80.10 + 500 + 100 - 50 - 33.35 - 1401.27 = 11,195.48. The 600 depends on
// paying by the due date, so it is reported as a discount and not deducted. The fee is 8% of
// 12,100, since the 100 is marked for it.
it('splits an invoice between landlords and agency to the cent', () => {
  const sums = sumsOf(sample, invoice);
  expect(sums.federal_income_tax).toEqual([
    { description: 'IRRF - Otávio', value: -1401.27, owner: { code: '1', db_id: '1' } },
  ]);
  expect(sums).toMatchObject({ rent: 12_000, fee: 968, discount: 600, total: 11_195.48 });
  // The first landlord gets 8400 + 70 - 1401.27 - 677.60 = 6391.13. The second isn't a person, so
  // nothing is withheld, and bears the 33.35 alone: 30 - 33.35 = -3.35.
  expect(sums.landlords).toMatchObject([
    { rent: 8400, items: 70, withheld: 1401.27, fee: 677.6, total: 6391.13, discount: 420 },
    { rent: 3600, items: -3.35, withheld: 0, fee: 290.4, total: 3306.25, discount: 180 },
  ]);
  const agency = 80.1 + 500 - 50;
  expect(sumMoney([...sums.landlords.map((landlord) => landlord.total), sums.fee, agency])).toBe(sums.total);
});

// The part of 5000 already has an invoice, so this one takes 7000 plus the usual 968. The fixed
// 400 falls away where the marked credit of 12,000 brings the rent down to 0.
it.each<[string, Partial<InvoiceTerms>, fee: number]>([
  ['once for the first rent', { first: true }, 12_000],
  [
    'in parts, beside the usual fee from the second one on',
    { first_rental_installment: [part(5000, '9'), part(7000)] },
    7968,
  ],
  ['as a fixed amount', { management_fee: { ...sample.management_fee, percent: 0, value: 400 } }, 400],
  [
    'not even as a fixed amount while the tenant pays no rent',
    {
      management_fee: { ...sample.management_fee, percent: 0, value: 400 },
      items: [item('credit_tenant_and_charge_landlord', -12_000, { charge_management_fee: true })],
    },
    0,
  ],
  [
    "never for the agency's own homes",
    { first: true, management_fee: { ...sample.management_fee, management_type: 'own_properties' } },
    0,
  ],
])('takes the fee %s', (_, change, fee) => {
  expect(sumsOf({ ...sample, ...change }, invoice)).toMatchObject({ fee });
});

/**
 * Has to stay a function declaration: the table above calls it while the file loads, and hoisting
 * makes that possible.
 */
function part(value: number, invoice_id: string | null = null): InvoiceTerms['first_rental_installment'][number] {
  return { value, invoice_id };
}

it.each([
  [5000, '2026-03-05', 0],
  [5000, '2025-12-05', 466.27],
  [6000, '2026-03-05', 561.52],
  [7350, '2026-03-05', 1112.52],
  [2500, '2025-12-05', 0],
])('withholds from a rent of %d paid on %s', (rent, paid, tax) => {
  expect(withheldTax({ rent, fee: 0, simplified: false, paid })).toBe(tax);
});

it('counts months up to the day before, and stays in nights', () => {
  expect(endDate({ start_at: '2026-03-01', duration: 30, duration_type: 'month' })).toEqual({ end_at: '2028-08-31' });
  // February has no 31st, so the lease ends on its last day and not a day earlier.
  expect(endDate({ start_at: '2026-08-31', duration: 6, duration_type: 'month' })).toEqual({ end_at: '2027-02-28' });
  expect(startDate({ end_at: '2028-08-31', duration: 30, duration_type: 'month' })).toEqual({ start_at: '2026-03-01' });
  expect(endDate({ start_at: '2026-03-10', duration: 5, duration_type: 'day' })).toEqual({ end_at: '2026-03-15' });
});

// Thirds of 1000 leave a cent over, which goes to the last installment. Day 31 shrinks to 28 in
// February and returns in March.
it("spreads a stay's price over months", () => {
  const { installments } = stayInstallments(
    { due_day: '31', method: 'installments', value: 1000, installments_amount: 3 },
    '2026-01-31',
  );
  expect(installments.map(({ value, due_date }) => [value, due_date])).toEqual([
    [333.33, '2026-01-31'],
    [333.33, '2026-02-28'],
    [333.34, '2026-03-31'],
  ]);
  // Payment in cash ignores both the number of installments and the due day.
  expect(
    stayInstallments({ due_day: '5', method: 'in_cash', value: 1000, installments_amount: 4 }, '2026-01-31')
      .installments,
  ).toMatchObject([{ value: 1000, due_date: '2026-01-31' }]);
});

it('returns the monthly and yearly changes of the indexes', () => {
  const [{ 'IGP-M': years } = {}] = readjustmentHistory(['IGP-M', 'unknown'], '2026-03-10');
  expect(years!.map(({ year, months }) => [year, months.length]).slice(0, 2)).toEqual([
    [2026, 2],
    [2025, 12],
  ]);
  // The 2 months of 2026 and the 10 that remain of 2025 make the twelve months to compound.
  const [now, last] = [years![0]!.months, years![1]!.months.slice(2)];
  const factor = [...last, ...now].reduce((product, { value }) => product * (1 + value / 100), 1);
  expect(accumulatedIn('IGP-M', '2026-03-10')).toBeCloseTo((factor - 1) * 100, 2);
});

it('raises a price with its index, but never lowers it', () => {
  expect([4.32, 0, -1.2].map((percent) => readjustedBy(3050, percent))).toEqual([3181.76, 3050, 3050]);
});
