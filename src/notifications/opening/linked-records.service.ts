/*
 * Gives the opening of notifications one way to load a record by kind and key, and lets a calendar
 * item be marked as done. It keeps no state: each call goes to the service of the area that owns
 * the record.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { type CalendarItemKind, CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarService } from '#calendar/calendar.service';
import { PropertyReserveService } from '#deals/property-reserve.service';
import { NotaFiscalService } from '#invoices/nota-fiscal.service';
import type { LinkedRecord } from './opening-rules';

/** Reads and changes the records of other areas that notifications link to. */
@Injectable({ providedIn: 'root' })
export class NotificationRecords {
  readonly #calendar = inject(CalendarService);
  readonly #reserves = inject(PropertyReserveService);
  readonly #notasFiscais = inject(NotaFiscalService);

  /**
   * The cases cover LinkedRecord completely. A new kind needs a case here too, or the method has
   * no observable to return.
   */
  read(kind: LinkedRecord, key: string | number): Observable<unknown> {
    switch (kind) {
      case 'calendar-item':
        return this.#calendar.getCalendarEvent(String(key));
      case 'property-reserve':
        return this.#reserves.getReserve(key);
      case 'nota-fiscal':
        return this.#notasFiscais.getByUrlSafe(String(key));
    }
  }

  /** Marks a visit, call or task as done without changing other fields. */
  concludeCalendarItem(key: string | number, type: string): Observable<unknown> {
    // The name of the type becomes its number, such as 3 for visit.
    const kind = CalendarItemTypeEnum[type as CalendarItemKind];
    return this.#calendar.updateCalendarItem(key, { done: true }, kind);
  }
}
