import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { type OpenRange, RangeFieldsComponent } from './range-fields.component';

type Priced = OpenRange & { property_value?: number | null };

const LABELS: Record<string, string> = {
  buy: 'price_range_buy',
  sale: 'price_range_buy',
  rent: 'price_range_rent',
  vacation_rental: 'price_range_vacation',
};

/** The price range, in the `value` of a search for properties or for deals: `[(search)]`. */
@Component({
  selector: 'property-value',
  imports: [InputValueCurrencyComponent, RangeFieldsComponent, TranslatePipe],
  template: `
    <range-fields mask="currency" [label]="label() | translate" [range]="search().value" (changed)="change($event)" />
    @if (filterType() === 'deal') {
      <input-value-currency
        [label]="'price_of_property' | translate"
        [value]="search().value?.property_value || null"
        (valueChange)="change({ property_value: +($event ?? 0) || null })"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
  `,
})
export class PropertyValueComponent<Search extends { value?: Priced }> {
  readonly search = model.required<Search>();
  /** The interest, which decides between the sale price, the rent and the price per night. */
  readonly availability = input<string | null>();
  /** "deal" also offers the price of a single property, to find deals with a fitting budget. */
  readonly filterType = input<'deal'>();

  protected readonly label = computed(() => LABELS[this.availability() ?? ''] ?? 'value');

  protected change(changes: Priced): void {
    this.search.update((search) => ({ ...search, value: { ...search.value, ...changes } }));
  }
}
