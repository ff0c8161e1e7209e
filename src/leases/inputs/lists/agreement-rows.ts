import { computed, inject, signal } from '@angular/core';
import { type Observable, Subject, tap } from 'rxjs';
import { forgetChoice, readChoice, type textChoice, writeChoice } from '#core/choices/local-choices';
import { Dates } from '#core/dates/dates.service';
import { addDays, type Day } from '#core/dates/day';
import { NoticeService } from '#core/notices/notice.service';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { PagedList, type RowsPage } from '#widgets/lists/paged-list';

const RANGE_DAYS = 30;

export interface DayRange {
  start: Day;
  end: Day;
}

export interface AgreementLists {
  /** Stores the list that the user chose last. */
  choice: ReturnType<typeof textChoice>;
  /** The default list. */
  usual: string;
  all: readonly { filter: string }[];
  /** Lists with a range of days that the user chooses. */
  ranged: readonly string[];
  /** The translation key of the notice when another list can't be loaded. */
  failed: string;
}

/** Either a search, a smart list, or neither for the default list. */
export interface AgreementsQuestion<Search> {
  smartList?: string;
  search?: Search;
  range: DayRange;
}

/** `totals` is used only from the first page. */
export type AgreementsPage<Row, Totals> = RowsPage<Row> & { totals: Totals };

export interface AgreementRow {
  db_id: string | null;
  code: string | null;
}

/** For components that only show rows, whatever the search and totals are. */
export type AnyAgreementRows<Row> = AgreementRows<Row, { search_text?: string }, unknown>;

/**
 * The rows of a list page together with the search or smart list that they belong to, so that rows, title and totals
 * always match.
 */
export abstract class AgreementRows<Row, Search extends { search_text?: string }, Totals> {
  readonly #dates = inject(Dates);
  readonly #notices = inject(NoticeService);
  readonly #lists: AgreementLists;
  readonly #smartList = signal<string | undefined>(undefined);
  readonly #search = signal<Search | undefined>(undefined);
  /** The range that the user has chosen. */
  readonly #range = signal<DayRange | undefined>(undefined);
  /** The default range. Set again with every reading, since a page may stay open overnight. */
  readonly #usualRange = signal(this.#nextDays());
  readonly #totals = signal<Totals | undefined>(undefined);
  #wantsFirst = false;
  /** Goes back to the list whose rows return if another one can't be loaded. */
  #goBack?: (() => void) | undefined;

  /** Undefined during a search. */
  readonly selectedSmartList = computed(() => (this.#search() ? undefined : (this.#smartList() ?? this.#lists.usual)));
  readonly showsUsual = computed(() => this.selectedSmartList() === this.#lists.usual);
  readonly search = this.#search.asReadonly();
  /** Undefined for lists without a range. */
  readonly range = computed(() =>
    this.#lists.ranged.includes(this.selectedSmartList() ?? '') ? this.#shownRange() : undefined,
  );
  readonly totals = this.#totals.asReadonly();
  readonly place = signal<ListPlace | undefined>(undefined);
  /** Emits the first row after the user chose a list or searched. Desktops open it. */
  readonly firstFound = new Subject<Row>();
  readonly list = new PagedList<Row>({
    keepsRows: true,
    load: (cursor) =>
      this.read({ smartList: this.#smartList(), search: this.#search(), range: this.#shownRange() }, cursor).pipe(
        tap({ next: (page) => cursor || this.#take(page), error: () => this.#fail() }),
      ),
  });

  constructor(lists: AgreementLists) {
    this.#lists = lists;
  }

  protected abstract read(
    question: AgreementsQuestion<Search>,
    cursor: string,
  ): Observable<AgreementsPage<Row, Totals>>;

  /**
   * Starts with the list that the user chose last, and with its first row if `openFirst` is set. If there are rows from
   * an earlier visit, they stay until the new ones arrive.
   */
  start(openFirst: boolean): void {
    const stored = this.#storedList();
    if (!this.list.rows().length) return this.#ask(stored, undefined, !!stored && openFirst);
    const opens = openFirst && !!stored && !this.isNarrowed();
    if (opens) this.place.set(undefined);
    this.refresh(opens);
  }

  /** Whether the rows differ from those with which a new page begins. */
  isNarrowed(): boolean {
    return (
      !!this.#search() || !!this.#range() || this.selectedSmartList() !== (this.#storedList() ?? this.#lists.usual)
    );
  }

  /** Call this when the user opens a row, so that the first row of a later answer doesn't replace it. */
  keepOpened(): void {
    this.#wantsFirst = false;
  }

  onSmartListSelected(filter: string): void {
    writeChoice(this.#lists.choice, filter);
    this.#ask(filter, undefined, true);
  }

  onSearch(search: Search, openFirst = true): void {
    if (!search.search_text?.trim()) return;
    forgetChoice(this.#lists.choice);
    this.#ask(undefined, search, openFirst);
  }

  onDateRangeChanged(changes: Partial<DayRange>): void {
    const before = this.#shownRange();
    const range = { ...before, ...changes };
    if (range.start === before.start && range.end === before.end) return;
    this.#keepWayBack();
    this.#range.set(range);
    this.#ask(this.#smartList(), undefined, false);
  }

  /** Shows the default list without changing the stored choice. */
  showUsual(): void {
    this.#ask(this.#lists.usual, undefined, false);
  }

  /** Shows the default list as on a first visit. It also has records that were made just now. */
  showPlain(): void {
    this.#ask(undefined, undefined, false);
  }

  refresh(openFirst = false): void {
    this.#wantsFirst = openFirst && !!(this.#smartList() ?? this.#search());
    this.#usualRange.set(this.#nextDays());
    this.list.restart();
  }

  protected forgetRange(): void {
    this.#keepWayBack();
    this.#range.set(undefined);
  }

  #ask(smartList: string | undefined, search: Search | undefined, openFirst: boolean): void {
    this.#keepWayBack();
    // A range counts only for the list for which it was chosen.
    if (search || (smartList ?? this.#lists.usual) !== this.selectedSmartList()) this.#range.set(undefined);
    this.#smartList.set(smartList);
    this.#search.set(search);
    this.#totals.set(undefined);
    this.place.set(undefined);
    this.#wantsFirst = openFirst;
    this.#usualRange.set(this.#nextDays());
    this.list.restart(true);
  }

  #storedList(): string | undefined {
    const stored = readChoice(this.#lists.choice);
    return this.#lists.all.find(({ filter }) => filter === stored)?.filter;
  }

  #take({ rows: [first], totals }: AgreementsPage<Row, Totals>): void {
    this.#totals.set(totals);
    if (first && this.#wantsFirst) this.firstFound.next(first);
    this.#wantsFirst = false;
    this.#goBack = undefined;
  }

  #fail(): void {
    this.#wantsFirst = false;
    if (this.#goBack) this.#notices.error(this.#lists.failed);
    this.#goBack?.();
    this.#goBack = undefined;
  }

  #keepWayBack(): void {
    if (!this.list.rows().length || this.#goBack) return;
    const [smartList, search, range] = [this.#smartList(), this.#search(), this.#range()];
    const [totals, place] = [this.#totals(), this.place()];
    this.#goBack = () => {
      this.#smartList.set(smartList);
      this.#search.set(search);
      this.#range.set(range);
      this.#totals.set(totals);
      this.place.set(place);
    };
  }

  #shownRange(): DayRange {
    return this.#range() ?? this.#usualRange();
  }

  #nextDays(): DayRange {
    const start = this.#dates.today();
    return { start, end: addDays(start, RANGE_DAYS) };
  }
}
