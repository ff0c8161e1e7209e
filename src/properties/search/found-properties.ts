import { computed, signal } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { nextPageCursor, type PageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { PagedList, type RowsPage } from '#widgets/lists/paged-list';
import { isValidDbId, type Property, type PropertyKeys } from '../property';

/** A page of properties. The first one may include partners' properties. */
export interface FoundPage {
  properties: readonly Property[];
  cursor: string;
  count?: number;
  database?: string;
  networks?: readonly (FoundPage & { name?: string; database: string })[];
}

export interface FoundNetwork {
  name: string;
  database: string;
  list: PagedList<Property>;
}

/** A unique key for rows: partners may use the same `db_id`, and properties that aren't uploaded have none. */
export function propertyKey({ db_id, _id, member_database }: PropertyKeys): string {
  return `${member_database ?? ''}:${isValidDbId(db_id) ? db_id : _id}`;
}

/** Whether the row is the property with these keys. Only known keys are compared. */
export function isNamed(
  row: PropertyKeys & Partial<Property>,
  { db_id, _id, code, database, member_database }: PropertyKeys,
): boolean {
  if (database ? database !== row.database : row.network) return false;
  if (member_database && member_database !== row.member_database) return false;
  return isValidDbId(db_id)
    ? String(row.db_id) === db_id
    : isValidDbId(code)
      ? row.code === code
      : !!_id && row._id === _id;
}

/** The results of a list or search: the agency's own properties, and a separately paged list for each partner. */
export class FoundProperties {
  readonly #read: (at: PageCursor, database: string | undefined) => Observable<FoundPage>;
  readonly #networks = signal<readonly FoundNetwork[]>([]);
  /** The database of the first page, which further pages use. */
  #database?: string;

  readonly list = new PagedList<Property>({ key: propertyKey, load: (cursor) => this.#own(cursor) });
  readonly networks = this.#networks.asReadonly();
  readonly networkGroupCount = computed(() => this.networks().reduce((sum, { list }) => sum + (list.count() ?? 0), 0));

  /** `read` gets the database for further pages. It is undefined for the first one. */
  constructor(read: (at: PageCursor, database: string | undefined) => Observable<FoundPage>) {
    this.#read = read;
  }

  /** Starts again with empty lists, after the question has changed. */
  begin(): void {
    this.stop();
    this.#networks.set([]);
    this.list.restart(true);
  }

  stop(): void {
    for (const { list } of [this, ...this.networks()]) list.stop();
  }

  #own(cursor: string): Observable<RowsPage<Property>> {
    const at = readPageCursor(cursor);
    return this.#read(at, cursor ? this.#database : undefined).pipe(
      map((page) => {
        if (!cursor) this.#takeNetworks(page);
        return toRows(page, at, page.database);
      }),
    );
  }

  /** Adds the partners of a reply. Known ones keep their rows when the same question is read again. */
  #takeNetworks({ database, networks = [] }: FoundPage): void {
    this.#database = database;
    this.#networks.update((known) =>
      networks.map((group) => known.find((one) => one.database === group.database) ?? this.#network(group)),
    );
  }

  #network(first: NonNullable<FoundPage['networks']>[number]): FoundNetwork {
    const { name = '', database } = first;
    const list = new PagedList<Property>({
      key: propertyKey,
      load: (cursor) => {
        const at = readPageCursor(cursor);
        return (cursor ? this.#read(at, database) : of(first)).pipe(map((page) => toRows(page, at, database)));
      },
    });
    list.restart();
    return { name, database, list };
  }
}

/** Adds the database to each row, which is needed to read the property. */
function toRows({ properties, cursor, count }: FoundPage, at: PageCursor, database?: string): RowsPage<Property> {
  const rows = database ? properties.map((property) => ({ ...property, database })) : properties;
  return { rows, cursor: nextPageCursor(at, cursor), count };
}
