/*
 * Keeps the property search being edited in one signal, which the small protected methods below
 * replace piece by piece. It is filled in ngOnInit from the host's values or the stored choice,
 * and anew by initSearch; both go through #begin, which applies the host's search type and smart
 * list. The search leaves through prepareSearchQuery, either from applyFilter once its checks pass
 * or, in real-time mode, from an effect after a pause. The lists of types and units are read by
 * resources that follow the database, the finality and the language.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { Dates } from '#core/dates/dates.service';
import { type Day, toDate } from '#core/dates/day';
import { PropertyTypeService } from '#settings/property-type.service';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import { PickManyComponent } from '#widgets/lists/pick-many.component';
import { propertyFilter } from '../../property-choices';
import { PropertySearchType } from '../../property-enums';
import {
  newPropertySearch,
  prepareSearchQuery,
  type PropertySearch,
  type PropertySearchFields,
} from '../../property-search';
import { PropertiesService } from '../../properties.service';
import { FeaturesFilterComponent } from './features-filter.component';
import { type FilterOption, filterOptions, interests, smartLists } from './filter-options';
import { restoredSearch, withFinality, withinSmartList, withStay } from './filter-rules';
import { NeighborhoodSelectComponent } from './neighborhood-select.component';
import { PropertyAccommodationsComponent } from './property-accommodations.component';
import { PropertyAreaComponent } from './property-area.component';
import { PropertyLinkFilterComponent } from './property-link-filter.component';
import { PropertyOwnerFilterComponent } from './property-owner-filter.component';
import { PropertyValueComponent } from './property-value.component';

/** Debounce: one search for several changes in a row. */
const PAUSE = 500;

/**
 * Counts the instances, so that two filters on one page get different panel ids: property-filter1,
 * then property-filter2.
 */
let nextId = 1;

