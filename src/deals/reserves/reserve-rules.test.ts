/*
 * Checks the rules for reserves, and which e-mails count as a release on a given day. The cases
 * use instants close to midnight, where the day in UTC differs from the day in the user's time
 * zone. One held reserve supplies the taken days for the tests of days and faults.
 */
import type { TimelineItem } from '#timeline/timeline-item';
import { wasReleasedOn } from '../data/release-rules';
import { ENGLISH_RELEASE_SUBJECT, RELEASE_SUBJECT } from '../lease-release';
import { fillPropertyReserve, type PropertyReserve } from '../property-reserve';
import { defaultPeriod, inDaysOrHours, latestFirst, reserveFault, unavailableDays } from './reserve-rules';

/**
 * Three hours behind UTC on these dates, so 02:59 UTC is 23:59 of the day before.
 */
const ZONE = 'America/Sao_Paulo';
/** From the 10th to the 12th. Its last minute is on the 13th in UTC. */
const held = {
  db_id: '5',
  calendar_item_type: 'property_reserve',
  initial_date: '2026-03-10T13:00:00Z',
  final_date: '2026-03-13T02:59:00Z',
};
/**
 * 18:00 UTC is 15:00 in this zone, so the days given are also the local days. Pass two-digit days,
 * since the numbers aren't padded.
 */
const period = (first: number, last: number): Partial<PropertyReserve> => ({
  start: `2026-03-${first}T18:00:00Z`,
  end: `2026-03-${last}T18:00:00Z`,
});

const taken = unavailableDays([held], ZONE);

// The second case has dates without a time. They must stay the days they name and not move to the
// evening before.
it("disables the days of a property's other reserves, the first and the last one too", () => {
  expect(taken).toEqual(['2026-03-10', '2026-03-11', '2026-03-12']);
  expect(unavailableDays([{ initial_date: '2026-03-14', final_date: '2026-03-15' }], ZONE)).toEqual([
    '2026-03-14',
    '2026-03-15',
  ]);
});

// The rows follow the order of the checks, and each one passes the checks before its own. The last
// two show the border: the 12th is still taken, the 13th is free.
it.each<[Partial<PropertyReserve>, string | undefined]>([
  [{ property_id: null }, 'reserve_error_property'],
  [{ proposal: true }, 'reserve_error_deal'],
  [{ proposal: true, deal_id: '3' }, 'reserve_error_valor'],
  [period(15, 14), 'reserve_error_date'],
  [period(13, 14), undefined],
  [period(12, 13), 'reserve_date_exists'],
])('checks the reserve %j: %s', (changes, fault) => {
  const reserve = fillPropertyReserve({ property_id: 1, ...period(20, 21), ...changes });
  expect(reserveFault(reserve, taken, ZONE)).toBe(fault);
});

it("suggests a period in the user's time zone", () => {
  // 22:30 on the 10th in the zone, so today is the 10th although UTC already has the 11th. 14:00
  // there is 17:00 UTC.
  const lateEvening = new Date('2026-03-11T01:30:00Z');
  expect(defaultPeriod('vacation_rental', lateEvening, ZONE)).toEqual({
    start: '2026-03-10T17:00:00.000Z',
    end: '2026-03-11T15:00:00.000Z',
  });
  expect(defaultPeriod('rent', lateEvening, ZONE).end).toBe('2026-03-12T02:59:00.000Z');
});

// The dates cross a month and a year, so comparing only days or only months would give another
// order.
it('sorts by the whole date', () => {
  const starts = ['2026-01-30', '2026-03-02', '2025-12-31'];
  const sorted = latestFirst(starts.map((start) => fillPropertyReserve({ start })));
  expect(sorted.map(({ start }) => start)).toEqual(['2026-03-02', '2026-01-30', '2025-12-31']);
});

it.each([
  [2880, 2, 'day'],
  [1500, 25, 'hour'],
  [90, 1, 'hour'],
])('shows %i minutes as %i of %s', (minutes, count, unit) => expect(inDaysOrHours(minutes)).toEqual({ count, unit }));

// The first row is 22:00 on the 10th in the zone and counts. The third is 22:00 on the 9th and
// doesn't.
it.each([
  ['2026-03-11T01:00:00Z', RELEASE_SUBJECT, 'automatic_email', true],
  ['2026-03-10T15:00:00Z', ENGLISH_RELEASE_SUBJECT, 'automatic_email', true],
  ['2026-03-10T01:00:00Z', RELEASE_SUBJECT, 'automatic_email', false],
  ['2026-03-10T15:00:00Z', RELEASE_SUBJECT, 'failed_temporary', false],
  ['2026-03-10T15:00:00Z', 'Fotos', 'sent', false],
])('counts the e-mail of %s, "%s", %s, as released on the 10th: %s', (created_at, email_subject, email_status, is) => {
  const item: TimelineItem = {
    db_id: '1',
    type: 'email',
    created_at,
    created_by: null,
    details: { email_subject, email_status },
  };
  expect(wasReleasedOn('2026-03-10', [item], ZONE)).toBe(is);
});
