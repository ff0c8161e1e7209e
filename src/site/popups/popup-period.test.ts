/*
 * Checks how periods turn into days and back, and when they count as ahead or ended. Zones and
 * times are fixed, so the machine's clock doesn't matter.
 */
import type { SitePopup } from './site-popup';
import { datedTemplate, daysOf, outsidePeriod, periodOf } from './popup-period';

const BRAZIL = 'America/Sao_Paulo';
/**
 * São Paulo is three hours behind UTC here, so this runs from 1 March 00:00 to the last
 * millisecond of 2 March.
 */
const march = { start_date: '2026-03-01T03:00:00.000Z', end_date: '2026-03-03T02:59:59.999Z' };

it.each([
  [BRAZIL, '2026-03-02T02:30:00.000Z', '2026-03-03T02:30:00.000Z'],
  // In this night the clocks change to summer time, so the day has 23 hours.
  ['America/New_York', '2026-03-08T04:30:00.000Z', '2026-03-09T03:30:00.000Z'],
])('dates a template picked at 23:30 in %s until 23:30 of the next day', (zone, start_date, end_date) =>
  expect(datedTemplate({} as SitePopup, new Date(start_date), zone)).toEqual({ start_date, end_date }),
);

it('runs from the start of the first day to the end of the last, and shows the same days again', () => {
  expect(periodOf('2026-03-01', '2026-03-02', BRAZIL)).toEqual(march);
  expect(daysOf(march, BRAZIL)).toEqual({ first: '2026-03-01', last: '2026-03-02' });
});

// In Manaus, one hour further behind, the period starts on 28 February at 23:00. Rebuilding it
// from that day would start it 23 hours too early.
it('keeps a stored period when a user in another time zone saves the same days', () => {
  const { first, last } = daysOf(march, 'America/Manaus');
  expect(periodOf(first!, last!, 'America/Manaus', march)).toEqual(march);
});

it.each([
  ['2026-03-01T02:59:00Z', 'site_popup_ahead'],
  ['2026-03-03T02:59:00Z', ''],
  ['2026-03-03T03:00:00Z', 'site_popup_ended'],
])('says at %s whether visitors can see it', (now, key) => expect(outsidePeriod(march, new Date(now))).toBe(key));
