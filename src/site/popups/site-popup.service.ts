import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { SitePopup } from './site-popup';

/** Reads and changes the pop-ups of the agency's site. Errors are passed on unchanged. */
@Injectable({ providedIn: 'root' })
export class SitePopupService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getAllSitePopups(): Observable<SitePopup[]> {
    return this.#get('/sites-popups');
  }

  /** Activates the pop-up on the site. To deactivate it, save it with `active` false. */
  activeSitePopup(key: string): Observable<SitePopup> {
    return this.#get(one(key));
  }

  editSitePopup(key: string, popup: SitePopup): Observable<unknown> {
    return this.#requests.new_post(this.#api.apiUrl() + one(key), JSON.stringify(popup));
  }

  /** Emits the translation key of the message. */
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
