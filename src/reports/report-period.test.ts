/*
 * Checks how the conditions of date filters become first and last days, and how a report picks its
 * opening period and title from its filters. Each call gets `today` as an argument where the
 * result depends on it, so no clock has to be faked.
 */
import type { ReportFilter } from './report-filter';
import {
  firstPeriod,
  periodByCondition,
  periodByDateCondition,
  periodKeyOf,
  periodTitle,
  withPeriod,
} from './report-period';

const filter = (field: string, condition: string, value = ''): ReportFilter => ({
  field,
  condition,
  value,
  value_type: 'date',
});

// The rows sit on the edges: a Sunday begins its own week and a Saturday ends it, February 2028
// has a leap day, and periods reach back over New Year. From 31 March, "last_month" must still end
// on 28 February.
it.each([
  ['today', '2026-12-16', '2026-12-16', '2026-12-16'],
  ['this_week', '2026-12-13', '2026-12-13', '2026-12-19'],
  ['this_week', '2026-12-19', '2026-12-13', '2026-12-19'],
  ['this_month', '2028-02-10', '2028-02-01', '2028-02-29'],
  ['last_three_months', '2026-01-15', '2025-11-01', '2026-01-31'],
  ['last_month', '2026-01-15', '2025-12-01', '2025-12-31'],
  ['last_month', '2026-03-31', '2026-02-01', '2026-02-28'],
  ['current_year', '2026-03-31', '2026-01-01', '2026-12-31'],
  ['last_year', '2026-01-15', '2025-01-01', '2025-12-31'],
])('%s on %s', (condition, today, first, last) => {
  expect(periodByCondition(condition, today)).toEqual([first, last]);
});

// Open conditions reach 30 days from the given day, which is itself included: 10 March plus 30 is
// 9 April, and minus 30 is 8 February.
it.each([
  ['equal', '2026-03-10', '2026-03-10'],
  ['greater_equal', '2026-03-10', '2026-04-09'],
  ['less_equal', '2026-02-08', '2026-03-10'],
])('%s 2026-03-10', (condition, first, last) => {
  expect(periodByDateCondition({ condition, value: '2026-03-10' })).toEqual([first, last]);
});

it('opens a report with the period of its last date filter, and names the field', () => {
  const today = '2026-04-20';
  const month = ['2026-04-01', '2026-04-30'];
  const status = filter('status', 'equal', 'win');
  expect(firstPeriod(undefined, today)).toEqual(month);
  expect(firstPeriod([status], today)).toEqual(month);
  // A comparison without a day yields no period, so this month is used.
  expect(firstPeriod([filter('created_at', 'greater_equal')], today)).toEqual(month);
  expect(firstPeriod([filter('created_at', 'last_month'), status], today)).toEqual(['2026-03-01', '2026-03-31']);
  // Both date filters yield a period, and the later one in the list wins, not the wider or more
  // recent one.
  const two = [status, filter('updated_at', 'last_year'), filter('created_at', 'equal', '2026-03-10')];
  expect(firstPeriod(two, today)).toEqual(['2026-03-10', '2026-03-10']);
  expect(periodTitle(two)).toBe('period_created_at');
  expect(periodTitle([filter('final_date', 'equal', '2026-03-10'), status])).toBe('period_final_date');
  // Without a date filter the title falls back to that of `created_at`.
  expect(periodTitle([status])).toBe('period_created_at');
  // Names are found by comparing days, so the same March would have no name if today were in June.
  expect(periodKeyOf(['2026-03-01', '2026-03-31'], today)).toBe('last_month');
  expect(periodKeyOf(['2026-03-10', '2026-03-10'], today)).toBeUndefined();
});

it('writes the days of a named period into a date filter, and keeps an exact day', () => {
  const today = '2026-12-16';
  expect(withPeriod(filter('created_at', 'last_three_months'), today)).toMatchObject({
    start_at: '2026-10-01T00:00:00.000Z',
    end_at: '2026-12-31T00:00:00.000Z',
  });
  // An empty condition gets the days of this month but stays empty in the filter.
  expect(withPeriod(filter('created_at', ''), today)).toMatchObject({
    condition: '',
    start_at: '2026-12-01T00:00:00.000Z',
  });
  const exact = filter('created_at', 'equal', '2026-03-10');
  // `toBe` asks for the same object, not an equal copy.
  expect(withPeriod(exact, today)).toBe(exact);
});
