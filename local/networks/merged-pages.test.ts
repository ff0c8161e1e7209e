import type { StoredProperty } from '#local/properties/property-records';
import { inOrder, mergedPage, type Source } from './merged-pages.ts';

/** An agency with properties at these prices, the cheapest first. */
function agency(name: string, prices: number[]): Source {
  const rows = prices.map((sale_value) => ({ sale_value }) as StoredProperty);
  return {
    agency: name,
    // The cursor is an offset as text. An empty one counts as 0 and starts the list, but as a
    // result it means the end.
    read: (cursor, limit) => {
      const end = Number(cursor) + limit;
      return {
        rows: rows.slice(Number(cursor), end),
        cursor: end < rows.length ? String(end) : '',
        count: rows.length,
      };
    },
  };
}

const up = (from: number, to: number, step: number): number[] =>
  Array.from({ length: Math.ceil((to - from) / step) }, (_, i) => from + i * step);

it.each([
  ['lists that alternate', [up(0, 100, 2), up(1, 100, 2)]],
  ['lists one behind the other', [up(50, 75, 1), up(0, 45, 1), []]],
  ['one that ends long before the other', [up(0, 60, 1), [30.5]]],
  ['pages that end together', [up(0, 20, 1), up(20, 40, 1)]],
])('reads %s to the end, in their common order', (_, lists) => {
  const sources = lists.map((prices, i) => agency(`a${i}`, prices));
  const prices: number[] = [];
  let cursor = '';
  // The loop tests last, because the empty cursor both starts and ends the reading.
  do {
    const page = mergedPage(sources, cursor, inOrder('min_value', 'buy'));
    prices.push(...page.rows.map(({ stored }) => stored.sale_value!));
    expect(page.count).toBe(lists.flat().length);
    ({ cursor } = page);
  } while (cursor);
  // Without a comparator, sort would compare the prices as text and put 10 before 9.
  expect(prices).toEqual(lists.flat().sort((a, b) => a - b));
});

it('reads the first page if the cursor is invalid', () => {
  const sources = [agency('a', [1, 2])];
  for (const cursor of ['x', 'NQ', 'bnVsbA'])
    expect(mergedPage(sources, cursor, inOrder('min_value', 'buy')).rows).toHaveLength(2);
});
