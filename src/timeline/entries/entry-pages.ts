import { inject, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime, filter, forkJoin, map, merge, type Observable, skip, Subject, tap } from 'rxjs';
import { CalendarService } from '#calendar/calendar.service';
import { Dates } from '#core/dates/dates.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { type PagedList, pagedList, type RowsPage } from '#widgets/lists/paged-list';
import { type EntryRow, inGroups, periodOf, withPage } from './entry-rows';

/** Up to this number of rows, a reload reads the whole list. */
const NEAR_TOP = 90;
/** At most this many rows are visible at once. */
const IN_SIGHT = 28;

export interface ReadEntry<T> {
  entry: T;
  key: string;
  /** When it happened; undefined for planned activities. */
  at?: string;
}

interface Source<T, Q, F> {
  /** Whose history it is. Another one empties the list. */
  question: () => Q;
  filter: WritableSignal<F>;
  /** Fails with a translation key, which is also shown as a notice. */
  read: (
    cursor: string,
    question: NonNullable<Q>,
    filter: F,
  ) => Observable<{ entries: ReadEntry<T>[]; cursor: string }>;
}

/**
 * The entries of a history, page by page. Reloads them when the calendar changes, when their screen is shown again, and
 * when the connection is back. In long lists it reloads only the first page and the visible rows, which is faster and
 * keeps the scroll position.
 */
export class EntryPages<T, Q, F> {
  readonly list: PagedList<EntryRow<T>>;

  readonly #dates = inject(Dates);
  readonly #source: Source<T, Q, F>;
  readonly #stale = new Subject<void>();
  /** The cursor after the last loaded row. */
  #cursor = '';
  /** The filter of the shown rows. */
  #answered?: F;

  constructor(source: Source<T, Q, F>) {
    this.#source = source;
    const notices = inject(NoticeService);
    this.list = pagedList({
      question: source.question,
      key: (row: EntryRow<T>) => row.key,
      arrange: inGroups,
      load: (cursor, question) => {
        const filter = source.filter();
        const isLong = this.list.reach > NEAR_TOP && this.list.rows().length > NEAR_TOP;
        const deep = !cursor && isLong && filter === this.#answered;
        return (deep ? this.#inSight(question) : this.#page(cursor, question)).pipe(
          tap({
            next: (page) => {
              this.#cursor = page.cursor ?? '';
              this.#answered = filter;
            },
            error: (key: string) => {
              notices.error(key);
              if (this.list.rows().length) source.filter.set(this.#answered!);
            },
          }),
        );
      },
    });
    const screen: Screen = inject(Screen);
    const reconnected = inject(ConnectionStatusService).isConnected().pipe(skip(1), filter(Boolean));
    merge(this.#stale, inject(CalendarService).changed, screen.shownAgain, reconnected)
      // Several of these often fire for the same change.
      .pipe(auditTime(0), takeUntilDestroyed())
      .subscribe(() => this.list.restart());
  }

  reload(): void {
    this.#stale.next();
  }

  /** The rows of the former filter stay until the new ones arrive. If these can't be read, it counts again. */
  choose(filter: F): void {
    this.#source.filter.set(filter);
    this.list.reach = 0;
    this.list.restart();
  }

  #page(cursor: string, question: NonNullable<Q>): Observable<RowsPage<EntryRow<T>>> {
    return this.#source.read(cursor, question, this.#source.filter()).pipe(
      map(({ entries, cursor: next }) => {
        const [today, { timeZone }] = [this.#dates.today(), this.#dates.style()];
        const rows = entries.map(({ entry, key, at }) => ({
          entry,
          key,
          page: cursor,
          group: periodOf(at, today, timeZone),
        }));
        return { rows, cursor: next };
      }),
    );
  }

  #inSight(question: NonNullable<Q>): Observable<RowsPage<EntryRow<T>>> {
    const { reach } = this.list;
    const known: RowsPage<EntryRow<T>> = { rows: this.list.loaded(), cursor: this.#cursor };
    const inSight = this.list.rows().slice(reach - IN_SIGHT, reach);
    const cursors = [...new Set(['', ...inSight.map((row) => row.page)])];
    return forkJoin(cursors.map((cursor) => this.#page(cursor, question))).pipe(
      map((pages) => pages.reduce((all, page, i) => withPage(all, cursors[i]!, page), known)),
    );
  }
}
