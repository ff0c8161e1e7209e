import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, partsOf } from '#core/dates/day';
import { type CalendarEntry, toEntry } from '../calendar-entry';
import type { CalendarFilter, MonthQuery } from '../calendar-item';
import { CalendarService } from '../calendar.service';

export function monthQuery(day: Day, { user_id, calendar_type, lease_status }: CalendarFilter): MonthQuery {
  const { year, month } = partsOf(day);
  const stays = calendar_type === 'vacation' && { lease_status };
  return { holiday_year: year, year, month, user_id, calendar_type, ...stays };
}

/** The month that the calendar page stands in. The last question wins. */
@Injectable()
export class CalendarMonth {
  readonly #calendar = inject(CalendarService);
  readonly #dates = inject(Dates);
  #query?: MonthQuery;
  #request?: Subscription;

  /** The items or stays, and behind them the holidays. */
  readonly entries = signal<readonly CalendarEntry[]>([]);
  readonly state = signal<'loading' | 'read' | 'failed'>('loading');
  /** Where the user links a Google Calendar: empty once they have, unknown before the first reply. */
  readonly credentialGoogleUrl = signal<string | undefined>(undefined);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#request?.unsubscribe());
  }

  /** Without a question it reads the same month again. */
  load(query = this.#query): void {
    if (!query) return;
    // Nobody's items stand under another's name while theirs are on the way.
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
      error: () => this.state.set('failed'),
    });
  }
}
