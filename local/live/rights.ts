import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import { chatRights, messageRights } from '#local/chat/chat-rights';
import type { Account } from '#local/identity/accounts';
import { type Directory, isColleague, profileSeenBy } from '#local/networks/acquaintance';
import { type Shaped, shapeOf } from '#local/rest/shapes';
import { nicknameTaken } from '#local/users/user-records';
import type { Data } from './documents.ts';

/** The rights on the documents of one collection. */
export interface DocumentRight {
  /** Returns whether the user may see the document, or the visible part of it. */
  read: (user: Account | undefined, id: string, data: Data, directory: Directory) => boolean | object;
  write: (
    user: Account,
    id: string,
    before: Data | undefined,
    after: Data | undefined,
    directory: Directory,
  ) => boolean;
  /** The type against which writes of clients are checked. */
  shape?: Shaped<object>;
}

const SIGNED_IN = (user: Account | undefined): boolean => !!user;
const NOBODY = (): boolean => false;

/** Fields of a profile that only the server writes. */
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

/** Clients can neither read nor write collections without rights. Each chat room has its own collection. */
export const rightsOn = (collection: string): DocumentRight | undefined =>
  Object.hasOwn(rights, collection) ? rights[collection] : messageRights(collection);

/** Paths are a word and a uid, such as "notifications/" + uid. Who may see a profile may see its presence. */
export function mayReadValue(user: Account | undefined, path: string, directory: Directory): boolean {
  const [word, uid = ''] = path.split('/');
  return !!user && (uid === user.uid || (word === 'usersProfile' && !!profileSeenBy(directory, user.uid, uid)));
}

/** Clients write only their own presence. */
export function mayWriteValue(user: Account | undefined, path: string): boolean {
  return !!user && path === `usersProfile/${user.uid}`;
}
