/*
 * Checks what a new price does to a lease's list of price changes and to the day from which the
 * year of the index counts. Each case lays a few fields over one base lease and passes it to
 * `withPrice` with the price and the days on which billed periods began. A last table checks which
 * of the typed fields `enteredWithPrice` keeps. All days are fixed, and no server is involved.
 */
import type { Day } from '#core/dates/day';
import { type ReadjustmentIndex, WITHOUT_READJUSTMENT } from '#leases/lease';
import type { Readjustment } from '../lease-records.ts';
import { enteredWithPrice, withPrice } from './readjustment.ts';

const YEARLY = '2026-06-28';
const IGPM: ReadjustmentIndex = { name: 'IGP-M', db_id: '1' };
/**
 * Costs 3000 and is billed up to the end of 2026, so a change made now takes effect on 2027-01-01.
 */
const lease = {
  annual_readjustment: IGPM,
  ...{ value: 3000, initial_value: 0, has_invoice: true, in_progress: false, readjustments: [] as Readjustment[] },
  ...{ next_invoice_start_at: '2027-01-01', last_annual_readjustment_at: YEARLY },
};
/**
 * `more` comes last and adds `year_from`, the yearly date to go back to if the change is undone.
 */
const change = (day: Day, from: number, to: number, more = {}): Readjustment => ({
  ...{ day, index: '', percent: 0, from, to },
  ...more,
});
const MONTHS = ['2026-10-01', '2026-11-01', '2026-12-01'];
const mistyped = { value: 3600, last_annual_readjustment_at: '2027-01-01' };
/**
 * This change began with the December period, which is in `MONTHS`, so one invoice already has the
 * new price.
 */
const billed = { value: 3300, readjustments: [change('2026-12-01', 3000, 3300)] };
/**
 * No period in `MONTHS` has begun with this price yet, so it can still be replaced or dropped
 * without a trace.
 */
const unbilled = { ...mistyped, readjustments: [change('2027-01-01', 3000, 3600, { year_from: YEARLY })] };
const readjustedMeanwhile = {
  ...unbilled,
  readjustments: [{ ...unbilled.readjustments[0]!, year_from: '2025-12-20' }],
};
const withoutIndex = { annual_readjustment: WITHOUT_READJUSTMENT, last_annual_readjustment_at: '2023-06-28' };
const billedWrong = {
  ...{ value: 3300, last_annual_readjustment_at: '2026-12-01' },
  readjustments: [change('2026-12-01', 3000, 3300, { year_from: YEARLY })],
};
const yearEnded = { ...billedWrong, readjustments: [{ ...billedWrong.readjustments[0]!, year_from: '2025-12-20' }] };
/**
 * One month earlier than in `billedWrong`, so the November and December invoices both have the
 * wrong price.
 */
const billedTwice = { ...billedWrong, readjustments: [{ ...billedWrong.readjustments[0]!, day: '2026-11-01' }] };
const corrected = {
  readjustments: [change('2026-11-01', 3000, 3300, { year_from: YEARLY }), change('2026-12-01', 3300, 3000)],
};
const DATED = '2026-12-05';
/**
 * The yearly date differs from the day on which the price changes, so a correction has to keep it.
 */
const dated = {
  ...{ value: 3600, last_annual_readjustment_at: DATED },
  readjustments: [change('2027-01-01', 3000, 3600, { year_from: DATED })],
};

// The columns after the changed fields are the new price, the billed periods, the expected yearly
// date and the `from` price of each change left. Typing 3300 over an unbilled 3600 keeps one
// change from 3000, and typing 3000 again leaves none. After an invoice at 3300, the return to
// 3000 is a change of its own, hence 3000 and 3300.
it.each<[string, Partial<typeof lease>, value: number, invoices: Day[], last: Day | undefined, former: number[]]>([
  ['that is agreed in the middle of a year', {}, 3300, MONTHS, '2027-01-01', [3000]],
  ['that corrects the first one', {}, 3300, ['2026-12-01'], YEARLY, [3000]],
  [
    'that corrects the first one for the yearly date',
    { last_annual_readjustment_at: '2026-01-01' },
    3300,
    [],
    '2027-01-01',
    [3000],
  ],
  [
    'that corrects the first one after the yearly date',
    { last_annual_readjustment_at: '2025-12-20' },
    3300,
    [],
    '2026-12-20',
    [3000],
  ],
  ['that corrects one after its first invoice', billed, 3200, MONTHS, YEARLY, [3000, 3300]],
  ['that corrects one before its first invoice', unbilled, 3300, MONTHS, '2027-01-01', [3000]],
  ['that corrects one which the user has dated', dated, 3300, MONTHS, DATED, [3000]],
  ['that was the former one', unbilled, 3000, MONTHS, YEARLY, []],
  ['that was the former one, after the yearly date', readjustedMeanwhile, 3000, MONTHS, '2025-12-20', []],
  ['that was the former one, after years without an index', withoutIndex, 3000, MONTHS, YEARLY, []],
  [
    'that returns after an invoice with a wrong one',
    billedWrong,
    3000,
    ['2026-09-01', ...MONTHS],
    YEARLY,
    [3000, 3300],
  ],
  ['that returns after the yearly date', yearEnded, 3000, ['2026-09-01', ...MONTHS], '2025-12-20', [3000, 3300]],
  ['that returns after two invoices', billedTwice, 3000, ['2026-09-01', ...MONTHS], '2027-01-01', [3000, 3300]],
  ['that is agreed after a wrong one', corrected, 3400, ['2026-09-01', ...MONTHS], '2027-01-01', [3000, 3300, 3000]],
  ['before anything is billed', { has_invoice: false }, 3300, [], undefined, []],
])('begins a year of the index with a price %s', (_, more, value, invoices, last, former) => {
  const { readjustments, last_annual_readjustment_at } = withPrice(
    { ...lease, ...more },
    value,
    invoices,
    {},
    '2026-12-29',
  );
  expect([last_annual_readjustment_at, readjustments.map(({ from }) => from)]).toEqual([last, former]);
});

it('skips the years that a price had without an index if it is taken back after one was chosen', () => {
  const before = { ...lease, ...withoutIndex };
  // The result is laid over the lease, so the second call sees the change as if it had been saved.
  const typed = { ...before, value: 3600, ...withPrice(before, 3600, MONTHS, {}, '2026-12-29') };
  const back = withPrice({ ...typed, annual_readjustment: IGPM }, 3000, MONTHS, {}, '2026-12-30');
  // The date isn't the stored 2023-06-28 but its latest anniversary, 2026-06-28.
  expect(back).toMatchObject({ last_annual_readjustment_at: YEARLY, readjustments: [] });
});

// Each row gives what is sent and what is kept. A day sent with a new index is dropped, and so are
// values equal to those the lease already has.
it.each([
  ['the day that was typed with it', { last_annual_readjustment_at: DATED }, { last_annual_readjustment_at: DATED }],
  ['the first price that was typed with it', { initial_value: 2500 }, { initial_value: 2500 }],
  ['not the day that comes with a new index', { last_annual_readjustment_at: DATED, annual_readjustment: IGPM }, {}],
  ['nothing else', { last_annual_readjustment_at: YEARLY, initial_value: 0 }, {}],
])('keeps %s', (_, sent, kept) => {
  expect(enteredWithPrice({ ...lease, annual_readjustment: WITHOUT_READJUSTMENT }, sent)).toEqual(kept);
});
