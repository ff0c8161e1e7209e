import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';

/** The day that the clocks of the agencies show. A day without a time stays as it is, and of nothing there is none. */
export function agencyDay(at: Date | string | number = new Date()): Day {
  return readClock(at, 'America/Sao_Paulo')?.day ?? '';
}
