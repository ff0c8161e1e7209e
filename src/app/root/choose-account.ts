import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { RuleLevel, UserRules } from '#core/user/user-rules';

/** The agency to open: the one last chosen, while the user is still active there, else the first active one. */
export function chooseAccount(profile: UserProfile): AgencyAccount | undefined {
  const active = profile.databases_config.filter((account) => account.active);
  return active.find((account) => account.database === profile.x_current_database) ?? active[0];
}

const SOME: readonly (RuleLevel | undefined)[] = ['read', 'read_write', 'read_write_delete'];

export function canUseErp({ lease, finances }: UserRules): boolean {
  return SOME.includes(lease?.lease_management) || SOME.includes(finances?.finances);
}

export function canUseSite({ site }: UserRules): boolean {
  return Object.values(site ?? {}).some((level) => SOME.includes(level));
}
