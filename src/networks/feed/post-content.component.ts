/*
 * Shows one post and offers the actions on it. Editing, deleting and the comment thread go through
 * the surrounding OpenedFeed, which puts the changed post back into its list, from where it
 * returns here as input. The same thread object is used by the comments component, so opening it
 * here and writing there work on shared state.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { linkifyPlain } from '#core/pipes/linkify.pipe';
import { RelativeTimePipe } from '#core/pipes/relative-time.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { UserProfile } from '#core/user/user-profile';
import { ProfileCardComponent } from '#deals/inputs/profile-card.component';
import { UserActions } from '#users/user-actions.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Network } from '../network';
import type { NetworkPost } from '../network-post';
import { OpenedFeed } from './opened-feed.service';
import { PostCommentsComponent } from './post-comments.component';
import { PostPropertyPhotosComponent } from './post-property-photos.component';

/** A post of a feed: its author, text and attachment. Its comments load when the user opens them. */
@Component({
  selector: 'post-content',
  imports: [
    PostCommentsComponent,
    PostPropertyPhotosComponent,
    ProfileCardComponent,
    ProfileImageComponent,
    RelativeTimePipe,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  templateUrl: './post-content.component.html',
  styleUrl: './post-content.component.css',
})
export class PostContentComponent {
  readonly post = input.required<NetworkPost>();
  /** Undefined in the agency's own feed. */
  readonly network = input<Partial<Pick<Network, 'user_owner_id'>>>();
  readonly user = input<UserProfile>();

  readonly #navigation = inject(Navigation);
  protected readonly feed = inject(OpenedFeed);
  protected readonly contact = inject(UserActions);

  protected readonly thread = computed(() => this.feed.threadOf(this.post()));
  /** The content is plain text, in which only URLs become links. */
  protected readonly text = computed(() => linkifyPlain(this.post().content));
  /**
   * Can be overwritten locally. A new post object resets it to that post's image_url, even if the
   * address is the same as before.
   */
  protected readonly picture = linkedSignal(() => this.post().image_url);
  /** True after the user has opened a post without comments: then the box for a new one gets the focus. */
  protected readonly wantsToWrite = signal(false);

  protected toggleComments(): void {
    // Decided before the thread is toggled, because the comments component reads it once, after
    // its first render. A count of 0 gives true, a count of 3 gives false.
    this.wantsToWrite.set(!this.post().comments_count);
    this.thread().toggle();
  }

  protected showProperty(): void {
    // Needs a post with a property, as destructuring null would throw. The options menu offers
    // this action only for such posts.
    const { code, database, member_database, db_id: propertyDbId } = this.post().property!;
    void this.#navigation.push('properties-page', {
      code,
      database,
      propertyDbId,
      ...(member_database && { member_database }),
    });
  }

  protected async showOptions(event: Event): Promise<void> {
    // Read before the menu opens, so that chat, edit and delete apply to the post on which it was
    // opened, even if the input changes meanwhile.
    const [post, user] = [this.post(), this.user()];
    const isAuthor = !!user && user.uid === post.user_id;
    // The owner of the network may delete the posts of others, but not edit them. If 'a' owns the
    // network and 'b' wrote the post, 'a' gets the delete entry and no edit entry. Without a user,
    // neither appears.
    const mayDelete = isAuthor || (!!user && user.uid === this.network()?.user_owner_id);
    // An entry whose condition fails leaves a falsy value in the array. The flatMap at the end
    // drops these and enables the others.
    const items = [
      post.property && { name: 'post_show_property', icon: 'home_work', run: () => this.showProperty() },
      { name: 'post_show_author', icon: 'person', run: () => this.contact.openUserProfile(post.user_id) },
      !isAuthor && {
        name: 'post_chat_with_author',
        icon: 'forum',
        run: () => this.contact.openNewChat(post.user_id),
      },
      isAuthor && { name: 'edit', icon: 'edit', run: () => this.feed.edit(post, user) },
      mayDelete && { name: 'delete', icon: 'delete', run: () => this.feed.remove(post) },
    ].flatMap((item) => (item ? [{ ...item, enabled: true }] : []));
    // The popover returns the chosen item. If it is closed without a choice, nothing runs.
    await (
      await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-default' })
    )?.run();
  }
}
