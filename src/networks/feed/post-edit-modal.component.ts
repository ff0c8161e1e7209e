/*
 * Puts the composer into a form and works in two ways. With a post, save() sends the changed text
 * and closes with it, and OpenedFeed.edit then updates the list. Without a post, the form is
 * read-only, the composer sends the post itself, and its event closes the modal with the new
 * content.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { UserProfile } from '#core/user/user-profile';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { type NetworkPost, newNetworkPost, PostEditorMode, PostOwnerType } from '../network-post';
import { PostsService } from '../posts.service';
import { feedFailure } from './feed-refusals';
import { PostComposeComponent } from './post-compose.component';

/** Edits a copy of a post's text, and closes with the saved text. Without a post it creates a new one. */
@Component({
  selector: 'post-edit-modal',
  imports: [FormFrameComponent, PostComposeComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="(post() ? 'post_edit' : 'post_new') | translate"
      [readOnly]="!post()"
      [saving]="showLoading()"
      [failure]="failure()"
      (save)="save()"
    >
      <post-compose
        class="card"
        [user]="user()"
        [(post)]="edited"
        [postAction]="postAction()"
        [networkDatabase]="network_database()"
        [postParent]="postParent()"
        (onAfterSendPost)="screen.close($event.content)"
      />
    </form-frame>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      min-block-size: 0;
    }
  `,
})
export class PostEditModalComponent {
  readonly network_database = input('');
  readonly postParent = input<PostOwnerType>(PostOwnerType.RealEstate);
  readonly user = input<UserProfile>();
  readonly post = input<NetworkPost>();
  /**
   * Closes with the text after saving, and with false if the user leaves. Callers must test for a
   * string, because an empty text is a result as well.
   */
  readonly screen = inject<Screen<string | false>>(Screen);

  readonly #posts = inject(PostsService);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  protected readonly postAction = computed(() => (this.post() ? PostEditorMode.edit : PostEditorMode.create));
  /**
   * Starts from the given post and is replaced through the composer's two-way binding. The input
   * keeps the old text, with which the edited one can be compared.
   */
  protected readonly edited = linkedSignal((): NetworkPost | undefined => this.post() ?? newNetworkPost());
  protected readonly showLoading = signal(false);
  protected readonly failure = signal('');

  constructor() {
    keepTyped({
      // Comparing the text is enough, since nothing else can be changed when editing. "Hi" turned
      // into "Hi!" and back counts as unchanged.
      isChanged: () => this.edited()?.content !== (this.post()?.content ?? ''),
      isSaving: this.showLoading,
      leftWith: () => false,
    });
  }

  protected async save(): Promise<void> {
    // A second save is ignored while the first request is running.
    if (this.showLoading()) return;
    const post = this.edited()!;
    // The text may be removed from a post with an attachment, but a post of type 'text' would have
    // nothing left.
    if (post.type === 'text' && !post.content) return this.failure.set('post_add_something');
    this.failure.set('');
    this.showLoading.set(true);
    try {
      await firstValueFrom(
        this.postParent() === PostOwnerType.NetworkGroup
          ? this.#posts.updateNetworkPost(this.network_database(), post, post.db_id!)
          : this.#posts.updateRealEstatePost(post, post.db_id!),
      );
      this.#notices.show('success_update');
      // This is the text that was sent, as the post was read before the request.
      this.screen.close(post.content);
    } catch (error) {
      // The general message comes first. If the error gives no key of its own, the empty string is
      // dropped and the general message stands alone.
      const texts = ['error_update', feedFailure(error, '')].filter(Boolean);
      this.failure.set(texts.map((key) => this.#texts.getTranslation(key)).join(' '));
    } finally {
      this.showLoading.set(false);
    }
  }
}
