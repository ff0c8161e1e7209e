import type { UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { rulePresets } from './rule-presets.ts';
import { accountIn, changeAccount, memberOf, requireNotOwner, selfOrAdmin } from './user-records.ts';

/** Updates counts that depend on each user's rules. Call it after a change of rules. */
export const countedByRules = new Hook<(database: string) => void>();

export function registerUserRules(services: Services): void {
  const { api, documents } = services;
  const place = (database: string, uid: string): string => `${database}:${uid}`;

  api.get('/rules', {}, () => rulePresets);
  api.get('/user/:uid/rules', {}, (call) => {
    selfOrAdmin(call);
    const profile = memberOf(services, call);
    return {
      ...documents.get<UserRules>('rules', place(call.database, profile.uid)),
      admin: accountIn(profile, call.database)!.admin,
    };
  });
  api.post<{ rules?: UserRules & { db_id?: unknown; database?: unknown } }>(
    '/user/:uid/rules',
    { admin: true },
    (call) => {
      const { admin, db_id: _id, database: _database, ...rules } = call.body.rules ?? refuse(400, 'Invalid rules');
      const profile = memberOf(services, call);
      requireNotOwner(services, call.database, profile.uid);
      documents.set('rules', place(call.database, profile.uid), rules);
      // Every request reads `admin` from the account. The new date makes the user's open windows read their rules
      // again.
      const rules_changed_at = new Date().toISOString();
      changeAccount(services, profile, call.database, {
        rules_changed_at,
        ...(typeof admin === 'boolean' && { admin }),
      });
      countedByRules.get(services)?.(call.database);
      return {};
    },
  );
}
