import type { StoredContact } from './contact-records.ts';

/** If one contact is this to the other, the other is the same to the first. */
const MUTUAL = ['', 'Cônjuge', 'Companheiro(a)', 'Irmão(ã)', 'Sócio', 'Amigo(a)', 'partner'];
const PARENTS = ['Pai', 'Mãe'];
const CHILD = 'Filho(a)';

/** Whether two opposite links between the same contacts, one from the page of each, tell the same relationship. */
export function isSameRelationship(one: string, other: string, ends: readonly Pick<StoredContact, 'type'>[]): boolean {
  // Between a person and an organization it is clear who is the partner, employee or representative.
  if (one === other) return MUTUAL.includes(one) || ends.some(({ type }) => type === 'organization');
  return (PARENTS.includes(one) && other === CHILD) || (PARENTS.includes(other) && one === CHILD);
}
