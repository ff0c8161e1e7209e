import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap, tap } from 'rxjs';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import {
  type CustomFieldsTab,
  type DefinitionGroups,
  type FieldDefinition,
  fillFieldDefinition,
} from './field-definition';
import { overLatestField } from './field-rules';

/** Where each kind's fields are read, and the name of their copy on the device. */
const READ_AT: Record<CustomFieldsTab, [path: string, document: string]> = {
  deals_and_cards: ['/deal-fields', 'deal-fields'],
  properties: ['/property-fields', 'property-fields'],
  persons_and_leads: ['/person-fields', 'person-field'],
  organizations: ['/organization-fields', 'organization-field'],
};

/** Reads and changes the definitions of custom fields. */
@Injectable({ providedIn: 'root' })
export class CustomFieldsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #definitions = inject(FieldDefinitions);

  /** The definitions of one kind by group, including inactive ones. */
  getFields(tab: CustomFieldsTab): Observable<DefinitionGroups> {
    const query = toQueryText({ tab, with_inactives: true });
    return this.#requests.read<DefinitionGroups>(`${this.#api.apiUrl()}/custom-fields`, query);
  }

  /** Saves a new or an edited definition. */
  createField(field: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    const path = field.db_id ? `/custom-field/${field.db_id}` : '/custom-fields';
    return this.#requests
      .new_post(this.#api.apiUrl() + path, JSON.stringify({ custom_field: field, tab }))
      .pipe(tap(() => this.#definitions.changed(...READ_AT[tab])));
  }

  /** Saves the user's edits over the latest definition, which others may have changed. */
  updateField(edited: FieldDefinition, before: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    return this.getFields(tab).pipe(
      switchMap((groups) => {
        const stored = Object.values(groups)
          .flat(2)
          .find(({ db_id }) => db_id === before.db_id);
        const latest = stored ? fillFieldDefinition(stored, tab) : before;
        return this.createField(overLatestField(edited, before, latest, tab), tab);
      }),
    );
  }

  deleteField(field: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    return this.#requests
      .new_delete(`${this.#api.apiUrl()}/custom-field/${field.db_id}`)
      .pipe(tap(() => this.#definitions.changed(...READ_AT[tab])));
  }
}
