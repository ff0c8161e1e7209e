import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { fillSiteConfiguration, type SiteConfiguration, type SiteTexts } from './home/site-configuration';
import { fillSiteContent, type SiteContent, type SiteContentList } from './contents/site-content';

/**
 * Reads and changes the home page of the agency's site, its texts and its other pages. Errors are passed on unchanged.
 */
@Injectable({ providedIn: 'root' })
export class SiteSettingsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getSiteConfiguration(): Observable<SiteConfiguration> {
    return this.#get<SiteConfiguration>('/site-configuration').pipe(map(fillSiteConfiguration));
  }

  /** The texts that the agency can change, by group. */
  getSiteTexts(): Observable<SiteTexts> {
    return this.#get('/site-configuration/texts');
  }

  /** Stores the home page or the texts. */
  postSiteConfiguration(siteConfiguration: SiteConfiguration | SiteTexts): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-configuration`, JSON.stringify(siteConfiguration));
  }

  /** Deletes the site's cached pages, so that it shows the latest changes. */
  clearCache(): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/site-cache`);
  }

  /** The latest changed pages come first. */
  getContents(cursor = ''): Observable<SiteContentList> {
    return this.#get('/site-contents', cursor && toQueryText({ cursor }));
  }

  getContent(content_id: number): Observable<SiteContent> {
    return this.#get<SiteContent>(`/site-content/${content_id}`).pipe(map(fillSiteContent));
  }

  /** Returns the new page's key. */
  createContent(content: SiteContent): Observable<{ db_id: number }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-contents`, JSON.stringify(content));
  }

  updateContent(content: SiteContent): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-content/${content.db_id}`, JSON.stringify(content));
  }

  /** The server refuses to delete a page that a menu links to. */
  deleteContent({ db_id }: Pick<SiteContent, 'db_id'>): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/site-content/${db_id}`);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
