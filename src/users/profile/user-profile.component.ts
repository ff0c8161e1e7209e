/*
 * Loads a profile, the viewer's rights over it, its properties and its networks, and holds the
 * state of the profile page. The profile is either given as an input or read by nickname. Its uid
 * then drives the rest: rights and networks are read for it, properties follow once the rights
 * allow them, and the tab and scroll position start over. After an edit the saved profile replaces
 * the shown one locally and is emitted to the parent.
 */
import { Component, computed, effect, inject, input, linkedSignal, output, untracked, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, map, of, take, tap } from 'rxjs';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { UsersService } from '#core/user/users.service';
import { NetworkService } from '#networks/network.service';
import type { Property } from '#properties/property';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { pagedList } from '#widgets/lists/paged-list';
import { MenuButtonComponent } from '#widgets/page-header/menu-button.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { UserProfileTab } from '../user-enums';
import { UserProfileDetailsComponent } from './user-profile-details.component';
import { UserProfileInfoComponent } from './user-profile-info.component';
import { UserPropertiesComponent } from './user-properties.component';

/**
 * A copy with one more style class, so the shared LARGE_FORM stays unchanged for other modals.
 */
const PROFILE_FORM = { ...LARGE_FORM, style: `${LARGE_FORM.style} modal-desktop-header-primary-color` };

/** A user's profile, as a page or beside the list of users. The embedding page projects its back button. */
@Component({
  selector: 'user-profile',
  imports: [
    DetailsBarComponent,
    RecordButtonsComponent,
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    MenuButtonComponent,
    PageBackButtonComponent,
    RegisteredBlockComponent,
    TabBarComponent,
    UserProfileDetailsComponent,
    UserProfileInfoComponent,
    UserPropertiesComponent,
  ],
  templateUrl: './user-profile.component.html',
  styles: ':host { display: block; min-block-size: 0 }',
})
export class UserProfileComponent {
  /** Parameter of the page. Without it the page shows the signed-in user. */
  readonly nickname = input<string>();
  readonly userNickname = input<string>();
  /** A profile to show without reading it from the server. */
  readonly userProfile = input<UserProfile>();
  readonly headerClass = input('user-profile-header-default');
  readonly edited = output<UserProfile>();

  readonly #directory = inject(CurrentUserService);
  readonly #users = inject(UsersService);
  readonly #networks = inject(NetworkService);
  readonly #notices = inject(NoticeService);
  protected readonly navigation = inject(Navigation);
  protected readonly screen = inject(Screen);
  protected readonly frame = viewChild.required(DetailsFrameComponent);

  /**
   * The nickname from an embedding component wins over the page parameter. With neither, the
   * resource below falls back to the signed-in user.
   */
  readonly #asked = computed(() => this.userNickname() ?? this.nickname() ?? '');
  readonly #read = rxResource({
    // Undefined keeps the resource idle, so a given profile causes no request.
    params: () => (this.userProfile() ? undefined : { nickname: this.#asked() }),
    // Takes one value and ends, so later values of the directory stream don't replace the profile.
    // The branch without a nickname relies on a signed-in user being present.
    stream: ({ params: { nickname } }) =>
      nickname ? this.#directory.getByNickname(nickname).pipe(take(1)) : of(this.#directory.user()!.profile),
  });
  /** Keep showing the profile while it is read again under a changed nickname. */
  protected readonly profile = linkedSignal<UserProfile | undefined, UserProfile | undefined>({
    // The hasValue test comes first because reading the value of a failed resource throws.
    source: () => this.userProfile() ?? (this.#read.hasValue() ? this.#read.value() : undefined),
    // While nothing is found, the earlier profile stays if it has the nickname now asked for.
    // After a rename from ana to ana2 the saved profile already says ana2, so it remains during
    // the new read. When another user is asked for, the old profile disappears at once.
    computation: (found, before) =>
      found ?? (before?.value?.nickname === untracked(this.#asked) ? before?.value : undefined),
  });
  protected readonly uid = computed(() => this.profile()?.uid);

  /**
   * Keyed by uid, so saving the same user's profile doesn't ask again. Without a uid the stream
   * doesn't run, which is why the profile can be taken as present.
   */
  readonly #rights = rxResource({
    params: this.uid,
    stream: () => this.#directory.hasPermissionOverUser(this.profile()!),
  });
  /** Users who may edit the profile also see its tabs. */
  protected readonly hasPermissionOverUser = computed(() => this.#rights.value() === true);

  protected readonly properties = pagedList<Property, string | undefined>({
    // The uid is passed on once the right is confirmed. While the answer is pending or negative
    // the question is undefined.
    question: () => (this.hasPermissionOverUser() ? this.uid() : undefined),
    // Renames the properties of a page to rows and keeps its other fields. The tap reports an
    // error but lets it go on to the list.
    load: (cursor, uid) =>
      this.#users.getUserProperties(uid, cursor).pipe(
        map(({ properties, ...page }) => ({ ...page, rows: properties as Property[] })),
        tap({ error: () => this.#notices.error('error_get_properties') }),
      ),
  });
  /**
   * Unlike the properties, a failed read ends here as an empty list after the notice, so the
   * resource doesn't enter its error state.
   */
  protected readonly networks = rxResource({
    params: this.uid,
    stream: ({ params: uid }) =>
      this.#networks.getNetworks('', '', uid).pipe(
        map((lists) => lists.networks_active.networks),
        catchError(() => {
          this.#notices.error('network_error_get');
          return of([]);
        }),
      ),
    defaultValue: [],
  });

  /** Indexed by `UserProfileTab`. */
  protected readonly tabNames = ['details', 'properties', 'activities'];
  /**
   * Just a count of exactly 0 removes the properties tab; an undefined count would keep it. The
   * name serves as the value because positions shift when a tab is dropped.
   */
  protected readonly tabs = computed(() =>
    this.tabNames
      .filter((name) => name !== 'properties' || this.properties.count() !== 0)
      .map((name) => ({ value: name, name })),
  );
  protected readonly profileTabs = UserProfileTab;
  /**
   * Returns to the details when the uid changes. An edit that keeps the uid leaves the open tab
   * alone.
   */
  protected readonly tabActive = linkedSignal<unknown, number>({
    source: this.uid,
    computation: () => UserProfileTab.Details,
  });

  constructor() {
    // An unreadable profile leaves nothing to show, so the user is told and sent home. The
    // navigation is untracked, as signals read inside it would otherwise rerun this effect.
    effect(() => {
      if (!this.#read.error()) return;
      this.#notices.error('user_not_found');
      untracked(() => void this.navigation.setRoot('home'));
    });
    effect(() => {
      // Read for its dependency alone: another uid scrolls the frame back to the start.
      this.uid();
      this.frame().scrollToStart();
    });
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const items = [{ icon: 'edit', name: 'edit', enabled: true }];
    // The menu has a single entry, so a truthy result is enough to know that edit was chosen.
    if (await this.navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-toolbar' }))
      await this.edit();
  }

  /**
   * Needs a loaded profile. A modal that closes without a saved profile changes nothing.
   */
  protected async edit(): Promise<void> {
    const { nickname = '', uid } = this.profile()!;
    const saved = await this.navigation.openModal('UserProfileEditComponent', { nickname, uid }, PROFILE_FORM);
    if (!saved) return;
    // Must come before the parameter changes below. The new nickname starts another read, and the
    // linked profile survives it just because its own nickname already matches.
    this.profile.set(saved);
    this.edited.emit(saved);
    // A profile shown through another input has no page parameter to update.
    if (this.nickname()) this.screen.setParams({ nickname: saved.nickname });
  }
}
