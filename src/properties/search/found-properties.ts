import { computed, signal } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { nextPageCursor, type PageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { PagedList, type RowsPage } from '#widgets/lists/paged-list';
import { isValidDbId, type Property, type PropertyKeys } from '../property';

/** A page of properties. The first one also tells what partner networks have. */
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

/** Agencies of a network may use the same keys, and what only this device knows has none of the server's. */
export function propertyKey({ db_id, _id, member_database }: PropertyKeys): string {
  return `${member_database ?? ''}:${isValidDbId(db_id) ? db_id : _id}`;
}

/** Whether the row is the property that was named, by whichever keys. */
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

/** What one question has found: the agency's own properties, and those of each network, which page on by themselves. */
export class FoundProperties {
  readonly #read: (at: PageCursor, database: string | undefined) => Observable<FoundPage>;
  readonly #networks = signal<readonly FoundNetwork[]>([]);
  /** The agency that has answered the first page. */
  #database?: string;

  readonly list = new PagedList<Property>({ key: propertyKey, load: (cursor) => this.#own(cursor) });
  readonly networks = this.#networks.asReadonly();
  readonly networkGroupCount = computed(() => this.networks().reduce((sum, { list }) => sum + (list.count() ?? 0), 0));

  /** Further pages are read with the database that they come from. */
  constructor(read: (at: PageCursor, database: string | undefined) => Observable<FoundPage>) {
    this.#read = read;
  }

  /** The question has changed. */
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

  /** When the same question is asked again, the networks stay as far as they were read. */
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

/** Each row knows where it has to be asked for. */
function toRows({ properties, cursor, count }: FoundPage, at: PageCursor, database?: string): RowsPage<Property> {
  const rows = database ? properties.map((property) => ({ ...property, database })) : properties;
  return { rows, cursor: nextPageCursor(at, cursor), count };
}
