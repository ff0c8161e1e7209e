import { readChoice } from '#core/choices/local-choices';
import { accountType, currentDatabase } from '#core/choices/shared-choices';
import type { AgencyAccount, RegionalSettings, UserProfile } from './user-profile';

/**
 * The user's current agency: the one chosen on this device, else the one last chosen on any device, else the one in which
 * the user was created.
 */
export function getCurrentDatabase(profile: UserProfile): string {
  return readChoice(currentDatabase) ?? profile.x_current_database ?? profile.database;
}

function currentAccount(profile: UserProfile): AgencyAccount | undefined {
  const database = getCurrentDatabase(profile);
  return profile.databases_config?.find((account) => account.database === database);
}

/** The user's account in the agency with this key, if that is not the current one and the user may open it. */
export function otherAgency(profile: UserProfile, database: string | undefined): AgencyAccount | undefined {
  if (database === getCurrentDatabase(profile)) return undefined;
  return profile.databases_config.find((account) => account.active && account.database === database);
}

/** The type of agency. Without a profile, the one stored on this device. */
export function getAccountType(profile?: UserProfile): string {
  return (profile && currentAccount(profile)?.account_type) ?? readChoice(accountType) ?? '';
}

export function isUserAdmin(profile: UserProfile): boolean {
  return currentAccount(profile)?.admin === true;
}

/** The user's own settings, else the agency's. */
export function getRegionalSettings(profile: UserProfile): RegionalSettings | undefined {
  return profile.regional_settings ?? currentAccount(profile)?.regional_settings;
}

export function isSignedIn(authState: { uid?: string } | null | undefined): boolean {
  return !!authState?.uid;
}
