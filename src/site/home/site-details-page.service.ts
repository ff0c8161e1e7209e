/*
 * Reads and writes the settings of the property page at one shared address, and leaves
 * subscribing, the order of saves and the handling of failures to the caller.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { SitePropertyDetails } from './site-property-details';

/** Reads and changes the look of the site's page of a single property. */
@Injectable({ providedIn: 'root' })
export class SiteDetailsPageService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getSitePropertyDetails(): Observable<SitePropertyDetails> {
    return this.#requests.read<SitePropertyDetails>(this.#address());
  }

  updateSitePropertyDetails(details: SitePropertyDetails): Observable<unknown> {
    // The object is sent whole, including fields that its type doesn't name, so callers should
    // pass on everything they have read.
    return this.#requests.new_post(this.#address(), JSON.stringify(details));
  }

  #address(): string {
    return `${this.#api.apiUrl()}/site-details-page`;
  }
}
