/*
 * Checks on a database in memory that `latest` doesn't split documents with equal dates between
 * pages.
 */
import { Database } from '#local/store/database';
import { Documents } from './documents.ts';

it('returns pages of the latest documents, with those of one instant on the same page', () => {
  const documents = new Documents(new Database(':memory:'));
  // Three documents share each second, and `m24` is alone in the last one.
  for (let i = 0; i < 25; i++)
    documents.set('messages', `m${String(i).padStart(2, '0')}`, { date: `2026-03-01T12:00:${10 + Math.floor(i / 3)}` });
  const first = documents.latest<{ date: string }>('messages', 10);
  expect([first.length, first[0]!.id, first.at(-1)!.id]).toEqual([10, 'm24', 'm15']);
  // The tenth is `m05`, which shares its second with `m04` and `m03`, so twelve are returned.
  const second = documents.latest<{ date: string }>('messages', 10, first.at(-1)!.data.date);
  expect([second.length, second[0]!.id, second.at(-1)!.id]).toEqual([12, 'm14', 'm03']);
  expect(documents.latest('messages', 10, '2026-03-01T12:00:10')).toEqual([]);
});
