/*
 * Checks how entries are assigned to periods and how a freshly read page is merged into the rows
 * already known.
 */
import { type EntryRow, periodOf, withPage } from './entry-rows';

// São Paulo is three hours behind UTC here: 02:30Z on 10 March is still 23:30 on the 9th, and
// 01:00Z on 1 March belongs to February.
it.each([
  [undefined, 'future'],
  ['2026-03-10T02:30:00Z', 'today'],
  ['2026-03-09T02:30:00Z', '2026-03'],
  ['2026-03-01T01:00:00Z', '2026-02'],
])("groups %s under %s, in the user's time zone", (at, group) => {
  expect(periodOf(at, '2026-03-09', 'America/Sao_Paulo')).toBe(group);
});

const rowsOf = (keys: string, page: string): EntryRow<null>[] =>
  [...keys].map((key) => ({ key, page, entry: null, group: '' }));
/**
 * Nine rows on three pages, with "4" as the cursor for reading on. A merge that keeps the known
 * tail must keep this cursor too.
 */
const known = { rows: [...rowsOf('abc', ''), ...rowsOf('def', '2'), ...rowsOf('ghi', '3')], cursor: '4' };

it.each([
  ['a new entry at the top', '', 'xab', 'next', 'xabcdefghi', '4'],
  ['a deleted one further down', '2', 'dfg', 'next', 'abcdfghi', '4'],
  ['one that was pushed onto the page', '2', 'cde', 'next', 'abcdefghi', '4'],
  ['a deleted one on the last known page', '3', 'gij', 'next', 'abcdefgij', 'next'],
  ['more new ones than a page holds', '', 'xyz', 'next', 'xyz', 'next'],
  ['an end that has come sooner', '2', 'de', '', 'abcde', ''],
])('merges %s', (_, cursor, keys, next, expected, goesOn) => {
  const all = withPage(known, cursor, { rows: rowsOf(keys, cursor), cursor: next });
  expect([all.rows.map(({ key }) => key).join(''), all.cursor]).toEqual([expected, goesOn]);
});
