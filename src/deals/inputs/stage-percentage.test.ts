/*
 * Checks the limits of the progress: 1 of 8 gives 12.5 - 10 = 2.5, rounded to 3; 1 of 12 stops at
 * 0.
 */
import { dealProgress } from './stage-percentage';

it.each([
  ['win', 1, 5, 100],
  ['lost', 5, 5, 0],
  ['in progress', 3, 4, 65],
  ['in progress', 1, 8, 3],
  ['in progress', 5, 5, 90],
  ['in progress', 1, 12, 0],
  ['in progress', 1, 0, 0],
] as const)('%s in stage %i of %i has come %i percent', (status, stage_position, stage_count, percent) => {
  expect(dealProgress({ status, stage_position, stage_count })).toBe(percent);
});
