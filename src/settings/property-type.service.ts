/*
 * Reads and changes property types through the API, with one address builder for every request.
 * The plain list can fall back on the last answer, so forms still get their types when a read
 * fails. An update goes through a fresh read of the full list and posts the merged entry, while
 * inserting and deleting send a single request.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { answerChoice, orLastAnswer } from './last-answer';
import type { PropertyType } from './property-type';
import { saveOverLatest } from './save-over-latest';

const lastTypes = answerChoice<PropertyType[]>('property_types');

@Injectable({ providedIn: 'root' })
export class PropertyTypeService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #merging = inject(Merging);

  /** The active types; for the settings, inactive ones as well. */
  getPropertyTypes(withInactives = false): Observable<PropertyType[]> {
    const read = this.#requests.read<PropertyType[]>(this.#address(), withInactives ? 'with_inactives=true' : '');
    // The list with inactives has no fallback: a failed read reaches the caller, and an update
    // can't merge with an old copy.
    return withInactives ? read : orLastAnswer(read, lastTypes);
  }

  insert(type: PropertyType): Observable<unknown> {
    return this.#requests.new_post(this.#address(), JSON.stringify({ property_type: type }));
  }

  update(type: PropertyType, before: PropertyType): Observable<unknown> {
    // The read must include inactive types. One that isn't in the list would count as unchanged,
    // and `before` would take the place of its latest version.
    return saveOverLatest(this.#merging, this.getPropertyTypes(true), type, before, (latest) =>
      this.#requests.new_post(this.#address(latest), JSON.stringify({ property_type: latest })),
    );
  }

  delete(type: PropertyType): Observable<unknown> {
    return this.#requests.new_delete(this.#address(type));
  }

  #address(type?: PropertyType): string {
    return `${this.#api.apiUrl()}/property-types${type ? `/${type.db_id}` : ''}`;
  }
}
