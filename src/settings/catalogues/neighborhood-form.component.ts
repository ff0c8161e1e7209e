/*
 * Builds an editable copy of a neighborhood, or of an empty one with the agency's city, and turns
 * it into an insert or an update. The input feeds original, original feeds the form, and the form
 * feeds the save attempts. These fields read one another while the class is being set up, so their
 * order matters. The list of states is used at the end, when the typed state is replaced by its
 * full name.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { form, FormField, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, type Observable, of } from 'rxjs';
import { CitiesService } from '#core/agency/cities.service';
import { StatesService } from '#core/agency/states.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { fillNeighborhood, type Neighborhood } from '../neighborhood';
import { NeighborhoodService } from '../neighborhood.service';
import { EntryForm } from '#widgets/catalogue/entry-form';

/** Edits a neighborhood. A new one starts with the agency's own city. */
@Component({
  selector: 'neighborhood-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      [title]="(neighborhood() ? 'neighborhood_edit' : 'neighborhood_new') | translate"
      [saving]="saving()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      (save)="save()"
    >
      <form-section id="neighborhood-form">
        <input-field [label]="'name' | translate" [formField]="fields.name" (keydown.enter)="save()" />
        <input-field [label]="'neighborhood_zone' | translate" [formField]="fields.zone" (keydown.enter)="save()" />
        <input-autocomplete
          [label]="'city' | translate"
          [dataSource]="findCities"
          [minChars]="2"
          [formField]="fields.city.name"
          (valueSelected)="takeCity($event)"
        />
        <div class="pair">
          <input-field [label]="'state' | translate" [formField]="fields.city.administrative_area_level_1" />
          <input-field [label]="'country' | translate" [formField]="fields.city.country" />
        </div>
      </form-section>
    </form-frame>
  `,
  styleUrl: '../inputs/field-grid.css',
})
export class NeighborhoodFormComponent extends EntryForm<Neighborhood> {
  readonly neighborhood = input<Neighborhood>();

  readonly #service = inject(NeighborhoodService);
  readonly #cities = inject(CitiesService);
  /**
   * A user without agency parameters gets an empty object, and the defaults in original then
   * apply.
   */
  readonly #home = inject(CurrentUserService).agencyParameters?.real_estate_data ?? {};
  /**
   * If the states can't be read, the list stays empty and the state is saved as it was typed.
   */
  readonly #states = toSignal(
    inject(StatesService)
      .getStates()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );

  /**
   * This is both the starting value of the form and the state before the edit that update
   * receives.
   */
  protected readonly original = computed(() => {
    // Name and state fall back to '' just when they are undefined, while the country also falls
    // back when it is an empty string.
    const { city: name = '', state = '', country } = this.#home;
    const city = { name, administrative_area_level_1: state, country: country || 'Brasil' };
    return fillNeighborhood(this.neighborhood() ?? { city });
  });
  /**
   * The linked signal is a writable copy: typing changes it and leaves original alone, but a new
   * value of original replaces what the form holds.
   */
  protected readonly fields = form(linkedSignal(this.original), ({ name, city }) => {
    for (const path of [name, city.name]) {
      required(path);
      // Spaces alone satisfy required, so the pattern asks for at least one character that isn't a
      // space.
      pattern(path, /\S/, { message: 'field_required' });
    }
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'neighborhood-form');

  protected readonly findCities = async (text: string): Promise<AutocompleteOption[]> => {
    const { cities } = await firstValueFrom(this.#cities.getCities(text));
    return cities.map(({ name, fullname }) => ({ value: name, display_value: fullname }));
  };

  protected takeCity({ display_value }: AutocompleteOption): void {
    // The state is taken from the end of the suggestion: 'Campinas - SP' gives 'SP'. A text
    // without ' - ' is taken whole.
    this.fields.city.administrative_area_level_1().value.set(display_value.split(' - ').at(-1)!);
  }

  protected readonly store = (): ((given: Neighborhood) => Observable<unknown>) => (given) => this.#store(given);

  /** The list has states by their full names, addresses by two letters. */
  #store({ city, ...typed }: Neighborhood): Observable<unknown> {
    // A typed 'sp' becomes 'SP' and matches that acronym. A full name such as 'São Paulo' matches
    // no acronym, so it is kept.
    const state = this.#states().find(({ acronym }) => acronym === city.administrative_area_level_1.toUpperCase());
    // When no state was found, the inner spread adds nothing and the city goes out unchanged.
    const neighborhood = { ...typed, city: { ...city, ...(state && { administrative_area_level_1: state.name }) } };
    return neighborhood.db_id
      ? this.#service.update(neighborhood, this.original())
      : this.#service.insert(neighborhood);
  }
}
