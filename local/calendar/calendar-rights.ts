import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import { allows } from '#local/rest/rights';

/** Clients take a 403 on a saved item for the loss of the Google account, so that a missing right must be another refusal. */
export function requireToWrite(level: AccessLevel, needed: AccessLevel): void {
  if (!allows(level, needed)) refuse(400, 'User has no permission');
}
