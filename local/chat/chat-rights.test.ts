/*
 * Calls the read and write rules that rightsOn returns for a collection directly, without storing
 * the rooms or messages in question. The states before and after a change are plain arguments, so
 * a case doesn't depend on what an earlier one did. The cases share only the directory with three
 * user profiles, which the rules consult to decide who may talk to whom.
 */
import type { ChatMessage } from '#chat/chat-message';
import type { ChatRoom } from '#chat/chat-room';
import { type Data, Documents } from '#local/live/documents';
import { rightsOn } from '#local/live/rights';
import { Database } from '#local/store/database';

const user = (uid: string): { uid: string; email: string } => ({ uid, email: '' });
/**
 * The uids stand in sorted order, as isMember demands. The same pair as 'bruno+ana' is no valid
 * room.
 */
const ROOM = 'ana+bruno';
const db = new Database(':memory:');
const directory = { db, documents: new Documents(db) };
// mayTalk looks up both members of a room through profileSeenBy, so the profiles must exist before
// the first write is checked. Carla is set up like the others: what shuts her out is that the
// room's key doesn't contain her.
for (const uid of ['ana', 'bruno', 'carla'])
  directory.documents.set('usersProfile', uid, {
    databases: ['serra'],
    databases_config: [{ database: 'serra', active: true }],
  });

function mayWrite(
  uid: string,
  collection: string,
  id: string,
  before: object | undefined,
  after: object | undefined,
): boolean {
  // A collection without rights counts as refused.
  return (
    rightsOn(collection)?.write(user(uid), id, before as Data | undefined, after as Data | undefined, directory) ??
    false
  );
}

it('allows only the two members to read a room', () => {
  // The id matters only for chatUser, where it is the room's key. For messages the key is taken
  // from the collection's path.
  const reads = (uid: string, collection: string, id = 'x'): boolean =>
    !!rightsOn(collection)?.read(user(uid), id, {}, directory);
  expect(['ana', 'bruno', 'carla'].map((uid) => reads(uid, `chat/${ROOM}/messages`))).toEqual([true, true, false]);
  expect(['ana', 'carla'].map((uid) => reads(uid, 'chatUser', ROOM))).toEqual([true, false]);
  // These are, in order, a room with one member, one with three, unsorted members, a path that is
  // too long, one that is too short, and a name that plain objects inherit, which a careless
  // lookup in a record would find.
  for (const collection of [
    'chat/ana/messages',
    'chat/ana+bruno+carla/messages',
    'chat/bruno+ana/messages',
    `chat/${ROOM}/messages/x`,
    `chat/${ROOM}`,
    'constructor',
  ])
    expect(reads('ana', collection), collection).toBe(false);
});

const message: Partial<ChatMessage> = {
  userFrom: 'ana',
  date: '2026-03-01T12:00:00.000Z',
  type: 'text',
  content: 'Oi',
  seen: false,
  status: 'sended',
};

// Without a state before, the message is created; without one after, it is deleted. A change
// passes if the two are equal once the fields this user may change are left out: for the upload,
// status and fileUrl are ignored because Ana is the sender.
it.each<
  [
    string,
    uid: string,
    before: Partial<ChatMessage> | undefined,
    after: Partial<ChatMessage> | undefined,
    allowed: boolean,
  ]
>([
  ['sends a message', 'ana', undefined, message, true],
  ["doesn't send in another's name", 'bruno', undefined, message, false],
  ['sees a message', 'bruno', message, { ...message, seen: true }, true],
  ["doesn't see it for the other", 'ana', message, { ...message, seen: true }, false],
  ['completes an upload', 'ana', { ...message, status: 'in_progress' }, { ...message, fileUrl: '/files/x' }, true],
  ["doesn't change what was said", 'ana', message, { ...message, content: 'Tchau' }, false],
  ['doesn’t change the time of a message', 'ana', message, { ...message, date: '2026-03-01T12:00:09.000Z' }, false],
  ['deletes an unfinished upload', 'ana', { ...message, status: 'in_progress' }, undefined, true],
  ['doesn’t delete other messages', 'ana', message, undefined, false],
])('%s', (_, uid, before, after, allowed) =>
  expect(mayWrite(uid, `chat/${ROOM}/messages`, 'm', before, after)).toBe(allowed),
);

const created: ChatRoom = { users: { ana: true, bruno: true }, chatId: ROOM };
/**
 * Follows from the created room: there is no earlier message, so previousMessageId is empty, and
 * Bruno's count goes from nothing to 1.
 */
const first: ChatRoom = {
  ...created,
  lastMessage: 'Oi',
  lastMessageId: 'm1',
  previousMessageId: '',
  messagesNotSeenCount: { bruno: 1 },
};

// A new lastMessageId needs the old one as previousMessageId and exactly one more unseen message
// for the other member: from m1 with Bruno at 1, only m1 and 2 will do. When Bruno answers, his
// own count must be absent or 0, and Ana's starts at 1. With an unchanged lastMessageId nothing
// but the own count may differ, so a new date is refused.
it.each<[string, uid: string, before: ChatRoom | undefined, after: ChatRoom, allowed: boolean]>([
  ['makes a room', 'ana', undefined, created, true],
  ['doesn’t create a room for other users', 'carla', undefined, created, false],
  ['doesn’t remove the last message of a room', 'ana', first, created, false],
  ['stores the first message of a room', 'ana', created, first, true],
  ['doesn’t store it twice', 'ana', first, { ...first, date: '2026-03-01T12:00:09.000Z' }, false],
  [
    'counts the next one',
    'ana',
    first,
    { ...first, lastMessageId: 'm2', previousMessageId: 'm1', messagesNotSeenCount: { bruno: 2 } },
    true,
  ],
  [
    'refuses an update that doesn’t know the latest message',
    'ana',
    first,
    { ...first, lastMessageId: 'm2', previousMessageId: '', messagesNotSeenCount: { bruno: 1 } },
    false,
  ],
  [
    'answers',
    'bruno',
    first,
    { ...first, lastMessageId: 'm2', previousMessageId: 'm1', messagesNotSeenCount: { ana: 1 } },
    true,
  ],
  ['resets the own unseen count', 'bruno', first, { ...first, messagesNotSeenCount: { bruno: 0 } }, true],
  ["doesn't see for the other", 'ana', first, { ...first, messagesNotSeenCount: { bruno: 0 } }, false],
])('%s', (_, uid, before, after, allowed) => expect(mayWrite(uid, 'chatUser', ROOM, before, after)).toBe(allowed));
