import { computed, signal } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { plainToHtml } from '#core/markup/escape-html';
import { PagedList } from '#widgets/lists/paged-list';
import type { PostComment } from '../network-post';
import type { PostsService } from '../posts.service';

/**
 * The comments of a post, and the comment being written. It is kept when the post is scrolled out of view and its row
 * is destroyed. Comments are read when the user opens them. Callers show errors of failed writes.
 */
export class CommentThread {
  readonly #service: PostsService;
  readonly #postId: string;
  readonly #database: string;
  readonly #counted: (change: (count: number) => number) => void;
  readonly #sending = signal(false);
  readonly #answered = signal('');

  readonly list: PagedList<PostComment>;
  readonly isOpen = signal(false);
  readonly text = signal('');
  readonly sending = this.#sending.asReadonly();
  /** The comment that the new text replies to. */
  readonly answered = computed(() => this.#find(this.#answered()));

  constructor(
    service: PostsService,
    postId: string,
    networkDatabase: string,
    counted: (change: (count: number) => number) => void,
  ) {
    this.#service = service;
    this.#postId = postId;
    this.#database = networkDatabase;
    this.#counted = counted;
    this.list = new PagedList({
      load: (cursor) =>
        service.getComments(postId, cursor, networkDatabase).pipe(
          map((page) => {
            // Others may have commented since the feed was read, so count again.
            if (!cursor && !page.cursor) counted(() => page.comments.length);
            return { rows: page.comments, cursor: page.cursor };
          }),
        ),
    });
  }

  /** Reads the comments on each opening, because others may have added some. */
  toggle(): void {
    this.isOpen.update((open) => !open);
    if (this.isOpen()) this.list.restart();
    else this.list.stop();
  }

  replyTo(comment?: PostComment): void {
    this.#answered.set(comment?.db_id ?? '');
  }

  async send(): Promise<void> {
    const [text, parentId] = [this.text().trim(), this.answered()?.db_id ?? ''];
    if (!text || this.#sending()) return;
    this.#sending.set(true);
    try {
      const sent = await firstValueFrom(
        this.#service.sendComment(this.#postId, plainToHtml(text), parentId, this.#database),
      );
      this.text.set('');
      this.replyTo();
      if (parentId) return await this.#addReply(parentId, sent);
      this.list.insert(sent, () => false);
      this.#counted((count) => count + 1);
    } finally {
      this.#sending.set(false);
    }
  }

  async getReplies(id: string): Promise<void> {
    const replies = await firstValueFrom(this.#service.getReplies(this.#postId, id, this.#database));
    this.#change(id, () => ({ replies, replies_count: replies.length, hideButtonMoreResponses: true }));
  }

  async removeComment(id: string): Promise<void> {
    await firstValueFrom(this.#service.removeComment(this.#postId, id, this.#database));
    this.list.remove(id);
    this.#counted((count) => Math.max(0, count - 1));
  }

  async removeReply(id: string, parentId: string): Promise<void> {
    await firstValueFrom(this.#service.removeReply(this.#postId, id, this.#database));
    this.#change(parentId, ({ replies, replies_count }) => ({
      replies: replies.filter((reply) => reply.db_id !== id),
      replies_count: replies_count - 1,
    }));
    await this.#fillIn(parentId);
  }

  async #addReply(parentId: string, reply: PostComment): Promise<void> {
    this.#change(parentId, ({ replies, replies_count }) => ({
      replies: [...replies, reply],
      replies_count: replies_count + 1,
    }));
    await this.#fillIn(parentId);
  }

  /** Shows all replies to users who reply. If that fails, the button for the remaining ones is still there. */
  async #fillIn(id: string): Promise<void> {
    const comment = this.#find(id);
    if (comment && unreadReplies(comment)) await this.getReplies(id).catch(() => undefined);
  }

  #change(id: string, changes: (comment: PostComment) => Partial<PostComment>): void {
    const comment = this.#find(id);
    if (comment) this.list.replace(id, { ...comment, ...changes(comment) });
  }

  #find(id: string): PostComment | undefined {
    return this.list.rows().find((comment) => comment.db_id === id);
  }
}

export function unreadReplies({ replies, replies_count, hideButtonMoreResponses }: PostComment): number {
  return hideButtonMoreResponses ? 0 : Math.max(0, replies_count - replies.length);
}
