import { computed, DestroyRef, effect, inject, type Signal, signal, untracked } from '@angular/core';
import {
  defaultIfEmpty,
  defer,
  EMPTY,
  expand,
  map,
  type Observable,
  type Subscription,
  take,
  tap,
  toArray,
} from 'rxjs';
import { RequestError } from '#core/requests/request-error';

export type RowKey = string | number;

/** A page of rows. Without a cursor it is the last one. */
export interface RowsPage<T> {
  rows: readonly T[];
  cursor?: string | null;
  /** The total number of rows, if the service knows it. */
  count?: number;
}

export interface PagedListOptions<T> {
  /** Reads the page at a cursor; an empty cursor stands for the first page. */
  load: (cursor: string) => Observable<RowsPage<T>>;
  /** Identifies a row after an edit; by default its `db_id`. */
  key?: (row: T) => RowKey;
  /** Orders the loaded rows, such as by groups. */
  arrange?: (rows: readonly T[]) => readonly T[];
  /** `restart` reads at most this many pages to restore the scroll position. More would take too long. */
  mostPages?: number;
  /** Brings the rows back if reading them for a new question fails. The screen must say that it failed. */
  keepsRows?: boolean;
}

interface LoadedRows<T> {
  rows: readonly T[];
  count: number | undefined;
  cursor: string | undefined;
}

type Edit<T> = (rows: readonly T[]) => readonly T[];

const MOST_PAGES = 20;

/** Rows that are loaded page by page, with the state of the loading. */
export class PagedList<T> {
  readonly key: (row: T) => RowKey;
  /** How many rows `restart` must load to keep the scroll position. `long-list` sets it. */
  reach = 0;

  readonly #load: PagedListOptions<T>['load'];
  readonly #mostPages: number;
  readonly #rows = signal<readonly T[]>([]);
  readonly #count = signal<number | undefined>(undefined);
  /** The cursor of the next page; empty at the end, undefined before the first read. */
  readonly #cursor = signal<string | undefined>(undefined);
  readonly #reading = signal<'rows' | 'more' | undefined>(undefined);
  readonly #failed = signal<RequestError | undefined>(undefined);
  readonly #moreFailed = signal<RequestError | undefined>(undefined);
  #read?: Subscription;
  /** Edits since the current request started. Its answer may lack them, so they are applied again. */
  #edits: Edit<T>[] = [];
  readonly #keepsRows: boolean;
  /** What `keepsRows` brings back. */
  #former?: LoadedRows<T> | undefined;

