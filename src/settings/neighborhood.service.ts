/*
 * Reads neighborhoods in pages and writes them one at a time. Both reads pass through `#read`,
 * which fills the gaps in the records, and every path comes from `#address`. An update reads the
 * stored records again and hands them to `saveOverLatest` with the edited and the earlier copy,
 * while insert and delete send their request straight away.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type QueryValue, toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import { fillNeighborhood, type Neighborhood, type NeighborhoodPage } from './neighborhood';
import { saveOverLatest } from './save-over-latest';

@Injectable({ providedIn: 'root' })
export class NeighborhoodService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #merging = inject(Merging);

  /** Active neighborhoods whose name, zone or city starts with the text, in one city or in all. */
  getNeighborhoodsFromSearch(text: string, city = ''): Observable<NeighborhoodPage> {
    // Without a city, the spread adds nothing and the query holds `search_text` alone.
    return this.#read({ search_text: text, ...(city && { city }) });
  }

  /** A page of all neighborhoods, including inactive ones. */
  getNeighborhoods(text = '', cursor = ''): Observable<NeighborhoodPage> {
    return this.#read({ with_inactives: true, ...(text && { search_text: text }), ...(cursor && { cursor }) });
  }

  insert(neighborhood: Neighborhood): Observable<unknown> {
    return this.#requests.new_post(this.#address(), JSON.stringify({ neighborhood }));
  }

  update(neighborhood: Neighborhood, before: Neighborhood): Observable<unknown> {
    // Searches by the name before the edit, because the server may still store that one: after a
    // change from "Centro" to "Centro Velho", the new name wouldn't find the record.
    const all = this.getNeighborhoods(before.name).pipe(map(({ neighborhoods }) => neighborhoods));
    return saveOverLatest(this.#merging, all, neighborhood, before, (latest) =>
      this.#requests.new_post(this.#address(latest), JSON.stringify({ neighborhood: latest })),
    );
  }

  delete(neighborhood: Neighborhood): Observable<unknown> {
    return this.#requests.new_delete(this.#address(neighborhood));
  }

  #read(query: Record<string, QueryValue>): Observable<NeighborhoodPage> {
    return this.#requests
      .read<NeighborhoodPage>(this.#address(), toQueryText(query))
      .pipe(map((page) => ({ ...page, neighborhoods: (page.neighborhoods ?? []).map(fillNeighborhood) })));
  }

  /**
   * `db_id` 7 gives `…/neighborhoods/7`, and no argument gives `…/neighborhoods`. Pass only stored
   * neighborhoods, because a null id would become the text "null" in the path.
   */
  #address(neighborhood?: Neighborhood): string {
    return `${this.#api.apiUrl()}/neighborhoods${neighborhood ? `/${neighborhood.db_id}` : ''}`;
  }
}
