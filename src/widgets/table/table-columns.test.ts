/*
 * Checks the pure functions behind the table's sorting and its upper row of headings, without
 * drawing a table.
 */
import { nextSort, sortRows, upperHeadings } from './table-columns';

describe('sorting a table', () => {
  // Null is compared like an empty text and stays last in both directions, but comes back as null.
  it.each([
    ['asc', [10, null, -2.5, 0, 9], [-2.5, 0, 9, 10, null]],
    ['desc', [10, null, -2.5, 0, 9], [10, 9, 0, -2.5, null]],
    ['asc', ['Apto 101', '', 'Apto 21', 'Érica', 'fábio'], ['Apto 21', 'Apto 101', 'Érica', 'fábio', '']],
    ['desc', ['2026-02-01', '2025-12-31', '2026-10-01'], ['2026-10-01', '2026-02-01', '2025-12-31']],
  ] as const)('%s: %j', (direction, values, sorted) => {
    // The values themselves serve as rows, so the column returns its row unchanged.
    expect(sortRows<unknown>(values, { name: '', value: (value) => value }, direction)).toEqual(sorted);
  });

  // A sort without a direction counts as ascending, so the same column turns to "desc".
  it.each([
    [undefined, 'asc'],
    [{ order_by: 'date', sort_by: 'asc' }, 'asc'],
    [{ order_by: 'name' }, 'desc'],
    [{ order_by: 'name', sort_by: 'asc' }, 'desc'],
    [{ order_by: 'name', sort_by: 'desc' }, 'asc'],
  ] as const)('after %j the name sorts %s', (sort, sort_by) => {
    expect(nextSort(sort, 'name')).toEqual({ order_by: 'name', sort_by });
  });
});

it('joins equal texts above neighboring columns', () => {
  const spans = (...above: (string | undefined)[]): number[] =>
    upperHeadings(above.map((text, at) => ({ name: String(at), above: text }))).map(({ span }) => span);
  // Columns without a text never merge, even side by side.
  expect(spans(undefined, undefined, 'May', 'May', 'June', 'June')).toEqual([1, 1, 2, 2]);
  expect(spans(undefined, undefined)).toEqual([]);
});
