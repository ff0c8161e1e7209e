import type { UserProfile } from '#core/user/user-profile';

type Named = Pick<UserProfile, 'fullname' | 'email'>;

const plain = (text = ''): string => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim();

export const nameOf = (user: Named | undefined): string => user?.fullname || user?.email || '';

export const isCalled = (user: Named | undefined, text: string): boolean =>
  [user?.fullname, user?.email].some((name) => plain(name).includes(plain(text)));
