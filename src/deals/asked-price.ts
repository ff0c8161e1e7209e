import type { Property } from '#properties/property';
import type { DealInterest } from './deal-enums';

type Offered = Partial<Pick<Property, 'sale_value' | 'rental_value' | 'vacation_rental'>>;

/** The price that the owner asks; for stays, the price of one night. 0 if the property isn't offered for this use. */
export function priceOf({ sale_value, rental_value, vacation_rental }: Offered, interest: DealInterest): number {
  if (interest === 'buy') return sale_value ?? 0;
  return !!vacation_rental === (interest === 'vacation_rental') ? (rental_value ?? 0) : 0;
}

/**
 * The value that a deal was probably closed at. A deal's value is often the most that the customer would pay. New
 * proposals start with it, so it counts only up to the asked price; another value was agreed.
 */
export function likelyValue(deal: number, proposal: number, asked: number): number {
  if (proposal && proposal !== deal) return proposal;
  return asked ? Math.min(deal, asked) : deal;
}
