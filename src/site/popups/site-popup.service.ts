import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { SitePopup } from './site-popup';

/** The pop-ups of the agency's web site. Failures are the requests' own. */
@Injectable({ providedIn: 'root' })
export class SitePopupService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getAllSitePopups(): Observable<SitePopup[]> {
    return this.#get('/sites-popups');
  }

  /** Makes it the one that the site shows. An edit with "active" off ends that. */
  activeSitePopup(key: string): Observable<SitePopup> {
    return this.#get(one(key));
  }

  editSitePopup(key: string, popup: SitePopup): Observable<unknown> {
    return this.#requests.new_post(this.#api.apiUrl() + one(key), JSON.stringify(popup));
  }

  /** Gives the key of what to tell the user. */
  deleteSitePopup(key: string): Observable<'menu_deleted'> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(key)).pipe(map(() => 'menu_deleted'));
  }

  getSitePopupTemplates(): Observable<SitePopup[]> {
    return this.#get('/sites-popup-templates');
  }

  createSitePopup(popup: SitePopup): Observable<SitePopup> {
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/sites-popup-templates`,
      JSON.stringify({ site_popup: popup }),
    );
  }

  #get<T>(path: string): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path);
  }
}

const one = (key: string): string => `/sites-popup/${encodeURIComponent(key)}`;
