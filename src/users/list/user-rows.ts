/*
 * Decides which actions a row offers and which users the list keeps, as plain functions of their
 * arguments.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { UserEntry } from '#core/user/users.service';
import { UserFilter } from '../user-enums';

export type UserOption = 'resend_invite' | 'inactivate' | 'access_permissions' | 'reactivate' | 'remove';

export interface UserMenuItem {
  icon: string;
  name: UserOption;
  enabled: boolean;
}

export const isPending = ({ status }: Pick<UserEntry, 'status'>): boolean => status === 'pending';

/** The actions that the signed-in administrator has for a user. */
export function menuItems(user: Pick<UserEntry, 'uid' | 'active' | 'status'>, currentUserUid: string): UserMenuItem[] {
  const [pending, other] = [isPending(user), user.uid !== currentUserUid];
  const item = (icon: string, name: UserOption, enabled = true): UserMenuItem => ({ icon, name, enabled });
  // An active, pending user other than oneself gets resend_invite, access_permissions and remove;
  // an inactive one who isn't pending gets only reactivate. On one's own pending row, remove is
  // shown but disabled.
  return [
    ...(user.active && pending ? [item('email', 'resend_invite')] : []),
    ...(user.active && !pending && other ? [item('archive', 'inactivate')] : []),
    user.active ? item('lock', 'access_permissions') : item('refresh', 'reactivate'),
    ...(pending ? [item('remove_circle_outline', 'remove', other)] : []),
  ];
}

/** The users of the filter whose name, e-mail or function contains every word of the text. */
export function applyFilter(users: readonly UserEntry[], filter: UserFilter, text: string): UserEntry[] {
  // Blank text leaves no words, and every() on an empty list is true, so only the filter counts
  // then.
  const words = foldAccents(text).split(/\s+/).filter(Boolean);
  return users.filter((user) => {
    // With "inactives" this drops active users; with any other filter but "all" it drops the
    // inactive ones.
    if (filter !== UserFilter.all && !!user.active === (filter === UserFilter.inactives)) return false;
    const known = words.length ? foldAccents([user.fullname, user.email, user.function].join(' ')) : '';
    return words.every((word) => known.includes(word));
  });
}
