import type { AccessLevel } from '#core/user/user-rules';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { StoredDeal } from './deal-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;

export function levelOnDeal({ user, rules }: Caller, deal: Pick<StoredDeal, 'user'>): AccessLevel {
  if (rules.admin) return 'admin';
  return (deal.user === user.uid ? rules.deal?.own : rules.deal?.other) ?? 'without_permission';
}

/** The condition for lists of users who may only see their own deals; empty for others. */
export function onlyOwn({ user, rules }: Caller): { user?: string } {
  return rules.admin || allows(rules.deal?.other, 'read') ? {} : { user: user.uid };
}

/** Users with read access to commissions see the split, but can't change it. */
export function splitsCommissions({ rules }: Caller): boolean {
  return rules.admin === true || allows(rules.deal?.commission ?? 'read_write_delete', 'read_write');
}

/**
 * The deal's contact, if the user may edit the deal. Then they can add visits and proposals for this contact, even if
 * it belongs to another user.
 */
export function clientOf(call: Caller, deal: StoredDeal | undefined): number | null {
  return deal && allows(levelOnDeal(call, deal), 'read_write') ? deal.contact_id : null;
}
