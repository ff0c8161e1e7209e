/*
 * Gives a chat user's display name and matches users against a search text.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { UserProfile } from '#core/user/user-profile';

/** A user who can be chosen for a chat. */
export type Person = Pick<UserProfile, 'uid'> & Partial<Pick<UserProfile, 'fullname' | 'email' | 'profile_image_url'>>;

export const nameOf = (user: Person | undefined): string => user?.fullname || user?.email || '';

/**
 * Either field may contain the text; a blank text matches everyone, even an undefined user.
 */
export const isCalled = (user: Person | undefined, text: string): boolean =>
  [user?.fullname, user?.email].some((name) => foldAccents(name ?? '').includes(foldAccents(text.trim())));
