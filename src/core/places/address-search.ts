import { inject, Injectable } from '@angular/core';
import type { Place } from '#platform/places/places';
import { PlaceSearch } from '#platform/places/place-search';

/** The address search of one form: what `input-autocomplete` suggests, and the address behind a suggestion. */
@Injectable()
export class AddressSearch {
  readonly #places = inject(PlaceSearch);
  #session = this.#places.newSessionToken();

  readonly suggest = async (text: string): Promise<{ value: string; display_value: string }[]> => {
    const predictions = await this.#places.getPredictions(text, this.#session);
    return predictions.map(({ place_id, description }) => ({ value: place_id, display_value: description }));
  };

  /** The chosen address; the next search is one of its own. */
  async find(placeId: string): Promise<Place> {
    const place = this.#places.getPlace(placeId, this.#session);
    this.#session = this.#places.newSessionToken();
    return place;
  }
}
