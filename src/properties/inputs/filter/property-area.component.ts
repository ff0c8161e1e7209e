import { Component, computed, inject, input, model } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PropertiesService } from '../../properties.service';
import { PropertyPrices } from '../property-prices.service';
import { type OpenRange, RangeFieldsComponent } from './range-fields.component';

interface Sized {
  useful_area?: OpenRange;
  lot_area?: OpenRange;
  measure_type?: string;
}

/** The range of the area, in the `fields` of a search for properties or for deals: `[(search)]`. */
@Component({
  selector: 'property-area',
  imports: [RangeFieldsComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <range-fields
      mask="propertyArea"
      [label]="(areaType() | translate) + ' (' + unit().toLowerCase() + ')'"
      [range]="search().fields?.[areaType()]"
      (changed)="change(areaType(), $event)"
    />
    @if (offered(); as range) {
      <small>{{ 'area_range_offered' | translate: range }}</small>
    }
    @if (measurePopoverItems().length) {
      <select-field
        [label]="'measure' | translate"
        [items]="measurePopoverItems()"
        [value]="unit()"
        (chosen)="change('measure_type', $event.name)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 4px;
    }
    small {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    select-field {
      margin-block-start: 12px;
    }
  `,
})
export class PropertyAreaComponent<Search extends { fields?: Sized }> {
  readonly search = model.required<Search>();
  readonly areaType = input.required<'useful_area' | 'lot_area'>();
  /** The units to choose from. Without any, the unit can't be changed. */
  readonly measurePopoverItems = input<readonly PopoverItem[]>([]);
  /** Status and types of the properties whose smallest and largest area are shown as a hint. */
  readonly propertyStatus = input('');
  readonly propertyTypes = input<string | readonly string[]>();
  /** "deal" for a search for deals, which shows no hint: the areas are customers' wishes. */
  readonly filterType = input<'deal'>();

  readonly #properties = inject(PropertiesService);
  readonly #prices = inject(PropertyPrices);
  protected readonly unit = computed(() => this.search().fields?.measure_type || 'M²');
  readonly #sizes = rxResource({
    params: () =>
      this.filterType()
        ? undefined
        : ([this.unit(), this.propertyStatus(), this.areaType(), this.propertyTypes()] as const),
    stream: ({ params }) => this.#properties.getRangeAreas(...params),
  });
  protected readonly offered = computed(() => {
    const { min = 0, max = 0 } = this.#sizes.hasValue() ? this.#sizes.value() : {};
    return max ? { min: this.#prices.number(min), max: this.#prices.number(max) } : undefined;
  });

  protected change<Field extends keyof Sized>(field: Field, value: Sized[Field]): void {
    this.search.update((search) => ({ ...search, fields: { ...search.fields, [field]: value } }));
  }
}
