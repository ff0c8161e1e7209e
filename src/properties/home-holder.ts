/** The record that holds a property, in a refusal. Facts that the user may not see are empty. */
export interface HomeHolder {
  /** "sale" and "rental" are won deals, "contract" that of a sale, "mark" is a state set by hand, "calendar" a blocked time. */
  kind: 'sale' | 'rental' | 'lease' | 'contract' | 'stay' | 'proposal' | 'reserve' | 'mark' | 'calendar';
  /** The name of the buyer, tenant or guest. */
  contact: string;
  /** The name of the responsible user. */
  user: string;
  /** The code of a lease or contract. */
  code: string;
  /** The day on which the property becomes free, if known. */
  until: string;
}
