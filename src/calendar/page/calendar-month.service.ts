import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, partsOf } from '#core/dates/day';
import { NoticeService } from '#core/notices/notice.service';
import { differ } from '#core/utils/differ';
import { type CalendarEntry, toEntry } from '../calendar-entry';
import type { CalendarFilter, MonthQuery } from '../calendar-item';
import { CalendarService } from '../calendar.service';

export function monthQuery(day: Day, { user_id, calendar_type, lease_status }: CalendarFilter): MonthQuery {
  const { year, month } = partsOf(day);
  const stays = calendar_type === 'vacation' && { lease_status };
  return { holiday_year: year, year, month, user_id, calendar_type, ...stays };
}

/** The entries of the month that the calendar page shows. A new request cancels the one before. */
@Injectable()
export class CalendarMonth {
  readonly #calendar = inject(CalendarService);
  readonly #dates = inject(Dates);
  readonly #notices = inject(NoticeService);
  #query?: MonthQuery;
  #request?: Subscription;

  /** Items or stays first, then the holidays. */
  readonly entries = signal<readonly CalendarEntry[]>([]);
  readonly state = signal<'loading' | 'read' | 'failed'>('loading');
  /** The page for linking a Google Calendar: empty when one is linked, undefined before the first reply. */
  readonly credentialGoogleUrl = signal<string | undefined>(undefined);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#request?.unsubscribe());
  }

  /** Reads a month that isn't shown yet. */
  show(query: MonthQuery): void {
    if (differ(query, this.#query)) this.load(query);
  }

  /** Without a query it reads the same month again. */
  load(query = this.#query): void {
    if (!query) return;
    // Don't show one user's items under another user's name while the request runs.
    if (query.user_id !== this.#query?.user_id || query.calendar_type !== this.#query.calendar_type)
      this.entries.set([]);
    this.#query = query;
    this.#request?.unsubscribe();
    this.state.set('loading');
    this.#request = this.#calendar.getCalendarEvents(query).subscribe({
      next: ({ calendar_items = [], holidays = [], google_authorize_url = '' }) => {
        const { timeZone } = this.#dates.style();
        this.entries.set([...calendar_items, ...holidays].map((item) => toEntry(item, timeZone)));
        this.credentialGoogleUrl.set(google_authorize_url);
        this.state.set('read');
      },
      error: () => {
        this.state.set('failed');
        this.#notices.error('calendar_events_get_error');
      },
    });
  }
}
