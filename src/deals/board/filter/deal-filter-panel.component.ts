/*
 * Holds the criteria the user is choosing for the deal board and emits them when they are applied.
 * Changes by hand or from a saved filter go through `#put`, which replaces `#copy` and ends the
 * link to a saved filter that was just edited. `currentFilterParams` is the state to read: it is
 * `#copy`, with the edited filter's conditions laid over it while that link lasts. The search
 * profile is kept apart in `profileFilter`, and `segmentSearchType` decides which of the two
 * `filterDeals` sends.
 */
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService, WRITE } from '#core/permissions/permission-store.service';
import type { UserEntry } from '#core/user/users.service';
import { propertyName } from '#properties/inputs/property-card';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { FilterChoiceComponent } from '#widgets/list-pane/filter-choice.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import type { DealBoardFilter } from '../../deal-board';
import { DealSearchType } from '../../deal-enums';
import type { DealFilter, DealFilterFieldOption } from '../../deal-filter';
import { newDealProfileFilter } from '../../deal-profile-filter';
import type { PipelineGroup } from '../../pipelines/pipeline';
import {
  type BoardRequest,
  dealStatuses,
  dealTypeList,
  mineName,
  NO_FILTER,
  statusKey,
  statusName,
  typeName,
  withSavedFilter,
} from '../board-criteria';
import { DealProfileFilterComponent } from './deal-profile-filter.component';
import { userChoices, type UserItem } from './user-choices';

const PROPERTY_WAYS = ['all', 'presented', 'visited', 'reserved'] as const;

