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

/** The posts of the agency or of a network, below the box for a new one. It pages with whatever scrolls around it. */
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
  /** The network's data set, or the agency's. */
  readonly database = input('');
  readonly network = input<Partial<Pick<Network, 'database' | 'user_owner_id'>> | null>();
  /** The first page, where the host has read it. Without it the feed reads by itself. */
  readonly posts = input<NetworkPost[]>();
  readonly postsCursor = input('');
  readonly postParent = input.required<PostOwnerType>();
  readonly user = input<UserProfile>();
  readonly tabActive = output<RealEstateTab>();

  readonly #injector = inject(Injector);
  protected readonly opened = inject(OpenedFeed);
  protected readonly drafts = inject(PostDrafts);
  protected readonly compose = viewChild.required(PostComposeComponent);

  readonly #isNetwork = computed(() => this.postParent() === PostOwnerType.NetworkGroup);
  protected readonly networkDatabase = computed(() => (this.#isNetwork() ? this.database() : ''));
  protected readonly owner = computed(() => (this.#isNetwork() ? (this.network() ?? {}) : undefined));

  constructor() {
    effect(() => {
      const [database, posts, cursor] = [this.networkDatabase(), this.posts(), this.postsCursor()];
      untracked(() => this.opened.open(database, posts && { posts, cursor }));
    });
  }

  /** Brings the box into view, with the caret in it. */
  newPost(): void {
    this.tabActive.emit(RealEstateTab.Feed);
    afterNextRender(() => this.compose().focus(), { injector: this.#injector });
  }

  /** Reads the feed again; what is shown stays meanwhile. */
  refresh(): void {
    this.opened.list.restart();
  }
}
