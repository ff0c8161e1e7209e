/*
 * Checks the date functions with fixed inputs: calendar arithmetic, reading of server and typed
 * dates, conversion between instants and clock times, and formatting. The first block is repeated
 * for device time zones on both sides of UTC, because a day read as an instant would slip to its
 * neighbour in some of them. The later tables run once and cover daylight saving time, patterns,
 * typed input and relative times.
 */
import { formatDate, monthNames, weekdayNames } from './date-format';
import {
  addDays,
  addMonths,
  addYears,
  dayOf,
  daysBetween,
  firstOfMonth,
  isDay,
  isWithin,
  lastDayOf,
  lastOfMonth,
  readDay,
  toDate,
  toDay,
  weekdayOf,
} from './day';
import { clockAt, instantOf, readClock, readInstant } from './instant';
import { relativeTime } from './relative-time';
import { readTypedDay } from './typed-day';

describe.each([
  ['America/Sao_Paulo', 180],
  ['Asia/Tokyo', -540],
  ['Asia/Kolkata', -330],
])('dates on a device in %s', (zone, offset) => {
  beforeAll(() => void vi.stubEnv('TZ', zone));
  afterAll(() => void vi.unstubAllEnvs());

  // Proves that the stubbed zone took effect; otherwise the block would run in the machine's own
  // zone. The offset is UTC minus local time in minutes, so São Paulo at UTC-3 gives 180 and Tokyo
  // at UTC+9 gives -540.
  it('runs there', () => expect(new Date(2026, 0, 1).getTimezoneOffset()).toBe(offset));

  // A month too short for the day gives its last day: 31 January plus one month is 28 February.
  // `lastDayOf` gives the final day of a period of months: 30 months from 10 March 2026 end on 9
  // September 2028, the day before the 10th. From 31 August, six months end on 28 February itself,
  // as that month has no 31st to step back from.
  it.each([
    [addMonths('2026-01-31', 1), '2026-02-28'],
    [addMonths('2028-01-31', 1), '2028-02-29'],
    [addMonths('2026-03-31', -1), '2026-02-28'],
    [addMonths('2026-11-30', 3), '2027-02-28'],
    [addMonths('2026-01-15', -13), '2024-12-15'],
    [addYears('2028-02-29', 1), '2029-02-28'],
    [addYears('2028-02-29', 4), '2032-02-29'],
    [addDays('2028-02-28', 1), '2028-02-29'],
    [addDays('2026-01-01', -1), '2025-12-31'],
    [firstOfMonth('2028-02-29'), '2028-02-01'],
    [lastOfMonth('2028-02-10'), '2028-02-29'],
    [lastOfMonth('2026-12-31'), '2026-12-31'],
    [lastDayOf('2026-03-10', 30), '2028-09-09'],
    [lastDayOf('2026-08-31', 6), '2027-02-28'],
    [lastDayOf('2028-02-29', 12), '2029-02-28'],
    [lastDayOf('2026-01-28', 1), '2026-02-27'],
  ])('counts %s', (day, expected) => expect(day).toBe(expected));

  it('counts days across daylight saving time', () => {
    // Daylight saving time started in São Paulo at midnight on 4 November 2018: that day had no 00:00.
    expect(daysBetween('2018-11-03', '2018-11-05')).toBe(2);
    expect(daysBetween('2026-03-01', '2026-02-01')).toBe(-28);
    expect(weekdayOf('2026-03-01')).toBe(0);
    // In São Paulo, 17 February 2018 had its last hour twice, the opposite case to 4 November.
    for (const day of ['2018-11-04', '2018-02-17', '2028-02-29', '2026-12-31']) expect(toDay(toDate(day))).toBe(day);
  });

  it('knows the days of the calendar', () => {
    // Months count from 1, and an impossible date gives null where `Date` would roll over to the
    // next month.
    expect([dayOf(2026, 2, 29), dayOf(2028, 2, 29), dayOf(2026, 13, 1), dayOf(NaN, 1, 1)]).toEqual([
      null,
      '2028-02-29',
      null,
      null,
    ]);
    expect(['2026-02-30', '2026-2-3', '', null, '2026-03-01T00:00:00'].some(isDay)).toBe(false);
    // Both limits are inclusive, and a null or absent limit leaves that side open.
    expect([
      isWithin('2026-03-01', '2026-03-01', '2026-03-01'),
      isWithin('2026-03-01', '2026-03-02'),
      isWithin('2026-03-01', null, '2026-02-28'),
    ]).toEqual([true, false, false]);
  });

  // Midnight UTC on 1 March is still 28 February in São Paulo, yet the field must keep the day as
  // written.
  it.each([
    ['2026-03-01', '2026-03-01'],
    ['2026-03-01T00:00:00', '2026-03-01'],
    ['2026-03-01T00:00:00.000Z', '2026-03-01'],
    ['2026-03-01 00:00:00', '2026-03-01'],
    ['2026-03-01T03:00:00.000Z', '2026-03-01'],
    ['2026-02-30', null],
    ['', null],
    ['soon', null],
  ])('reads the date field %j', (text, day) => expect(readDay(text)).toBe(day));

  it('reads server times as UTC', () => {
    // All four texts name one instant. Those without a zone count as UTC, where `Date` would take
    // the first for local time; 12:30 at -03:00 is 15:30 UTC.
    for (const text of [
      '2026-03-01T15:30:00',
      '2026-03-01 15:30',
      '2026-03-01T15:30:00.000Z',
      '2026-03-01T12:30:00-03:00',
    ]) {
      expect(readInstant(text)?.toISOString()).toBe('2026-03-01T15:30:00.000Z');
    }
    expect([readInstant('soon'), readInstant(''), readInstant(null)]).toEqual([null, null, null]);
  });

  it('converts instants to the time zone, but not days', () => {
    expect(clockAt(new Date('2026-03-01T01:00:00Z'), 'America/Sao_Paulo')).toEqual({
      day: '2026-02-28',
      time: '22:00:00',
    });
    // Midnight without a zone stands for a whole day and isn't converted. With the "Z" on the next
    // line it is an instant, three hours earlier on São Paulo's clock.
    expect(readClock('2026-03-01T00:00:00', 'America/Sao_Paulo')?.day).toBe('2026-03-01');
    expect(readClock('2026-03-01T00:00:00Z', 'America/Sao_Paulo')).toEqual({ day: '2026-02-28', time: '21:00:00' });
    expect(clockAt(instantOf('2026-03-01', '23:59'))).toEqual({ day: '2026-03-01', time: '23:59:00' });
    expect(formatDate('2026-03-01T01:00:00Z', 'dd/MM/yyyy HH:mm', { timeZone: 'Asia/Tokyo' })).toBe('01/03/2026 10:00');
    expect(formatDate('2026-03-01', 'dd/MM/yyyy', { timeZone: 'America/Los_Angeles' })).toBe('01/03/2026');
    expect(formatDate('2026-03-01T00:00:00', 'dd/MM/yyyy HH:mm')).toBe('01/03/2026 00:00');
    expect(formatDate(new Date(2026, 2, 1), 'yyyy-MM-dd')).toBe('2026-03-01');
    // `Intl` throws on an unknown zone, but a day must be written even then.
    expect(formatDate('2026-03-01', 'dd/MM', { timeZone: 'Nowhere/At-all' })).toBe('01/03');
  });
});

