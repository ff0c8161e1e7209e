/*
 * Delegates to FieldDefinitions with the path and name for properties. `withInactives` is passed
 * on unchanged, even when undefined, so its default is decided there.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { FieldGroups } from '#core/fields/custom-field';
import { FieldDefinitions } from '#core/fields/field-definitions.service';

/** Reads the custom fields of properties. */
@Injectable({ providedIn: 'root' })
export class PropertyFieldsService {
  readonly #definitions = inject(FieldDefinitions);

  getPropertyFieldsGrouped(withInactives?: boolean): Observable<FieldGroups> {
    return this.#definitions.get('/property-fields', 'property-fields', withInactives);
  }
}
