/*
 * Reads and changes the contact tags on the server. Listing and creating use the plural
 * `contacts/tags`, while changing and deleting use the singular `contact/tags` followed by the
 * tag's key. The service keeps no tags itself; each method hands the request's observable to its
 * caller.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

export interface ContactTag {
  db_id?: string;
  /** Contacts store this name, not the tag's key. */
  name: string;
  /** Built-in tags can't be renamed or deleted. */
  default: boolean;
}

/** The names of the built-in tags in Portuguese and English; older records have either. */
export const BUILT_IN_TAGS: readonly string[] = [
  'Contato',
  'Lead',
  'Inspetor',
  'Inquilino',
  'Proprietário',
  'Vendedor',
  'Cliente',
  'Fiador',
  'Corretor',
  'Fornecedor',
  'Fotógrafo',
  'Captador',
  'Indicador',
  'Zelador',
  'Administradora do condomínio',
  'provider',
  'customer',
  'seller',
  'contact',
  'renter',
  'guarantor',
  'property-owner',
  'realtor',
  'photographer',
  'indicator',
  'client',
  'listing broker',
  'property inspector',
  'janitor',
  'condo manager',
  'lead',
];

@Injectable({ providedIn: 'root' })
export class ContactTagsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getTags(): Observable<ContactTag[]> {
    return this.#requests.read<ContactTag[]>(`${this.#api.apiUrl()}/contacts/tags`);
  }

  createTag(tag: ContactTag): Observable<ContactTag> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/contacts/tags`, JSON.stringify({ contact_tag: tag }));
  }

  /**
   * Takes the key separately, since `db_id` is optional in the tag. The change is also sent as a
   * POST; only the address tells it from a creation.
   */
  updatedTag(tag: ContactTag, id: string): Observable<unknown> {
    return this.#requests.new_post(this.#tag(id), JSON.stringify({ contact_tag: tag }));
  }

  deleteTag(id: string): Observable<unknown> {
    return this.#requests.new_delete(this.#tag(id));
  }

  #tag(id: string): string {
    // Encoding keeps the key in one path segment: "a/b" becomes "a%2Fb" instead of adding a level
    // to the address.
    return `${this.#api.apiUrl()}/contact/tags/${encodeURIComponent(id)}`;
  }
}
