import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { accountIn } from '#local/users/user-records';
import { findDeal } from './deal-codes.ts';
import type { StoredDeal } from './deal-records.ts';
import { requireOnDeal } from './deal-rights.ts';
import { mayOpen, pipelineGroups } from './pipelines/pipeline-records.ts';

type Caller = Pick<Call, 'database' | 'params' | 'user' | 'rules'>;

/** The deal that a request names, by its key or code, for somebody with this level on it. */
export function dealFor(
  services: Services,
  call: Caller,
  needed: AccessLevel,
): { deal: StoredDeal; level: AccessLevel } {
  const deal = findDeal(services, call.database, call.params['id'] ?? '') ?? refuse(404, 'Deal not found');
  return { deal, level: requireDeal(services, call, deal, needed) };
}

/** Whoever is responsible keeps a deal, also when it stands on another team's board. */
export function requireDeal(
  services: Services,
  call: Omit<Caller, 'params'>,
  deal: StoredDeal,
  needed: AccessLevel,
): AccessLevel {
  const group = pipelineGroups(services).get(call.database, deal.group);
  if (deal.user !== call.user.uid && group && !mayOpen(services, call, group)) refuse(403, 'User has no permission');
  return requireOnDeal(call, deal, needed);
}

/** The same user in another of their agencies, whose deals messages may lead to. */
export function inAgency<T extends Caller>({ documents }: Services, call: T, database: string | undefined): T {
  if (!database || database === call.database) return call;
  const account = accountIn(call.user, database);
  if (!account?.active) refuse(404, 'Deal not found');
  const rules: UserRules = {
    ...documents.get<UserRules>('rules', `${database}:${call.user.uid}`),
    admin: account.admin,
  };
  return { ...call, database, rules };
}
