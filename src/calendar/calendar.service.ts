import { inject, Injectable } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import type { CalendarItemTypeEnum, RecurrenceScope } from './calendar-enums';
import type { AgendaQuery, CalendarEvents, CalendarItem, MonthQuery } from './calendar-item';

/**
 * Reads and writes the items of the agency's calendars. Failures carry the reply's status: 403 on a creation or change
 * means that Kavori no longer has access to the user's Google Calendar.
 */
@Injectable({ providedIn: 'root' })
export class CalendarService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #changed = new Subject<void>();
  /** Emits after any screen has created, changed or deleted an item, or found that it no longer exists. */
  readonly changed: Observable<void> = this.#changed;
  readonly #noticeGone = (error: unknown): void => {
    if (RequestError.from(error).status === 404) this.#changed.next();
  };

  getCalendarEvents(query: MonthQuery | AgendaQuery): Observable<CalendarEvents> {
    return this.#requests.read<CalendarEvents>(`${this.#api.apiUrl()}/calendar-items`, toQueryText({ ...query }));
  }

  getCalendarEvent(id: string): Observable<CalendarItem> {
    return this.#requests.read<CalendarItem>(this.#one(id)).pipe(tap({ error: this.#noticeGone }));
  }

  insertCalendarItem(item: Partial<CalendarItem>, kind: CalendarItemTypeEnum): Observable<{ db_id: number }> {
    return this.#tell(
      this.#requests.new_record<{ db_id: number }>(
        `${this.#api.apiUrl()}/calendar-items`,
        JSON.stringify({ calendar_item: item, item_type: kind }),
        'db_id',
      ),
    );
  }

  /** Changes only the given fields. Without a scope it changes one item of a series. */
  updateCalendarItem(
    id: string | number,
    item: Partial<CalendarItem> | object,
    kind: CalendarItemTypeEnum,
    scope?: RecurrenceScope,
  ): Observable<unknown> {
    return this.#tell(
      this.#requests.new_post(
        this.#one(id),
        JSON.stringify({ calendar_item: item, item_type: kind, ...(scope && { scope }) }),
      ),
    );
  }

  deleteCalendarItem(id: string | number, scope?: RecurrenceScope): Observable<unknown> {
    return this.#tell(this.#requests.new_delete(this.#one(id), scope ? toQueryText({ scope }) : ''));
  }

  googleDisassociateAccount(): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/google-calendar`);
  }

  #tell<T>(write: Observable<T>): Observable<T> {
    return write.pipe(tap({ next: () => this.#changed.next(), error: this.#noticeGone }));
  }

  #one(id: string | number): string {
    return `${this.#api.apiUrl()}/calendar-item/${encodeURIComponent(id)}`;
  }
}