// New York is at UTC-5 in winter and UTC-4 in summer. The skipped 02:30 is counted with the winter
// offset, giving 07:30 UTC, which clocks there show as 03:30. The repeated 01:30 means its first
// occurrence, still in summer time: 05:30 UTC.
it.each([
  ['2026-03-08', '01:30', '2026-03-08T06:30:00.000Z'],
  // Daylight saving time skips the first of these and shows the second one twice.
  ['2026-03-08', '02:30', '2026-03-08T07:30:00.000Z'],
  ['2026-11-01', '01:30', '2026-11-01T05:30:00.000Z'],
  ['2026-11-01', '03:00', '2026-11-01T08:00:00.000Z'],
])('finds the instant of %s %s in New York', (day, time, instant) => {
  expect(instantOf(day, time, 'America/New_York').toISOString()).toBe(instant);
});

// The instant is five past midnight, so "hh" must turn hour 0 into 12. "shortDate" puts the day
// first even in American English.
it.each([
  ['dd/MM/yyyy', 'pt-BR', '05/03/2026'],
  ['dd/M/y', 'pt-BR', '05/3/2026'],
  ["d 'de' MMMM", 'pt-BR', '5 de março'],
  ['EEE, dd MM yyyy', 'en-US', 'Thu, 05 03 2026'],
  ['LLLL yy', 'en-US', 'March 26'],
  ['hh:mm a', 'en-US', '12:05 AM'],
  ['H:mm', 'pt-BR', '0:05'],
  ['shortDate', 'en-US', '05/03/2026'],
  ['mediumDate', 'pt-BR', '5 de mar. de 2026'],
])('writes %j in %s', (pattern, language, text) => {
  expect(formatDate('2026-03-05T00:05:00Z', pattern, { language, timeZone: 'UTC' })).toBe(text);
});

