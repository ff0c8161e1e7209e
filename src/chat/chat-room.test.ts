/*
 * Checks the pure functions behind rooms and pages with plain objects, without a store or Angular.
 */
import { type ChatMessage, newMessageId } from './chat-message';
import { type ChatRoom, hasLastMessage, notSeenBy, roomIdOf, toPage } from './chat-room';

/**
 * Newer messages need a higher second; the id doubles as the content.
 */
const message = (id: string, second: number, given: Partial<ChatMessage> = {}): { id: string; data: ChatMessage } => ({
  id,
  data: {
    userFrom: 'bruno',
    date: new Date(second * 1000).toISOString(),
    type: 'text',
    content: id,
    seen: false,
    status: 'sended',
    ...given,
  },
});

it('hides unfinished messages of the other member, but counts them', () => {
  const page = [
    message('a', 3, { status: 'in_progress' }),
    message('b', 2, { status: 'error', userFrom: 'ana' }),
    message('c', 1),
  ];
  // For Ana, Bruno's unfinished "a" is hidden, while her own failed "b" stays. The count is still
  // 3, as it is taken before the filter.
  expect(toPage(page, 'chat/r/messages', 'ana')).toMatchObject({
    message_count: 3,
    message_list: [{ messagePath: 'chat/r/messages/b' }, { content: 'c' }],
  });
});

// All 50 keys start with the same time, so only the padded counter can order them; the random end
// comes after it.
it('keeps messages of one moment in the order in which they were sent', () => {
  const sent = Array.from({ length: 50 }, () => newMessageId(1_000));
  expect(sent.toSorted()).toEqual(sent);
});

it.each<[Partial<ChatRoom>, boolean]>([
  [{}, false],
  [{ lastMessage: '', lastMessageType: 'text' }, false],
  [{ lastMessage: '', lastMessageType: 'image' }, true],
  [{ lastMessage: 'Oi', lastMessageType: 'text' }, true],
])('lists %o: %s', (room, listed) => expect(hasLastMessage({ users: {}, chatId: '', ...room })).toBe(listed));

// A room without counts adds 0: 2 + 0 + 1 = 3.
it('adds up the unseen messages of a user', () => {
  expect(
    notSeenBy('ana', [{ messagesNotSeenCount: { ana: 2, bruno: 5 } }, {}, { messagesNotSeenCount: { ana: 1 } }]),
  ).toBe(3);
  expect(notSeenBy('ana', [])).toBe(0);
});

it('has one room for two users', () =>
  expect(roomIdOf({ bruno: true, ana: true })).toBe(roomIdOf({ ana: true, bruno: true })));
