import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import { chatRights, messageRights } from '#local/chat/chat-rights';
import type { Account } from '#local/identity/accounts';
import { type Directory, isColleague, profileSeenBy } from '#local/networks/acquaintance';
import { type Shaped, shapeOf } from '#local/rest/shapes';
import { nicknameTaken } from '#local/users/user-records';
import type { Data } from './documents.ts';

/** Who may read and change the documents of one collection. */
export interface DocumentRight {
  /** Whether the user sees the document, or the part of it that they see. */
  read: (user: Account | undefined, id: string, data: Data, directory: Directory) => boolean | object;
  write: (
    user: Account,
    id: string,
    before: Data | undefined,
    after: Data | undefined,
    directory: Directory,
  ) => boolean;
  /** What clients write and others read has its shape. */
  shape?: Shaped<object>;
}

const SIGNED_IN = (user: Account | undefined): boolean => !!user;
const NOBODY = (): boolean => false;

/** Only the server says who a user is and which agencies they work in. */
const GIVEN = ['uid', 'email', 'database', 'databases', 'databases_config'];

function ownRecord(user: Account, id: string, before: Data | undefined, after: Data | undefined): boolean {
  return (
    id === user.uid &&
    !!after &&
    GIVEN.every((field) => JSON.stringify(before?.[field]) === JSON.stringify(after[field]))
  );
}

const rights: Record<string, DocumentRight> = {
  ...chatRights,
  _config: { read: () => true, write: NOBODY },
  dashboard: { read: SIGNED_IN, write: NOBODY },
  users: {
    read: (user, id, _data, directory) => !!user && isColleague(directory, user.uid, id),
    write: ownRecord,
    shape: shapeOf<CurrentUser>('user'),
  },
  usersProfile: {
    read: (user, id, _data, directory) => (user && profileSeenBy(directory, user.uid, id)) ?? false,
    write: (user, id, before, after, directory) =>
      ownRecord(user, id, before, after) &&
      !!after?.['fullname'] &&
      (after['nickname'] === before?.['nickname'] || !nicknameTaken(directory, after['nickname'] as string, id)),
    shape: shapeOf<UserProfile>('profile'),
  },
  usersToken: {
    read: (user, _id, data) => data['userId'] === user?.uid,
    write: (user, _id, before, after) =>
      [before, after].every((data) => !data || data['userId'] === user.uid) && !!after,
  },
};

/** A collection without rights can neither be read nor written by a client. Each chat room has a collection of its own. */
export const rightsOn = (collection: string): DocumentRight | undefined =>
  Object.hasOwn(rights, collection) ? rights[collection] : messageRights(collection);

/** Live values lie under a word and the user's id: "notifications/" + uid. Presence goes with the profile. */
export function mayReadValue(user: Account | undefined, path: string, directory: Directory): boolean {
  const [word, uid = ''] = path.split('/');
  return !!user && (uid === user.uid || (word === 'usersProfile' && !!profileSeenBy(directory, user.uid, uid)));
}

/** Unread marks and counters are the server's; a client writes its own presence. */
export function mayWriteValue(user: Account | undefined, path: string): boolean {
  return !!user && path === `usersProfile/${user.uid}`;
}
