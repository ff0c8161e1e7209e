import type { Property } from '#properties/property';
import type { DealInterest } from '#deals/deal-enums';

type Offered = Partial<Pick<Property, 'sale_value' | 'rental_value' | 'vacation_rental'>>;

/** The price that the owner asks; for stays, the price of one night. 0 if the property isn't offered for this use. */
export function priceOf({ sale_value, rental_value, vacation_rental }: Offered, interest: DealInterest): number {
  if (interest === 'buy') return sale_value ?? 0;
  return !!vacation_rental === (interest === 'vacation_rental') ? (rental_value ?? 0) : 0;
}
