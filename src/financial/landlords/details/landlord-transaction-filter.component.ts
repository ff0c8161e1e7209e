/*
 * Lets the user narrow a landlord's entries to a range of days and one property. Changes are
 * collected in a draft, and the caller learns of them only when the panel closes. Applying returns
 * the draft without its empty values, clearing returns an empty object, and closing returns
 * nothing, so the caller can tell a cleared filter from an abandoned one. The two days are brought
 * into line by settle, which must run before the draft is handed over.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { Day } from '#core/dates/day';
import { Screen } from '#core/navigation/screen';
import { PropertiesService } from '#properties/properties.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import type { LandlordTransactionFilter } from '../landlord-account';
import { fullAddress, ownedBy } from '../owned-property';
import { type FilterRange, withEnd } from './filter-range';

/** Filters a landlord's entries by days and property. */
@Component({
  selector: 'landlord-transaction-filter',
  imports: [FilterPanelComponent, DayFieldComponent, PickFieldComponent, TranslatePipe],
  template: `
    <filter-panel
      id="landlord-filter"
      [clearable]="true"
      (applied)="apply()"
      (cleared)="screen.close({})"
      (closed)="screen.close()"
    >
      <div class="dates">
        <i class="icon hide-on-tablet hide-on-mobile" aria-hidden="true">event</i>
        @for (end of ends; track end.field) {
          <day-field
            [label]="end.label"
            [allowBlankField]="true"
            [value]="draft()[end.field] ?? null"
            (valueChange)="setEnd(end.field, $event)"
            (emitBlur)="settle()"
          />
        }
      </div>
      <pick-field
        [label]="'property' | translate"
        [value]="address() || ((draft().property_id ? 'landlord_property_chosen' : 'filter-all') | translate)"
        [busy]="properties.isLoading()"
        (pick)="selectFilterProperty()"
      >
        @if (draft().property_id) {
          <button
            type="button"
            class="icon-button remove-icon"
            [attr.aria-label]="'remove' | translate"
            (click)="removeFilterProperty()"
          >
            <i class="icon" aria-hidden="true">close</i>
          </button>
        }
      </pick-field>
    </filter-panel>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    .dates {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 12px;
    }
    day-field {
      flex: 1 1 130px;
    }
  `,
})
export class LandlordTransactionFilterComponent {
  readonly filterParams = input<LandlordTransactionFilter>();
  readonly contactId = input.required<string>();
  readonly contactType = input.required<'person' | 'organization'>();
  readonly screen = inject<Screen<LandlordTransactionFilter>>(Screen);

  readonly #properties = inject(PropertiesService);
  readonly #picker = inject(PropertyPicker);
  protected readonly ends = [
    { field: 'start_at', label: 'initial' },
    { field: 'end_at', label: 'Final' },
  ] as const;
  /**
   * Starts from the given filter and starts over if that input changes. Updates create new
   * objects, so the caller's filter isn't altered.
   */
  protected readonly draft = linkedSignal(() => this.filterParams() ?? {});
  /** The end that the user typed last. The other one is corrected when the user leaves the field. */
  #typed?: keyof FilterRange;

  /**
   * Read again when the owner changes. The list serves to find the address of a property that was
   * already in the filter.
   */
  protected readonly properties = rxResource({
    params: () => ({ id: this.contactId(), type: this.contactType() }),
    stream: ({ params: owner }) => this.#properties.getPropertiesFromSearch({ owner }),
  });
  /**
   * The address of a property picked in this panel, which needs no lookup in the list. It may
   * remain after removal, because address depends on property_id first.
   */
  readonly #picked = signal('');
  protected readonly address = computed(() => {
    const { property_id } = this.draft();
    const known = this.properties.hasValue() ? this.properties.value().properties : [];
    // Ids are compared as strings, since the draft holds property_id as a string whatever the type
    // of db_id.
    return property_id && (this.#picked() || known.find(({ db_id }) => String(db_id) === String(property_id))?.address);
  });

  protected setEnd(end: keyof FilterRange, day: Day | null): void {
    this.#typed = end;
    this.draft.update((filter) => ({ ...filter, [end]: day }));
    // A complete day corrects the other end at once. An emptied field waits until the user leaves
    // it, because settling would clear the other end as well, even if the user only means to type
    // a new day.
    if (day) this.settle();
  }

  protected settle(): void {
    const end = this.#typed;
    // Forgotten after use, so leaving a field or applying later doesn't correct the range a second
    // time.
    this.#typed = undefined;
    // If the end is 5 May and the user sets the start to 10 May, the end becomes 10 May too. An
    // emptied end of the range clears both.
    if (end) this.draft.update((filter) => ({ ...filter, ...withEnd(filter, end, filter[end] ?? null) }));
  }

  protected async selectFilterProperty(): Promise<void> {
    const property = await this.#picker.pickOne(ownedBy(this.contactId(), this.contactType()));
    // Leaving the picker without a choice keeps the property chosen before.
    if (!property) return;
    this.#picked.set(fullAddress(property));
    this.draft.update((filter) => ({ ...filter, property_id: String(property.db_id) }));
  }

  protected removeFilterProperty(): void {
    this.draft.update((filter) => ({ ...filter, property_id: null }));
  }

  protected apply(): void {
    // The id must match that of the filter-panel in the template. While a field holds unresolved
    // text, the panel stays open and shows the mistake.
    if (hasUnresolvedText('landlord-filter')) return showFirstMistake('landlord-filter');
    // Covers an end that was emptied but not yet settled; without this, the other end would be
    // returned alone.
    this.settle();
    // A draft with both days null and property_id '7' is returned as just property_id '7'.
    this.screen.close(Object.fromEntries(Object.entries(this.draft()).filter(([, value]) => value)));
  }
}
