/*
 * Checks that rounded percentages add up to 100, or stay 0 without any counts.
 */
import { percentages } from './percentages';

// Equal remainders favour the earlier count: 99.5 and 0.5 give 100 and 0.
it.each([
  [[1, 1, 1], 0, [34, 33, 33]],
  [[1, 1, 1], 1, [33.4, 33.3, 33.3]],
  [[199, 1], 0, [100, 0]],
  [[0, 0], 0, [0, 0]],
])('shares 100 out to %j with %i decimals', (counts, digits, shares) => {
  expect(percentages(counts, digits)).toEqual(shares);
});
