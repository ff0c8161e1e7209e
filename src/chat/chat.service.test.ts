/*
 * Runs the chat service against a store in memory, signed in as Ana, with stubs for pushes,
 * profiles and uploads. The room updates aren't replaced, so their real code writes to the same
 * store. Each test gets a new store and a new service, acts through the service and then reads the
 * documents back. Some work goes on after a call has resolved, so tests wait for it before they
 * look at a room.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, map, type Observable, of } from 'rxjs';
import { PushNotificationService } from '#core/push/push-notification.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { type DocumentChange, DocumentStore } from '#platform/documents/document-store';
import { Identity } from '#platform/identity/identity';
import { AttachmentUploads, UploadCanceled } from './attachment-uploads.service';
import { type ChatMessage, newChatMessage } from './chat-message';
import type { ChatRoom } from './chat-room';
import { ChatService } from './chat.service';

type Documents = Record<string, Record<string, unknown>>;

/** A store that can refuse writes. */
class MemoryStore extends DocumentStore {
  /**
   * Keyed by full path, such as "chat/r/messages/m". Each write publishes a new object, which
   * makes every open query emit again.
   */
  readonly documents = new BehaviorSubject<Documents>({});
  /**
   * How many of the next writes fail. With 2, two writes are refused and the third goes through.
   */
  refusals = 0;
  override newId = (): string => crypto.randomUUID();
  override document<T>(collection: string, id: string): Observable<T | null> {
    return this.documents.pipe(map((all) => (all[`${collection}/${id}`] ?? null) as T | null));
  }
  /**
   * Emits the current matches at once and again after each write. Documents of nested collections
   * are left out: for "chat", the path "chat/r/messages/m" leaves "r/messages/m", which contains a
   * slash.
   */
  override query<T>(collection: string, where: Record<string, unknown> = {}): Observable<{ id: string; data: T }[]> {
    const fits = (data: Record<string, unknown>): boolean =>
      Object.entries(where).every(([name, value]) => read(data, name) === value);
    const idOf = (path: string): string => path.slice(collection.length + 1);
    return this.documents.pipe(
      map((all) =>
        Object.entries(all).filter(
          ([path, data]) => path.startsWith(`${collection}/`) && !idOf(path).includes('/') && fits(data),
        ),
      ),
      map((found) => found.map(([path, data]) => ({ id: idOf(path), data: data as T }))),
    );
  }
  /**
   * The last written comes first. Dates aren't compared, and page size and cursor are ignored.
   */
  override latest = <T>(collection: string): Observable<{ id: string; data: T }[]> =>
    this.query<T>(collection).pipe(map((all) => all.toReversed()));
  /**
   * Reports all matches after each write, not just the changed ones.
   */
  override changes = <T>(collection: string, where?: Record<string, unknown>): Observable<DocumentChange<T>[]> =>
    this.query<T>(collection, where);
  override set = (collection: string, id: string, data: object): Promise<void> =>
    this.#write(`${collection}/${id}`, () => ({ ...data }));
  /**
   * Merges the top level only: a nested object in the changes replaces the old one whole.
   */
  override update = (collection: string, id: string, changes: object): Promise<void> =>
    this.#write(`${collection}/${id}`, (before) => ({ ...before, ...changes }));
  override delete = (collection: string, id: string): Promise<void> =>
    this.#write(`${collection}/${id}`, () => undefined);

  async #write(
    path: string,
    change: (before?: Record<string, unknown>) => Record<string, unknown> | undefined,
  ): Promise<void> {
    // Refuses before anything is read or changed, so a failed write leaves the documents as they
    // were.
    if (this.refusals > 0) throw new Error(`refused, ${--this.refusals} to come`);
    const { [path]: before, ...others } = this.documents.value;
    const after = change(before);
    // A rewritten document moves to the end, which the order of latest depends on. Without a new
    // value, the path is gone.
    this.documents.next({ ...others, ...(after && { [path]: after }) });
  }
}

/**
 * Follows dotted names into nested objects, so "users.ana" finds the entry ana in users; a missing
 * step gives undefined.
 */
const read = (data: Record<string, unknown>, name: string): unknown =>
  name.split('.').reduce<unknown>((value, key) => (value as Record<string, unknown> | undefined)?.[key], data);

let store: MemoryStore;
let chat: ChatService;
/**
 * A test must set this before it uploads a file. The stub looks it up on each call, so it can
 * change after the service was created.
 */
let upload: () => Promise<string>;
const pushes: unknown[] = [];

beforeEach(() => {
  store = new MemoryStore();
  // Emptied in place, since the array is a constant shared by all tests.
  pushes.length = 0;
  TestBed.configureTestingModule({
    providers: [
      { provide: DocumentStore, useValue: store },
      { provide: Identity, useValue: { authState: new BehaviorSubject({ uid: 'ana' }), currentUser: { uid: 'ana' } } },
      { provide: CurrentUserService, useValue: { getProfileById: (uid: string) => of({ uid }) } },
      {
        provide: PushNotificationService,
        useValue: { sendCrewtalkPush: (...sent: unknown[]) => of(pushes.push(sent)) },
      },
      {
        provide: AttachmentUploads,
        useValue: { upload: () => upload(), task: () => undefined, done: () => undefined },
      },
    ],
  });
  chat = TestBed.inject(ChatService);
});

