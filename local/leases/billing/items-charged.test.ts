/*
 * Checks how a lease's recurring items become the charges of an invoice, and what remains of them
 * for later ones. Single invoices go through `itemsCharged`, which splits a month's bill between
 * tenant and landlords by days. The longer tests walk from period to period, handing the result of
 * `itemsAfter` to the next round, to prove that items end on time and bills are neither lost nor
 * doubled. All of it runs on plain values, without a server.
 */
import type { Day } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { concernsLandlords, isManaged } from '#leases/item-kinds';
import { fillLease, type Lease } from '#leases/lease';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { billIn, firstPeriod, isCut, periodAfter, type PeriodTerms } from './invoice-periods.ts';
import { itemsCharged } from './items-charged.ts';
import { itemsAfter, itemsOf } from './items-left.ts';

/**
 * 620 is 20 a day in a month of 31 days. The 30 repeats match the term from 2026-12-27 to
 * 2029-06-26 used below, and the description matters, since condominium fees and debts are treated
 * differently.
 */
const fee = { value: 620, recurrent: true, repeat_total: 30, description: 'Condomínio' };
const bill = { ...fee, behavior: 'charge_tenant_and_real_estate_manage' } as const;
const lasting = { ...bill, ongoing: true };
const discount = { ...fee, value: -300, repeat_total: 3, behavior: 'credit_tenant' } as const;
/**
 * The dates come after the filled lease, so they win over its defaults and over `more`.
 */
const terms = (
  start_at: Day,
  end_at: Day | null,
  more: Partial<Lease> = {},
): PeriodTerms & Pick<Lease, 'has_invoice' | 'in_progress'> => ({
  ...fillLease(more),
  start_at,
  end_at,
});
const waits = { first_rental_in_next_invoice: true };

// With `waits`, the first invoice runs from 27 December to 31 January and holds two bills: 1240 -
// 520 = 720 for the tenant. Discounts, debts and typed amounts aren't split by days. An item that
// begins later also comes out whole; `plainSumsOf` leaves it out until an invoice is due on or
// after its `start_date`.
it.each<[string, Partial<LeaseItem>, ReturnType<typeof terms>, tenant: number, landlords: number]>([
  // 620 × 5 / 31 = 100 for the tenant; the landlords bear 520 of the bill
  ['a bill in the month of moving in', lasting, terms('2026-12-27', null), 100, -520],
  ['two bills, if the first days wait for the next invoice', lasting, terms('2026-12-27', null, waits), 720, -520],
  [
    'what the landlords have paid',
    { ...lasting, behavior: 'charge_tenant_and_onlend' },
    terms('2026-12-27', null),
    100,
    100,
  ],
  // 620 × 11 / 31 = 220
  ['a lease of a few days', lasting, terms('2026-12-10', '2026-12-20'), 220, -400],
  ['a whole month', bill, terms('2026-12-01', null), 620, 0],
  ['what is agreed for three invoices', discount, terms('2026-12-27', null), -300, 0],
  ['the same, if the first days wait for the next invoice', discount, terms('2026-12-27', null, waits), -300, 0],
  ['a debt in parts', { ...fee, description: 'Reparo' }, terms('2026-12-27', null), 620, 0],
  ['what is typed for the first invoice', { ...lasting, recurrent: false }, terms('2026-12-27', null), 620, 0],
  ['what begins later', { ...lasting, start_date: '2027-03-01' }, terms('2026-12-27', null), 620, 0],
])('charges the days of the lease: %s', (_, item, dates, tenant, landlords) => {
  const charged = itemsCharged([fillLeaseItem(item)], dates, firstPeriod(dates), 'pt-BR');
  const sum = (items: LeaseItem[]): number => sumMoney(items.map(({ value }) => value));
  // The landlords' sum leaves out the bill that the agency pays, so a whole month gives 0 and a
  // partial one just the credit for the empty days.
  expect([sum(charged), sum(charged.filter(concernsLandlords))]).toEqual([tenant, landlords]);
});

it("doesn't charge the landlords for days that the tenant has paid before the lease was registered", () => {
  const dates = terms('2024-05-10', null, { in_progress: true });
  // The 16 days of this period cost the tenant 620 - 300 = 320. The bill stays whole because the
  // agency pays it in full, and the 15 earlier days come off as a credit of their own.
  const half = { start: '2027-01-16', end: '2027-01-31', due: '2027-01-10' };
  const charged = itemsCharged([fillLeaseItem(lasting)], dates, half, 'pt-BR');
  // 620 × 15 / 31 = 300
  expect(charged.map(({ value, behavior }) => [value, behavior])).toEqual([
    [620, 'charge_tenant_and_real_estate_manage'],
    [-300, 'credit_tenant'],
  ]);
});

