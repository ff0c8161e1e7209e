/*
 * Checks that each price counts only for its own interest, and that a home for stays has no price
 * for renting.
 */
import { priceOf } from './asked-price.ts';

it('knows the price of a property only for the uses for which it is offered', () => {
  const home = { sale_value: 780, rental_value: 3, vacation_rental: false };
  const prices = (['buy', 'rent', 'vacation_rental'] as const).map((interest) => priceOf(home, interest));
  expect(prices).toEqual([780, 3, 0]);
  expect(priceOf({ rental_value: 3, vacation_rental: true }, 'rent')).toBe(0);
});
