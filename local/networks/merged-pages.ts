/*
 * Joins the separately stored property lists of several agencies into one list that is read page
 * by page. Each call reads the next rows of every list that hasn't ended, picks the first row by
 * the given comparison until the page is full, and packs the new positions into the cursor.
 * Nothing is kept between calls. The comparison must match the order in which the sources read, or
 * the merge goes wrong.
 */
import type { StoredProperty } from '#local/properties/property-records';
import type { Page } from '#local/store/collection';
import type { PropertyOrder, SentPropertySearch } from '#properties/property-search';

export interface Source {
  agency: string;
  /** Reads a page of the agency's own list, which is already in the common order. */
  read: (cursor: string, limit: number) => Page<StoredProperty>;
}

type Compare = (a: StoredProperty, b: StoredProperty) => number;

/**
 * The size of the merged page and also of each read, so a list can't run dry too early even if one
 * agency fills the whole page.
 */
const PAGE = 20;

/**
 * Merges the lists of several agencies into one page. The cursor holds the position in each list; lists that have ended
 * are left out.
 */
export function mergedPage(
  sources: readonly Source[],
  cursor: string,
  compare: Compare,
): Page<{ agency: string; stored: StoredProperty }> {
  const places = readPlaces(cursor);
  const [open, ended] = [
    sources.filter(({ agency }) => !places || agency in places),
    sources.filter(({ agency }) => places && !(agency in places)),
  ];
  const lists = open.map((source) => {
    const from = places?.[source.agency] ?? '';
    return { source, from, taken: 0, page: source.read(from, PAGE) };
  });
  const rows: { agency: string; stored: StoredProperty }[] = [];
  while (rows.length < PAGE) {
    // Comparing the next row of each list is enough, because each list is sorted. The sort is
    // stable, so the earlier source wins a tie.
    const [next] = lists
      .filter((list) => list.taken < list.page.rows.length)
      .sort((a, b) => compare(a.page.rows[a.taken]!, b.page.rows[b.taken]!));
    if (!next) break;
    rows.push({ agency: next.source.agency, stored: next.page.rows[next.taken++]! });
  }
  const rest = lists.flatMap(({ source, from, taken, page }) => {
    // A list used up goes on at its own next cursor. If only 7 of its 20 rows were taken, reading
    // 7 again gives the position after the seventh.
    if (taken === page.rows.length) return page.cursor ? [[source.agency, page.cursor]] : [];
    return [[source.agency, taken ? source.read(from, taken).cursor : from]];
  });
  // Ended lists still count, so the total doesn't shrink on later pages.
  const counts = [...lists.map(({ page }) => page.count), ...ended.map((source) => source.read('', 1).count)];
  return {
    rows,
    cursor: rest.length ? Buffer.from(JSON.stringify(Object.fromEntries(rest))).toString('base64url') : '',
    count: counts.reduce((sum, count) => sum + count, 0),
  };
}

function readPlaces(cursor: string): Record<string, string> | undefined {
  try {
    const places: unknown = cursor && JSON.parse(Buffer.from(cursor, 'base64url').toString());
    return places && typeof places === 'object' ? (places as Record<string, string>) : undefined;
  } catch {
    return undefined; // an invalid cursor reads the first page
  }
}

/** The order in which the agencies' own lists are read. */
export function inOrder(order: PropertyOrder | undefined, interest: SentPropertySearch['interest']): Compare {
  const price = ({ sale_value, rental_value }: StoredProperty): number =>
    (interest === 'buy' || interest === 'sale' ? sale_value : interest ? rental_value : sale_value || rental_value) ??
    0;
  const size = ({ useful_area, area, lot_area }: StoredProperty): number => useful_area || area || lot_area || 0;
  switch (order) {
    case 'code':
      return (a, b) => Number(a.code) - Number(b.code);
    case 'min_value':
      return (a, b) => price(a) - price(b);
    case 'max_value':
      return (a, b) => price(b) - price(a);
    case 'min_area':
      return (a, b) => size(a) - size(b);
    case 'max_area':
      return (a, b) => size(b) - size(a);
    case 'property_type':
      return (a, b) => (a.property_type < b.property_type ? -1 : Number(a.property_type > b.property_type));
    case 'created_at':
      return (a, b) => b.created_at.localeCompare(a.created_at);
    default:
      return (a, b) => b.updated_at.localeCompare(a.updated_at);
  }
}
