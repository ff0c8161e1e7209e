/*
 * Reads the grouped field definitions of persons from the shared `FieldDefinitions`, with a fixed
 * path and kind.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { FieldGroups } from '#core/fields/custom-field';
import { FieldDefinitions } from '#core/fields/field-definitions.service';

/** The configurable fields of persons and leads. */
@Injectable({ providedIn: 'root' })
export class PersonFieldsService {
  readonly #definitions = inject(FieldDefinitions);

  /**
   * Without `withInactives`, `undefined` is passed on, so `FieldDefinitions` decides.
   */
  getPersonFieldsGrouped(withInactives?: boolean): Observable<FieldGroups> {
    return this.#definitions.get('/person-fields', 'person-field', withInactives);
  }
}
