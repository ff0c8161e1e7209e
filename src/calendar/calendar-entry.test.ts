/*
 * Checks how calendar items become entries and then grid events, with the days and hours of a
 * given time zone. It also covers the filter by activity and the direction of a swipe. The
 * expected ends are exclusive: an event on 1 March alone ends on 2 March.
 */
import { type CalendarEntry, showEventsByType, toEntry } from './calendar-entry';
import { type CalendarItem, fillCalendarItem } from './calendar-item';
import { toGridEvent } from './grid/grid-look';
import { swipeDirection } from './page/swipes.directive';

const [SAO_PAULO, TOKYO] = ['America/Sao_Paulo', 'Asia/Tokyo'];
const entry = (
  initial_date: string,
  final_date: string,
  more: Partial<CalendarItem> = {},
  zone = SAO_PAULO,
): CalendarEntry => toEntry(fillCalendarItem({ db_id: 1, initial_date, final_date, ...more }), zone);

// Runs each case in three zones, because a whole day must not move with the zone of whoever looks
// at it.
describe.each([SAO_PAULO, TOKYO, 'Asia/Kolkata'])('in %s a whole day is one and the same day', (zone) => {
  // timezone is the offset in hours saved with the item. In the third case it is an hour off:
  // 23:00Z plus 2 is 01:00 on 1 March, and the end falls at 00:59 on 2 March, yet one day must
  // come out.
  it.each<[string, string, string, Partial<CalendarItem>]>([
    ['planned in São Paulo', '2026-03-01T03:00Z', '2026-03-02T02:59Z', { timezone: -3 }],
    ['planned in Tokyo', '2026-02-28T15:00Z', '2026-03-01T14:59Z', { timezone: 9 }],
    ['saved in another season', '2026-02-28T23:00Z', '2026-03-01T22:59Z', { timezone: 2 }],
    ['a holiday', '2026-03-01T00:00Z', '2026-03-01T23:59Z', { item_type: 'holiday' }],
  ])('%s', (_, start, end, more) => {
    const shown = toGridEvent(entry(start, end, { all_day: true, ...more }, zone));
    expect(shown).toMatchObject({ start: '2026-03-01', end: '2026-03-02', allDay: true });
  });
});

// São Paulo is three hours behind UTC, so 01:00Z on 1 April is 22:00 on 31 March. The last case
// touches 9, 10 and 11 March and therefore ends on the 12th, without hours.
it.each([
  ['a month’s last evening', '2026-04-01T01:00Z', '2026-04-01T02:00Z', '2026-03-31T22:00', '2026-03-31T23:00'],
  ['up to midnight', '2026-04-01T02:00Z', '2026-04-01T03:00Z', '2026-03-31T23:00', '2026-04-01'],
  ['a call without length', '2026-03-10T12:00Z', '2026-03-10T12:00Z', '2026-03-10T09:00', undefined],
  ['two nights, above the hours', '2026-03-10T01:00Z', '2026-03-11T04:00Z', '2026-03-09', '2026-03-12'],
])('places %s', (_, from, to, start, end) => {
  const shown = toGridEvent(entry(from, to));
  expect([shown.start, shown.end]).toEqual([start, end]);
});

it('hides kinds, but never holidays and stays; a stay opens by its code, struck through if canceled', () => {
  const dates = { title: '', initial_date: '2026-03-10T12:00Z', final_date: '2026-03-10T12:00Z', all_day: false };
  const entries = [
    ...(['visit', 'call', 'whatsapp'] as const).map((type) => fillCalendarItem({ ...dates, db_id: 7, type })),
    { ...dates, item_type: 'holiday' as const },
    { ...dates, code: '12', status: 'canceled' },
  ].map((one) => toEntry(one, SAO_PAULO));
  // Of the three kinds only the call passes this filter. The holiday has no id, so its key is
  // empty.
  expect(showEventsByType(entries, 3).map(({ kind, key }) => kind + key)).toEqual(['call7', 'holiday', 'stay12']);
  expect(entries.filter(({ settled }) => settled)).toEqual([entries.at(-1)]);
});

// A swipe to the left turns forward (1), one to the right back (-1). 100 across counts in 900 ms
// but not in 1200.
it.each([
  [-25, 0, 100, 0],
  [40, 15, 100, 0],
  [100, 0, 1200, 0],
  [-100, 10, 900, 1],
  [100, 10, 900, -1],
])('a swipe of %i across and %i down in %i ms turns %i', (across, down, time, direction) => {
  expect(swipeDirection(across, down, time)).toBe(direction);
});
