import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import type { AgencyAccount } from '#core/user/user-profile';

interface KnownAccounts {
  email: string;
  accounts: AgencyAccount[];
  /** The last agency. */
  database: string;
}

const ADDRESSES = 5;

/** The users who have signed in on this device, the latest first, with the agencies that they chose from. */
const known = recordChoice<KnownAccounts[]>('sign_in_accounts', 'device');

export function knownAccounts(email: string): KnownAccounts | undefined {
  const address = email.trim().toLowerCase();
  return readChoice(known)?.find((entry) => entry.email === address);
}

/** Whether no user has ever signed in on this device. */
export function isFirstStart(): boolean {
  return !readChoice(known)?.length;
}

export function rememberAccounts(email: string, accounts: readonly AgencyAccount[], database: string): void {
  const address = email.trim().toLowerCase();
  const others = readChoice(known)?.filter((entry) => entry.email !== address) ?? [];
  writeChoice(known, [{ email: address, accounts: [...accounts], database }, ...others].slice(0, ADDRESSES));
}
