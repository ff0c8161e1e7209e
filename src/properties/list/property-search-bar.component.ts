/*
 * Turns typed text into suggested places and into a submitted search. Text from the inner bar goes
 * into both `searchText` and `typed`, but only `typed` feeds the request. Its reply passes through
 * `#found` into the options of `searchFields`. Submitting clears `typed`, which ends the
 * suggestions, and emits a search whose type depends on the host's smart list.
 */
import { Component, computed, inject, input, linkedSignal, model, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { switchMap, timer } from 'rxjs';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import type { PropertySuggestions } from '../property-answers';
import { PropertySearchType } from '../property-enums';
import type { PropertySearch } from '../property-search';
import { PropertiesService } from '../properties.service';
import { showsBuildings } from './smart-lists';

/** Debounce: one request per word. */
const PAUSE = 200;
/**
 * Each name is the field of an option and also the key of its suggestions in
 * `PropertySuggestions`, so an entry must exist there. The order here is the order of the options.
 */
const SUGGESTED = ['neighborhood', 'address', 'building', 'city'] as const;

/** Searches properties by text, and suggests matching places. */
@Component({
  selector: 'property-search',
  imports: [FieldSearchBarComponent],
  template: `
    <field-search-bar
      hint="property_search_hint"
      [permanent]="permanent()"
      [searchFields]="searchFields()"
      [loading]="suggestions.isLoading()"
      [searchText]="searchText()"
      (searchTextChange)="searchText.set($event); typed.set($event)"
      (searched)="findProperties($event)"
      (cleared)="cleared.emit()"
      (hideSearch)="hideSearch.emit()"
    />
  `,
})
export class PropertySearchBarComponent {
  readonly selectedSmartListFilter = input('all');
  readonly permanent = input(false);
  readonly searchText = model('');
  readonly searchProperties = output<PropertySearch>();
  readonly cleared = output();
  readonly hideSearch = output();

  readonly #properties = inject(PropertiesService);
  readonly #online = inject(ConnectionStatusService).online;
  readonly #onlyBuildings = computed(() => showsBuildings(this.selectedSmartListFilter()));
  /** The text that the user has typed. Texts set by the host get no suggestions. */
  protected readonly typed = signal('');
  protected readonly suggestions = rxResource({
    // An undefined parameter keeps the resource idle, so nothing is requested offline or for blank
    // text.
    params: () => (this.#online() && this.typed().trim()) || undefined,
    // A change of text unsubscribes the previous stream, so a key pressed within the pause drops
    // the waiting timer before its request is sent. The buildings flag is read only when the timer
    // fires, so a change of smart list alone sends no new request.
    stream: ({ params }) =>
      timer(PAUSE).pipe(
        switchMap(() => this.#properties.getPropertiesFromSearchSuggestion(params, this.#onlyBuildings())),
      ),
  });

  /** The latest suggestions stay until the next ones arrive. */
  readonly #found = linkedSignal<PropertySuggestions | undefined, PropertySuggestions | undefined>({
    // A resource has no value while it loads new parameters, when it is idle or after a failure.
    // `hasValue()` is asked first because reading the value of a failed resource can throw.
    source: () => (this.suggestions.hasValue() ? this.suggestions.value() : undefined),
    // `before` holds this signal's own last value. Going from "cen" to "cent" makes `found`
    // undefined for a moment, and the options for "cen" stay. Once `typed` is empty, nothing is
    // carried over.
    computation: (found, before) => found ?? (this.typed() ? before?.value : undefined),
  });

  /** The options below the search: the suggested places, and the typed text in the other fields. */
  protected readonly searchFields = computed((): SearchField[] => {
    const found = this.#found();
    return [
      { value: null },
      { value: 'code', display_value: 'code' },
      ...SUGGESTED.map((value) => ({ value, display_value: value, references: found?.[value] ?? [] })),
      { value: 'owner', display_value: 'property-owner' },
    ];
  });

  protected findProperties({ field, text }: FieldSearch): void {
    // Blank text emits nothing and leaves `typed` as it is.
    if (!text.trim()) return;
    // This makes the resource's parameter undefined, which cancels a waiting or running request
    // and empties `#found`. `searchText` isn't touched.
    this.typed.set('');
    // A missing field is sent as ''. The value is trimmed, so " 12 " is searched as "12".
    this.searchProperties.emit({
      search_field: field ?? '',
      search_value: text.trim(),
      search_type: this.#onlyBuildings() ? PropertySearchType.OnlyBuildings : PropertySearchType.All,
    });
  }
}
