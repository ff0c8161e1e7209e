/*
 * Checks the ranking and percentage helpers against tables of inputs and results. Days are passed
 * in as text, so the results don't depend on the current date.
 */
import type { UserPerformanceReport } from '../../../user-performance';
import { getPercentage, performanceIn, rankingPeriod, setUserRankingPosition } from './card-figures';
import { ReportSegmentEnum } from '../../../report-segment';

const { Month, Year, General } = ReportSegmentEnum;

// The second row shows that leading zeros get no place and the first positive total gets 1. The
// third shows that a place number rises only when a total falls.
it.each([
  [
    [10, 10, 8, 5, 5, 0],
    [1, undefined, 2, 3, undefined, 4],
  ],
  [
    [0, 0, 3],
    [undefined, undefined, 1],
  ],
  [
    [3, 5],
    [1, 1],
  ],
])('places the totals %j', (totals, positions) => {
  expect(setUserRankingPosition(totals.map((total) => ({ total }))).map(({ position }) => position)).toEqual(positions);
});

it('names the periods of the ranking', () => {
  expect([Month, Year, General].map((period) => rankingPeriod(period, '2026-12-31'))).toEqual([
    ['2026', 'December'],
    ['2026', ''],
    ['', ''],
  ]);
});

it.each([
  [Month, '2026-03-01', 5],
  [Month, '2026-02-28', 0],
  [Year, '2026-02-28', 7],
  [Year, '2027-01-01', 0],
  [General, '2027-01-01', 11],
])('counts the deals of period %i on %s', (period, today, count) => {
  // March of 2025 is there to show that years aren't mixed: the year 2026 gives 2 + 5 = 7.
  // Contacts are left out to test the fallback to 0.
  const report = { deals: { 2025: { 3: 4 }, 2026: { 1: 2, 3: 5 } }, general: { deals: 11 } };
  expect(performanceIn(report as unknown as UserPerformanceReport, period, today)).toMatchObject({
    deals: count,
    contacts: 0,
  });
});

it.each([
  [2, 3, 'en-US', '66.7%'],
  [1, 3, 'pt-BR', '33,3%'],
  [1, 1, 'pt-BR', '100%'],
  [0, 0, 'pt-BR', '0%'],
])('writes %i of %i in %s as %s', (value, total, locale, text) => {
  expect(getPercentage(value, total, locale)).toBe(text);
});
