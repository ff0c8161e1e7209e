import type { TimelineItem } from '#timeline/timeline-item';
import { wasReleasedOn } from '../data/release-rules';
import { ENGLISH_RELEASE_SUBJECT, RELEASE_SUBJECT } from '../lease-release';
import { fillPropertyReserve, type PropertyReserve } from '../property-reserve';
import { defaultPeriod, inDaysOrHours, latestFirst, reserveFault, unavailableDays } from './reserve-rules';

const ZONE = 'America/Sao_Paulo';
/** From the 10th to the 12th. Its last minute is on the 13th in UTC. */
const held = {
  db_id: '5',
  calendar_item_type: 'property_reserve',
  initial_date: '2026-03-10T13:00:00Z',
  final_date: '2026-03-13T02:59:00Z',
};
const period = (first: number, last: number): Partial<PropertyReserve> => ({
  start: `2026-03-${first}T18:00:00Z`,
  end: `2026-03-${last}T18:00:00Z`,
});

/** Guests stay from the 14th to the 17th, and leave at noon. */
const guests = { initial_date: '2026-03-14T17:00:00Z', final_date: '2026-03-17T15:00:00Z' };

it("disables the days of a property's other reserves, but not those on which guests change", () => {
  expect(unavailableDays([held], ZONE)).toEqual(['2026-03-10', '2026-03-11', '2026-03-12']);
  expect(unavailableDays([guests], ZONE)).toEqual(['2026-03-15', '2026-03-16']);
  const next = { initial_date: '2026-03-17T17:00:00Z', final_date: '2026-03-18T15:00:00Z' };
  expect(unavailableDays([guests, next], ZONE)).toEqual(['2026-03-15', '2026-03-16', '2026-03-17']);
  // The guest's proposal for the reserved days
  expect(unavailableDays([guests, guests], ZONE)).toEqual(['2026-03-15', '2026-03-16']);
  const withoutTime = { initial_date: '2026-03-14', final_date: '2026-03-15' };
  expect(unavailableDays([withoutTime], ZONE)).toEqual(['2026-03-14', '2026-03-15']);
});

it.each<[Partial<PropertyReserve>, string | undefined]>([
  [{ property_id: null }, 'reserve_error_property'],
  [{ proposal: true }, 'reserve_error_deal'],
  [{ proposal: true, deal_id: '3' }, 'reserve_error_valor'],
  [period(15, 14), 'reserve_error_date'],
  [period(13, 13), undefined],
  [period(12, 13), 'reserve_date_exists'],
  [period(13, 14), 'reserve_date_exists'],
  [{ start: '2026-03-13T17:00:00Z', end: '2026-03-14T15:00:00Z' }, undefined],
  [{ start: '2026-03-16T17:00:00Z', end: '2026-03-17T15:00:00Z' }, 'reserve_date_exists'],
  [{ start: '2026-03-17T17:00:00Z', end: '2026-03-18T15:00:00Z' }, undefined],
])('checks the reserve %j: %s', (changes, fault) => {
  const reserve = fillPropertyReserve({ property_id: 1, ...period(20, 21), ...changes });
  expect(reserveFault(reserve, [held, guests], ZONE)).toBe(fault);
});

it("suggests a period in the user's time zone", () => {
  const lateEvening = new Date('2026-03-11T01:30:00Z');
  expect(defaultPeriod('vacation_rental', lateEvening, ZONE)).toEqual({
    start: '2026-03-10T17:00:00.000Z',
    end: '2026-03-11T15:00:00.000Z',
  });
  expect(defaultPeriod('rent', lateEvening, ZONE).end).toBe('2026-03-12T02:59:00.000Z');
});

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
