import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, map, type Observable, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { UserProfile } from '#core/user/user-profile';
import { PagedList } from '#widgets/lists/paged-list';
import { type NetworkPost, type NetworkPostList, PostOwnerType } from '../network-post';
import { PostsService } from '../posts.service';
import { CommentThread } from './comment-thread';

/** The posts of the shown feed, and the actions on them. Each feed provides its own instance. */
@Injectable()
export class OpenedFeed {
  readonly #posts = inject(PostsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  /** Empty for the agency's own feed. */
  #database = '';
  #first: NetworkPostList | undefined;
  /** By feed and post, so that an unfinished comment is kept while another feed is shown. */
  readonly #threads = new Map<string, CommentThread>();

  /** Elsewhere, a tap on the photos of a property opens the property. */
  readonly hasSlideShow = inject(Screen).name === 'networks';
  /** The photos of the open slide show; empty while it is closed. */
  readonly photosSlideShow = signal<readonly { url: string }[]>([]);
  readonly list = new PagedList<NetworkPost>({
    load: (cursor) => this.#page(cursor).pipe(map((page) => ({ rows: page.posts, cursor: page.cursor }))),
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => this.list.stop());
  }

  /** A first page that was already read isn't read again. */
  open(networkDatabase: string, first?: NetworkPostList): void {
    this.#database = networkDatabase;
    this.#first = first;
    for (const thread of this.#threads.values()) thread.isOpen.set(false);
    this.list.restart(true);
  }

  threadOf({ db_id }: NetworkPost): CommentThread {
    const [id, database] = [db_id!, this.#database];
    const key = `${database}/${id}`;
    const counted = (count: (before: number) => number): void =>
      this.#change(database, id, (post) => ({ comments_count: count(post.comments_count) }));
    if (!this.#threads.has(key)) this.#threads.set(key, new CommentThread(this.#posts, id, database, counted));
    return this.#threads.get(key)!;
  }

  async edit(post: NetworkPost, user: UserProfile): Promise<void> {
    const network_database = this.#database;
    const postParent = network_database ? PostOwnerType.NetworkGroup : PostOwnerType.RealEstate;
    const content = await this.#navigation.openModal(
      'PostEditModalComponent',
      { network_database, postParent, user, post },
      SLIM_FORM,
    );
    // An empty text is a valid result, too.
    if (typeof content === 'string') this.#change(network_database, post.db_id!, () => ({ content }));
  }

  async remove({ db_id }: NetworkPost): Promise<void> {
    const database = this.#database;
    const question = { title: 'post_delete_question', message: 'post_delete_text' };
    if (!(await this.#dialogs.confirmDeletion(question))) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#posts.removePost(db_id!, database)));
    } catch {
      return this.#notices.error('post_delete_error');
    }
    if (database === this.#database) this.list.remove(db_id!);
  }

  #page(cursor: string): Observable<NetworkPostList> {
    const [first, database] = [this.#first, this.#database];
    this.#first = undefined;
    if (first) return of(first);
    return database ? this.#posts.getNetworkPosts(database, cursor) : this.#posts.getRealEstatePosts(cursor);
  }

  #change(database: string, id: string, changes: (post: NetworkPost) => Partial<NetworkPost>): void {
    const post = database === this.#database && this.list.rows().find(({ db_id }) => db_id === id);
    if (post) this.list.replace(id, { ...post, ...changes(post) });
  }
}
