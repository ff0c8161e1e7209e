/*
 * Supplies the options that a contact's fields offer as suggestions. Marital statuses are fixed
 * and states are read once into a signal, whereas cities are requested for each typed text.
 */
import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { CitiesService } from '#core/agency/cities.service';
import { StatesService } from '#core/agency/states.service';
import type { AutocompleteOption } from '#widgets/fields/option-finder';

/** As contracts write them; the texts of other languages translate them. */
const MARITAL_STATUSES = ['Solteiro(a)', 'Casado(a)', 'União estável', 'Separado(a)', 'Divorciado(a)', 'Viúvo(a)'];

/** What the fields of a contact suggest while a person types. */
@Injectable()
export class FieldSuggestions {
  readonly #cities = inject(CitiesService);

  readonly maritalStatus: readonly AutocompleteOption[] = MARITAL_STATUSES.map((value) => ({
    value,
    display_value: value,
  }));
  /**
   * Stores the acronym and shows both parts, as in "SP - São Paulo". If the request fails, the
   * list stays empty and the form remains usable.
   */
  readonly states = toSignal(
    inject(StatesService)
      .getStates()
      .pipe(
        map((states) =>
          states.map(({ acronym, name }): AutocompleteOption => ({
            value: acronym,
            display_value: `${acronym} - ${name}`,
          })),
        ),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  /**
   * An arrow function keeps `this` when it is handed over as a callback. Errors aren't caught
   * here, so they reach the caller.
   */
  readonly getCities = async (text: string): Promise<readonly AutocompleteOption[]> => {
    const { cities } = await firstValueFrom(this.#cities.getCities(text));
    return cities.map(({ name, fullname }) => ({ value: name, display_value: fullname }));
  };
}
