/*
 * Turns states and cities from two services into suggestions, and finds the state of a chosen
 * city. The states are requested once, when the service is created; cities are requested for each
 * text.
 */
import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { CitiesService } from '#core/agency/cities.service';
import { StatesService } from '#core/agency/states.service';
import type { AutocompleteOption } from './option-finder';

/** Suggestions for the city and state fields of a form. */
@Injectable()
export class RegionSuggestions {
  readonly #cities = inject(CitiesService);

  /**
   * Empty until the answer arrives and after a failed request. Without the catch, each read of the
   * signal would throw the error.
   */
  readonly states = toSignal(
    inject(StatesService)
      .getStates()
      .pipe(
        map((states) =>
          states.map(({ acronym, name }): AutocompleteOption => ({
            value: acronym || name,
            display_value: acronym ? `${acronym} - ${name}` : name,
          })),
        ),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  readonly getCities = async (text: string): Promise<readonly AutocompleteOption[]> => {
    // A failed request rejects the promise, so the caller must handle it.
    const { cities } = await firstValueFrom(this.#cities.getCities(text));
    return cities.map(({ name, fullname }) => ({ value: name, display_value: fullname }));
  };

  /** The state of a suggested city: "SP" for "Santos - SP". */
  stateOf({ display_value: city }: AutocompleteOption): string | undefined {
    // Gives undefined while the states are still loading.
    return this.states().find(({ value }) => city.endsWith(` - ${value}`))?.value;
  }
}
