/*
 * Checks the calendar's date rules: which days a series repeats on, which instants its items get
 * in a zone, which zone an item is planned in, and when holidays fall. The series cases go through
 * daysOf, which reads only the start of a possibly endless series.
 */
import type { Recurring } from '#calendar/recurrence';
import { easterOf } from '#core/dates/working-days';
import { holidaysOf } from './holidays.ts';
import { seriesDays } from './series-days.ts';
import { zoneOfItem } from './clocks.ts';
import { timesOn } from './series.ts';
import type { StoredSeries } from './calendar-records.ts';

/**
 * The defaults describe a daily series without an end, which would never stop by itself. push
 * returns the new length, so reading stops after five days.
 */
function daysOf(recurring: Partial<Recurring>, first: string): string[] {
  const days: string[] = [];
  for (const day of seriesDays({ freq: 'daily', until: '', by_day: [], ...recurring }, first))
    if (days.push(day) === 5) break;
  return days;
}

// Days before the first are skipped without using up the count. From 2026-01-20, January's second
// Tuesday, the 13th, is past, so all three days fall in later months. Month ends are reckoned from
// the first day each time, so 28 February does not turn 31 March into the 28th.
it.each<[string, Partial<Recurring>, string, string[]]>([
  ['every third day, twice', { interval: 3, count: 2 }, '2026-02-27', ['2026-02-27', '2026-03-02']],
  ['up to a day, which counts', { until: '2026-03-02' }, '2026-03-01', ['2026-03-01', '2026-03-02']],
  [
    'on working days, from a Saturday',
    { freq: 'weekly', by_day: ['mo', 'fr'], count: 3 },
    '2026-03-07',
    ['2026-03-09', '2026-03-13', '2026-03-16'],
  ],
  [
    'every second week, on the day it begins',
    { freq: 'weekly', interval: 2, count: 2 },
    '2026-12-30',
    ['2026-12-30', '2027-01-13'],
  ],
  [
    'on the second Tuesday',
    { freq: 'monthly', by_day: ['2tu'], count: 3 },
    '2026-01-20',
    ['2026-02-10', '2026-03-10', '2026-04-14'],
  ],
  [
    'on the last Friday',
    { freq: 'monthly', by_day: ['0fr'], count: 3 },
    '2026-01-30',
    ['2026-01-30', '2026-02-27', '2026-03-27'],
  ],
  ['at the end of months', { freq: 'monthly', count: 3 }, '2026-01-31', ['2026-01-31', '2026-02-28', '2026-03-31']],
  ['on a leap day', { freq: 'yearly', count: 2 }, '2028-02-29', ['2028-02-29', '2029-02-28']],
  ['never, when it ends before it begins', { until: '2026-01-01' }, '2026-03-01', []],
])('repeats %s', (_, recurring, first, days) => expect(daysOf(recurring, first)).toEqual(days));

it('keeps its local time in summer time', () => {
  // The item ends at 00:30 on the day after it starts, hence days: 1. The cast allows leaving out
  // fields that timesOn does not read.
  const series = { zone: 'America/New_York', moved: 0, start: '09:00:00', end: '00:30:00', days: 1 } as StoredSeries;
  expect(timesOn(series, '2026-03-06')).toEqual({
    initial_date: '2026-03-06T14:00:00.000Z',
    final_date: '2026-03-07T05:30:00.000Z',
    timezone: -5,
  });
  // Clocks in New York went forward on 8 March 2026, so 09:00 there moves from 14:00 to 13:00 UTC.
  expect(timesOn(series, '2026-03-09')).toEqual({
    initial_date: '2026-03-09T13:00:00.000Z',
    final_date: '2026-03-10T04:30:00.000Z',
    timezone: -4,
  });
});

it.each([
  [-3, 'America/Sao_Paulo'],
  [5.5, '+05:30'],
  [-4, '-04:00'],
])('plans on a device that is %d hours ahead of UTC in %s', (timezone, zone) => {
  // No document is found for any user or agency, so the zone has to come from the item's own
  // offset.
  const services = { documents: { get: () => undefined } } as never;
  const item = { created_by: 'ana', timezone, initial_date: '2026-03-06T14:00:00.000Z' };
  expect(zoneOfItem(services, item)).toBe(zone);
  // The expected instant is worked out from the offset alone: 10:00 at 5.5 hours ahead is 04:30
  // UTC.
  expect(
    timesOn({ zone, moved: 0, start: '10:00:00', end: '10:00:00', days: 0 } as StoredSeries, '2026-03-06').initial_date,
  ).toBe(new Date(Date.parse('2026-03-06T10:00:00Z') - timezone * 3_600_000).toISOString());
});

it('knows the holidays of a year', () => {
  // 25 April, as in 2038, is the latest date on which Easter can fall.
  expect([2024, 2025, 2026, 2038].map(easterOf)).toEqual(['2024-03-31', '2025-04-20', '2026-04-05', '2038-04-25']);
  const days = holidaysOf(2026).map(({ initial_date, title }) => `${initial_date.slice(5, 10)} ${title}`);
  expect(days.slice(0, 4)).toEqual([
    '01-01 Confraternização Universal',
    '02-16 Carnaval',
    '02-17 Carnaval',
    '04-03 Sexta-feira Santa',
  ]);
  expect(holidaysOf(2026)[0]!.final_date.endsWith('0Z')).toBe(true);
});
