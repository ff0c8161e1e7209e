/*
 * Previews the properties of the given database in a small card. The request is built from the
 * database and the area filter, and its result passes through the properties signal, which decides
 * what the card shows. A list, even an empty one, is displayed, while undefined leads to the
 * reading note, with an error text if the reading failed. A click on a property or on the link
 * below goes to NetworkActions.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Reading } from '#core/requests/reading';
import { PropertyItemComponent } from '#properties/inputs/property-item.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { NetworkActions } from '../inputs/network-actions.service';
import { SharedProperties } from '../inputs/shared-properties.service';
import type { Network } from '../network';

/** The first two properties of the selected network or agency, with a link to all. */
@Component({
  selector: 'available-properties',
  imports: [ItemEmptyMessageComponent, PropertyItemComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <h2>{{ 'properties_available_in_network' | translate }}</h2>
    @if (properties(); as properties) {
      @if (onlyMyArea()) {
        <small>{{ 'properties_only_my_area' | translate }}</small>
      }
      @for (property of properties; track $index) {
        <property-item
          notAllowMultiple
          showRealtor
          [property]="property"
          [isNew]="$index < news()"
          (propertySelected)="actions.openAll($event)"
        />
      } @empty {
        <item-empty-message icon="" message="no_real_estate" />
      }
      @if (properties[0]; as property) {
        <button type="button" class="text-link more" (click)="actions.openAll(property)">
          {{ 'see_all' | translate }}
        </button>
      }
    } @else {
      <reading-note [failure]="first.failure() ? 'network_properties_error' : ''" (again)="first.again()" />
    }
  `,
  styleUrl: './side-card.css',
  styles: `
    small {
      display: block;
      margin: -8px 16px 8px;
      color: var(--ink-second);
    }
    /* The column is too narrow for a photo beside the text. */
    :host property-item {
      flex-direction: column;
      gap: 8px;
      padding-block: 6px 12px;
    }
    :host property-item ::ng-deep .frame {
      inline-size: 100%;
      aspect-ratio: 2;
    }
  `,
  host: { class: 'card' },
})
export class AvailablePropertiesComponent {
  /** Empty while no entry is selected. */
  readonly database = input.required<string>();
  /** Undefined for the agency's own properties. */
  readonly network = input<Network>();

  readonly #shared = inject(SharedProperties);
  protected readonly actions = inject(NetworkActions);
  /**
   * The filter is kept in SharedProperties for each database. While it is on, no property is
   * marked as new. Otherwise a new_properties of 1 marks the first row, and 3 marks both.
   */
  protected readonly onlyMyArea = computed(() => this.#shared.onlyMyArea(this.database()));
  /**
   * Without a database the second function returns undefined instead of a request. The card then
   * shows the empty message, as it does after a 403, where trying again wouldn't help. Other
   * failures leave the note with its retry.
   */
  protected readonly first = new Reading(
    ({ database, onlyMyArea }: { database: string; onlyMyArea: boolean }) => {
      // The agency's own list is narrowed to available properties and ordered by created_at. For a
      // network, no search is passed.
      const search = this.network() ? undefined : ({ fields: { status: 'available' }, order: 'created_at' } as const);
      // The page may hold more rows than the card has room for, so the first two are kept. A
      // shorter page passes unchanged.
      return this.#shared.page(database, { search, onlyMyArea }).pipe(map(({ rows }) => rows.slice(0, 2)));
    },
    () => (this.database() ? { database: this.database(), onlyMyArea: this.onlyMyArea() } : undefined),
  );
  /** Users without the right to see properties get none. */
  protected readonly properties = computed(() =>
    !this.database() || this.first.failure()?.status === 403 ? [] : this.first.value(),
  );
  /** New properties come first only in the unfiltered list. */
  protected readonly news = computed(() => (this.onlyMyArea() ? 0 : (this.network()?.new_properties ?? 0)));
}