  /** In the order in which they were loaded. */
  readonly loaded = this.#rows.asReadonly();
  readonly rows: Signal<readonly T[]>;
  readonly ended = computed(() => this.#cursor() === '');
  /** Whether further rows may follow. Not if the first page has failed, also if a row was added since. */
  readonly goesOn = computed(() => !!(this.#cursor() ?? this.loading()));
  /** Undefined until it is known. */
  readonly count = computed(() => this.#count() ?? (this.ended() ? this.#rows().length : undefined));
  readonly loading = computed(() => this.#reading() === 'rows');
  readonly loadingMore = computed(() => this.#reading() === 'more');
  /** Stays until the next `restart`, also while older rows are shown and further ones are loaded. */
  readonly failed = this.#failed.asReadonly();
  readonly moreFailed = this.#moreFailed.asReadonly();

  constructor({ load, key = keyOf, arrange, mostPages = MOST_PAGES, keepsRows = false }: PagedListOptions<T>) {
    this.#keepsRows = keepsRows;
    this.rows = arrange ? computed(() => arrange(this.loaded())) : this.loaded;
    this.#mostPages = mostPages;
    this.#load = load;
    this.key = key;
  }

  /** Loads the rows from the first page. The old rows stay until then, unless `newQuestion` is set. */
  restart(newQuestion = false): void {
    if (newQuestion) {
      const shown = { rows: this.#rows(), count: this.#count(), cursor: this.#cursor() };
      const former = this.#keepsRows && shown.rows.length ? shown : this.#former;
      this.clear();
      this.#former = former;
    }
    this.#start('rows', '');
  }

  /** Loads the next page, or tries again after a failure. Does nothing at the end or while loading. */
  more(): void {
    const cursor = this.#cursor();
    if (cursor && !this.#reading()) this.#start('more', cursor);
  }

  /** Removes all rows. The list stays empty until the next `restart`. */
  clear(): void {
    this.stop();
    if (this.#rows().length) this.reach = 0;
    this.#rows.set([]);
    this.#count.set(undefined);
    this.#cursor.set(undefined);
    this.#failed.set(undefined);
    this.#moreFailed.set(undefined);
    this.#former = undefined;
  }

  /** Cancels the current request. */
  stop(): void {
    this.#read?.unsubscribe();
    this.#reading.set(undefined);
  }

  replace(key: RowKey, row: T): void {
    this.#edit((rows) => {
      const index = rows.findIndex((other) => this.key(other) === key);
      return index < 0 ? rows : rows.with(index, row);
    });
  }

  remove(key: RowKey): void {
    this.#edit((rows) => rows.filter((row) => this.key(row) !== key));
  }

  /** Inserts a row before the first one that `before` accepts, or at the end; by default at the top. */
  insert(row: T, before: (other: T) => boolean = () => true): void {
    const key = this.key(row);
    this.#edit((rows) => {
      const known = rows.findIndex((other) => this.key(other) === key);
      if (known >= 0) return rows.with(known, row);
      const index = rows.findIndex(before);
      return rows.toSpliced(index < 0 ? rows.length : index, 0, row);
    });
  }

  #edit(edit: Edit<T>): void {
    if (this.#reading()) this.#edits.push(edit);
    this.#apply(edit);
  }

  #apply(edit: Edit<T>): void {
    const before = this.#rows();
    const after = edit(before);
    this.#rows.set(after);
    this.#count.update((count) => (count === undefined ? undefined : count + after.length - before.length));
  }

  #start(reading: 'rows' | 'more', cursor: string): void {
    this.#read?.unsubscribe();
    this.#reading.set(reading);
    if (reading === 'rows') this.#failed.set(undefined);
    this.#moreFailed.set(undefined);
    this.#edits = [];
    let length = reading === 'more' ? this.#rows().length : 0;
    this.#read = this.#page(cursor)
      .pipe(
        expand((page, pages) => {
          length += page.rows.length;
          return page.cursor && length < this.reach && pages + 1 < this.#mostPages ? this.#page(page.cursor) : EMPTY;
        }),
        toArray(),
      )
      .subscribe({
        next: (pages) => this.#arrive(pages, reading === 'more'),
        error: (error: unknown) => {
          this.#reading.set(undefined);
          if (this.#former) this.#bringBack(this.#former);
          else (reading === 'rows' ? this.#failed : this.#moreFailed).set(RequestError.from(error));
        },
      });
  }

  #page(cursor: string): Observable<RowsPage<T>> {
    return defer(() => this.#load(cursor)).pipe(
      take(1),
      defaultIfEmpty<RowsPage<T>, RowsPage<T>>({ rows: [] }),
      // Otherwise the list would load this page forever.
      map((page) => (page.cursor === cursor ? { ...page, cursor: '' } : page)),
    );
  }

  #bringBack({ rows, count, cursor }: LoadedRows<T>): void {
    this.#former = undefined;
    this.#rows.set(rows);
    this.#count.set(count);
    this.#cursor.set(cursor);
  }

  #arrive(pages: readonly RowsPage<T>[], more: boolean): void {
    const last = pages.at(-1)!;
    this.#former = undefined;
    // If new rows have pushed a known row to this page, keep it only here.
    const added = new Map(pages.flatMap(({ rows }) => rows.map((row) => [this.key(row), row])));
    const kept = more ? this.#rows().filter((row) => !added.has(this.key(row))) : [];
    this.#rows.set([...kept, ...added.values()]);
    this.#cursor.set(last.cursor ?? '');
    if (last.count !== undefined || !more) this.#count.set(last.count);
    this.#reading.set(undefined);
    for (const edit of this.#edits) this.#apply(edit);
  }
}

export interface QuestionOptions<T, Q> extends Pick<PagedListOptions<T>, 'key' | 'arrange' | 'keepsRows'> {
  /** What the rows depend on, such as a filter. Each new value loads the list again; undefined empties it. */
  question?: () => Q;
  load: (cursor: string, question: NonNullable<Q>) => Observable<RowsPage<T>>;
}

/** A `PagedList` that loads by itself, and cancels its request when the calling screen closes. */
export function pagedList<T, Q = true>({ question, load, ...options }: QuestionOptions<T, Q>): PagedList<T> {
  let asked: Q | true | undefined;
  /** The question of the shown rows, to which their cursor belongs. */
  let answered: Q | true | undefined;
  const list = new PagedList<T>({
    load: (cursor) => {
      const asks = cursor ? answered : asked;
      return load(cursor, asks as NonNullable<Q>).pipe(tap(() => (answered = asks)));
    },
    ...options,
  });
  effect(() => {
    asked = question ? question() : true;
    untracked(() => (asked === undefined || asked === null ? list.clear() : list.restart(true)));
  });
  inject(DestroyRef).onDestroy(() => list.stop());
  return list;
}

/** The default key of a row: the `db_id` of stored records. */
export function keyOf(row: unknown): RowKey {
  const key = (row as { db_id?: RowKey } | undefined)?.db_id;
  if (key === undefined) throw new Error('Rows without a db_id need a key.');
  return key;
}
