/** Who or what holds a home, as a refusal tells it. The user's rules may keep back all but the kind. */
export interface HomeHolder {
  /** "sale" and "rental" are won deals, "mark" is the state that people have set by hand, "calendar" a closed time. */
  kind: 'sale' | 'rental' | 'lease' | 'stay' | 'proposal' | 'reserve' | 'mark' | 'calendar';
  /** The contact that it is held for. */
  contact: string;
  /** The user who looks after it. */
  user: string;
  /** Of a lease. */
  code: string;
  /** The day on which it becomes free, where one is known. */
  until: string;
}
