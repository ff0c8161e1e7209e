/*
 * Loads an agency by its database and works out what the viewer may see and do with it. The
 * database input drives everything: it triggers the request for the agency, decides whether the
 * agency is the user's own, and resets the chosen tab. Posts are requested only for the own
 * agency, and together with the screen type and the user's choice they settle the active tab. The
 * component runs either as a screen of its own or embedded in another one, which changes how it
 * closes and how it reacts to a failed request.
 */
import { Component, computed, effect, inject, input, linkedSignal, output, untracked, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { RealEstateService } from '#core/agency/real-estate.service';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { pictureAt } from '#core/files/picture-size';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { FeedComponent } from '../feed/feed.component';
import { PostOwnerType } from '../network-post';
import { PostsService } from '../posts.service';
import { RealEstateDetailsComponent } from './real-estate-details.component';
import { RealEstateTab } from './real-estate-tab';

/**
 * An agency's page: the user's own within the networks page, a partner's in a dialog. Only the user's own agency has a
 * feed and can be edited.
 */
@Component({
  selector: 'page-real-estate',
  imports: [
    DetailsFrameComponent,
    FeedComponent,
    ProfileImageComponent,
    ReadingNoteComponent,
    RealEstateDetailsComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './real-estate.page.html',
  styleUrls: ['../inputs/pane-header.css', './real-estate.page.css'],
})
export class RealEstatePage {
  /** Empty for the user's own agency. */
  readonly database = input('');
  /**
   * Emitted only when embedded, since a host has to remove the component itself; otherwise the
   * screen is closed.
   */
  readonly onCloseAbout = output<boolean>();

  readonly #agencies = inject(RealEstateService);
  readonly #posts = inject(PostsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #screen = inject(Screen);
  /**
   * Embedded means that the surrounding screen has another name than the one this page is
   * registered under. It is read once, at creation, so renaming the entry in the list of screens
   * has to be matched here.
   */
  readonly #isEmbedded = this.#screen.name !== 'RealEstatePage';
  readonly #me = inject(CurrentUserService).user;
  protected readonly feed = viewChild<FeedComponent>('feed');
  protected readonly realEstateTabs = RealEstateTab;
  protected readonly postParent = PostOwnerType.RealEstate;
  protected readonly pictureAt = pictureAt;

  protected readonly profile = computed(() => this.#me()?.profile);
  /**
   * True for an empty database as well as for the name of the user's current one, so the own
   * agency is recognised whichever way it is opened. Without a profile it is false, even for an
   * empty database.
   */
  protected readonly isOwn = computed(() => {
    const profile = this.profile();
    return !!profile && ['', getCurrentDatabase(profile)].includes(this.database());
  });
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  /**
   * Admin rights count only for the user's own agency, so an admin who views a partner gets false.
   */
  protected readonly isAdmin = computed(() => this.isOwn() && this.#isAdmin());
  protected readonly hasTabs = computed(() => screenType() !== ScreenType.desktop);
  /**
   * On desktop this is false even for the own agency, because there are no tabs to hold the feed.
   */
  protected readonly hasFeed = computed(() => this.hasTabs() && this.isOwn());

  /**
   * Requests again whenever database changes. An empty string is still a valid parameter, unlike
   * undefined, so the own agency is requested too.
   */
  protected readonly record = rxResource({ params: this.database, stream: ({ params }) => this.#agencies.get(params) });
  /**
   * Reading the value of a resource in its error state throws, so hasValue is asked first and a
   * failure becomes undefined here.
   */
  protected readonly realEstate = computed(() => (this.record.hasValue() ? this.record.value() : undefined));
  /**
   * Undefined parameters keep a resource idle, so no posts are requested for a partner or before
   * the profile is known. As the parameter is just true, going from an empty database to the own
   * one by name doesn't request the posts again.
   */
  protected readonly firstPage = rxResource({
    params: () => this.isOwn() || undefined,
    stream: () => this.#posts.getRealEstatePosts('').pipe(tap({ error: () => this.#notices.error('posts_get_error') })),
  });
  protected readonly posts = computed(() => (this.firstPage.hasValue() ? this.firstPage.value() : undefined));

  /**
   * The values are strings because setTabActive turns them back into numbers. For a partner the
   * feed tab remains in the list but is disabled.
   */
  protected readonly tabs = computed((): Tab[] => [
    { value: String(RealEstateTab.Details), name: 'about' },
    { value: String(RealEstateTab.Feed), name: 'feed', disabled: !this.isOwn() },
  ]);
  /**
   * Holds the user's own choice, undefined until a tab is picked. A change of database clears it,
   * so the next agency starts with its default tab.
   */
  protected readonly chosenTab = linkedSignal<string, RealEstateTab | undefined>({
    source: this.database,
    computation: () => undefined,
  });
  /** Starts with the posts, or with the details if there are none. */
  protected readonly tabActive = computed(() => {
    if (!this.hasFeed()) return RealEstateTab.Details;
    const posts = this.posts()?.posts;
    // The choice must be tested with ?? because Details is 0 and || would discard it. Without a
    // choice, posts of length 3 give Feed and length 0 gives Details; while no posts have arrived
    // the result is undefined and neither tab is active.
    return this.chosenTab() ?? (posts && (posts.length ? RealEstateTab.Feed : RealEstateTab.Details));
  });

  constructor() {
    // Leaves for the networks screen when an embedded agency can't be loaded. The navigation runs
    // untracked, so signals read inside it don't become triggers of this effect.
    effect(() => {
      if (!this.record.error() || !this.#isEmbedded) return;
      untracked(() => void this.#navigation.setRoot('networks'));
    });
  }

  /**
   * Accepts both the constants and the string values of the tabs: '1' becomes 1, which is Feed.
   */
  protected setTabActive(tab: RealEstateTab | string): void {
    this.chosenTab.set(Number(tab) as RealEstateTab);
  }

  protected closeAbout(): void {
    if (this.#isEmbedded) this.onCloseAbout.emit(true);
    else this.#screen.close();
  }

  /**
   * Waits for the popover and opens the edit form only on a truthy result. The menu has a single
   * entry, so which one was picked needn't be checked.
   */
  protected async showSubmenu(event: Event): Promise<void> {
    const items = [{ icon: 'edit', name: 'edit', enabled: true }];
    if (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-default' }))
      void this.#navigation.openModal('real-estate-edit', {}, LARGE_FORM);
  }
}
