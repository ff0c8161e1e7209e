import { computed, inject, signal } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { forgetChoice, readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { Dates } from '#core/dates/dates.service';
import { addDays, type Day } from '#core/dates/day';
import type { ListPlace } from '#widgets/lists/list-view';
import { PagedList } from '#widgets/lists/paged-list';
import type { LeaseSummary } from '../lease';
import type { LeaseList, LeaseSearch } from '../lease-answers';
import { leaseSmartLists, rangedLeaseLists } from '../lease-smart-lists';
import { LeaseService } from '../lease.service';
import { leasePage } from './lease-pages';

export const leaseSmartFilter = textChoice('lease_smart_filter', 'agency');
export const USUAL_LIST = 'actives_except_vacation_rental';
const RANGE_DAYS = 30;

export type LeaseTotals = Omit<LeaseList, 'leases' | 'cursor'>;

/** The leases of the page and the one question that they answer, so that rows, title and totals always agree. */
export class LeaseRows {
  readonly #leases = inject(LeaseService);
  readonly #dates = inject(Dates);
  readonly #smartList = signal<string | undefined>(undefined);
  readonly #search = signal<LeaseSearch | undefined>(undefined);
  readonly #range = signal(this.#usualRange());
  readonly #totals = signal<LeaseTotals | undefined>(undefined);
  #wantsFirst = false;

  /** Nothing while a search is shown. */
  readonly selectedSmartList = computed(() => (this.#search() ? undefined : (this.#smartList() ?? USUAL_LIST)));
  readonly search = this.#search.asReadonly();
  /** Only of the lists that have one. */
  readonly range = computed(() =>
    rangedLeaseLists.includes(this.selectedSmartList() ?? '') ? this.#range() : undefined,
  );
  readonly totals = this.#totals.asReadonly();
  readonly place = signal<ListPlace | undefined>(undefined);
  /** The first row of a list that somebody has asked for; where there is room it opens by itself. */
  readonly firstFound = new Subject<LeaseSummary>();
  readonly list = new PagedList<LeaseSummary>({
    load: (text) =>
      leasePage(text, (cursor, page) => this.#read(cursor, page).pipe(tap((reply) => page || this.#take(reply)))),
  });

  /** With the list that was chosen last. Rows that were left a while ago show until the new ones are there. */
  start(openFirst: boolean): void {
    if (this.list.rows().length) return this.refresh();
    const stored = readChoice(leaseSmartFilter);
    const known = leaseSmartLists.some(({ filter }) => filter === stored);
    this.#ask(known ? stored : undefined, undefined, known && openFirst);
  }

  onSmartListSelected(filter: string): void {
    if (filter !== this.selectedSmartList()) this.#range.set(this.#usualRange());
    writeChoice(leaseSmartFilter, filter);
    this.#ask(filter, undefined, true);
  }

  onSearchLeases(search: LeaseSearch): void {
    if (!search.search_text?.trim()) return;
    forgetChoice(leaseSmartFilter);
    this.#ask(undefined, search, true);
  }

  onDateRangeChanged(changes: { start?: Day; end?: Day }): void {
    const [before, range] = [this.#range(), { ...this.#range(), ...changes }];
    if (range.start === before.start && range.end === before.end) return;
    this.#range.set(range);
    this.#ask(this.#smartList(), undefined, false);
  }

  /** The next visit still begins with the list that was chosen. */
  showUsual(): void {
    this.#ask(undefined, undefined, false);
  }

  refresh(openFirst = false): void {
    this.#wantsFirst = openFirst && !!(this.#smartList() ?? this.#search());
    this.list.restart();
  }

  #ask(smartList: string | undefined, search: LeaseSearch | undefined, openFirst: boolean): void {
    this.#smartList.set(smartList);
    this.#search.set(search);
    this.#totals.set(undefined);
    this.place.set(undefined);
    this.#wantsFirst = openFirst;
    this.list.restart(true);
  }

  #read(cursor: string, page: number): Observable<LeaseList> {
    const [smartList, search, { start, end }] = [this.#smartList(), this.#search(), this.#range()];
    if (smartList) return this.#leases.searchLeasesBySmartList(smartList, start, end, cursor, page);
    return search ? this.#leases.searchLeases(search, cursor, page) : this.#leases.getContracts(cursor, page);
  }

  #take({ leases: [first], cursor: _, ...totals }: LeaseList): void {
    this.#totals.set(totals);
    if (first && this.#wantsFirst) this.firstFound.next(first);
    this.#wantsFirst = false;
  }

  #usualRange(): { start: Day; end: Day } {
    const start = this.#dates.today();
    return { start, end: addDays(start, RANGE_DAYS) };
  }
}
