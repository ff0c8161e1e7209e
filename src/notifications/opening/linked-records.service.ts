import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { LinkedRecord } from './opening-rules';

/** The records of other areas that a notification shows or settles. */
@Injectable({ providedIn: 'root' })
export class LinkedRecords {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  read(kind: LinkedRecord, key: string | number): Observable<unknown> {
    return this.#requests.new_get(this.#address(kind, key)).pipe(map((reply) => reply.body));
  }

  /** Marks a visit, call or task as done and leaves its other fields alone. */
  concludeCalendarItem(key: string | number, type: string): Observable<unknown> {
    const item_type = CalendarItemTypeEnum[type as keyof typeof CalendarItemTypeEnum];
    return this.#requests.new_post(
      this.#address('calendar-item', key),
      JSON.stringify({ calendar_item: { done: true }, item_type }),
    );
  }

  #address(kind: LinkedRecord, key: string | number): string {
    return `${this.#api.apiUrl()}/${kind}/${encodeURIComponent(key)}`;
  }
}
