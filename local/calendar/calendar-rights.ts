import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { StoredItem } from './calendar-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;

/** The user's level on a calendar: their own, or somebody else's. */
export function levelOnCalendar({ user, rules }: Caller, uid: string): AccessLevel {
  if (rules.admin) return 'admin';
  return (uid === user.uid ? rules.calendar?.own : rules.calendar?.other) ?? 'without_permission';
}

/** What somebody has planned for another user is theirs, too. */
export function levelOnItem(call: Caller, { user, created_by }: Pick<StoredItem, 'user' | 'created_by'>): AccessLevel {
  return levelOnCalendar(call, created_by === call.user.uid ? created_by : user);
}

/** Clients take a 403 on a saved item for the loss of the Google account, so that a missing right must be another refusal. */
export function requireToWrite(level: AccessLevel, needed: AccessLevel): void {
  if (!allows(level, needed)) refuse(400, 'User has no permission');
}
