/*
 * Reads the grouped field definitions of organizations through the shared definitions service.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { FieldGroups } from '#core/fields/custom-field';
import { FieldDefinitions } from '#core/fields/field-definitions.service';

@Injectable({ providedIn: 'root' })
export class OrganizationFieldsService {
  readonly #definitions = inject(FieldDefinitions);

  /**
   * `withInactives` is passed on as it is, so leaving it out hands over undefined, not false.
   */
  getOrganizationFieldsGrouped(withInactives?: boolean): Observable<FieldGroups> {
    return this.#definitions.get('/organization-fields', 'organization-field', withInactives);
  }
}
