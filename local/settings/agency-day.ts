import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

export const AGENCY_ZONE = 'America/Sao_Paulo';

/** As papers and histories write a day: "31/12/2026". */
export const writtenDay = (day: Day): string => day.split('-').toReversed().join('/');

/** The day that the clocks of the agencies show. A day without a time stays as it is, and of nothing there is none. */
export function agencyDay(at: Date | string | number = new Date()): Day {
  return readClock(at, AGENCY_ZONE)?.day ?? '';
}
