import { chatRights, messageRights } from '#local/chat/chat-rights';
import type { Account } from '#local/identity/accounts';
import type { UserProfile } from '#core/user/user-profile';
import type { Data, Documents } from './documents.ts';

/** Who may read and change the documents of one collection. */
export interface DocumentRight {
  read: (user: Account | undefined, id: string, data: Data, documents: Pick<Documents, 'get'>) => boolean;
  write: (user: Account, id: string, before: Data | undefined, after: Data | undefined) => boolean;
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

/** Users see each other where they work together; what they tell of themselves is nothing for other agencies. */
function isColleague(user: Account | undefined, id: string, _data: Data, documents: Pick<Documents, 'get'>): boolean {
  if (!user || user.uid === id) return !!user;
  const [own, other] = [user.uid, id].map((uid) => documents.get<UserProfile>('usersProfile', uid));
  return !!own?.databases_config.some(({ active, database }) => active && other?.databases.includes(database));
}

const rights: Record<string, DocumentRight> = {
  ...chatRights,
  _config: { read: () => true, write: NOBODY },
  dashboard: { read: SIGNED_IN, write: NOBODY },
  users: { read: isColleague, write: ownRecord },
  usersProfile: { read: isColleague, write: ownRecord },
  usersToken: {
    read: (user, _id, data) => data['userId'] === user?.uid,
    write: (user, _id, before, after) =>
      [before, after].every((data) => !data || data['userId'] === user.uid) && !!after,
  },
};

/** A collection without rights can neither be read nor written by a client. Each chat room has a collection of its own. */
export const rightsOn = (collection: string): DocumentRight | undefined =>
  Object.hasOwn(rights, collection) ? rights[collection] : messageRights(collection);

/** Live values lie under a word and the user's id: "notifications/" + uid. Presence is everybody's to read. */
export function mayReadValue(user: Account | undefined, path: string): boolean {
  const [word, uid] = path.split('/');
  return !!user && (word === 'usersProfile' || uid === user.uid);
}

/** Unread marks and counters are the server's; a client writes its own presence. */
export function mayWriteValue(user: Account | undefined, path: string): boolean {
  const [word, uid] = path.split('/');
  return !!user && word === 'usersProfile' && uid === user.uid;
}
