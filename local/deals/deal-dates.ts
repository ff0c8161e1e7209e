import type { Day } from '#core/dates/day';
import { clockAt } from '#core/dates/instant';

/** The day that the clocks of the agencies show. */
export function agencyDay(instant: Date | string | number = new Date()): Day {
  return clockAt(new Date(instant), 'America/Sao_Paulo').day;
}
