/*
 * Turns the selected pipeline group and the current criteria into board reads, and handles the
 * searches, filters and new deals that change them. One effect in the constructor does the
 * reading: it runs when the group, the filter, a search or a turn counter changes, so most methods
 * just set signals. A search or profile takes the place of the filter without altering it, and
 * clearing it brings the filter back. When the screen is shown again, the permission rules change,
 * the board is outdated or a deal is inserted elsewhere, groups, saved filters and deals are read
 * again.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { contactName, type ContactSummary } from '#contacts/contact';
import { ContactSearchBarComponent } from '#contacts/list/search/contact-search-bar.component';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import { MenuButtonComponent } from '#widgets/page-header/menu-button.component';
import type { Deal } from '../deal';
import type { DealBoardFilter, DealBoardSearch } from '../deal-board';
import { DealSearchType } from '../deal-enums';
import type { DealProfileFilter } from '../deal-profile-filter';
import { DealService } from '../deal.service';
import { dealCode } from '../inputs/deal-card';
import { DealCreation } from '../inputs/deal-creation.service';
import { mayChangeDeal } from '../inputs/deal-rights';
import type { CardSetting } from './board-column.component';
import { BoardColumnsComponent } from './board-columns.component';
import {
  type BoardRequest,
  dealFilterParams,
  inOtherGroup,
  narrowings,
  NO_FILTER,
  profileQuery,
} from './board-criteria';
import { BoardDeals } from './board-deals';
import { BoardFiguresComponent } from './board-figures.component';
import { BoardGroups } from './board-groups';
import { DealFilterPanelComponent } from './filter/deal-filter-panel.component';

/** A search that replaces the filter for a while: by text, contact, reserve or profile. */
type Instead =
  { search: DealBoardSearch; words: string; profile?: never } | { profile: DealProfileFilter; search?: never };

/** The board of a pipeline group, with its deals as cards in their stages. */
@Component({
  selector: 'deals-page',
  imports: [
    BoardColumnsComponent,
    BoardFiguresComponent,
    ChosenChipsComponent,
    ContactSearchBarComponent,
    DealFilterPanelComponent,
    MenuButtonComponent,
    ResultStripComponent,
    TranslatePipe,
  ],
  templateUrl: './deals.page.html',
  styleUrl: './deals.page.css',
  providers: [BoardDeals, BoardGroups],
})
export class DealsPage {
  /** "only_new_properties" shows deals with new matching properties. */
  readonly filterParams = input('');

