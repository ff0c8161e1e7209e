import { readChoice } from '#core/choices/local-choices';
import { accountType, currentDatabase } from '#core/choices/shared-choices';
import type { AgencyAccount, RegionalSettings, UserProfile } from './user-profile';

/** The agency the user works in: the one chosen on this device, else on any, else the first one. */
export function getCurrentDatabase(profile: UserProfile): string {
  return readChoice(currentDatabase) ?? profile.x_current_database ?? profile.database;
}

function currentAccount(profile: UserProfile): AgencyAccount | undefined {
  const database = getCurrentDatabase(profile);
  return profile.databases_config?.find((account) => account.database === database);
}

/** The kind of agency; without a profile the one last applied. */
export function getAccountType(profile?: UserProfile): string {
  return (profile && currentAccount(profile)?.account_type) ?? readChoice(accountType) ?? '';
}

export function isUserAdmin(profile: UserProfile): boolean {
  return currentAccount(profile)?.admin === true;
}

/** The user's own settings, else those of the agency. */
export function getRegionalSettings(profile: UserProfile): RegionalSettings | undefined {
  return profile.regional_settings ?? currentAccount(profile)?.regional_settings;
}

export function isSignedIn(authState: { uid?: string } | null | undefined): boolean {
  return !!authState?.uid;
}
