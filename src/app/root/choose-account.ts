import type { AgencyAccount, UserProfile } from '#core/user/user-profile';

/** The user's active agencies, sorted by name. */
export function activeAccounts(profile: UserProfile | undefined): AgencyAccount[] {
  const active = profile?.databases_config.filter((account) => account.active) ?? [];
  return active.sort((a, b) => (a.name < b.name ? -1 : Number(a.name > b.name)));
}

/**
 * The agency to open: the one chosen on this device, else the one last chosen on any device, else the first, as long as
 * the user is active there. The device's choice comes first because the profile may not have been updated yet.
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
