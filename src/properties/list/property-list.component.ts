/*
 * Shows a property list with its search and starts its reading. The rows object holds the
 * question, the results and the selection; title, search text and empty message are derived from
 * it. What the user does goes back to that object, or to the parent as an event when a property or
 * another view is to open. The list reads again whenever the shared change service reports
 * something.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, type OnInit, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { AddButtonComponent, type AddChoice } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { OfflineStripComponent } from '#widgets/list-pane/offline-strip.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Property, PropertyKeys } from '../property';
import { PropertyContainerView } from '../property-enums';
import { FoundCountComponent } from '../search/found-count.component';
import { PropertyResultsComponent } from '../search/property-results.component';
import { PropertyBulkActionsComponent } from './property-bulk-actions.component';
import { PropertyChanges } from './property-changes.service';
import { smartListOf } from './property-question';
import { listRights } from './property-rights';
import type { PropertyRows } from './property-rows';
import { PropertySearchBarComponent } from './property-search-bar.component';
import { showsBuildings, titleOf } from './smart-lists';

/**
 * `add` compares the name with "building" only; any other name opens the form without a preset
 * type.
 */
const ADDED: readonly AddChoice[] = [
  { name: 'property', icon: 'home' },
  { name: 'building', icon: 'apartment' },
];

/** The list of properties with its search, and buttons for smart lists, filter and map. */
@Component({
  selector: 'property-list',
  imports: [
    AddButtonComponent,
    FoundCountComponent,
    ListHeadComponent,
    NgTemplateOutlet,
    OfflineStripComponent,
    PropertyBulkActionsComponent,
    PropertyResultsComponent,
    PropertySearchBarComponent,
    ResultStripComponent,
    TranslatePipe,
  ],
  templateUrl: './property-list.component.html',
  styles: `
    :host {
      display: contents;
    }
    .search {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    property-search {
      flex: 1;
      min-inline-size: 0;
    }
    q {
      display: block;
      font-weight: 550;
    }
  `,
})
export class PropertyListComponent implements OnInit {
  readonly rows = input.required<PropertyRows>();
  /** The property shown beside the list. */
  readonly property = input<PropertyKeys>();
  /** Whether properties in one of the smart lists await a review. */
  readonly pending = input(false);
  readonly onAfterPropertyOpen = output<Property>();
  readonly onChangeContainerView = output<PropertyContainerView>();

  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #changes = inject(PropertyChanges);

  protected readonly views = PropertyContainerView;
  readonly #may = listRights();
  /**
   * Without the right to add, there are no choices at all.
   */
  protected readonly addOptions = computed(() => (this.#may().add ? ADDED : []));
  protected readonly toggleSearch = signal(false);
  /**
   * Can be edited freely while the question stays the same. A new question resets it: to "moema"
   * for a search with that value, to empty text for a smart list.
   */
  protected readonly searchText = linkedSignal({
    source: () => this.rows().question(),
    computation: ({ search }) => search?.search_value ?? '',
  });
  protected readonly title = computed(() =>
    this.rows().fromDevice() ? 'properties' : titleOf(this.rows().smartList()),
  );
  /**
   * Goes by `smartListOf`, which looks into a search first. A search with the smart list
   * "inactives" therefore counts as well as that list itself.
   */
  protected readonly inactives = computed(() => smartListOf(this.rows().question()) === 'inactives');
  protected readonly showsBuildings = computed(() => showsBuildings(this.rows().smartList()));
  protected readonly emptyMessage = computed(() => {
    // `all_brokers` is text, so even "false" counts as a limit here and leads to
    // "properties_not_found".
    const { search, all_brokers } = this.rows().question();
    if (this.rows().smartList() !== 'all') return 'buildings_not_found';
    // Without a connection the list is incomplete, so don't say that the agency has no properties.
    return search || all_brokers || this.rows().fromDevice() ? 'properties_not_found' : 'no_properties';
  });

  /**
   * `takeUntilDestroyed` without an argument needs the injection context of the constructor. The
   * rows are read only inside the callback, because a required input has no value yet at this
   * point.
   */
  constructor() {
    this.#changes.changes.pipe(takeUntilDestroyed()).subscribe(() => this.rows().refresh());
  }

  /**
   * The first moment at which the required input can be read; in the constructor this would throw.
   */
  ngOnInit(): void {
    this.rows().begin();
  }

  /**
   * Undefined means that no selection is going on, an empty set that one has begun without any row
   * yet. An empty set is truthy, so the next call ends the selection.
   */
  protected toggleSelection(): void {
    this.rows().widen();
    this.rows().selected.update((selected) => (selected ? undefined : new Set()));
  }

  /** Clears the search text. Without other filters this ends the search. */
  protected dropText(): void {
    // The question decides what remains after clearing. Text that was typed but not searched is
    // just emptied. A search with `interest` keeps its other filters, a search of type "buildings"
    // returns to the list of buildings, and anything else is reset.
    const { search } = this.rows().question();
    this.searchText.set('');
    if (!search?.search_value) return;
    if (search.interest) this.rows().filterProperties({ ...search, search_field: '', search_value: '' });
    else if (search.search_type === 'buildings') this.rows().chooseSmartList('buildings');
    else this.rows().resetFilter();
  }

  protected async add(kind: string): Promise<void> {
    const params = kind === 'building' ? { propertyType: 'building' as const } : {};
    // Gives nothing if the form is closed without a new property, and then neither the lists nor
    // the parent are told.
    const property = await this.#navigation.openModal('property/new', params, LARGE_FORM);
    if (!property) return;
    this.#changes.tell();
    this.onAfterPropertyOpen.emit(property);
  }

  /** Opens the context menu. On touch screens, a long press selects the row instead. */
  protected async onRightClick(event: MouseEvent, { code, database }: Property): Promise<void> {
    // Comes before the check, so the browser's own menu is suppressed on touch screens and other
    // platforms too.
    event.preventDefault();
    if (this.#platform.type !== PlatformType.Browser || (event as PointerEvent).pointerType === 'touch') return;
    // Both parts are encoded so that a slash in them can't split the route: code "A/1" becomes
    // "A%2F1".
    const link = `${location.origin}${location.pathname}#/properties/${encodeURIComponent(code)}/${encodeURIComponent(database)}`;
    const items = [{ name: 'open_link_new_tab', value: link, enabled: true }];
    // A box without size at the pointer, since the menu belongs to the clicked spot and not to an
    // element.
    const box = { left: event.clientX, top: event.clientY, width: 0, height: 0 };
    // The menu has a single item, so any result means that the link was chosen. With "noopener"
    // the new tab gets no reference to this window.
    if (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { box }))
      window.open(link, '_blank', 'noopener');
  }
}
