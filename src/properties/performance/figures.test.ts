import { expect, it } from 'vitest';
import { setProgress } from './figures';

it.each([
  ['win', 1, 4, 100],
  ['lost', 4, 4, 0],
  ['in progress', 2, 4, 40],
  ['in progress', 5, 6, 73],
  ['in progress', 6, 6, 90],
  ['in progress', 5, undefined, 90],
  ['in progress', 0, 4, 0],
] as const)('a deal that is "%s" at stage %s of %s stands at %s %%', (status, stage_position, stage_count, percent) => {
  expect(setProgress({ status, stage_position, stage_count })).toBe(percent);
});
