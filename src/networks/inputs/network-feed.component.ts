import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserProfile } from '#core/user/user-profile';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FeedComponent } from '../feed/feed.component';
import type { Network } from '../network';
import { PostOwnerType } from '../network-post';
import { NetworkService } from '../network.service';
import { PostsService } from '../posts.service';
import { Reading } from './reading';

/** Reads the first page of a feed, and offers the posts that arrive while it is shown. */
@Component({
  selector: 'network-feed',
  imports: [FeedComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @if (first.value(); as page) {
      @if (hasNews()) {
        <button type="button" class="button main" (click)="showNews($event)">
          <i class="icon" aria-hidden="true">arrow_upward</i>{{ 'network_new_posts_show' | translate }}
        </button>
      }
      @defer (on immediate) {
        <feed
          [database]="database()"
          [network]="network()"
          [posts]="page.posts"
          [postsCursor]="page.cursor"
          [postParent]="postParent()"
          [user]="user()"
        />
      } @placeholder {
        <reading-note />
      } @error {
        <p role="alert">{{ 'page_load_error' | translate }}</p>
      }
    } @else {
      <reading-note [failure]="first.failure() ? 'network_posts_error' : ''" (again)="first.again()" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .button {
      position: sticky;
      inset-block-start: var(--news-top, 0);
      z-index: 3;
      display: flex;
      margin: 0 auto 12px;
      border-radius: 22px;
      box-shadow: var(--shadow);
    }
  `,
})
export class NetworkFeedComponent {
  readonly database = input.required<string>();
  /** Without one it is the agency's own feed. */
  readonly network = input<Network>();
  readonly user = input.required<UserProfile>();

  readonly #posts = inject(PostsService);
  readonly #unseen = toSignal(inject(NetworkService).unseenPosts());

  protected readonly postParent = computed(() =>
    this.network() ? PostOwnerType.NetworkGroup : PostOwnerType.RealEstate,
  );
  protected readonly first = new Reading(
    (database: string) => (this.network() ? this.#posts.getNetworkPosts(database) : this.#posts.getRealEstatePosts('')),
    this.database,
  );
  protected readonly hasNews = computed(() => !!this.#unseen()?.[String(this.network()?.db_id)]);

  protected async showNews(event: Event): Promise<void> {
    const host = (event.currentTarget as Element).parentElement!;
    await this.first.again();
    host.scrollIntoView({ block: 'start' });
  }
}
