import type { AccessLevel } from '#core/user/user-rules';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { StoredDeal } from './deal-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;

/** The user's level on a deal: their own, or somebody else's. */
export function levelOnDeal({ user, rules }: Caller, deal: Pick<StoredDeal, 'user'>): AccessLevel {
  if (rules.admin) return 'admin';
  return (deal.user === user.uid ? rules.deal?.own : rules.deal?.other) ?? 'without_permission';
}

/** Whose deals a list may show; nothing for those who see all. */
export function onlyOwn({ user, rules }: Caller): { user?: string } {
  return rules.admin || allows(rules.deal?.other, 'read') ? {} : { user: user.uid };
}

/** Who may only read commissions sees how they are split and changes nothing. */
export function splitsCommissions({ rules }: Caller): boolean {
  return rules.admin === true || allows(rules.deal?.commission ?? 'read_write_delete', 'read_write');
}

/** Whoever works on a deal makes visits and proposals for its contact, also for one that is somebody else's. */
export function clientOf(call: Caller, deal: StoredDeal | undefined): number | null {
  return deal && allows(levelOnDeal(call, deal), 'read_write') ? deal.contact_id : null;
}
