import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { fillSiteConfiguration, type SiteConfiguration, type SiteTexts } from './home/site-configuration';
import { fillSiteContent, type SiteContent, type SiteContentList } from './contents/site-content';

/** The home page of the agency's web site, its texts, and its further pages. Failures are the requests' own. */
@Injectable({ providedIn: 'root' })
export class SiteSettingsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getSiteConfiguration(): Observable<SiteConfiguration> {
    return this.#get<SiteConfiguration>('/site-configuration').pipe(map(fillSiteConfiguration));
  }

  /** The texts that the agency words itself, by group. */
  getSiteTexts(): Observable<SiteTexts> {
    return this.#get('/site-configuration/texts');
  }

  /** Stores the home page or the texts, and gives the home page as it is now: new sections have their keys. */
  postSiteConfiguration(siteConfiguration: SiteConfiguration | SiteTexts): Observable<SiteConfiguration> {
    return this.#requests
      .new_post<SiteConfiguration>(`${this.#api.apiUrl()}/site-configuration`, JSON.stringify(siteConfiguration))
      .pipe(map(fillSiteConfiguration));
  }

  /** The site draws its pages anew instead of serving the copies that it keeps. */
  clearCache(): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/site-cache`);
  }

  /** The latest changed first. */
  getContents(cursor = ''): Observable<SiteContentList> {
    return this.#get('/site-contents', cursor && toQueryText({ cursor }));
  }

  getContent(content_id: number): Observable<SiteContent> {
    return this.#get<SiteContent>(`/site-content/${content_id}`).pipe(map(fillSiteContent));
  }

  /** Gives the new page's key. */
  createContent(content: SiteContent): Observable<{ db_id: number }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-contents`, JSON.stringify(content));
  }

  updateContent(content: SiteContent): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/site-content/${content.db_id}`, JSON.stringify(content));
  }

  /** The server keeps a page that a menu leads to. */
  deleteContent({ db_id }: Pick<SiteContent, 'db_id'>): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/site-content/${db_id}`);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}
