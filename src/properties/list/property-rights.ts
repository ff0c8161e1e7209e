import { inject } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { isUserAdmin } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { mayAdd } from '#core/user/own-rights';

/** What a list offers: whatever the user may do with at least some properties. The server judges each one. */
export function listRights(): { add: boolean; write: boolean; delete: boolean } {
  const user = inject(CurrentUserService).user();
  const { admin, property: { own, other, without_link } = {} } = readChoice(userRules) ?? {};
  if (admin || (user && isUserAdmin(user.profile))) return { add: true, write: true, delete: true };
  const writes = (level: string | undefined): boolean => !!level?.startsWith('read_write');
  const levels = [own, other, without_link];
  return { add: mayAdd('property'), write: levels.some(writes), delete: levels.includes('read_write_delete') };
}
