import { percentOf, toCents } from '#core/money/money';

/** Each picture that is found costs ten cents. Between half of the contacts and all of them have one. */
export function picturePrices(contacts: number): { lowest: number; highest: number } {
  const highest = toCents(contacts * 0.1);
  return { lowest: percentOf(highest, 50), highest };
}
