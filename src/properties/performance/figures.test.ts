/*
 * Checks the percentages of won, lost and open deals.
 */
import { expect, it } from 'vitest';
import { setProgress } from './figures';

// Stage 5 gives 5 / 4 * 100 - 10 = 115: the result isn't capped at 100.
it.each([
  ['win', 1, 100],
  ['lost', 4, 0],
  ['in progress', 1, 15],
  ['in progress', 4, 90],
  ['in progress', 5, 115],
] as const)('a deal that is "%s" at stage %s stands at %s %%', (status, stage_position, percent) => {
  expect(setProgress({ status, stage_position })).toBe(percent);
});
