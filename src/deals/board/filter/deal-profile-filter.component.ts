/*
 * Shows the fields of a search profile and writes each choice back to the `profileFilter` model,
 * which the parent shares. Some child components bind the whole profile in both directions, while
 * the others report a single value that goes through `changeFields`, `setDates` or directly
 * through `change`. All three methods end in `change`, which replaces the profile with a new
 * object and never alters the old one. The property types on offer follow from the chosen finality
 * and a list read from the server.
 */
import { Component, computed, inject, model, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { filterOptions, interests } from '#properties/inputs/filter/filter-options';
import { NeighborhoodSelectComponent } from '#properties/inputs/filter/neighborhood-select.component';
import { PropertyAccommodationsComponent } from '#properties/inputs/filter/property-accommodations.component';
import { PropertyAreaComponent } from '#properties/inputs/filter/property-area.component';
import { PropertyValueComponent } from '#properties/inputs/filter/property-value.component';
import { PropertyTypeService } from '#settings/property-type.service';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { RegionSuggestions } from '#widgets/fields/suggestions/region-suggestions.service';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { FilterChoiceComponent } from '#widgets/list-pane/filter-choice.component';
import { PickManyComponent } from '#widgets/lists/pick-many.component';
import type { DealProfileFilter } from '../../deal-profile-filter';
import { typeName } from '../board-criteria';

/** Filters deals by what their contacts are looking for. */
@Component({
  selector: 'filter-profile',
  imports: [
    FilterChoiceComponent,
    InputAutocompleteComponent,
    DayFieldComponent,
    NeighborhoodSelectComponent,
    PickManyComponent,
    PropertyAccommodationsComponent,
    PropertyAreaComponent,
    PropertyValueComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  providers: [RegionSuggestions],
  template: `
    @let profile = profileFilter();
    <filter-choice
      [label]="'interest_in' | translate"
      [options]="interests"
      [value]="profile.interest ?? ''"
      (chosen)="change({ interest: $event })"
    />
    @if (profile.interest === 'vacation_rental') {
      @let dates = profile.vacation_rental_dates;
      <div class="pair">
        <day-field
          label="arrival"
          [value]="dates.initial_date ?? null"
          (valueChange)="setDates({ initial_date: $event })"
        />
        <day-field
          label="exit"
          [minDate]="dates.initial_date ?? undefined"
          [value]="dates.final_date ?? null"
          (valueChange)="setDates({ final_date: $event })"
        />
      </div>
    }
    <property-value filterType="deal" [availability]="profile.interest" [(search)]="profileFilter" />
    <div class="pair">
      <select-field
        [label]="'finality' | translate"
        [items]="options.finality"
        [value]="profile.fields.finality || 'filter_all'"
        (chosen)="changeFields({ finality: $event.name === 'filter_all' ? '' : $event.name, type: [] })"
      />
      <select-field
        [label]="'stage' | translate"
        [items]="options.stage"
        [value]="profile.fields.stage || 'none'"
        (chosen)="changeFields({ stage: $event.reference ?? '' })"
      />
    </div>
    <pick-many
      [label]="'property_type' | translate"
      [options]="propertyTypes()"
      [chosen]="profile.fields.type"
      (chosenChange)="changeFields({ type: $event.slice() })"
    />
    <property-accommodations [rooms]="['bedroom', 'suite', 'garage']" [(search)]="profileFilter" />
    <!-- The server accepts one neighborhood only, so the next choice replaces it. -->
    <neighborhood-select
      [neighborhoods]="neighborhoods()"
      (neighborhoodsChange)="changeFields({ neighborhood: $event.length ? [$event.at(-1)!.name] : [] })"
    />
    <input-autocomplete
      [label]="'city' | translate"
      [dataSource]="regions.getCities"
      [minChars]="3"
      [maxNumList]="5"
      [value]="profile.fields.city?.[0] ?? ''"
      (valueChange)="changeFields({ city: $event ? [$event] : [] })"
    />
    <property-area areaType="useful_area" filterType="deal" propertyStatus="available" [(search)]="profileFilter" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 16px;
    }
    .pair {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 8px;
    }
  `,
})
export class DealProfileFilterComponent {
  readonly profileFilter = model.required<DealProfileFilter>();
  /**
   * Public because the filter panel calls `check` and `clear` on it. A required view child throws
   * if it is read before the view exists.
   */
  readonly place = viewChild.required(NeighborhoodSelectComponent);

  /**
   * Provided by this component, so each instance of the filter has its own.
   */
  protected readonly regions = inject(RegionSuggestions);
  readonly #typeService = inject(PropertyTypeService);
  /**
   * The stream reads no signals, so the types are requested once per component and not again when
   * the profile changes.
   */
  readonly #types = rxResource({ stream: () => this.#typeService.getPropertyTypes() });

  /**
   * The value '' means no particular interest. It comes first and is named like 'all'.
   */
  protected readonly interests = ['', ...interests].map((value) => ({ value, name: typeName(value || 'all') }));
  protected readonly options = filterOptions;
  /**
   * Without a finality all types are offered. With one, only its own are, which is why the
   * template empties `type` in the same call that sets the finality: a chosen type might no longer
   * be on the list.
   */
  protected readonly propertyTypes = computed(() => {
    const wanted = this.profileFilter().fields.finality;
    // `value()` throws if the request failed, so `hasValue()` is asked first. While loading or
    // after a failure, the list is empty.
    const all = this.#types.hasValue() ? this.#types.value() : [];
    // The same type can come with several finalities. Entries of type A, A and B give A and B,
    // because the set keeps the first of each.
    return [...new Set(all.filter(({ finality }) => !wanted || finality === wanted).map(({ type }) => type))];
  });
  /**
   * The profile stores names only, so the city is left empty for the select. On the way back the
   * template keeps the last entry: with A chosen, picking B reports A and B, and the profile then
   * holds just B.
   */
  protected readonly neighborhoods = computed(() =>
    (this.profileFilter().fields.neighborhood ?? []).map((name) => ({ name, city: '' })),
  );

  /**
   * Merges at the top level only. A nested object in `changes` replaces the old one as a whole, so
   * `fields` and the dates have their own methods.
   */
  protected change(changes: Partial<DealProfileFilter>): void {
    this.profileFilter.update((profile) => ({ ...profile, ...changes }));
  }

  /**
   * Copies the other fields along. Passing only `{ stage }` as `fields` to `change` would drop the
   * city, the types and the rest. Changes that belong together, such as finality and type, go in
   * one call.
   */
  protected changeFields(changes: Partial<DealProfileFilter['fields']>): void {
    this.change({ fields: { ...this.profileFilter().fields, ...changes } });
  }

  /**
   * Keeps the other date: setting the exit leaves the arrival as it was. A cleared day arrives as
   * null and is stored like that.
   */
  protected setDates(changes: DealProfileFilter['vacation_rental_dates']): void {
    this.change({ vacation_rental_dates: { ...this.profileFilter().vacation_rental_dates, ...changes } });
  }
}
