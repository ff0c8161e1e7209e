import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { SiteMenuEntry, SiteMenuKind, SiteMenus } from './site-menu';

/** Reads and changes the menus of the agency's site. Errors are passed on unchanged. */
@Injectable({ providedIn: 'root' })
export class SiteMenuService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getSiteMenu(): Observable<SiteMenus> {
    return this.#requests.read<SiteMenus>(`${this.#api.apiUrl()}/site-menus`);
  }

  createSiteMenu(entry: SiteMenuEntry): Observable<{ db_id: number }> {
    return this.#requests.new_record(`${this.#api.apiUrl()}/site-menus`, JSON.stringify(entry), 'db_id');
  }

  /** Stores the positions of a menu's groups or of one group's entries. */
  updateSiteMenuGroupList(menu: SiteMenuKind, list: readonly SiteMenuEntry[]): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-menu/${menu}`, JSON.stringify(list));
  }

  updateSiteMenu(entry: SiteMenuEntry): Observable<{ db_id: number }> {
    return this.#requests.new_post(this.#one(entry), JSON.stringify(entry));
  }

  /** Emits the translation key of the message. Deleting the entry of a group deletes all its entries. */
  deleteSiteMenu(entry: Pick<SiteMenuEntry, 'menu' | 'db_id'>): Observable<'menu_deleted'> {
    return this.#requests.new_delete(this.#one(entry)).pipe(map(() => 'menu_deleted'));
  }

  #one({ menu, db_id }: Pick<SiteMenuEntry, 'menu' | 'db_id'>): string {
    return `${this.#api.apiUrl()}/site-menu/${menu}/${db_id}`;
  }
}
