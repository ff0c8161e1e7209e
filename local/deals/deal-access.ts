import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { accountIn } from '#local/users/user-records';
import { findDeal } from './deal-codes.ts';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { levelOnDeal } from './deal-rights.ts';
import { mayOpen, openGroups, pipelineGroups } from './pipelines/pipeline-records.ts';
import type { StoredReserve } from './reserves/reserve-records.ts';

type Caller = Pick<Call, 'database' | 'params' | 'user' | 'rules'>;

/** Finds the deal in a request's path, by key or code. Refuses users with less than the needed level. */
export function dealFor(
  services: Services,
  call: Caller,
  needed: AccessLevel,
): { deal: StoredDeal; level: AccessLevel } {
  const deal = findDeal(services, call.database, call.params['id'] ?? '') ?? refuse(404, 'Deal not found');
  return { deal, level: requireDeal(services, call, deal, needed) };
}

/**
 * The user's access level on a deal. Only the responsible user keeps it if the deal's pipeline group is closed to them.
 */
export function levelOnBoard(services: Services, call: Omit<Caller, 'params'>, deal: StoredDeal): AccessLevel {
  const group = deal.user === call.user.uid ? undefined : pipelineGroups(services).get(call.database, deal.group);
  return group && !mayOpen(services, call, group) ? 'without_permission' : levelOnDeal(call, deal);
}

export function requireDeal(
  services: Services,
  call: Omit<Caller, 'params'>,
  deal: StoredDeal,
  needed: AccessLevel,
): AccessLevel {
  const level = levelOnBoard(services, call, deal);
  return allows(level, needed) ? level : refuse(403, 'notPermitted');
}

export const seesDeal = (services: Services, call: Omit<Caller, 'params'>, deal: StoredDeal): boolean =>
  allows(levelOnBoard(services, call, deal), 'read');

/** Conditions for lists: deals in groups that the user may open, and the user's own deals in all groups. */
export const onOpenBoards = (services: Services, call: Pick<Call, 'database' | 'user' | 'rules'>): Conditions[] => [
  { user: call.user.uid },
  { group: [...openGroups(services, call)] },
];

/** Whether the user may know the client of a reserve: the reserve is theirs, or they may see its deal. */
export function seesClient(
  services: Services,
  call: Omit<Caller, 'params'>,
  { user, deal_id }: Pick<StoredReserve, 'user' | 'deal_id'>,
): boolean {
  const deal = deal_id && user !== call.user.uid ? dealRecords(services).get(call.database, deal_id) : undefined;
  return !deal || seesDeal(services, call, deal);
}

/** The same call in another agency of the user. Messages may link to deals of other agencies. */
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
