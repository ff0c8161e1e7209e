import { formatDate } from '#core/dates/date-format';
import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

export const AGENCY_ZONE = 'America/Sao_Paulo';

/** Writes a day for documents and messages. American readers would take "05/01/2027" for May 1. */
export const writtenDay = (day: Day, language = 'pt-BR'): string =>
  formatDate(day, language.startsWith('en') ? 'MMM d, yyyy' : 'dd/MM/yyyy', { language });

/** The day in the agencies' time zone. A day without a time stays as it is; without a date the result is empty. */
export function agencyDay(at: Date | string | number = new Date()): Day {
  return readClock(at, AGENCY_ZONE)?.day ?? '';
}