// The term has 30 months but touches 31 calendar months, so a count of 30 or 31 is taken to mean
// the end of the lease and the fee goes on. With 29 it stops. An explicit `ongoing: false` wins
// over the count, and a debt keeps its number of parts.
it.each<[string, Partial<LeaseItem>, months: number]>([
  ['as long as the lease lasts', { ...bill, ongoing: true, repeat_total: 1 }, 40],
  ['the same if a user has counted it to the agreed end', bill, 40],
  ['and with the days of the first month', { ...bill, repeat_total: 31 }, 40],
  ['up to a month before the end', { ...bill, repeat_total: 29 }, 29],
  ['for a year', { ...bill, repeat_total: 12 }, 12],
  ['to the end, as the user has said', { ...bill, ongoing: false }, 30],
  ['for a debt that ends with the term', { ...fee, description: 'Reparo' }, 30],
])('charges an item %s', (_, item, months) => {
  // Open-ended, so that the periods run past the agreed end, which `itemsOf` gets separately
  // below.
  const dates = terms('2026-12-27', null);
  let items = [fillLeaseItem(item)];
  let period = firstPeriod(dates);
  let charged = 0;
  for (let month = 0; month < 40; month++, period = periodAfter(dates, period)) {
    charged += items.length;
    // Built anew each month, because `itemsOf` needs the repeats that are left together with the
    // start of the next invoice.
    const lease = {
      items,
      lease_type: 'residential',
      end_at: '2029-06-26',
      next_invoice_start_at: period.start,
    } as const;
    items = itemsAfter(itemsOf(lease), period);
  }
  expect(charged).toBe(months);
});

// In the third case the bill moves on month by month until it is no more than ten days before the
// due date: 8 January is before 31 January, so 8 February is taken. The first two dates are close
// enough to their period to be kept as the user's choice.
it.each<[string, first: Day, start: Day, due: Day, expected: Day]>([
  ["the user's choice, even if it is due before the period", '2026-12-08', '2027-01-01', '2027-02-10', '2026-12-08'],
  ['the one after a choice as early as possible', '2027-05-01', '2027-06-01', '2027-07-10', '2027-05-01'],
  ['the first bill of an old lease', '2025-10-08', '2027-01-01', '2027-02-10', '2027-02-08'],
  ['the first bill of an old lease that pays in advance', '2025-10-01', '2027-05-01', '2027-05-05', '2027-05-01'],
])('pays the bill that is due next: %s', (_, due_date, start, due, expected) => {
  // `billIn` doesn't read the end of the period, so any day will do. Without `recurrent` it would
  // never move the date.
  expect(billIn({ due_date, recurrent: true }, { start, end: start, due }).due_date).toBe(expected);
});

// Both ranges span ten months, one for each repeat. In the second case March is billed in two
// pieces, up to the 15th and from the 16th, which must not use up two bills.
it.each<[string, ReturnType<typeof terms>, first: Day, last: Day]>([
  ['if the first days wait for the next invoice', terms('2026-12-27', null, waits), '2027-02-10', '2027-11-10'],
  [
    'if the lease is extended after its last days were billed',
    terms('2026-12-15', '2027-03-15'),
    '2027-01-10',
    '2027-10-10',
  ],
])("books each of a year's bills once %s", (_, dates, first, last) => {
  const bills: [Day, number][] = [];
  // The first bill was entered long before the first invoice.
  let items = [fillLeaseItem({ ...bill, repeat_total: 10, due_date: '2026-02-10', bar_code: '123' })];
  let period = firstPeriod(dates);
  // Twelve rounds are more than the ten bills need, so a surplus one would show up in the sum.
  for (let month = 0; month < 12; month++) {
    for (const item of itemsCharged(items, dates, period, 'pt-BR'))
      if (isManaged(item)) bills.push([billIn(item, period).due_date, item.value]);
    items = itemsAfter(items, period, dates);
    // Must come before the end is removed. `periodAfter` recognizes the cut by `end_at` and then
    // returns 16 to 31 March; without it, the next period would run from 16 March to 15 April.
    const next = periodAfter(dates, period);
    if (isCut(dates, period)) dates = { ...dates, end_at: null, has_invoice: true };
    period = next;
  }
  expect(sumMoney(bills.map(([, value]) => value))).toBe(10 * 620);
  expect([bills[0]![0], bills.at(-1)![0]]).toEqual([first, last]);
});

it("lets a year's taxes end with the term that they happen to reach", () => {
  const lease = { lease_type: 'residential', end_at: '2027-12-31', next_invoice_start_at: '2027-01-01' } as const;
  // Both items have twelve repeats left for the twelve months of the term, so the name alone
  // decides: a yearly tax ends there, while the condominium fee lasts as long as the lease.
  const items = ['IPTU', 'Condomínio'].map((description) => fillLeaseItem({ ...bill, description, repeat_total: 12 }));
  expect(itemsOf({ ...lease, items }).map(({ ongoing }) => ongoing)).toEqual([undefined, true]);
});
