import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { EntryChanges } from './entry-changes';
import { answerChoice, orLastAnswer } from './last-answer';
import type { PropertyType } from './property-type';

const lastTypes = answerChoice<PropertyType[]>('property_types');

@Injectable({ providedIn: 'root' })
export class PropertyTypeService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The active types; for the settings, inactive ones as well. */
  getPropertyTypes(withInactives = false): Observable<PropertyType[]> {
    const read = this.#requests.read<PropertyType[]>(this.#address(), withInactives ? 'with_inactives=true' : '');
    return withInactives ? read : orLastAnswer(read, lastTypes);
  }

  insert(type: PropertyType): Observable<unknown> {
    return this.#requests.new_post(this.#address(), JSON.stringify({ property_type: type }));
  }

  update(type: EntryChanges<PropertyType>): Observable<unknown> {
    return this.#requests.new_post(this.#address(type), JSON.stringify({ property_type: type }));
  }

  delete(type: PropertyType): Observable<unknown> {
    return this.#requests.new_delete(this.#address(type));
  }

  #address(type?: Pick<PropertyType, 'db_id'>): string {
    return `${this.#api.apiUrl()}/property-types${type ? `/${type.db_id}` : ''}`;
  }
}
