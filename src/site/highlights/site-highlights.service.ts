/*
 * Turns reading, adding, moving and removing highlighted properties into API requests. Reading
 * uses one address for the whole page, while the changes share #one, which builds the address of a
 * single section. No results are stored between calls.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { HighlightReorder, SiteHighlights } from './site-highlights';

/** Chooses the properties in the places of the site's home page. Errors are passed on unchanged. */
@Injectable({ providedIn: 'root' })
export class SiteHighlightsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /**
   * The access level arrives beside the body and is merged in only if it's set, so the result has
   * no undefined entry for it.
   */
  getHighlights(): Observable<SiteHighlights> {
    return this.#requests
      .new_get<SiteHighlights>(`${this.#api.apiUrl()}/site-highlights`)
      .pipe(map(({ body, accessLevel }) => ({ ...body, ...(accessLevel && { accessLevel }) })));
  }

  /** Puts a property into a place. Positions start at 1. */
  addProperty(sectionId: string | number, propertyId: string | number, position: number): Observable<unknown> {
    // An id given as text is sent as a number: '12' becomes 12.
    return this.#post(sectionId, { property_id: Number(propertyId), position });
  }

  reorderPropertiesHighlights({
    section_id,
    property_id,
    before_position,
    current_position,
  }: HighlightReorder): Observable<unknown> {
    // The new place is sent as `position`, the same name that addProperty uses.
    return this.#post(section_id, { property_id, before_position, position: current_position });
  }

  deleteProperty({ sectionId, propertyId }: { sectionId: string | number; propertyId: string }): Observable<unknown> {
    return this.#requests.new_delete(`${this.#one(sectionId)}/${encodeURIComponent(propertyId)}`);
  }

  #post(sectionId: string | number, body: object): Observable<unknown> {
    return this.#requests.new_post(this.#one(sectionId), JSON.stringify(body));
  }

  /**
   * Encoding keeps an id within one path segment: 'a/b' becomes 'a%2Fb'.
   */
  #one(sectionId: string | number): string {
    return `${this.#api.apiUrl()}/site-highlight/${encodeURIComponent(sectionId)}`;
  }
}
