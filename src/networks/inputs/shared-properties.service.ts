import { inject, Injectable, signal } from '@angular/core';
import { map, type Observable, of, switchMap, tap } from 'rxjs';
import { RealEstateService } from '#core/agency/real-estate.service';
import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import { RequestError } from '#core/requests/request-error';
import type { Property } from '#properties/property';
import type { PropertySearch } from '#properties/property-search';
import { PropertiesService } from '#properties/properties.service';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import type { RowsPage } from '#widgets/lists/paged-list';

const nearbyOnly = recordChoice<string[]>('networks_only_my_area', 'agency');

/** Limits the shared properties of a network. */
export interface Narrowing {
  search?: PropertySearch | undefined;
  /** Only properties in the agency's own city, unless the search names places. */
  onlyMyArea?: boolean;
}

/** The properties that partners share in a network. */
@Injectable({ providedIn: 'root' })
export class SharedProperties {
  readonly #properties = inject(PropertiesService);
  readonly #realEstate = inject(RealEstateService);
  /** Changes with the stored choice, so that templates update. */
  readonly #choices = signal(0);

  onlyMyArea(database: string): boolean {
    this.#choices();
    return !!readChoice(nearbyOnly)?.includes(database);
  }

  setOnlyMyArea(database: string, only: boolean): void {
    const others = (readChoice(nearbyOnly) ?? []).filter((one) => one !== database);
    writeChoice(nearbyOnly, only ? [...others, database] : others);
    this.#choices.update((count) => count + 1);
  }

  /** Each row gets the keys that are needed to read the property. */
  page(database: string, { search, onlyMyArea }: Narrowing = {}, cursor = ''): Observable<RowsPage<Property>> {
    const at = readPageCursor(cursor);
    return (onlyMyArea && !search?.fields?.city?.length ? this.#nearby(search) : of(search)).pipe(
      switchMap((asked) =>
        asked
          ? this.#properties.getPropertiesFromSearch({ ...asked, database }, at)
          : this.#properties.getProperties({ namespace: database, ...(cursor && at) }),
      ),
      tap((page) => {
        // Without a connection, the installed app answers with the agency's own properties. Treat that as a failure.
        if (page.database !== database) throw new RequestError(0, 'network_properties_error');
      }),
      map((page) => ({
        rows: page.properties.map((property) => ({ ...property, database })),
        cursor: nextPageCursor(at, page.cursor),
        count: page.count,
      })),
    );
  }

  #nearby(search: PropertySearch = { order: 'created_at' }): Observable<PropertySearch> {
    return this.#realEstate
      .get()
      .pipe(map(({ city }) => (city ? { ...search, fields: { ...search.fields, city: [city] } } : search)));
  }
}