  protected readonly board = inject(BoardDeals);
  protected readonly groups = inject(BoardGroups);
  protected readonly navigation = inject(Navigation);
  protected readonly screen = inject(Screen);
  readonly #deals = inject(DealService);
  readonly #creation = inject(DealCreation);
  readonly #usersService = inject(UsersService);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #current = inject(CurrentUserService);
  protected readonly permissions = inject(PermissionStoreService);
  protected readonly loggedUserId = this.#current.authUser?.uid ?? '';

  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * Turns null into undefined, for which the resource of saved filters stays idle instead of
   * sending a request.
   */
  readonly #groupId = computed(() => this.groups.selected()?.db_id ?? undefined);
  protected readonly cards = computed(() => this.groups.selected()?.pipeline_type === 'cards');
  protected readonly title = computed(() => this.groups.selected()?.name ?? this.#texts.getTranslation('deals'));
  /**
   * Without stages, or after a failed read, there is no place for a new deal.
   */
  protected readonly mayAdd = computed(
    () => this.board.stages().length > 0 && !this.board.failure() && this.#creation.allowed(),
  );

  /**
   * Can be set like a plain signal, but is computed anew when the id of the group changes.
   */
  protected readonly dealFilterParams = linkedSignal<number | undefined, DealBoardFilter>({
    source: this.#groupId,
    // The first group gets the initial filter: the user stored with the last filter, or else the
    // logged-in user. A later change, say from group 7 to 9, carries the present filter over
    // through inOtherGroup. The group is read untracked so that a change of its name, for example,
    // doesn't reset the filter.
    computation: (_, previous) =>
      previous?.source
        ? inOtherGroup(previous.value, untracked(this.groups.selected))
        : {
            deal_type: 'all',
            deal_status: 'all',
            user_id: readChoice(dealFilterParams)?.values?.user_id || this.loggedUserId,
            ...(untracked(this.filterParams) === 'only_new_properties' && { only_new_properties: true }),
          },
  });
  /**
   * While this is set, it replaces the filter in the request, in the chips and in the card
   * settings.
   */
  protected readonly instead = signal<Instead | undefined>(undefined);
  protected readonly noFilter = NO_FILTER;
  protected readonly showFilter = signal(false);
  protected readonly searchToggle = signal(false);
  protected readonly searchTerm = signal('');

  /**
   * Undefined until the user's profile is there; the users are not requested before that.
   */
  readonly #database = computed(() => {
    const profile = this.#current.user()?.profile;
    return profile && getCurrentDatabase(profile);
  });
  readonly #users = rxResource({
    params: this.#database,
    stream: ({ params }) => this.#usersService.getProfileByDatabase(params),
  });
  /**
   * Without a value, for example after a failed read, the list is empty and names of users in the
   * chips stay blank.
   */
  protected readonly users = computed(() => (this.#users.hasValue() ? this.#users.value() : []));
  protected readonly savedFilters = rxResource({
    params: this.#groupId,
    stream: ({ params }) => this.#deals.getDealFilters(params),
  });
  protected readonly saved = computed(() => (this.savedFilters.hasValue() ? this.savedFilters.value() : undefined));
  protected readonly propertyNames = signal<Readonly<Record<string, string>>>({});
  protected readonly narrowings = computed(() =>
    this.instead()
      ? []
      : narrowings(this.dealFilterParams(), {
          uid: this.loggedUserId,
          cards: this.cards(),
          saved: this.saved()?.filters ?? [],
          propertyNames: this.propertyNames(),
          userName: (uid) => this.users().find((user) => user.uid === uid)?.fullname ?? '',
        }),
  );
  protected readonly narrowingNames = computed(() =>
    this.narrowings().map(({ name }) => this.#texts.translateKnown(name)),
  );
  /** The text of an empty board. The initial filter by the user's own deals doesn't count as a filter. */
  protected readonly whyEmpty = computed(() => {
    const { user_id, filter_id } = this.dealFilterParams();
    const [count, onlyMine] = [this.narrowings().length, user_id === this.loggedUserId && !filter_id];
    // With just the user's own deals chosen, 1 > 1 is false, so a user who may add deals reads
    // "board_none_of_mine". A second narrowing makes it 2 > 1 and the filter is named as the
    // cause. With no narrowing, the text depends on whether the user may add a deal.
    if (count > Number(onlyMine) || !this.mayAdd()) return count ? 'board_filter_finds_nothing' : 'board_empty';
    return count ? 'board_none_of_mine' : 'board_empty_add';
  });
  protected readonly setting = computed((): CardSetting => {
    const rules = this.permissions.rules();
    return {
      pipelineType: this.groups.selected()?.pipeline_type ?? '',
      loggedUserId: this.loggedUserId,
      dealFilterParams: this.instead() ? NO_FILTER : this.dealFilterParams(),
      dealSearchParams: this.instead()?.search ?? {},
      // Holds the rules read above, so changed permissions yield a new setting and the cards judge
      // by the new rules.
      mayChange: (deal) => mayChangeDeal(rules, this.loggedUserId, deal),
    };
  });
  /** Incremented to read the shown group again. */
  readonly #turn = signal(0);
  /** Set while a form is open that the board has opened. */
  #ownForm?: { stored?: Deal };

  constructor() {
    // The effect below runs first without a group and clears the board; the deals follow as soon
    // as this read has selected one.
    this.groups.read();
    merge(this.screen.shownAgain, this.permissions.rulesChanged, this.board.outdated)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.readAgain());
    this.#deals.inserted.pipe(takeUntilDestroyed()).subscribe((deal) => {
      // A deal inserted while the page's own form is open is just remembered, because addDeal
      // places it afterwards. Any other insertion makes the board read again.
      if (this.#ownForm) this.#ownForm.stored = deal;
      else this.readAgain();
    });
    effect(() => {
      // Read for the dependency alone: a higher number runs the effect again though group and
      // criteria are the same.
      this.#turn();
      // All three are read on every run, so that each stays a dependency even while another one
      // decides the criteria.
      const [group, instead, filter] = [this.groups.selected(), this.instead(), this.dealFilterParams()];
      const criteria = instead?.profile ? profileQuery(instead.profile) : (instead?.search ?? filter);
      // Signals read inside the board must not become dependencies, or its own changes could start
      // the effect again.
      untracked(() => (group ? this.board.show(group, criteria) : this.board.clear()));
    });
  }

  protected readAgain(): void {
    const readDeals = (): void => this.#turn.update((turn) => turn + 1);
    this.savedFilters.reload();
    // If another group is due, its deals can be read only once the groups are there, so the turn
    // is passed on as a callback. Reading at once would fetch deals for the group that is about to
    // disappear.
    if (this.groups.hasNext()) return this.groups.read(readDeals);
    readDeals();
    // Otherwise deals and groups are read side by side. If the group comes back unchanged, the
    // selection notifies nobody and the deals aren't read twice.
    this.groups.read();
  }

  protected async openMenu(event: Event): Promise<void> {
    const group = await this.groups.openMenu(event);
    if (!group) return;
    this.groups.select(group);
    this.clearSearch();
    // Must come after the selection: the update then starts from the filter computed for the new
    // group and puts NO_FILTER over it. This isn't stored as a choice, so the last stored filter
    // remains.
    this.dealFilterParams.update((filter) => ({ ...filter, ...NO_FILTER }));
  }

  protected getBySearchType(request: BoardRequest): void {
    this.showFilter.set(false);
    this.clearSearch();
    // Removes the old deals at once; the effect fills the board for the new criteria.
    this.board.clear();
    if (request.type === DealSearchType.Filter) this.filterBy(request.values);
    else this.instead.set({ profile: request.values });
  }

  protected filterBy(values: DealBoardFilter): void {
    this.dealFilterParams.set(values);
    // Of the stored values, the user is used again when the page is next opened.
    writeChoice(dealFilterParams, { type: DealSearchType.Filter, values });
  }

  /** The active filter may have been changed or deleted. */
  protected savedFiltersChanged(): void {
    // Reading again also reloads the saved filters. If none is active, the deals can't have
    // changed and reloading the list is enough.
    if (this.dealFilterParams().filter_id) this.readAgain();
    else this.savedFilters.reload();
  }

  /**
   * The words describe the search to the user; just the search itself goes into the request.
   */
  protected search(search: DealBoardSearch, words: string): void {
    this.instead.set({ search, words });
  }

  protected searchContact(contact: ContactSummary): void {
    this.search({ contact_id: contact.db_id, contact_type: contact.type }, contactName(contact));
  }

  protected clearSearch(): void {
    this.searchToggle.set(false);
    this.searchTerm.set('');
    // Setting this to undefined makes the effect read with the filter again; if no search was
    // active, nothing is read.
    this.instead.set(undefined);
  }

  protected async addDeal(): Promise<void> {
    // The local name and the field share one object: the listener for inserted deals writes into
    // it through the field, and it can still be read here after the field is reset.
    const form: { stored?: Deal } = (this.#ownForm = {});
    const saved = await this.#creation.open({ pipelineGroupSelected: this.groups.selected()! });
    // Reset before any return, so that deals inserted later by other forms make the board read
    // again.
    this.#ownForm = undefined;
    // Opening a receipt saves the deal, even if the user then leaves the form.
    const deal = saved ?? form.stored;
    if (!deal) return;
    // Stage keys are strings, hence the conversion. A deal saved in another group has no column
    // here, so a notice names its group instead.
    if (!this.board.stages().some(({ key }) => key === String(deal.stage)))
      return this.#notices.show('board_created_in', { params: { name: deal.pipeline_group_name } });
    const { user_id } = this.dealFilterParams();
    // The deal appears if the filter covers its user: with no user or "all", with the same user,
    // or with "without_user" for a deal that has none. If the filter is "u1" and the deal belongs
    // to "u2", the board stays as it is and the notice names the deal's user.
    if (!user_id || user_id === 'all' || user_id === (deal.user?.db_id ?? 'without_user')) return this.board.add(deal);
    const text = this.#texts.getTranslation(this.cards() ? 'deal_card_created_to' : 'deal_created_to');
    this.#notices.show(`${text} ${deal.user?.name ?? ''}`);
  }

  protected openDealDetails({ deal, isOtherDeals }: { deal: Deal; isOtherDeals: boolean }): void {
    // A second click while the details are already being opened must not push the page twice.
    if (this.navigation.headedFor === 'deal/details') return;
    // The code built by dealCode serves as the id on desktop if the deal has the key of its group;
    // in other cases the plain key does. The key is passed along separately either way.
    void this.navigation.push('deal/details', {
      deal_id: this.onDesktop() && deal.pipeline_group_key ? dealCode(deal) : deal.db_key,
      deal_urlsafe: deal.db_key,
      pipelineGroupSelected: this.groups.selected()!,
      pipelineOtherDeals: isOtherDeals,
      hasBackButton: true,
    });
  }
}
