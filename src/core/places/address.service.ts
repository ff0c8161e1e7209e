import { inject, Injectable } from '@angular/core';
import { catchError, defer, type Observable, of } from 'rxjs';
import type { Position } from '#platform/maps/maps';
import { PlaceSearch } from '#platform/places/place-search';

/** The address of a Brazilian postal code. */
export interface PostalAddress {
  logradouro: string;
  bairro: string;
  localidade: string;
  uf: string;
}

/** Properties name their postal code `zipcode`, agencies `zip_code`. */
export type AddressParts = Partial<
  Record<'address' | 'neighborhood' | 'city' | 'state' | 'country' | 'zipcode' | 'zip_code', string | null>
>;

@Injectable({ providedIn: 'root' })
export class AddressService {
  readonly #places = inject(PlaceSearch);

  /**
   * The coordinates of a record's address. Emits null instead of failing, because the record is saved without them as
   * well.
   */
  getGeolocation(record: AddressParts): Observable<Position | null> {
    const address = {
      address: record.address ?? '',
      neighborhood: record.neighborhood ?? '',
      city: record.city ?? '',
      state: record.state ?? '',
      country: record.country ?? '',
      zip_code: record.zipcode ?? record.zip_code ?? '',
    };
    return defer(() => this.#places.locate(address)).pipe(catchError(() => of(null)));
  }

  /** The code may be masked. */
  getAddressByZipcode(zipcode: string): Observable<PostalAddress> {
    return defer(async () => {
      const digits = zipcode.replace(/\D/g, '');
      const asked = digits.length === 8 ? this.#places.getByPostalCode(digits) : undefined;
      const place = await asked?.catch(() => Promise.reject(new Error('zipcode_lookup_error')));
      if (!place) throw new Error('zipcode_not_found');
      return { logradouro: place.address, bairro: place.neighborhood, localidade: place.city, uf: place.state };
    });
  }
}