/**
 * Sending doesn't wait for the room's update, so tests pause here before they read the room.
 */
const settled = (): Promise<void> => new Promise((done) => setTimeout(done, 5));
const room = async (id: string): Promise<ChatRoom> => (await firstValueFrom(store.document<ChatRoom>('chatUser', id)))!;
const messages = async (id: string): Promise<ChatMessage[]> =>
  (await firstValueFrom(chat.getMessages(id))).message_list;

it('stores a message, updates the room and sends a push', async () => {
  const id = await chat.createChatUser({ ana: true, bruno: true });
  // A new room has no last message yet, so the list leaves it out.
  expect(await firstValueFrom(chat.getChatList())).toEqual([]);
  for (const content of ['um', 'dois']) await chat.sendMessage(newChatMessage({ content }), id, 'bruno');
  await settled();
  expect(await messages(id)).toMatchObject([{ userFrom: 'ana' }, { userFrom: 'ana' }]);
  expect(await room(id)).toMatchObject({
    lastMessage: 'dois',
    lastMessageType: 'text',
    messagesNotSeenCount: { bruno: 2 },
  });
  expect(await firstValueFrom(chat.getChatList())).toMatchObject([{ chatId: id, user: { uid: 'bruno' } }]);
  expect(pushes).toHaveLength(2);
  // The members in another order lead to the same room, and the next line shows that it wasn't
  // overwritten.
  expect(await chat.createChatUser({ bruno: true, ana: true })).toBe(id);
  expect((await room(id)).lastMessage).toBe('dois');
  // Other stores name the rooms themselves.
  await store.set('chatUser', 'r7', { users: { ana: true, carla: true }, chatId: 'r7' });
  // The key made from the uids would be "ana+carla"; the room is found by its members instead.
  expect(await chat.createChatUser({ ana: true, carla: true })).toBe('r7');
});

it('repeats failed updates of rooms three times in total until one succeeds', async () => {
  const id = await chat.createChatUser({ ana: true, bruno: true });
  // Returns Bruno's unseen count after one update. The new key in each path keeps the update from
  // being taken for a repeated one.
  const tell = async (refusals: number): Promise<number> => {
    store.refusals = refusals;
    await chat.updateChatUser(
      { content: '', status: 'sended', messagePath: `chat/${id}/messages/${crypto.randomUUID()}` },
      id,
      'bruno',
      'text',
    );
    return (await room(id)).messagesNotSeenCount?.['bruno'] ?? 0;
  };
  expect(await tell(2)).toBe(1);
  // The first try and three repeats are all refused, so the count stays at 1.
  expect(await tell(4)).toBe(1);
  // No repeats are left after that failure, so a single refusal is enough to lose this update.
  expect(await tell(1)).toBe(1);
  // A success restores the repeats, which lets the next update survive three refusals. The order
  // of these calls matters.
  expect(await tell(0)).toBe(2);
  expect(await tell(3)).toBe(3);
});

it.each([
  ['completes', () => Promise.resolve('/files/x'), [{ status: 'sended', fileUrl: '/files/x', fileTitle: 'casa.pdf' }]],
  ['marks', () => Promise.reject(new Error('500')), [{ status: 'error', fileTitle: 'casa.pdf' }]],
  ['removes', () => Promise.reject(new UploadCanceled()), []],
])('%s a message with its upload', async (_, ends, expected) => {
  const id = await chat.createChatUser({ ana: true, bruno: true });
  let end!: () => void;
  // Keeps the upload open until end is called; only then is the result or the failure created.
  upload = () => new Promise<void>((resolve) => (end = resolve)).then(ends);
  const uploading = chat.uploadFile(new File([''], 'casa.pdf'), newChatMessage({ type: 'document' }), id, 'bruno');
  await settled();
  // While the upload runs, the message is stored and pushed, but the room doesn't show it as its
  // last one.
  expect([(await messages(id))[0]!.status, (await room(id)).lastMessage, pushes.length]).toEqual([
    'in_progress',
    undefined,
    1,
  ]);
  end();
  await uploading;
  expect(await messages(id)).toMatchObject(expected);
});

it('stores the answer in the message of the proposal', async () => {
  const item = {
    itemId: '4',
    itemCode: '4',
    type: 'property' as const,
    title: 'Pinheiros',
    profile_image_url: '',
    status: 'pending' as const,
  };
  await store.set('chat/ana+bruno/messages', 'm', {
    ...newChatMessage({ type: 'proposal', item }),
    date: '2026-03-01T12:00:00.000Z',
  });
  // The path is split into the room "ana+bruno" and the message "m"; no room document is needed.
  expect(await chat.updateProposalStatus('chat/ana+bruno/messages/m', 'accepted')).toEqual({
    ...item,
    status: 'accepted',
  });
});
