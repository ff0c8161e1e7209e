/*
 * Reads, saves and deletes custom field definitions through the request service. Saving and
 * deleting then tell FieldDefinitions which path and device copy have changed, looked up by tab.
 * An edit first reads the stored definition again, merges into it, and ends in the same method
 * that saves new ones.
 */
import { inject, Injectable } from '@angular/core';
import { defer, firstValueFrom, map, type Observable, tap } from 'rxjs';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import { Merging } from '#core/notices/merging.service';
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
  readonly #merging = inject(Merging);
  readonly #definitions = inject(FieldDefinitions);

  /** The definitions of one kind by group, including inactive ones. */
  getFields(tab: CustomFieldsTab): Observable<DefinitionGroups> {
    const query = toQueryText({ tab, with_inactives: true });
    return this.#requests.read<DefinitionGroups>(`${this.#api.apiUrl()}/custom-fields`, query);
  }

  /** Saves a new or an edited definition. */
  createField(field: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    // An existing definition is posted to its own path, a new one to the collection.
    const path = field.db_id ? `/custom-field/${field.db_id}` : '/custom-fields';
    const { pipelines_groups_key, ...others } = field;
    // An empty or missing pipelines_groups_key is left out of the request instead of being sent
    // empty.
    const custom_field = { ...others, ...(pipelines_groups_key && { pipelines_groups_key }) };
    // The notice runs in tap, so a failed request leaves the device copy unannounced.
    return this.#requests
      .new_post(this.#api.apiUrl() + path, JSON.stringify({ custom_field, tab }))
      .pipe(tap(() => this.#definitions.changed(...READ_AT[tab])));
  }

  /** Saves the user's edits over the latest definition, which others may have changed. */
  updateField(edited: FieldDefinition, before: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    // The groups are flattened by up to two levels, so [[[a, b]], [c]] becomes a, b, c before the
    // search by db_id. If the field is no longer there, the definition from before the edit stands
    // in for it.
    const read = (): Observable<FieldDefinition> =>
      this.getFields(tab).pipe(
        map((groups) => Object.values(groups).flat(2)),
        map((fields) => fields.find(({ db_id }) => db_id === before.db_id) ?? before),
        map((stored) => fillFieldDefinition(stored, tab)),
      );
    // Nothing is read until someone subscribes, and each subscription starts with a fresh read.
    // The merged definition goes through createField, which also gives the notice of change.
    return defer(() =>
      this.#merging.saveOver({ edited, before }, read, (latest, clashes) =>
        firstValueFrom(this.createField(overLatestField(edited, before, latest, tab, clashes), tab)),
      ),
    );
  }

  deleteField(field: FieldDefinition, tab: CustomFieldsTab): Observable<unknown> {
    // As with saving, the notice follows a successful answer.
    return this.#requests
      .new_delete(`${this.#api.apiUrl()}/custom-field/${field.db_id}`)
      .pipe(tap(() => this.#definitions.changed(...READ_AT[tab])));
  }
}
