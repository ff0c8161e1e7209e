import type { AgencyAccount, UserProfile } from '#core/user/user-profile';

/** The agencies that the user may work in, by name. */
export function activeAccounts(profile: UserProfile | undefined): AgencyAccount[] {
  const active = profile?.databases_config.filter((account) => account.active) ?? [];
  return active.sort((a, b) => accountName(a).localeCompare(accountName(b)));
}

/**
 * The agency to open while the user is active there: the one chosen on this device, else the one last
 * chosen on any, else the first. The device comes first because its choice takes a moment to reach
 * the profile, and an older profile may still be on its way.
 */
export function chooseAccount(profile: UserProfile, chosenHere?: string): AgencyAccount | undefined {
  const active = profile.databases_config.filter((account) => account.active);
  const find = (database?: string): AgencyAccount | undefined =>
    active.find((account) => account.database === database);
  return find(chosenHere) ?? find(profile.x_current_database) ?? active[0];
}

export function accountName(account: AgencyAccount | undefined): string {
  return account?.name || account?.database || '';
}
