/*
 * Lists the shared properties of one network page by page, below a count, a filter button and a
 * strip that names the active narrowing. The network's database, the search and the setting for
 * the user's own area together form the question that the pages are loaded for. Clearing a strip
 * changes the search or the setting, and through them the question. The same two decide whether
 * new properties are counted in the heading and marked in the rows.
 */
import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { PropertyItemComponent } from '#properties/inputs/property-item.component';
import type { Property } from '#properties/property';
import type { PropertySearch } from '#properties/property-search';
import { propertyKey } from '#properties/search/found-properties';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { NetworkActions } from '../inputs/network-actions.service';
import { SharedProperties } from '../inputs/shared-properties.service';
import type { Network } from '../network';

/** The properties that partners share in a network, the latest first. */
@Component({
  selector: 'network-properties',
  imports: [
    DecimalPipe,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PluralizePipe,
    PropertyItemComponent,
    ResultStripComponent,
    TranslatePipe,
  ],
  template: `
    <header>
      <h2>
        @let count = list.count();
        @if (count !== undefined) {
          {{ count | number: '' : locale() }} {{ 'property' | pluralize: count | translate }}
          @if (news(); as news) {
            <span>· {{ news }} {{ (news > 1 ? 'property_new' : 'new') | translate }}</span>
          }
        }
      </h2>
      <button type="button" class="button" (click)="onFilterClick.emit($event)">
        <i class="icon" aria-hidden="true">filter_list</i>{{ 'filter' | translate }}
      </button>
    </header>
    @if (search()) {
      <result-strip (cleared)="search.set(undefined)">{{ 'network_properties_filtered' | translate }}</result-strip>
    } @else if (onlyMyArea()) {
      <result-strip (cleared)="shared.setOnlyMyArea(network().database, false)">
        {{ 'properties_only_my_area' | translate }}.
      </result-strip>
    }
    <long-list
      inPage
      readsOnTap
      failedText="network_properties_error"
      [label]="'properties' | translate"
      [rows]="list"
      [firstRows]="8"
      (opened)="propertySelected($event)"
    >
      <property-item
        *listRow="let property of list"
        inRow
        notAllowMultiple
        showRealtor
        [property]="property"
        [isNew]="newOnes().has(property)"
      />
      <item-empty-message
        whenEmpty
        icon="home_work"
        [message]="search() || onlyMyArea() ? 'no_real_estate' : 'network_no_properties'"
      />
    </long-list>
  `,
  styles: `
    :host {
      display: block;
      background: var(--card);
    }
    header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding: 8px 16px;
    }
    h2 {
      margin: 0;
      font-size: 1em;
    }
    long-list ::ng-deep .view-more {
      text-transform: uppercase;
    }
    h2 span {
      color: var(--good);
    }
  `,
})
export class NetworkPropertiesComponent {
  readonly network = input.required<Network>();
  /**
   * Undefined means no filter. Clearing the strip writes that back to the host through the two-way
   * binding.
   */
  readonly search = model<PropertySearch>();
  readonly onFilterClick = output<Event>();

  readonly #actions = inject(NetworkActions);
  protected readonly shared = inject(SharedProperties);
  protected readonly locale = inject(TextsService).locale;

  /**
   * A computed string notifies its readers only if the key itself changes, so a new network object
   * with the same database doesn't change the question.
   */
  readonly #database = computed(() => this.network().database);
  /**
   * This still narrows the list during a search, although the template then shows only the strip
   * of the search. Once the search is cleared, the strip for this setting appears.
   */
  protected readonly onlyMyArea = computed(() => this.shared.onlyMyArea(this.#database()));
  protected readonly list = pagedList({
    question: () => ({ database: this.#database(), search: this.search(), onlyMyArea: this.onlyMyArea() }),
    // Splits the question: the database says where to read, and the rest, `search` and
    // `onlyMyArea`, goes along as one object.
    load: (cursor, { database, ...narrowing }) => this.shared.page(database, narrowing, cursor),
    key: (property: Property) => propertyKey(property),
  });
  /** New properties come first only in the unfiltered list. */
  protected readonly news = computed(() => (this.search() || this.onlyMyArea() ? 0 : this.network().new_properties));
  /**
   * Relies on the order of the list: with 2 new properties and 8 loaded rows, the first 2 rows are
   * in the set. A narrowed list gives `slice(0, 0)` and so an empty set. The set holds the row
   * objects themselves, because the template looks them up by identity.
   */
  protected readonly newOnes = computed(() => new Set(this.list.rows().slice(0, this.news())));

  propertySelected(property: Property): void {
    this.#actions.openProperty(property);
  }
}
