/*
 * Edits the two lists of places in a search profile, with one autocomplete field for each entry. A
 * single template loop serves both lists, driven by a table that names the list, its label and its
 * search. Adding, removing and changing all go through one setter, which puts a new profile into
 * the two-way model, so the host receives each change at once. Saving is left to the host.
 */
import { afterNextRender, Component, ElementRef, inject, Injector, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { CitiesService } from '#core/agency/cities.service';
import { NeighborhoodService } from '#settings/neighborhood.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DealSearchProfile } from '../deal-search-profile';

/**
 * These names serve both as keys of the profile and as element ids in the template, where `add`
 * looks for its new field.
 */
type List = 'neighborhoods' | 'cities';

/** The neighborhoods and cities of a search profile, each in a field of its own. */
@Component({
  selector: 'deal-profile-nearby',
  imports: [FormSectionComponent, InputAutocompleteComponent, TranslatePipe],
  template: `
    <form-section heading="profile_places">
      <div class="fields">
        @for (kind of kinds; track kind.list) {
          @let label = kind.name | translate;
          <div class="places" [id]="kind.list">
            @for (place of profile()[kind.list]; track $index) {
              <div class="entry">
                <input-autocomplete
                  activeScroll
                  arrowDropdown
                  [name]="kind.name"
                  [label]="label"
                  [dataSource]="kind.find"
                  [value]="place"
                  (valueChange)="change(kind.list, $index, $event)"
                />
                <button
                  type="button"
                  class="icon-button"
                  [attr.aria-label]="('remove' | translate) + ' ' + (place || label)"
                  (click)="remove(kind.list, $index)"
                >
                  <i class="icon" aria-hidden="true">close</i>
                </button>
              </div>
            }
            <button type="button" class="text-link" (click)="add(kind.list)">
              {{ 'add' | translate }} {{ label.toLowerCase() }}
            </button>
          </div>
        }
      </div>
    </form-section>
  `,
  styleUrl: '../inputs/field-rows.css',
  styles: `
    .places {
      display: grid;
      justify-items: start;
      gap: 8px;
    }
    .entry {
      inline-size: 100%;
    }
  `,
})
export class DealProfileNearbyComponent {
  readonly profile = model.required<DealSearchProfile>();

  readonly #neighborhoods = inject(NeighborhoodService);
  readonly #cities = inject(CitiesService);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Many cities have a "Centro", so neighborhoods are stored with their city. */
  readonly #getNeighborhoods = (text: string): Observable<AutocompleteOption[]> =>
    this.#neighborhoods.getNeighborhoodsFromSearch(text).pipe(
      map(({ neighborhoods }) =>
        neighborhoods.map(({ name, city }) => {
          // The combined text is value and label at once, for example "Centro, Santos". The
          // profile card splits it at the comma and space, so this format must stay the same in
          // both places.
          const place = `${name}, ${city.name}`;
          return { value: place, display_value: place };
        }),
      ),
    );
  /**
   * The suggestion shows the full name, but only the short name is stored.
   */
  readonly #getCities = (text: string): Observable<AutocompleteOption[]> =>
    this.#cities
      .getCities(text)
      .pipe(map(({ cities }) => cities.map(({ name, fullname }) => ({ value: name, display_value: fullname }))));

  /**
   * Has to stand below the two searches, because class fields are initialized in order and would
   * be undefined here otherwise. As the table is built once, the fields keep getting the same
   * search functions.
   */
  protected readonly kinds = [
    { list: 'neighborhoods', name: 'neighborhood', find: this.#getNeighborhoods },
    { list: 'cities', name: 'city', find: this.#getCities },
  ] as const;

  protected add(list: List): void {
    // An empty text makes the template render an empty field at the end of the list.
    this.#set(list, [...this.profile()[list], '']);
    // Runs after rendering, when the last input of this list is the new one. Searching within the
    // host keeps other parts of the page out.
    const focus = (): void => [...this.#host.querySelectorAll<HTMLElement>(`#${list} input`)].at(-1)?.focus();
    // The new field isn't in the DOM yet when the click is handled. The injector must be passed
    // because a click handler runs outside an injection context.
    afterNextRender(focus, { injector: this.#injector });
  }

  protected remove(list: List, index: number): void {
    // `toSpliced` copies the list, so the array held by the old profile stays unchanged. Entries
    // go by index, since two of them may have the same text.
    this.#set(list, this.profile()[list].toSpliced(index, 1));
  }

  protected change(list: List, index: number, place: string | null): void {
    // A cleared field may report null, which is stored as an empty text; its row stays until it is
    // removed. `with` also copies, and throws if the index is outside the list.
    this.#set(list, this.profile()[list].with(index, place ?? ''));
  }

  /**
   * A new object is needed for the signal to notice the change, as it compares by identity. The
   * other fields of the profile are carried over.
   */
  #set(list: List, places: string[]): void {
    this.profile.update((profile) => ({ ...profile, [list]: places }));
  }
}
