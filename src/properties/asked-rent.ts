import type { Property } from './property';

type Offer = Pick<Property, 'rental_value' | 'sale_value' | 'status' | 'vacation_rental'>;

/** The rent that customers are told. While a property is let, one that is also for sale is offered only for sale. */
export const askedRent = ({ rental_value, sale_value, status, vacation_rental }: Offer): number | null =>
  status === 'rented' && sale_value && !vacation_rental ? null : rental_value;
