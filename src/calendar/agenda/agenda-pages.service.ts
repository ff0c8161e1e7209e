import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Subject, type Subscription } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { addMonths, type Day, firstOfMonth, lastOfMonth, partsOf } from '#core/dates/day';
import { type CalendarEntry, toEntry } from '../calendar-entry';
import type { CalendarEvents, Holiday } from '../calendar-item';
import { CalendarService } from '../calendar.service';
import type { Stretch } from './agenda-rows';

/** "asc" reads the next later page, "desc" the next earlier one. */
export type Order = 'asc' | 'desc';

interface Read extends Stretch {
  entries: readonly CalendarEntry[];
  cursor_fw: string;
  cursor_rw: string;
}

/** How many empty months to add when a page brings no items. */
const MONTHS = 10;

/** One user's items, read page by page from a day in both directions. */
@Injectable()
export class AgendaPages {
  readonly #calendar = inject(CalendarService);
  readonly #dates = inject(Dates);
  #question = { user_id: '', anchor: '' };
  #request?: Subscription;
  #failedOrder: Order | undefined;

  readonly read = signal<Read | undefined>(undefined);
  /** Keyed by year. */
  readonly holidays = signal<ReadonlyMap<number, readonly Holiday[]>>(new Map());
  readonly failed = signal(false);
  /** Emits after each request, whether it succeeded or failed. */
  readonly ended = new Subject<Order | undefined>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#request?.unsubscribe());
  }

  get busy(): boolean {
    return this.#request?.closed === false;
  }

  /** Reads the first page, and drops a request that is under way. Rows of the same user stay until the reply arrives. */
  start(user_id: string, anchor: Day): void {
    this.#request?.unsubscribe();
    if (user_id !== this.#question.user_id) this.read.set(undefined);
    this.#question = { user_id, anchor };
    this.#ask(undefined);
  }

  more(order: Order): void {
    if (!this.busy && this.read()) this.#ask(order);
  }

  /** Reads one more page where a year of the list has no holidays yet: each reply has those of a single year. */
  completeHolidays(): void {
    const read = this.read();
    const year = read && this.#lackingYear(read);
    if (year) this.more(year < partsOf(this.#question.anchor).year ? 'desc' : 'asc');
  }

  retry(): void {
    if (!this.busy) this.#ask(this.#failedOrder);
  }

  #ask(order: Order | undefined): void {
    const { user_id, anchor } = this.#question;
    const before = order && this.read();
    const known = before ?? { entries: [], from: anchor, to: anchor, cursor_fw: '', cursor_rw: '' };
    const holiday_year = this.#holidayYear(known, order);
    const cursors = {
      cursor_fw: order === 'asc' ? known.cursor_fw : '',
      cursor_rw: order === 'desc' ? known.cursor_rw : '',
    };
    this.failed.set(false);
    this.#request = this.#calendar
      .getCalendarEvents({ schedule: true, holiday_year, ...partsOf(anchor), user_id, ...cursors })
      .subscribe({
        next: (reply) => {
          this.holidays.update((years) => new Map(years).set(holiday_year, reply.holidays ?? []));
          this.read.set(this.#withPage(known, reply, order));
          this.ended.next(order);
        },
        error: () => {
          this.#failedOrder = order;
          this.failed.set(true);
          this.ended.next(order);
        },
      });
  }

  #withPage(known: Read, reply: CalendarEvents, order: Order | undefined): Read {
    const { timeZone } = this.#dates.style();
    const keys = new Set(known.entries.map(({ key }) => key));
    const added = reply.calendar_items.map((item) => toEntry(item, timeZone)).filter(({ key }) => !keys.has(key));
    // The first page may include an item that began before the anchor. The days before the anchor are still unread.
    const days = [known.from, known.to, ...added.map(({ first }) => first)].sort();
    const reached = order === 'desc' ? { from: days[0]! } : { to: days.at(-1)! };
    const entries = [...known.entries];
    // Pages of earlier items begin with the latest.
    for (const entry of added) entries[order === 'desc' || entry.allDay ? 'unshift' : 'push'](entry);
    const read = { ...known, entries, ...reached };
    if (order !== 'desc') read.cursor_fw = reply.cursor_fw || known.cursor_fw;
    if (order !== 'asc') read.cursor_rw = reply.cursor_rw || known.cursor_rw;
    if (added.length) return read;
    return order === 'desc'
      ? { ...read, from: firstOfMonth(addMonths(known.from, -MONTHS)) }
      : { ...read, to: lastOfMonth(addMonths(known.to, MONTHS)) };
  }

  /** The year to ask holidays for: one in the list that has none yet, otherwise the next one in this direction. */
  #holidayYear(stretch: Stretch, order: Order | undefined): number {
    const [first, last] = [partsOf(stretch.from).year, partsOf(stretch.to).year];
    if (!order) return first;
    return this.#lackingYear(stretch) ?? (order === 'desc' ? first - 1 : last + 1);
  }

  #lackingYear({ from, to }: Stretch): number | undefined {
    for (let year = partsOf(from).year; year <= partsOf(to).year; year++) if (!this.holidays().has(year)) return year;
    return undefined;
  }
}
