import { lastOfMonth } from '#core/dates/day';
import { newPriceFrom, newPriceTerms, raisedAgainOn, readjustedBefore } from './readjustment-day';

const TODAY = '2026-12-28';
const stored = (
  last_annual_readjustment_at: string,
  start_at = '2024-01-28',
  next_invoice_start_at = '2026-12-01',
) => ({
  ...{ last_annual_readjustment_at, start_at, next_invoice_start_at, end_at: '2029-01-27', indeterminate: false },
  next_invoice_end_at: lastOfMonth(next_invoice_start_at),
});

it.each([
  ['a month before the anniversary', stored('2026-01-28'), '2027-02-01', '2027-01-28', '2027-01-28'],
  ['on it', stored('2026-12-28'), '2027-01-01', '2026-12-28', null],
  ['a month after it', stored('2026-11-28'), '2026-12-01', '2026-11-28', null],
  ['in the middle of the year', stored('2026-06-28'), '2027-01-01', '2026-06-28', '2027-06-28'],
  [
    'while a part of a month is open',
    stored('2026-06-28', '2024-01-28', '2026-12-17'),
    '2027-01-01',
    '2026-06-28',
    '2027-06-28',
  ],
  [
    'before the lease is extended within its last month',
    {
      ...stored('2026-01-11'),
      end_at: '2027-01-10',
      next_invoice_start_at: '2027-01-01',
      next_invoice_end_at: '2027-01-10',
    },
    '2027-02-01',
    '2027-01-11',
    '2027-01-11',
  ],
  ['soon after the start', stored('2026-11-28', '2026-11-28'), '2027-01-01', '2026-11-28', null],
  ['when the index has raised it ahead', stored('2027-01-01'), '2027-01-01', '2027-01-01', null],
])('a rent that is agreed %s', (_, lease, from, readjusted, raised) => {
  expect(newPriceTerms(lease, TODAY)).toEqual({ value_from: from, last_annual_readjustment_at: readjusted });
  expect(raisedAgainOn(lease, TODAY)).toBe(raised);
});

it('lets the user decide whether a new rent replaces the coming readjustment', () => {
  const [early, late] = [stored('2026-01-28'), stored('2026-06-28')];
  expect(newPriceTerms(early, TODAY, false)).toEqual({
    ...{ value_from: '2027-01-01', last_annual_readjustment_at: '2026-01-28' },
  });
  expect(newPriceTerms(late, TODAY, true)).toEqual({
    ...{ value_from: '2027-07-01', last_annual_readjustment_at: '2027-06-28' },
  });
});

it('replaces a readjustment that would come before the day from which a new rent counts', () => {
  const late = stored('2026-06-28');
  expect(newPriceFrom(late, TODAY, '2027-07-01')).toEqual({
    ...{ value_from: '2027-07-01', last_annual_readjustment_at: '2027-06-28' },
  });
  expect(newPriceFrom(late, TODAY, '2027-06-01')).toEqual({ value_from: '2027-06-01' });
});

it('replaces a distant readjustment only while the new rent counts from then on', () => {
  const lease = stored('2026-10-01');
  const terms = ['2027-10-01', '2027-01-01'].map((from) => newPriceFrom(lease, TODAY, from));
  expect(terms.map((one) => one.last_annual_readjustment_at)).toEqual(['2027-10-01', '2026-10-01']);
});

it.each([
  ['in the middle of a year', '2026-06-28', '2027-02-01', '2027-02-01'],
  ['on the anniversary', '2026-02-01', '2027-02-01', '2027-02-01'],
  ['within a month', '2026-07-11', '2027-01-11', '2027-02-01'],
  ['before today', '2026-12-01', '2026-12-01', '2026-12-01'],
  ['years from now', '2026-06-28', '2029-01-28', '2027-01-01'],
])('begins a year with the rent for a new term that starts %s', (_, last, renewed_from, from) => {
  const lease = { ...stored(last), renewed_from };
  expect(newPriceTerms(lease, TODAY)).toEqual({ value_from: from, last_annual_readjustment_at: from });
  expect(newPriceTerms(lease, TODAY, false).last_annual_readjustment_at).toBe(last);
  expect(newPriceFrom(lease, TODAY, '2027-03-01').last_annual_readjustment_at).toBe('2027-03-01');
});

it('counts a new index from the next anniversary', () =>
  expect(['2024-05-10', '2026-12-28', '2027-02-01'].map((last) => readjustedBefore(last, TODAY))).toEqual([
    ...['2026-05-10', '2026-12-28', '2026-02-01'],
  ]));