/** The board's filter, by criteria or by search profile. Edits a copy until the user applies it. */
@Component({
  selector: 'deal-filter-panel',
  imports: [
    ChosenChipsComponent,
    DealProfileFilterComponent,
    FilterChoiceComponent,
    FilterPanelComponent,
    RadioGroupComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './deal-filter-panel.component.html',
  styleUrl: './deal-filter-panel.component.css',
})
export class DealFilterPanelComponent {
  readonly open = input.required<boolean>();
  readonly filterParams = input.required<DealBoardFilter>();
  readonly users = input.required<readonly UserEntry[]>();
  readonly pipelineGroupSelected = input.required<PipelineGroup>();
  readonly loggedUserId = input.required<string>();
  readonly admin = input(false);
  /** Unset until they have been read. */
  readonly dealFilters = input<DealFilter[]>();
  readonly dealFiltersFields = input.required<DealFilterFieldOption[]>();
  /** Names of the properties chosen here, by key: filters only have the keys. */
  readonly propertyNames = model.required<Readonly<Record<string, string>>>();
  readonly dealsFilter = output<BoardRequest>();
  readonly closeFilter = output();
  /** Emits after a saved filter was changed. */
  readonly filterField = output<true>();

  /**
   * Undefined while the profile fields aren't rendered, so callers must allow for that.
   */
  private readonly profileFields = viewChild(DealProfileFilterComponent);
  private readonly property = viewChild<ElementRef<HTMLElement>>('property');
  readonly #injector = inject(Injector);
  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  readonly #texts = inject(TranslateUtils);
  readonly #picker = inject(PropertyPicker);

  protected readonly segments = [
    { value: DealSearchType.Filter, name: 'filters' },
    { value: DealSearchType.Profile, name: 'deal_filter_by_profile' },
  ];
  protected readonly dealTypes = dealTypeList.map((value) => ({ value, name: typeName(value) }));
  /**
   * Translation keys are built from the values: 'visited' becomes 'deals_property_visited'. A new
   * entry in `PROPERTY_WAYS` needs a text with such a key.
   */
  protected readonly propertyList = PROPERTY_WAYS.map((value) => ({ value, name: `deals_property_${value}` }));
  readonly #cards = computed(() => this.pipelineGroupSelected().pipeline_type === 'cards');
  protected readonly ofProperties = computed(() => this.pipelineGroupSelected().pipeline_type === 'default');
  /**
   * The value stays the same for each kind of pipeline. Only the name depends on whether it is a
   * 'cards' pipeline.
   */
  protected readonly statuses = computed(() =>
    dealStatuses.map((value) => ({ value, name: statusName(statusKey(value, this.#cards())) })),
  );
  protected readonly userPopoverItems = computed(() => userChoices(this.users()));
  /**
   * The null entry stands for a user picked from the list. Its name is translated here because the
   * colon is added to the finished text, not to the key.
   */
  protected readonly userWays = computed(() => [
    { value: this.loggedUserId(), name: mineName(this.#cards()) },
    { value: 'all', name: 'all_users' },
    { value: 'without_user', name: 'without_user' },
    { value: null, name: `${this.#texts.getTranslation('define_user')}:` },
  ]);
  /** Whether the board has been read, which says whose deals the user may see. */
  protected readonly knowsLevel = computed(() =>
    this.#permissions.hasOneDefined({ permission_at: 'deal', permissions_needed: ['read', ...WRITE] }),
  );

  protected readonly segmentSearchType = signal<DealSearchType | null>(DealSearchType.Filter);
  /** Reset to the board's current filter each time the panel opens. */
  readonly #copy = linkedSignal(() => (this.open() ? this.filterParams() : NO_FILTER));
  /**
   * Not tied to `open`: `hideFilter` leaves it as it is, and `clear` replaces it.
   */
  protected readonly profileFilter = signal(newDealProfileFilter());
  /** The saved filter that was just edited. Its new conditions are applied once they have been read. */
  readonly #edited = signal<number | undefined>(undefined);
  /**
   * Reads `dealFilters`, so a newly read list brings in the edited filter's new conditions without
   * another call. They are laid over `#copy` but not stored there until the next `change`, which
   * starts from this merged value.
   */
  protected readonly currentFilterParams = computed(() => {
    const edited = this.dealFilters()?.find(({ db_id }) => db_id === this.#edited());
    return edited ? withSavedFilter(this.#copy(), edited, this.loggedUserId()) : this.#copy();
  });
  protected readonly selectedPropertyAddress = computed(
    () => this.propertyNames()[this.currentFilterParams().property_id ?? ''] ?? '',
  );
  /**
   * A `user_id` that matches no entry gives null, which selects the "define user" entry. If the
   * logged-in user is '7', then '7' gives '7', 'all' gives 'all' and '12' gives null.
   */
  protected readonly userWay = computed(
    () => this.userWays().find(({ value }) => value === this.currentFilterParams().user_id)?.value ?? null,
  );
  /**
   * A computed signal of its own, so that `selectedUserName` resets only when the user changes. If
   * it read `currentFilterParams` directly, changing the deal type would produce a new object and
   * wipe a name that was picked.
   */
  readonly #userId = computed(() => this.currentFilterParams().user_id);
  /** The user's own name shows only after it was picked from the list. "Mine" stands for it when the panel opens. */
  protected readonly selectedUserName = linkedSignal(() => {
    const userId = this.open() ? this.#userId() : undefined;
    if (userId === this.loggedUserId()) return null;
    return this.userPopoverItems().find(({ reference }) => reference === userId)?.name ?? null;
  });

  /**
   * Merges the changes into the merged criteria and not into `#copy`, so the conditions of a
   * filter that was just edited aren't lost. `filter_id` stays unless the changes contain it.
   */
  protected change(changes: DealBoardFilter): void {
    this.#put({ ...this.currentFilterParams(), ...changes });
  }

  /** Changing a criterion by hand ends the use of a saved filter. */
  protected updateFilterParams(changes: DealBoardFilter): void {
    this.change({ ...changes, filter_id: '' });
  }

  protected chooseUsers(user_id: string | null): void {
    // Null only says that a user is still to be picked. If none is, `filterDeals` sends 'all'.
    if (user_id === null) this.change({ user_id });
    else this.updateFilterParams({ user_id });
    this.selectedUserName.set(null);
  }

  protected pickUser({ reference, name }: UserItem): void {
    this.change({ user_id: reference });
    // Must come after `change`: the new user id makes the linked signal compute again, and for the
    // user's own id that gives null. Set last, the picked name stays.
    this.selectedUserName.set(name ?? null);
  }

  protected setFilterValues(saved: DealFilter): void {
    this.#put(withSavedFilter(this.currentFilterParams(), saved, this.loggedUserId()));
  }

  /**
   * Opens the editor with the criteria on display, so that a new filter can start from them.
   * Without a `filterId`, the key is left out of the parameters and the editor creates a filter.
   */
  protected async filterFieldModal(filterId?: number | null): Promise<void> {
    const { user_id, deal_type = 'all', deal_status = 'all' } = this.currentFilterParams();
    // The editor gets users by the name of their choice where there is one. A missing or null
    // `user_id` becomes 'all_users', the user's own id becomes the "mine" name, and another id
    // such as '12' is passed on unchanged.
    const named: Record<string, string> = { [this.loggedUserId()]: mineName(this.#cards()), all: 'all_users' };
    const params = {
      dealFilters: this.dealFilters() ?? [],
      dealFiltersFields: this.dealFiltersFields(),
      pipelineGroupSelected: this.pipelineGroupSelected(),
      userPopoverItems: this.userPopoverItems(),
      dealStatusList: dealStatuses.map((status) => statusKey(status, this.#cards())),
      dealTypeList,
      admin: this.admin(),
      ...(filterId && { filterId }),
      currentFilterParams: {
        deal_type,
        deal_status: statusKey(deal_status, this.#cards()),
        user_id: named[user_id ?? 'all'] ?? user_id!,
      },
    };
    const result = await this.#navigation.openModal('DealFilterFieldComponent', params, MEDIUM);
    if (!result) return;
    // A number is the key of the changed filter, and remembering it makes `currentFilterParams`
    // use its new conditions. True stands for a created or deleted filter, which has nothing to
    // apply.
    if (result !== true) this.#edited.set(result);
    this.filterField.emit(true);
  }

  protected async searchProperty(): Promise<void> {
    const property = await this.#picker.pickOne({ showFilter: true, propertySearchType: 'all' });
    // The picker was left without a choice, so the criteria stay as they are.
    if (!property) return;
    this.change({ property_id: property.db_id, property_in: 'all' });
    this.propertyNames.update((names) => ({ ...names, [property.db_id]: propertyName(property) }));
    // The scroll waits for the next render, so that the view shows the new property first. The
    // injector is passed because there is no injection context after an `await`.
    afterNextRender(() => this.property()?.nativeElement.scrollIntoView({ block: 'end' }), {
      injector: this.#injector,
    });
  }

  protected removeProperty(): void {
    // Takes the key out of the object. `change` could only overwrite it, since it merges.
    const { property_id: _, ...rest } = this.currentFilterParams();
    this.#put(rest);
  }

  protected clear(): void {
    this.#put(NO_FILTER);
    this.profileFilter.set(newDealProfileFilter());
    // The neighborhood field is cleared through its own method, and only if the profile fields are
    // rendered.
    this.profileFields()?.place().clear();
  }

  protected filterDeals(): void {
    // Only false stops here. Without rendered profile fields the result is undefined, and the
    // criteria can still be applied.
    if (this.profileFields()?.place().check() === false) return;
    if (hasUnresolvedText('deal-filter')) return showFirstMistake('deal-filter');
    // Must be read before `#edited` is unset below. Afterwards `currentFilterParams` would fall
    // back to `#copy`, without the edited filter's conditions.
    const values = this.currentFilterParams();
    const byProfile = this.segmentSearchType() === DealSearchType.Profile;
    this.#edited.set(undefined);
    this.dealsFilter.emit(
      byProfile
        ? { type: DealSearchType.Profile, values: this.profileFilter() }
        : { type: DealSearchType.Filter, values: { ...values, user_id: values.user_id ?? 'all' } },
    );
  }

  protected hideFilter(): void {
    // `#copy` needs no reset here, because it depends on `open` and starts afresh at the next
    // opening.
    this.#edited.set(undefined);
    this.closeFilter.emit();
    this.segmentSearchType.set(DealSearchType.Filter);
  }

  /**
   * Callers work out `criteria` from `currentFilterParams` before this runs, so the edited
   * filter's conditions are already included when the link to it ends.
   */
  #put(criteria: DealBoardFilter): void {
    this.#edited.set(undefined);
    this.#copy.set(criteria);
  }
}
