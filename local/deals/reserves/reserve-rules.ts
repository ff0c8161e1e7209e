import type { UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import { allows } from '#local/rest/rights';
import type { StoredReserve } from './reserve-records.ts';

const MINUTE = 60_000;

type Period = Pick<StoredReserve, 'start' | 'end'>;

/** The limits of a user's reserves; undefined for administrators and users with full access to reserves. */
export function limitsOf(rules: UserRules): NonNullable<UserRules['reserve']> | undefined {
  return rules.admin || allows(rules.reserve?.own, 'read_write_delete') ? undefined : (rules.reserve ?? {});
}

/**
 * Refuses a reserve that exceeds the agency's limits: too long, extended too far, too soon after the last one of the
 * same property, or too many at once. Proposals have no limits.
 */
export function keepLimits(
  limits: NonNullable<UserRules['reserve']>,
  sent: Period,
  {
    before,
    holding,
    last,
  }: {
    before: (Period & Partial<Pick<StoredReserve, 'agreed_end' | 'status'>>) | undefined;
    /** The number of the broker's other active reserves. */
    holding: number;
    /** The broker's last reserve of this property. */
    last: Pick<Period, 'end'> | undefined;
  },
  now = Date.now(),
): void {
  const [start, end] = [Date.parse(sent.start), Date.parse(sent.end)];
  const { time_limit, extend_limit, new_reserve_after, max_reserves_active } = limits;
  const isFull = !!max_reserves_active && holding >= max_reserves_active;
  if (before) {
    const { end: until, agreed_end = until, status } = before;
    const isLonger = end > Date.parse(until);
    if (extend_limit && isLonger && end > Date.parse(agreed_end) + extend_limit * MINUTE)
      refuse(403, 'reserve_limit_extension');
    if (isFull && status === 'expired' && end > now) refuse(403, 'reserve_limit_count');
    return;
  }
  if (time_limit && end - Math.max(start, now) > time_limit * MINUTE) refuse(403, 'reserve_limit_time');
  if (isFull) refuse(403, 'reserve_limit_count');
  if (new_reserve_after && last && now < Date.parse(last.end) + new_reserve_after * MINUTE)
    refuse(403, 'reserve_limit_again');
}