it('names months and weekdays', () => {
  expect([
    monthNames('pt-BR')[2],
    monthNames('en-US').length,
    weekdayNames('en-US')[0],
    weekdayNames('pt-BR', 'EEE')[6],
  ]).toEqual(['março', 12, 'Sunday', 'sáb.']);
});

// Two-digit years can fall in either century: with 2026-01-10 passed in, 56 gives 2056 and 74
// gives 1974. A three-digit year is rejected, not completed.
it.each([
  ['1/3/26', '2026-03-01'],
  ['01032026', '2026-03-01'],
  ['010326', '2026-03-01'],
  ['01.03.2026', '2026-03-01'],
  [' 2026-03-01 ', '2026-03-01'],
  ['2026-03-01T12:00:00Z', '2026-03-01'],
  ['15/8/74', '1974-08-15'],
  ['1/3/56', '2056-03-01'],
  ['29/02/2028', '2028-02-29'],
  ['29/02/2026', null],
  ['31/04/2026', null],
  ['03/2026', null],
  ['01/03/20', '2020-03-01'],
  ['01/03/202', null],
  ['', null],
])('reads the typed date %j', (typed, day) => expect(readTypedDay(typed, '2026-01-10')).toBe(day));

describe('relative times', () => {
  const now = new Date('2026-03-31T12:00:00Z');
  const ago = (seconds: number): Date => new Date(now.getTime() - seconds * 1000);
  const hour = 3600;

  // Amounts are rounded: 90 minutes become 2h, 30 hours 1d and 40 hours 2d. Future times read like
  // past ones. A plain number counts minutes, so 90 is also 2h.
  it.each([
    [ago(30), 'few_seconds'],
    [ago(60), 'a_minute'],
    [ago(91), '2min'],
    [ago(50 * 60), '1h'],
    [ago(90 * 60), '2h'],
    [ago(-2 * hour), '2h'],
    [ago(30 * hour), '1d'],
    [ago(40 * hour), '2d'],
    [ago(25 * 24 * hour), '25d'],
    [ago(30 * 24 * hour), '01 Mar at 12:00'],
    [0, '0min'],
    [90, '2h'],
    [30 * 24 * 60, '01 Mar at 12:00'],
    ['2026-03-31 11:00:00', '1h'],
    ['soon', ''],
  ])('%s is %j', (value, text) => {
    // The translation function returns its key, so the expected texts don't depend on any language
    // file.
    expect(relativeTime(value, (key) => key, '', { language: 'en-US', timeZone: 'UTC' }, now)).toBe(text);
  });

  it('formats old dates with the pattern', () => {
    expect(relativeTime('2025-01-02', (key) => key, 'dd/MM/yy', {}, now)).toBe('02/01/25');
  });
});
