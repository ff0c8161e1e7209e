import type { RuleLevel, UserRules } from '#core/user/user-rules';
import type { Deal } from '../deal';

const writes = (level?: RuleLevel): boolean => level === 'read_write' || level === 'read_write_delete';

export function mayChangeDeal({ admin, deal }: UserRules, uid: string, { user }: Pick<Deal, 'user'>): boolean {
  return !!admin || writes(user?.db_id === uid ? deal?.own : deal?.other);
}

/** Users who may delete deals may also edit pipelines. */
export function maySetUpPipelines({ admin, deal }: UserRules): boolean {
  return !!admin || deal?.own === 'read_write_delete';
}

/** Users with read access to commissions see the split, but can't change it. */
export function maySplitCommissions({ admin, deal }: UserRules): boolean {
  return !!admin || !deal?.commission || writes(deal.commission);
}
