/*
 * Shows a feed and puts a button above it when the number of unseen posts rises. The counts come
 * live from `NetworkService`, `hasNews` compares each with the one before, and `showNews` reloads
 * the feed on request. Posts therefore don't move under a reader. The feed's code loads
 * separately, with a note in its place until then.
 */
import { Component, computed, type ElementRef, inject, input, linkedSignal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserProfile } from '#core/user/user-profile';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FeedComponent } from '../feed/feed.component';
import type { Network } from '../network';
import { PostOwnerType } from '../network-post';
import { NetworkService } from '../network.service';

/** A feed that offers to show new posts as they arrive. */
@Component({
  selector: 'network-feed',
  imports: [FeedComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <div #top></div>
    @if (hasNews()) {
      <button type="button" class="button main" (click)="showNews()">
        <i class="icon" aria-hidden="true">arrow_upward</i>{{ 'network_new_posts_show' | translate }}
      </button>
    }
    @defer (on immediate) {
      <feed #feed [database]="database()" [network]="network()" [postParent]="postParent()" [user]="user()" />
    } @placeholder {
      <reading-note />
    } @error {
      <p role="alert">{{ 'page_load_error' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      scroll-margin-block-start: 80px;
    }
    .button {
      position: sticky;
      inset-block-start: var(--news-top, 12px);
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
  /** Undefined for the agency's own feed. */
  readonly network = input<Network>();
  readonly user = input.required<UserProfile>();

  readonly #unseen = toSignal(inject(NetworkService).unseenPosts());
  private readonly top = viewChild.required<ElementRef<HTMLElement>>('top');
  /**
   * Undefined until the deferred block has loaded, and also if loading failed.
   */
  private readonly feed = viewChild<FeedComponent>('feed');

  protected readonly postParent = computed(() =>
    this.network() ? PostOwnerType.NetworkGroup : PostOwnerType.RealEstate,
  );
  /** The first page already contains the posts that were unseen when the feed opened. Only later ones are news. */
  protected readonly hasNews = linkedSignal<{ database: string; count: number | undefined }, boolean>({
    // The count stays undefined until the first counts arrive, which differs from 0, the value for
    // a network without an entry. Otherwise the first real number would look like a rise from 0.
    source: () => {
      const unseen = this.#unseen();
      return { database: this.database(), count: unseen && (unseen[String(this.network()?.db_id)] ?? 0) };
    },
    // With counts 3, 4, 2, 0 the results are false, true, true, false: 3 is only the starting
    // point, 4 exceeds it, 2 keeps the button because it was already shown, and 0 removes it.
    // Another `database` starts again with false, so counts of two feeds are never compared.
    computation: ({ database, count }, before) =>
      !!count && before?.source.database === database && (before.value || count > (before.source.count ?? count)),
  });

  /**
   * Scrolls to the empty `div` above the button, because the button is sticky and doesn't mark
   * where the feed begins.
   */
  protected showNews(): void {
    this.feed()?.refresh();
    this.top().nativeElement.scrollIntoView();
  }
}
