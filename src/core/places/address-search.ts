import { inject, Injectable } from '@angular/core';
import type { Place } from '#platform/places/places';
import { PlaceSearch } from '#platform/places/place-search';

/** Whether a typed address is only a postal code. */
export const isPostalCode = (typed: string): boolean => !/\p{L}/u.test(typed);

/** Address suggestions for `input-autocomplete`, and the full address of a suggestion. Create one for each form. */
@Injectable()
export class AddressSearch {
  readonly #places = inject(PlaceSearch);
  #session = this.#places.newSessionToken();

  readonly suggest = async (text: string): Promise<{ value: string; display_value: string }[]> => {
    const predictions = await this.#places.getPredictions(text, this.#session);
    return predictions.map(({ place_id, description }) => ({ value: place_id, display_value: description }));
  };

  /** The full address of a suggestion. Ends the search session; the next search starts a new one. */
  async find(placeId: string): Promise<Place> {
    const place = this.#places.getPlace(placeId, this.#session);
    this.#session = this.#places.newSessionToken();
    return place;
  }
}
