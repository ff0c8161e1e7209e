/*
 * Shows the given properties as cards, or an empty message if there are none. A tap hands the
 * property to `ShownProperty`, and a truthy answer takes its card away. The cards are drawn from
 * local state, so the opener's array is never changed.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PropertyItemComponent } from '../inputs/property-item.component';
import type { Property } from '../property';
import { ShownProperty } from './shown-property.service';

/** A modal list of given properties, which opens them. Deleted ones are removed from the list. */
@Component({
  selector: 'property-list-modal',
  imports: [ItemEmptyMessageComponent, PageHeaderComponent, PropertyItemComponent, TranslatePipe],
  template: `
    <page-header [title]="'properties' | translate" />
    <div class="cards">
      @for (property of shown(); track property) {
        <property-item notAllowMultiple [property]="property" (propertySelected)="propertyDetails($event)" />
      } @empty {
        <item-empty-message icon="home_work" message="no_real_estate" />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(360px, 100%), 1fr));
      padding-block: 8px;
      overflow: auto;
    }
  `,
})
export class PropertyListModalComponent {
  readonly properties = input.required<readonly Property[]>();

  readonly #details = inject(ShownProperty);
  /**
   * Writable, unlike a computed signal, so cards can be removed here. A new input value replaces
   * the whole list, including earlier removals.
   */
  protected readonly shown = linkedSignal(() => this.properties());

  protected async propertyDetails(property: Property): Promise<void> {
    // Filters by code into a new array. If the first of the codes 1, 2 and 3 is removed, 2 and 3
    // remain; a falsy answer leaves the list as it is.
    if (await this.#details.show(property))
      this.shown.update((all) => all.filter(({ code }) => code !== property.code));
  }
}
