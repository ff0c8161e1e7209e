import { addDays } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { agencyDay } from '#local/settings/agency-day';

const USUAL = '18:00';

/** The next instant with this time of day in São Paulo. */
export function nextRun(time: string | null, now = new Date()): string {
  const at = (days: number): Date => instantOf(addDays(agencyDay(now), days), time || USUAL, 'America/Sao_Paulo');
  return (at(0) > now ? at(0) : at(1)).toISOString();
}
