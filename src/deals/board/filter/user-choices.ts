import { byName, type UserEntry } from '#core/user/users.service';
import type { PopoverItem } from '#widgets/popovers/popover-item';

export interface UserItem extends PopoverItem {
  /** The user's uid. */
  reference: string;
}

/** The users by whose deals the board can be filtered: active ones first, then former ones. */
export function userChoices(users: readonly Pick<UserEntry, 'uid' | 'fullname' | 'active' | 'status'>[]): UserItem[] {
  return byName(users.filter(({ status }) => status !== 'pending'))
    .toSorted((one, other) => Number(!!other.active) - Number(!!one.active))
    .map(({ fullname, uid, active }) => ({ name: fullname, reference: uid, type: active ? '' : 'item-inactive' }));
}
