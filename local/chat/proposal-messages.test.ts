/*
 * Answers one pending proposal through its own route, not the chat, and compares the room's
 * proposal messages from before and after the request.
 */
import { type ChatMessage, messagesOf } from '#chat/chat-message';
import { roomIdOf } from '#chat/chat-room';
import { startTestServer, type TestServer } from '#local/test-client';

let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

it('updates only the message of a proposal that was answered outside the chat', async () => {
  const room = messagesOf(roomIdOf({ 'ana-martins': true, 'diego-vale': true }));
  const proposals = (): ChatMessage[] =>
    server.services.documents.find<ChatMessage>(room, { type: 'proposal' }).map(({ data }) => data);
  const before = proposals();
  const asked = before.find(({ userFrom, item }) => userFrom === 'diego-vale' && item?.status === 'pending')!;
  const { type, itemId, proposal_key: db_key } = asked.item!;

  const reply = await server.as('ana').post(`/proposal/${type}/${itemId}`, { proposal: { db_key, status: 'refused' } });

  expect(reply.status).toBe(200);
  expect(proposals()).toHaveLength(before.length);
  // `asked` is an entry of `before`, so the identity check picks exactly that message.
  // arrayContaining ignores the order, and the equal length above rules out extra messages.
  expect(proposals()).toEqual(
    expect.arrayContaining(
      before.map((one) => (one === asked ? { ...one, item: { ...one.item, status: 'refused' } } : one)),
    ),
  );
});
