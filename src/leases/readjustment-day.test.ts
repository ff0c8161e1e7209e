/*
 * Checks from which day a newly chosen index counts. With 2026-12-28 as today, 2024-05-10 moves on
 * two years, as 2027-05-10 is still ahead.
 */
import { withIndex } from './readjustment-day';

it.each([
  ['2024-05-10', '2026-05-10'],
  ['2026-12-28', '2026-12-28'],
  ['2027-02-01', '2027-02-01'],
])('lets an index that is chosen later first count on the next anniversary of %s', (last, expected) => {
  const stored = { db_id: '1', annual_readjustment: null, last_annual_readjustment_at: last };
  const index = { name: 'IPCA', db_id: '2' };
  expect(withIndex(stored, index, '2026-12-28').last_annual_readjustment_at).toBe(expected);
});
