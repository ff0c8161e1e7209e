import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

export const AGENCY_ZONE = 'America/Sao_Paulo';

/** Writes a day for documents and histories: "31/12/2026". */
export const writtenDay = (day: Day): string => day.split('-').toReversed().join('/');

/** The day in the agencies' time zone. A day without a time stays as it is; without a date the result is empty. */
export function agencyDay(at: Date | string | number = new Date()): Day {
  return readClock(at, AGENCY_ZONE)?.day ?? '';
}
