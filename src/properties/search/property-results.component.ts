import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, model, output, viewChild } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import type { Selection } from '#widgets/lists/list-selection';
import { ListRowDirective } from '#widgets/lists/list-templates';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { PagedList } from '#widgets/lists/paged-list';
import { PropertyItemComponent } from '../inputs/property-item.component';
import type { Property, PropertyKeys } from '../property';
import { BuildingItemComponent } from './building-item.component';
import { type FoundNetwork, type FoundProperties, isNamed, propertyKey } from './found-properties';
import { NetworkGroupComponent } from './network-group.component';

/** Found properties as cards: the agency's own, then a group for each partner network. */
@Component({
  selector: 'property-results',
  imports: [
    BuildingItemComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    NetworkGroupComponent,
    NgTemplateOutlet,
    PropertyItemComponent,
    TranslateKnownPipe,
  ],
  templateUrl: './property-results.component.html',
  styles: `
    :host {
      /* The cards show the selection themselves. */
      --row-check: none;
      --row: 124px;
      --row-shape: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg'%3E%3Crect x='16' y='8' width='140' height='108' rx='8'/%3E%3Crect x='168' y='26' width='120' height='13' rx='6'/%3E%3Crect x='168' y='52' width='170' height='10' rx='5'/%3E%3Crect x='168' y='72' width='140' height='10' rx='5'/%3E%3C/svg%3E");
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }
    .property {
      flex: 1;
      min-inline-size: 0;
    }
    p {
      margin: 0 0 4px;
      color: var(--ink-second);
      font-size: 13px;
    }
  `,
})
export class PropertyResultsComponent {
  readonly found = input.required<FoundProperties>();
  /** Shows only the properties of this network. */
  readonly only = input<FoundNetwork>();
  /** The list's name for screen readers. */
  readonly label = input.required<string>();
  /** A translation key. */
  readonly emptyMessage = input('no_real_estate');
  /** The open property, whose row is highlighted. */
  readonly open = input<PropertyKeys>();
  /** Lets the user select several of the agency's own properties for bulk actions. */
  readonly selectable = input(false, { transform: booleanAttribute });
  /** Hides the cards' hint on how to select several; by default where that isn't possible. */
  readonly notAllowMultiple = input<boolean>();
  readonly selected = model<Selection>();
  /** The keys of the properties chosen in a picker, which may be partners'. */
  readonly ticked = input<Selection>();
  readonly place = model<ListPlace>();
  readonly showIconMoney = input(false, { transform: booleanAttribute });
  /** Shows the papers of partners' properties above their cards. */
  readonly showSituation = input(false, { transform: booleanAttribute });
  /** Shows buildings with the states of their units. */
  readonly buildingCards = input(false);
  /** See `network-group`. */
  readonly preview = input(false);
  readonly withLinks = input(false, { transform: booleanAttribute });

  readonly opened = output<Property>();
  readonly narrowed = output<FoundNetwork>();
  readonly menuAsked = output<{ event: MouseEvent; property: Property }>();

  protected readonly key = propertyKey;
  protected readonly rows = viewChild.required<LongListComponent<Property>>(LongListComponent);
  protected readonly list = computed(() => (this.only() ?? this.found()).list);
  protected readonly networks = computed(() => (this.only() ? [] : this.found().networks()));

  reveal(key: string): void {
    this.rows().reveal(key);
  }

  scrollToTop(): void {
    this.rows().scrollToTop();
  }

  protected keyIn(list: PagedList<Property>): string | undefined {
    const open = this.open();
    const row = open && list.rows().find((one) => isNamed(one, open));
    return row && propertyKey(row);
  }

  protected ticksFor({ network }: Property): Selection {
    return this.ticked() ?? (network ? undefined : this.selected());
  }
}
