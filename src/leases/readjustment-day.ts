import { addYears, type Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { Lease, ReadjustmentIndex } from './lease';

type Readjusted = Pick<Lease, 'last_annual_readjustment_at' | 'in_progress' | 'created_at'>;
type Indexed = Readjusted & Pick<Lease, 'status' | 'lease_type' | 'annual_readjustment' | 'end_at' | 'indeterminate'>;

interface Stored extends Pick<Lease, 'db_id' | 'last_annual_readjustment_at'> {
  annual_readjustment: ReadjustmentIndex | null;
}

/**
 * The day on which the year after the last readjustment ends. For a lease that had started before it was registered,
 * only days after the registration count: its price was up to date then.
 */
export function yearAfterReadjustment({ last_annual_readjustment_at: last, in_progress, created_at }: Readjusted): Day {
  let years = 1;
  const registered = in_progress && readClock(created_at, 'America/Sao_Paulo')?.day;
  while (registered && addYears(last, years) <= registered) years++;
  return addYears(last, years);
}

/** The next day on which the rent is readjusted. Null without an index, or if the lease ends before that day. */
export function nextReadjustment(lease: Indexed): Day | null {
  const { status, lease_type, annual_readjustment, indeterminate, end_at } = lease;
  const follows = status === 'active' && lease_type !== 'vacation_rental' && annual_readjustment.db_id !== null;
  const day = follows ? yearAfterReadjustment(lease) : null;
  return day && (indeterminate || day <= end_at.slice(0, 10)) ? day : null;
}

/** The last anniversary of a readjustment up to a day. A readjustment to come stays as it is. */
export function lastAnniversary(readjusted: Day, until: Day): Day {
  let years = 0;
  while (readjusted && addYears(readjusted, years + 1) <= until) years++;
  return years ? addYears(readjusted, years) : readjusted;
}

/**
 * What changes if the user chooses an index. The years that a stored price has had without one don't count: it first changes
 * on the next anniversary.
 */
export function withIndex(
  { db_id, annual_readjustment: before, last_annual_readjustment_at: last }: Stored,
  annual_readjustment: ReadjustmentIndex,
  today: Day,
): Partial<Pick<Lease, 'annual_readjustment' | 'last_annual_readjustment_at'>> {
  if (!db_id || !last || before?.db_id || !annual_readjustment.db_id) return { annual_readjustment };
  return { annual_readjustment, last_annual_readjustment_at: lastAnniversary(last, today) };
}
