import { inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  defaultIfEmpty,
  filter,
  first,
  firstValueFrom,
  forkJoin,
  ignoreElements,
  map,
  merge,
  type Observable,
  of,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { PushNotificationService } from '#core/push/push-notification.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { DocumentStore, SERVER_TIME } from '#platform/documents/document-store';
import { Identity } from '#platform/identity/identity';
import { AttachmentUploads, UploadCanceled, type UploadTask } from './attachment-uploads.service';
import {
  type ChatItemStatus,
  type ChatMessage,
  type ChatMessageItem,
  messagesOf,
  type NewChatMessage,
  newMessageId,
  readMessagePath,
} from './chat-message';
import { type ChatPage, type ChatRoom, hasLastMessage, notSeenBy, PAGE, peerIn, roomIdOf, toPage } from './chat-room';
import { type CompleteMessage, RoomUpdates } from './room-updates.service';

/**
 * Chats between two users. Streams emit after every change, also after a lost connection, until the caller unsubscribes
 * or the user signs out.
 */
@Injectable({ providedIn: 'root' })
export class ChatService {
  readonly #store = inject(DocumentStore);
  readonly #identity = inject(Identity);
  readonly #users = inject(CurrentUserService);
  readonly #push = inject(PushNotificationService);
  readonly #uploads = inject(AttachmentUploads);
  readonly #rooms = inject(RoomUpdates);
  readonly #signedOut = this.#identity.authState.pipe(filter((user) => !user));
  readonly #onTheirWay = signal<readonly ChatMessage[]>([]);
  /** Messages that are being sent. The chat shows them at once. Their date is empty. */
  readonly onTheirWay = this.#onTheirWay.asReadonly();

  get #uid(): string {
    return this.#identity.currentUser?.uid ?? '';
  }

  /** The count of unseen messages in all rooms. */
  getMessagesNotSeenCount(): Observable<string> {
    const uid = this.#uid;
    return this.#activeRooms(uid).pipe(map((rooms) => String(notSeenBy(uid, rooms))));
  }

  /** The rooms with messages, each with its other member. */
  getChatList(): Observable<ChatRoom[]> {
    const uid = this.#uid;
    const peers = new Map<string, UserProfile>();
    return this.#activeRooms(uid).pipe(switchMap((rooms) => this.#withPeers(rooms.filter(hasLastMessage), uid, peers)));
  }

  /** A page of messages, the latest first. The cursor is the date of the oldest loaded message. */
  getMessages(roomId: string, cursor?: string | null): Observable<ChatPage> {
    const uid = this.#uid;
    const place = messagesOf(roomId);
    return this.#store.latest<ChatMessage>(place, PAGE, cursor).pipe(map((messages) => toPage(messages, place, uid)));
  }

  /** Marks the other member's messages as seen while the caller is subscribed. */
  getMessagesNotSeen(roomId: string, peer: string): Observable<true> {
    const uid = this.#uid;
    const unseen = { userFrom: peer, seen: false, status: 'sended' };
    const messages = this.#store.changes<ChatMessage>(messagesOf(roomId), unseen).pipe(
      tap((changes) =>
        changes.forEach(
          ({ id, data }) => data && this.#quietly(this.#store.update(messagesOf(roomId), id, { seen: true })),
        ),
      ),
      map(() => true as const),
    );
    const ownCount = this.#store.document<ChatRoom>('chatUser', roomId).pipe(
      filter((room) => !!room?.messagesNotSeenCount?.[uid]),
      tap(() => this.#quietly(this.#store.update('chatUser', roomId, { [`messagesNotSeenCount.${uid}`]: 0 }))),
      ignoreElements(),
    );
    return merge(messages, ownCount);
  }

  /** Resolves with the message's key when it is stored. */
  async sendMessage(message: NewChatMessage, roomId: string, userTo: string, id = newMessageId()): Promise<string> {
    const place = messagesOf(roomId);
    const sent = { ...message, userFrom: this.#uid, date: SERVER_TIME };
    if (message.status === 'sended')
      void this.updateChatUser(
        { ...message, messagePath: `${place}/${id}` },
        roomId,
        userTo,
        message.item?.type ?? message.type,
      );
    this.#push.sendCrewtalkPush(sent, userTo, roomId).subscribe({ error: () => undefined });
    const shown: ChatMessage = { ...sent, date: '', messagePath: `${place}/${id}` };
    this.#onTheirWay.update((others) => [...others, shown]);
    try {
      await this.#store.set(place, id, sent);
    } catch (error) {
      // The message may be stored already: after a lost connection it is sent again, and the store refuses the second
      // one.
      if (!(await firstValueFrom(this.#store.document(place, id)))) throw error;
    } finally {
      this.#onTheirWay.update((all) => all.filter((one) => one !== shown));
    }
    return id;
  }

  /** Stores a complete message as the room's last one, and adds it to the recipient's unseen messages. */
  updateChatUser(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    return this.#rooms.add(message, roomId, userTo, kind);
  }

  /** Sends the message at once and adds the file's address when the upload has ended. */
  async uploadFile(file: File, message: NewChatMessage, roomId: string, userTo: string): Promise<void> {
    const filePath = `users/${this.#uid}/messages/attachment/${message.type}s/${newMessageId()}`;
    const unfinished: NewChatMessage = { ...message, fileTitle: file.name, filePath, status: 'in_progress' };
    const upload = this.#uploads.upload(filePath, file).then(
      (fileUrl): NewChatMessage => ({ ...unfinished, status: 'sended', fileUrl }),
      (error: unknown): NewChatMessage | undefined =>
        error instanceof UploadCanceled ? undefined : { ...unfinished, status: 'error' },
    );
    try {
      const id = await this.sendMessage(unfinished, roomId, userTo);
      const ended = await upload;
      if (!ended) return await this.#store.delete(messagesOf(roomId), id);
      await this.updateMessage(ended, roomId, id);
      if (ended.status === 'sended')
        void this.updateChatUser(
          { ...ended, messagePath: `${messagesOf(roomId)}/${id}` },
          roomId,
          userTo,
          message.type,
        );
    } finally {
      this.#uploads.done(filePath);
    }
  }

  getUploadTask(filePath: string): UploadTask | undefined {
    return this.#uploads.task(filePath);
  }

  /** Cancels the upload and deletes its message. The upload may belong to an earlier start of the app. */
  async cancelFileUpload(roomId: string, filePath: string): Promise<void> {
    const task = this.#uploads.task(filePath);
    if (task) return task.cancel();
    const left = await firstValueFrom(this.#store.query(messagesOf(roomId), { filePath, status: 'in_progress' }));
    await Promise.all(left.map(({ id }) => this.#store.delete(messagesOf(roomId), id)));
  }

  /** The room with the other user; an empty list if there is none. */
  getChatByUser(uid: string): Observable<ChatRoom[]> {
    return this.#query({ [`users.${this.#uid}`]: true, [`users.${uid}`]: true });
  }

  /** Resolves with the key of the two users' room. Creates the room if there is none. */
  async createChatUser(users: Record<string, true>): Promise<string> {
    const find = async (): Promise<string | undefined> =>
      (await firstValueFrom(this.getChatByUser(peerIn({ users }, this.#uid) ?? '')))[0]?.chatId;
    const known = await find();
    if (known) return known;
    const chatId = roomIdOf(users);
    await this.#store.set('chat', chatId, {});
    await this.#store.set('chatUser', chatId, { users, chatId }).catch(async (error: unknown) => {
      // The other user may have created it at the same time.
      if (!(await find())) throw error;
    });
    return chatId;
  }

  /** Changes a sent message. Only these fields can change. */
  updateMessage(
    { status, fileUrl, item }: Pick<ChatMessage, 'status' | 'fileUrl' | 'item'>,
    roomId: string,
    messageId: string,
  ): Promise<void> {
    return this.#store.update(messagesOf(roomId), messageId, {
      status,
      ...(fileUrl && { fileUrl }),
      ...(item && { item }),
    });
  }

  /** Resolves with the proposal and its new status. */
  async updateProposalStatus(
    messagePath: string,
    status: Exclude<ChatItemStatus, 'pending'>,
  ): Promise<ChatMessageItem> {
    const { roomId, messageId } = readMessagePath(messagePath);
    const message = await firstValueFrom(this.#store.document<ChatMessage>(messagesOf(roomId), messageId));
    if (!message?.item) throw new Error('proposal_update_error');
    const item = { ...message.item, status };
    await this.#store.update(messagesOf(roomId), messageId, { 'item.status': status });
    return item;
  }

  #activeRooms(uid: string): Observable<ChatRoom[]> {
    return this.#query({ [`users.${uid}`]: true, lastMessageStatus: 'sended' }).pipe(takeUntil(this.#signedOut));
  }

  #query(where: Record<string, unknown>): Observable<ChatRoom[]> {
    return this.#store.query<ChatRoom>('chatUser', where).pipe(map((rooms) => rooms.map(({ data }) => data)));
  }

  /**
   * Adds the other member to each room, and leaves out rooms whose other member can't be read. Profiles are read once,
   * not after each message.
   */
  #withPeers(rooms: readonly ChatRoom[], uid: string, known: Map<string, UserProfile>): Observable<ChatRoom[]> {
    const profileOf = (peer: string): Observable<UserProfile> =>
      known.has(peer)
        ? of(known.get(peer)!)
        : this.#users.getProfileById(peer).pipe(tap((user) => known.set(peer, user)));
    const read = rooms.map((room) =>
      profileOf(peerIn(room, uid) ?? '').pipe(
        first(),
        map((user): ChatRoom[] => [{ ...room, user }]),
        catchError(() => of([])),
      ),
    );
    return forkJoin(read).pipe(
      map((found) => found.flat()),
      defaultIfEmpty([]),
    );
  }

  /** Ignores failures: the next change tries again. */
  #quietly(work: Promise<void>): void {
    void work.catch(() => undefined);
  }
}
