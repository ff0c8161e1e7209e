import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { SiteMenuEntry, SiteMenuKind, SiteMenus } from './site-menu';

/** The menus of the agency's web site. Failures are the requests' own. */
@Injectable({ providedIn: 'root' })
export class SiteMenuService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getSiteMenu(): Observable<SiteMenus> {
    return this.#requests.read<SiteMenus>(`${this.#api.apiUrl()}/site-menus`);
  }

  createSiteMenu(entry: SiteMenuEntry): Observable<{ db_id: number }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-menus`, JSON.stringify(entry));
  }

  /** Puts a menu's groups, or the entries of one group, in the places that they carry. */
  updateSiteMenuGroupList(menu: SiteMenuKind, list: readonly SiteMenuEntry[]): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-menu/${menu}`, JSON.stringify(list));
  }

  updateSiteMenu(entry: SiteMenuEntry): Observable<{ db_id: number }> {
    return this.#requests.new_post(this.#one(entry), JSON.stringify(entry));
  }

  /** Gives the key of what to tell the user. The entry of a group goes with all that stands in it. */
  deleteSiteMenu(entry: Pick<SiteMenuEntry, 'menu' | 'db_id'>): Observable<'menu_deleted'> {
    return this.#requests.new_delete(this.#one(entry)).pipe(map(() => 'menu_deleted'));
  }

  #one({ menu, db_id }: Pick<SiteMenuEntry, 'menu' | 'db_id'>): string {
    return `${this.#api.apiUrl()}/site-menu/${menu}/${db_id}`;
  }
}
