import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Conditions } from '#local/store/conditions';
import { type StoredProperty, usersOf } from './property-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;
type Linked = Pick<StoredProperty, 'links'>;

/** The user's level on a property, which depends on who has a part in it. */
export function levelOnProperty({ user, rules }: Caller, property: Linked): AccessLevel {
  if (rules.admin) return 'admin';
  const users = usersOf(property);
  const rule = users.includes(user.uid) ? 'own' : users.length ? 'other' : 'without_link';
  return rules.property?.[rule] ?? 'without_permission';
}

export function requireOnProperty(call: Caller, property: Linked, needed: AccessLevel): AccessLevel {
  const level = levelOnProperty(call, property);
  return allows(level, needed) ? level : refuse(403, needed === 'read' ? 'Not Permitted!' : 'User has no permission');
}

/** What a list may show, or what the user has another level on; nothing where that is everything. */
export function visibleTo({ user, rules }: Caller, level: AccessLevel = 'read'): Conditions[] | undefined {
  if (rules.admin) return undefined;
  const seen = (rule: 'own' | 'other' | 'without_link'): boolean => allows(rules.property?.[rule], level);
  if (seen('own') && seen('other') && seen('without_link')) return undefined;
  const groups: Conditions[] = [];
  if (seen('own')) groups.push({ users: { has: user.uid } });
  if (seen('without_link')) groups.push({ users: '' });
  if (seen('other')) groups.push({ users: { not: '' } });
  return groups;
}

/** What the user's rules keep back of a property. No access hides all that the two switches hide. */
export function hiddenFrom(caller: Caller, property: Linked): { address: boolean; owners: boolean } {
  const { user, rules } = caller;
  const closed = !allows(levelOnProperty(caller, property), 'read');
  const others = !rules.admin && !usersOf(property).includes(user.uid);
  return {
    address: closed || (others && rules.property?.hide_property_address === true),
    owners: closed || (others && rules.property?.hide_property_owner === true),
  };
}

/** What a hidden address comes as. */
export const NO_ADDRESS = {
  address: '',
  address_complement: '',
  property_block: '',
  property_unity: '',
  zipcode: '',
  latitude: 0,
  longitude: 0,
};

/** A sent record without what its sender was never shown: it came to them empty, and would go back so. */
export function withoutHidden<T extends object>(call: Caller, property: Linked, sent: T): Partial<T> {
  const { address, owners } = hiddenFrom(call, property);
  const isHidden = (key: string): boolean => (address && key in NO_ADDRESS) || (owners && key === 'owners');
  return Object.fromEntries(Object.entries(sent).filter(([key]) => !isHidden(key))) as Partial<T>;
}

/** Whoever may not look up other people's owners finds only their own properties by them. */
export function searchesOwners({ rules }: Caller): boolean {
  return !!rules.admin || rules.property?.hide_property_owner !== true;
}
