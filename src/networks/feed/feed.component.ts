/*
 * Joins the box for a new post, the list of posts and the slide show of their photos. An effect
 * hands the inputs to `OpenedFeed`, which holds the list and the photos to show. What is typed in
 * the box goes to the drafts under the key of the network, and a sent post is inserted into the
 * open list without reading it again. The host can call `newPost` and `refresh`.
 */
import {
  afterNextRender,
  Component,
  computed,
  effect,
  inject,
  Injector,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserProfile } from '#core/user/user-profile';
import { SlideShowComponent } from '#properties/gallery/slide-show.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { RealEstateTab } from '../agency/real-estate-tab';
import type { Network } from '../network';
import { type NetworkPost, PostOwnerType } from '../network-post';
import { OpenedFeed } from './opened-feed.service';
import { PostComposeComponent } from './post-compose.component';
import { PostContentComponent } from './post-content.component';
import { PostDrafts } from './post-drafts.service';

/**
 * The posts of the agency or a network, below a box for a new one. The feed loads further pages as its host scrolls.
 */
@Component({
  selector: 'feed',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PostComposeComponent,
    PostContentComponent,
    SlideShowComponent,
    TranslatePipe,
  ],
  template: `
    <post-compose
      class="card"
      [user]="user()"
      [post]="drafts.of(networkDatabase())"
      [networkDatabase]="networkDatabase()"
      [postParent]="postParent()"
      (postChange)="$event && drafts.keep(networkDatabase(), $event)"
      (onAfterSendPost)="opened.list.insert($event)"
    />
    <long-list inPage failedText="posts_get_error" [label]="'feed' | translate" [rows]="opened.list" [firstRows]="3">
      <post-content *listRow="let post of opened.list" class="card" [post]="post" [network]="owner()" [user]="user()" />
      <item-empty-message whenEmpty icon="dynamic_feed" [message]="owner() ? 'no_network_posts' : 'no_agency_posts'" />
    </long-list>
    @defer (when opened.photosSlideShow().length) {
      @if (opened.photosSlideShow().length) {
        <slide-show [multimedias]="opened.photosSlideShow()" (close)="opened.photosSlideShow.set([])" />
      }
    }
  `,
  styles: `
    :host {
      --row-cursor: auto;
      display: block;
    }
    long-list.in-page {
      background: none;
    }
    long-list ::ng-deep .content > .row[role] {
      padding: 12px 0 0;
      background: none;
      box-shadow: none;
    }
    post-content {
      flex: 1;
      min-inline-size: 0;
    }
    @media (max-width: 719px) {
      .card {
        border-inline: 0;
        border-radius: 0;
      }
      long-list ::ng-deep .content > .row[role] {
        padding-block-start: 8px;
      }
    }
  `,
  providers: [OpenedFeed],
})
export class FeedComponent {
  /** The key of the network or the agency. */
  readonly database = input('');
  /**
   * May be null or missing while the host has no network yet; `owner` covers that case.
   */
  readonly network = input<Partial<Pick<Network, 'database' | 'user_owner_id'>> | null>();
  /** The first page, if the host has already read it. */
  readonly posts = input<NetworkPost[]>();
  /**
   * Used only together with `posts`, as the place where the next page starts.
   */
  readonly postsCursor = input('');
  readonly postParent = input.required<PostOwnerType>();
  readonly user = input<UserProfile>();
  readonly tabActive = output<RealEstateTab>();

  readonly #injector = inject(Injector);
  /**
   * Provided by this component, so each feed on screen has its own list and slide show, shared
   * with the posts inside it.
   */
  protected readonly opened = inject(OpenedFeed);
  /**
   * Comes from an injector above this component, so drafts aren't bound to its life.
   */
  protected readonly drafts = inject(PostDrafts);
  protected readonly compose = viewChild.required(PostComposeComponent);

  readonly #isNetwork = computed(() => this.postParent() === PostOwnerType.NetworkGroup);
  /**
   * An agency's feed has no network key, even if `database` is set.
   */
  protected readonly networkDatabase = computed(() => (this.#isNetwork() ? this.database() : ''));
  /**
   * An empty object stands for a network that isn't there yet. It is truthy, so the template still
   * picks the message for networks; undefined means the agency's feed.
   */
  protected readonly owner = computed(() => (this.#isNetwork() ? (this.network() ?? {}) : undefined));

  constructor() {
    effect(() => {
      // All three are read here, outside `untracked`, so a change in any of them opens the feed
      // again.
      const [database, posts, cursor] = [this.networkDatabase(), this.posts(), this.postsCursor()];
      // Signals read inside `open` must not become dependencies, or changes in the list could run
      // this effect again. An empty `posts` array still counts as a first page; only a missing one
      // is passed on as undefined.
      untracked(() => this.opened.open(database, posts && { posts, cursor }));
    });
  }

  /** Scrolls to the box for a new post and focuses it. */
  newPost(): void {
    // The host gets the chance to switch to the feed's tab first. The focus waits for the next
    // render, when the box can be on screen. The injector is passed because this method runs
    // outside an injection context.
    this.tabActive.emit(RealEstateTab.Feed);
    afterNextRender(() => this.compose().focus(), { injector: this.#injector });
  }

  /** Reads the feed again, and keeps the old posts on screen until then. */
  refresh(): void {
    this.opened.list.restart();
  }
}
