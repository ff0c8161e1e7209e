import { resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { accountType, currentDatabase } from '#core/choices/shared-choices';
import { endSession } from './keep-agency';

/** Forgets the agency and the choices of a user who is no longer signed in. */
export function clearLocalSession(): void {
  resetLocalChoices('user');
  writeChoice(currentDatabase, '');
  writeChoice(accountType, '');
  endSession();
}