/** The filter of a property search. It edits a copy and emits it, ready to be sent, when the user applies it. */
@Component({
  selector: 'property-filter',
  imports: [
    ChosenChipsComponent,
    FeaturesFilterComponent,
    FilterPanelComponent,
    DayFieldComponent,
    NeighborhoodSelectComponent,
    OptionChipsComponent,
    PickManyComponent,
    PropertyAccommodationsComponent,
    PropertyAreaComponent,
    PropertyLinkFilterComponent,
    PropertyOwnerFilterComponent,
    PropertyValueComponent,
    SelectFieldComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  templateUrl: './property-filter.component.html',
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    .pair {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 8px;
    }
  `,
})
export class PropertyFilterComponent implements OnInit {
  /** The first values. Without an interest, the last search of the properties page is used. */
  readonly filterParams = input<PropertySearch>();
  /** Emits after each change, without an "apply" button. */
  readonly filterRealTime = input(false, { transform: booleanAttribute });
  /**
   * Read when a search begins, at the start and at each reset. A later change of this input leaves
   * the edited search as it is.
   */
  readonly selectedSmartListFilter = input<string>();
  /** Any value other than "all" can't be changed by the user. */
  readonly propertySearchType = input<PropertySearchType>(PropertySearchType.All);
  /** Hides the filters by status, owner and linked user, which partners' properties don't have. */
  readonly ofPartners = input(false, { transform: booleanAttribute });
  /** The network whose properties are searched; empty for the agency's own. */
  readonly database = input('');
  /** Whether the host's search is running. */
  readonly loading = input(false);
  readonly onAfterFilter = output<PropertySearch>();
  /**
   * Emits after an applied search. The real-time path doesn't emit it.
   */
  readonly onCloseFilter = output();

  readonly #dates = inject(Dates);
  readonly #properties = inject(PropertiesService);
  readonly #typeService = inject(PropertyTypeService);
  /**
   * Throws if it is read before the view exists, so initSearch and applyFilter need a rendered
   * filter.
   */
  private readonly place = viewChild.required(NeighborhoodSelectComponent);

  protected readonly panelId = `property-filter${nextId++}`;
  /**
   * Must keep the order of the imported interests, since chooseInterest maps a name back by its
   * position.
   */
  protected readonly interests = interests.map((interest) => `filter_to_${interest}`);
  protected readonly options = filterOptions;
  protected readonly smartLists = computed(() =>
    this.propertySearchType() === PropertySearchType.All
      ? smartLists
      : smartLists.filter(({ reference }) => reference !== 'all_buildings'),
  );

  /**
   * Each change has to set a new object: a signal compares by identity, so a mutated search would
   * reach neither the computed values nor the effect.
   */
  protected readonly search = signal(newPropertySearch());
  /** The searches for people are drawn anew each time, without names that were typed but not chosen. */
  protected readonly timesCleared = signal(0);
  /**
   * A computed of its own, so that the resource and the list that depend on it react to a new
   * finality and not to each edit of the search.
   */
  readonly #finality = computed(() => this.search().fields?.finality);
  readonly #types = rxResource({ stream: () => this.#typeService.getPropertyTypes() });
  /** The types of the properties themselves. Partners may have others than the agency. */
  readonly #presentTypes = rxResource({
    params: this.database,
    // A failed request counts as no types, the same as an answer without property_type.
    stream: ({ params }) =>
      this.#properties.getPropertiesFromSearchSuggestion('', false, params).pipe(
        map(({ property_type = [] }) => property_type),
        catchError(() => of([])),
      ),
  });
  /**
   * Undefined params keep the resource idle, so units are read for rural searches alone. The
   * language is part of the params, which reads the units again when it changes.
   */
  readonly #measures = rxResource({
    params: () => (this.#finality() === 'rural' ? this.#dates.style().language : undefined),
    stream: ({ params }) => this.#properties.getPropertyMeasures(params),
  });

  /**
   * The field may hold one status or several; the first one counts, and none becomes an empty
   * text.
   */
  protected readonly status = computed(() => [this.search().fields?.status].flat()[0] ?? '');
  protected readonly chosenTypes = computed(() => [this.search().fields?.property_type ?? []].flat());
  /** Empty while the types are being read and after a failure. */
  protected readonly propertyTypes = computed(() => {
    // The value of a failed resource throws when it is read, hence the check with hasValue.
    const all = this.#types.hasValue() ? this.#types.value() : [];
    const present = this.#presentTypes.hasValue() ? this.#presentTypes.value() : [];
    // Without a chosen finality each type is compared with its own, so all of them fit.
    const fitting = all.filter(({ finality }) => finality === (this.#finality() ?? finality)).map(({ type }) => type);
    // Present types narrow the list only for another network and only once there are some. While
    // they load or after a failure, all fitting types stay.
    const own = this.database() && present.length ? fitting.filter((type) => present.includes(type)) : fitting;
    // The finality of a type that the agency doesn't have is unknown.
    const others = present.filter((type) => !all.some((known) => known.type === type));
    // If the agency knows "house" and "shop", both fitting, and a network has "house" and "barn",
    // own is "house", others is "barn" and both are listed. Without the agency's types every
    // present type would count as unknown, so others wait for them. The set drops a type that
    // occurs twice.
    return [...new Set([...own, ...(all.length ? others : [])])];
  });
  /**
   * The initials go into `name`, since that is what the area filter stores as measure_type on a
   * choice.
   */
  protected readonly measurePopoverItems = computed(() =>
    (this.#measures.hasValue() ? this.#measures.value() : []).map(({ initials, name }) => ({
      name: initials,
      description: name,
    })),
  );

  constructor() {
    // Reading the search here makes each change run the effect again, and the cleanup cancels the
    // timer before that. Changes at 0 and 300 ms thus emit once, at about 800 ms. The first run
    // emits the initial search too, and destroying the filter cancels a waiting one.
    effect((onCleanup) => {
      if (!this.filterRealTime()) return;
      const search = this.search();
      const timer = setTimeout(() => this.onAfterFilter.emit(prepareSearchQuery(search)), PAUSE);
      onCleanup(() => clearTimeout(timer));
    });
  }

  ngOnInit(): void {
    const given = this.filterParams();
    const search = restoredSearch(given?.interest ? given : readChoice(propertyFilter));
    // An owner given along with an interest is laid over the restored search and wins over the one
    // in it.
    this.#begin(given?.interest && given.owner ? { ...search, owner: given.owner } : search);
  }

  /** Resets all fields. */
  initSearch(): void {
    this.place().clear();
    this.timesCleared.update((times) => times + 1);
    // Nothing is emitted here: the host gets the empty search from the effect in real-time mode,
    // otherwise with the next apply.
    this.#begin(newPropertySearch());
  }

  protected applyFilter(): void {
    // Both checks come before any output, so a refused search neither reaches the host nor closes
    // the filter.
    if (!this.place().check()) return;
    if (hasUnresolvedText(this.panelId)) return showFirstMistake(this.panelId);
    this.onAfterFilter.emit(prepareSearchQuery(this.search()));
    this.onCloseFilter.emit();
  }

  /**
   * Merges the top level only: a given `fields` replaces the old one whole. Use changeFields to
   * keep the other fields.
   */
  protected change(changes: PropertySearch): void {
    this.search.update((search) => ({ ...search, ...changes }));
  }

  protected changeFields(changes: PropertySearchFields): void {
    this.change({ fields: { ...this.search().fields, ...changes } });
  }

  /**
   * A name that isn't in the list has the index -1, which gives undefined and so clears the
   * interest.
   */
  protected chooseInterest(name: unknown): void {
    this.change({ interest: interests[this.interests.indexOf(name as string)] });
  }

  protected chooseFinality(name: string): void {
    this.search.update((search) => withFinality(search, name === 'filter_all' ? undefined : name));
  }

  protected chooseSmartList(key: string | undefined): void {
    this.search.update((search) => withinSmartList(search, key));
  }

  /**
   * A cleared day is passed on as undefined.
   */
  protected setDate(end: 'initial_date' | 'final_date', day: Day | null): void {
    this.search.update((search) => withStay(search, end, day ? toDate(day).toISOString() : undefined));
  }

  /**
   * Null when no option has this reference.
   */
  protected nameOf<T>(options: readonly FilterOption<T>[], reference: T | undefined): string | null {
    return options.find((option) => option.reference === reference)?.name ?? null;
  }

  /**
   * The host's type is set first, so that withinSmartList already receives it. With All, the
   * search keeps the type it came with.
   */
  #begin(search: PropertySearch): void {
    const type = this.propertySearchType();
    const typed = type === PropertySearchType.All ? search : { ...search, search_type: type };
    this.search.set(withinSmartList(typed, this.selectedSmartListFilter()));
  }
}
