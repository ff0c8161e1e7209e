import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { RowsPage } from '#widgets/lists/paged-list';

export interface EntryRow<T> {
  entry: T;
  key: string;
  /** The cursor of its page. */
  page: string;
  /** "future", "today", or a month such as "2026-03". */
  group: string;
}

export function periodOf(at: string | undefined, today: Day, timeZone: string): string {
  if (at === undefined) return 'future';
  const day = readClock(at, timeZone)?.day ?? '';
  return day === today ? 'today' : day.slice(0, 7);
}

/** Puts the rows of a group together, for example a note that waits for its upload since yesterday. */
export const inGroups = <T>(rows: readonly EntryRow<T>[]): EntryRow<T>[] =>
  [...Map.groupBy(rows, ({ group }) => group).values()].flat();

/** Replaces one page in the known rows with a newer version. */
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
  // If the page's last row is unknown, there may be new rows behind it, so drop the known ones and read on from here.
  if (!page.cursor || joint < 0) return { rows, cursor: page.cursor };
  return { rows: [...rows, ...known.rows.slice(joint + 1)], cursor: known.cursor };
}
