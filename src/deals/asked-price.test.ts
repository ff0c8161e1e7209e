/*
 * Pins down both price functions with plain numbers, without a server or Angular.
 */
import { likelyValue, priceOf } from './asked-price';

// A proposal equal to the deal's value counts as untouched: 900 and 900 with 780 asked give
// min(900, 780) = 780. A 0 means no proposal or no price.
it.each([
  ['the asked price, below the most that the customer would pay', 900, 900, 780, 780],
  ['a proposal below the asked price', 750, 750, 780, 750],
  ["a proposal that was changed from the deal's value, even above the asked price", 900, 800, 780, 800],
  ["the deal's value without a proposal", 700, 0, 780, 700],
  ['the proposal if the property has no price', 900, 900, 0, 900],
])('assumes that a deal was closed at %s', (_, deal, proposal, asked, value) => {
  expect(likelyValue(deal, proposal, asked)).toBe(value);
});

// `home` isn't offered for stays, so its `rental_value` of 3 counts for rent alone.
it('knows the price of a property only for the uses for which it is offered', () => {
  const home = { sale_value: 780, rental_value: 3, vacation_rental: false };
  const prices = (['buy', 'rent', 'vacation_rental'] as const).map((interest) => priceOf(home, interest));
  expect(prices).toEqual([780, 3, 0]);
  expect(priceOf({ rental_value: 3, vacation_rental: true }, 'rent')).toBe(0);
});
