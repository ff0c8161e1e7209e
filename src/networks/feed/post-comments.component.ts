/*
 * Shows the comment thread of one post and passes the user's actions on to it. The thread belongs
 * to the OpenedFeed of the surrounding feed, so a half-written text is still there when this
 * component is created again. Sending, deleting and reading replies all run through one helper,
 * which turns a failure into a notice.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { NoticeService } from '#core/notices/notice.service';
import type { UserProfile } from '#core/user/user-profile';
import { growToText } from '#widgets/fields/grow-to-text';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Network } from '../network';
import type { NetworkPost, PostComment } from '../network-post';
import { feedFailure } from './feed-refusals';
import { CommentItemComponent } from './comment-item.component';
import { unreadReplies } from './comment-thread';
import { OpenedFeed } from './opened-feed.service';

/** The comments of a post, the earliest first, and a box for a new one. */
@Component({
  selector: 'post-comments',
  imports: [CommentItemComponent, ProfileImageComponent, TranslatePipe],
  templateUrl: './post-comments.component.html',
  styleUrl: './post-comments.component.css',
})
export class PostCommentsComponent {
  readonly post = input.required<NetworkPost>();
  readonly network = input<Partial<Pick<Network, 'user_owner_id'>>>();
  readonly user = input<UserProfile>();
  /** Focuses the box when the comments open. */
  readonly wantsToWrite = input(false);

  readonly #feed = inject(OpenedFeed);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  protected readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('field');
  /**
   * Threads are looked up by feed and post id. A replaced copy of the post, for instance with a
   * new comment count, therefore yields the same thread.
   */
  protected readonly thread = computed(() => this.#feed.threadOf(this.post()));
  protected readonly unreadReplies = unreadReplies;

  constructor() {
    afterNextRender(() => this.wantsToWrite() && this.field().nativeElement.focus());
    // Reading the text here makes the effect run again after each change of it, also when the
    // thread empties it. Without text, the inline height is removed and the stylesheet decides
    // again.
    afterRenderEffect(() => {
      const field = this.field().nativeElement;
      if (this.thread().text()) growToText(field, 160);
      else field.style.removeProperty('height');
    });
  }

  protected replyTo(comment?: PostComment): void {
    this.thread().replyTo(comment);
    this.field().nativeElement.focus();
  }

  /** Without a keyboard there is no Shift+Enter, so Enter starts a new line. */
  protected onEnter(event: Event): void {
    // While an input method is composing characters, Enter confirms them and must not send the
    // comment.
    if (screenType() !== ScreenType.desktop || (event as KeyboardEvent).isComposing) return;
    event.preventDefault();
    this.sendComment();
  }

  protected sendComment(): void {
    void this.#telling('comment_send_error', this.thread().send());
  }

  protected getReplies({ db_id }: PostComment): void {
    void this.#telling('comments_get_error', this.thread().getReplies(db_id));
  }

  /** To delete a reply, the comment that it belongs to is needed as well. */
  protected async removeComment({ db_id, replies_count }: PostComment, parent?: PostComment): Promise<void> {
    // Read before the question is shown, so that the deletion goes to the thread for which the
    // user confirmed it, even if the post input changes meanwhile.
    const thread = this.thread();
    const question = { title: 'comment_delete_question' };
    // With a replies_count of 0 the spread adds nothing, so the additional message appears only
    // for a comment that has replies.
    if (
      !(await this.#dialogs.confirmDeletion({ ...question, ...(replies_count && { message: 'comment_delete_text' }) }))
    )
      return;
    const removing = parent ? thread.removeReply(db_id, parent.db_id) : thread.removeComment(db_id);
    await this.#telling('comment_delete_error', this.#dialogs.during(removing));
  }

  /**
   * Catches the rejection of the work, which is why callers may drop the returned promise with
   * void. The notice depends on both the error and the key of the failed action.
   */
  async #telling(failure: string, work: Promise<void>): Promise<void> {
    try {
      await work;
    } catch (error) {
      this.#notices.error(feedFailure(error, failure));
    }
  }
}
