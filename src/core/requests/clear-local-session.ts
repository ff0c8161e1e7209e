import { resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { accountType, currentDatabase } from '#core/choices/shared-choices';
import { endSession } from './keep-agency';

/** Deletes the agency and the stored choices of a user who has signed out. */
export function clearLocalSession(): void {
  resetLocalChoices('user');
  writeChoice(currentDatabase, '');
  writeChoice(accountType, '');
  endSession();
}
