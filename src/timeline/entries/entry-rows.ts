import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { RowsPage } from '#widgets/lists/paged-list';

export interface EntryRow<T> {
  entry: T;
  key: string;
  /** The cursor that its page was read with. */
  page: string;
  /** "future", "today", or a month such as "2026-03". */
  group: string;
}

export function periodOf(at: string | undefined, today: Day, timeZone: string): string {
  if (at === undefined) return 'future';
  const day = readClock(at, timeZone)?.day ?? '';
  return day === today ? 'today' : day.slice(0, 7);
}

/** The rows that are known, with one of their pages as it is now. */
export function withPage<T>(
  known: RowsPage<EntryRow<T>>,
  cursor: string,
  page: RowsPage<EntryRow<T>>,
): RowsPage<EntryRow<T>> {
  const from = cursor ? known.rows.findIndex((row) => row.page === cursor) : 0;
  if (from < 0) return known;
  const keys = new Set(page.rows.map((row) => row.key));
  const rows = [...known.rows.slice(0, from).filter((row) => !keys.has(row.key)), ...page.rows];
  const joint = known.rows.findIndex((row) => row.key === page.rows.at(-1)?.key);
  // Where the page doesn't end among the known rows, something may lie in between: the list goes on from the page.
  if (!page.cursor || joint < 0) return { rows, cursor: page.cursor };
  return { rows: [...rows, ...known.rows.slice(joint + 1)], cursor: known.cursor };
}
