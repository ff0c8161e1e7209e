import { Component, computed, inject, model, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { CitiesService } from '#core/agency/cities.service';
import { NeighborhoodSelectComponent } from '#properties/inputs/filter/neighborhood-select.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import type { DealSearchProfile } from '../deal-search-profile';

/** The neighborhoods and cities of a search profile. */
@Component({
  selector: 'deal-profile-nearby',
  imports: [
    ChosenChipsComponent,
    FormSectionComponent,
    InputAutocompleteComponent,
    NeighborhoodSelectComponent,
    TranslatePipe,
  ],
  template: `
    <form-section heading="profile_places">
      <div class="fields">
        <neighborhood-select [neighborhoods]="neighborhoods()" (neighborhoodsChange)="setNeighborhoods($event)" />
        <div>
          <input-autocomplete
            name="city"
            activeScroll
            several
            [label]="'city' | translate"
            [dataSource]="getCities"
            [(value)]="city"
            (valueSelected)="addNearbyCity($event.value)"
          />
          <chosen-chips [names]="profile().cities" (removed)="removeNearbyCity($event)" />
        </div>
      </div>
    </form-section>
  `,
  styleUrl: '../inputs/field-rows.css',
})
export class DealProfileNearbyComponent {
  readonly profile = model.required<DealSearchProfile>();
  readonly place = viewChild.required(NeighborhoodSelectComponent);

  readonly #cities = inject(CitiesService);
  protected readonly city = signal<string | null>('');
  protected readonly neighborhoods = computed(() =>
    this.profile().neighborhoods.map((place) => {
      const [, name = place, city = ''] = /^(.*), (.*)$/.exec(place) ?? [];
      return { name, city };
    }),
  );

  protected readonly getCities = (text: string): Observable<AutocompleteOption[]> =>
    this.#cities
      .getCities(text)
      .pipe(map(({ cities }) => cities.map(({ name, fullname }) => ({ value: name, display_value: fullname }))));

  protected setNeighborhoods(chosen: readonly { name: string; city: string }[]): void {
    const neighborhoods = chosen.map(({ name, city }) => (city ? `${name}, ${city}` : name));
    this.profile.update((profile) => ({ ...profile, neighborhoods }));
  }

  protected addNearbyCity(name: string): void {
    this.profile.update((profile) => ({ ...profile, cities: [...new Set([...profile.cities, name])] }));
  }

  protected removeNearbyCity(index: number): void {
    this.profile.update((profile) => ({ ...profile, cities: profile.cities.toSpliced(index, 1) }));
  }
}
