import type { UserRules } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';

type Part = keyof NonNullable<UserRules['site']>;

/** Whether the user may edit one of these parts of the site, or any part if none is given. */
export function buildsSite({ rules }: Pick<Call, 'rules'>, ...parts: Part[]): boolean {
  return (
    rules.admin === true ||
    (parts.length ? parts.map((part) => rules.site?.[part]) : Object.values(rules.site ?? {})).includes(
      'read_write_delete',
    )
  );
}

export function requireSite(call: Pick<Call, 'rules'>, ...parts: Part[]): void {
  if (!buildsSite(call, ...parts)) refuse(403, 'notPermitted');
}
