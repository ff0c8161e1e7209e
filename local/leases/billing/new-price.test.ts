import type { Day } from '#core/dates/day';
import type { Readjustment } from '../lease-records.ts';
import { withPrice } from './readjustment.ts';

const YEARLY = '2026-06-28';
const lease = {
  ...{ value: 3000, initial_value: 0, has_invoice: true, in_progress: false, readjustments: [] as Readjustment[] },
  ...{ next_invoice_start_at: '2027-01-01', last_annual_readjustment_at: YEARLY },
};
const change = (day: Day, from: number, to: number, more = {}): Readjustment => ({
  ...{ day, index: '', percent: 0, from, to },
  ...more,
});
const MONTHS = ['2026-10-01', '2026-11-01', '2026-12-01'];
const mistyped = { value: 3600, last_annual_readjustment_at: '2027-01-01' };
const billed = { value: 3300, readjustments: [change('2026-12-01', 3000, 3300)] };
const unbilled = { ...mistyped, readjustments: [change('2027-01-01', 3000, 3600, { year_from: YEARLY })] };

it.each<[string, Partial<typeof lease>, value: number, invoices: Day[], last: Day | undefined, former: number[]]>([
  ['that is agreed in the middle of a year', {}, 3300, MONTHS, '2027-01-01', [3000]],
  ['that corrects the first one', {}, 3300, ['2026-12-01'], undefined, [3000]],
  ['that corrects one after its first invoice', billed, 3200, MONTHS, undefined, [3000, 3300]],
  ['that corrects one before its first invoice', unbilled, 3300, MONTHS, '2027-01-01', [3000]],
  ['that was the former one', unbilled, 3000, MONTHS, YEARLY, []],
  ['before anything is billed', { has_invoice: false }, 3300, [], undefined, []],
])('begins a year of the index with a price %s', (_, more, value, invoices, last, former) => {
  const { readjustments, last_annual_readjustment_at } = withPrice({ ...lease, ...more }, value, invoices);
  expect([last_annual_readjustment_at, readjustments.map(({ from }) => from)]).toEqual([last, former]);
});
