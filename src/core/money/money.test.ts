/*
 * Checks that amounts stay exact to the cent where binary fractions or uneven shares could shift
 * them.
 */
import { percentOf, shareOut, sumMoney, toCents } from './money';

it('rounds to the cent as people do', () => {
  expect([1.005, 2.675, -1.005, 0.1 + 0.2, 1234567.891].map(toCents)).toEqual([1.01, 2.68, -1.01, 0.3, 1234567.89]);
  expect(sumMoney([0.1, 0.2, null, 19.99])).toBe(20.29);
  expect(percentOf(4200.55, 8)).toBe(336.04);
});

it('shares an amount without losing a cent', () => {
  expect(shareOut(100, [1, 1, 1])).toEqual([33.33, 33.33, 33.34]);
  // Each half rounds to 0.03, so the last part gets the remaining 0.02.
  expect(shareOut(0.05, [50, 50])).toEqual([0.03, 0.02]);
  expect(shareOut(10, [])).toEqual([]);
});
