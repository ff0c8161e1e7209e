/*
 * Requests the calendar entries of one property and passes on what RequestService emits, without
 * keeping a copy.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { PropertyCalendarItem } from './property-answers';

/** Reads the calendar of a property, with its reserves and visits. */
@Injectable({ providedIn: 'root' })
export class PropertyCalendarService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getPropertyCalendarItems(
    dbId: string | number,
    calendarItemType?: string,
    onlyFutures = false,
  ): Observable<PropertyCalendarItem[]> {
    // The `&` belongs to the optional second pair, so a query without a type doesn't end in a
    // stray separator.
    const query =
      queryPair('only_futures', onlyFutures) +
      (calendarItemType ? `&${queryPair('calendar_item_type', calendarItemType)}` : '');
    // Encoding keeps a key within its path segment: "a/b" becomes "a%2Fb".
    return this.#requests.read<PropertyCalendarItem[]>(
      `${this.#api.apiUrl()}/property/${encodeURIComponent(dbId)}/calendar-items`,
      query,
    );
  }
}
