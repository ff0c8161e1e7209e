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
 * The conversations between two users. What is live is delivered again after every change, also when
 * the connection was gone in between, until the caller leaves or signs out.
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
  /** What has been sent and isn't stored yet, so that it shows at once. It has no date so far. */
  readonly onTheirWay = this.#onTheirWay.asReadonly();

  get #uid(): string {
    return this.#identity.currentUser?.uid ?? '';
  }

  /** How many messages the user hasn't seen, in all rooms. */
  getMessagesNotSeenCount(): Observable<string> {
    const uid = this.#uid;
    return this.#activeRooms(uid).pipe(map((rooms) => String(notSeenBy(uid, rooms))));
  }

  /** The rooms in which something has been said, each with the other member. */
  getChatList(): Observable<ChatRoom[]> {
    const uid = this.#uid;
    const peers = new Map<string, UserProfile>();
    return this.#activeRooms(uid).pipe(switchMap((rooms) => this.#withPeers(rooms.filter(hasLastMessage), uid, peers)));
  }

  /** A page of messages, the latest first: those behind the cursor, which is the date of the oldest one shown. */
  getMessages(roomId: string, cursor?: string | null): Observable<ChatPage> {
    const uid = this.#uid;
    const place = messagesOf(roomId);
    return this.#store.latest<ChatMessage>(place, PAGE, cursor).pipe(map((messages) => toPage(messages, place, uid)));
  }

  /** While somebody listens, what the other member writes counts as seen. */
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

  /** Gives the new message's key once the message is stored. */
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
      // After a break a message goes out again. The store keeps the first one and refuses the second.
      if (!(await firstValueFrom(this.#store.document(place, id)))) throw error;
    } finally {
      this.#onTheirWay.update((all) => all.filter((one) => one !== shown));
    }
    return id;
  }

  /** Makes a complete message the room's last one and counts it for the recipient. */
  updateChatUser(message: CompleteMessage, roomId: string, userTo: string, kind: string): Promise<void> {
    return this.#rooms.add(message, roomId, userTo, kind);
  }

  /** Sends the message at once and completes it when its file has arrived. */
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

  /** The message goes with its file, also when an earlier run of the app has left it unfinished. */
  async cancelFileUpload(roomId: string, filePath: string): Promise<void> {
    const task = this.#uploads.task(filePath);
    if (task) return task.cancel();
    const left = await firstValueFrom(this.#store.query(messagesOf(roomId), { filePath, status: 'in_progress' }));
    await Promise.all(left.map(({ id }) => this.#store.delete(messagesOf(roomId), id)));
  }

  /** The rooms that the user shares with another one: one, or none yet. */
  getChatByUser(uid: string): Observable<ChatRoom[]> {
    return this.#query({ [`users.${this.#uid}`]: true, [`users.${uid}`]: true });
  }

  /** Gives the key of the two members' room, which is made if there is none. */
  async createChatUser(users: Record<string, true>): Promise<string> {
    const chatId = roomIdOf(users);
    const exists = async (): Promise<boolean> => !!(await firstValueFrom(this.#store.document('chatUser', chatId)));
    if (await exists()) return chatId;
    await this.#store.set('chat', chatId, {});
    await this.#store.set('chatUser', chatId, { users, chatId }).catch(async (error: unknown) => {
      // The other member has just made it.
      if (!(await exists())) throw error;
    });
    return chatId;
  }

  /** Stores what may change in a message that has been sent. */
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

  /** Gives the proposal with its new status. */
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

  /** A room whose other member is unknown can't be shown. Each member is read once, not at every message. */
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

  /** What fails here is tried again with the next change. */
  #quietly(work: Promise<void>): void {
    void work.catch(() => undefined);
  }
}
