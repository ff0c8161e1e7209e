import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { propertyRecords, type StoredProperty, usersOf } from './property-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;
type Linked = Pick<StoredProperty, 'links'>;
type Key = string | number | null | undefined;

/** The user's access level on a property. It depends on whether the user, a colleague or nobody is linked to it. */
export function levelOnProperty({ user, rules }: Caller, property: Linked): AccessLevel {
  if (rules.admin) return 'admin';
  const users = usersOf(property);
  const rule = users.includes(user.uid) ? 'own' : users.length ? 'other' : 'without_link';
  return rules.property?.[rule] ?? 'without_permission';
}

export function requireOnProperty(call: Caller, property: Linked, needed: AccessLevel): AccessLevel {
  const level = levelOnProperty(call, property);
  return allows(level, needed) ? level : refuse(403, needed === 'read' ? 'notReadable' : 'notPermitted');
}

export const seesProperty = (call: Caller, property: Linked): boolean =>
  allows(levelOnProperty(call, property), 'read');

/** Conditions for the properties on which the user has this level; undefined when it is all of them. */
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

/** Whether the address and the owners are hidden from the user, by a rule or because they have no access. */
export function hiddenFrom(caller: Caller, property: Linked): { address: boolean; owners: boolean } {
  const { user, rules } = caller;
  const closed = !seesProperty(caller, property);
  const others = !rules.admin && !usersOf(property).includes(user.uid);
  return {
    address: closed || (others && rules.property?.hide_property_address === true),
    owners: closed || (others && rules.property?.hide_property_owner === true),
  };
}

/** Replaces a hidden address. */
export const NO_ADDRESS = {
  address: '',
  address_complement: '',
  property_block: '',
  property_unity: '',
  zipcode: '',
  latitude: 0,
  longitude: 0,
};

/** The property without an address and owners that are hidden from the user. */
export function knownProperty<T extends StoredProperty>(call: Caller, property: T): T {
  const hidden = hiddenFrom(call, property);
  return { ...property, ...(hidden.address && NO_ADDRESS), ...(hidden.owners && { owners: [] }) };
}

/** Removes hidden fields from a request. The user got them empty, so saving them would delete the stored values. */
export function withoutHidden<T extends object>(call: Caller, property: Linked, sent: T): Partial<T> {
  const { address, owners } = hiddenFrom(call, property);
  const isHidden = (key: string): boolean => (address && key in NO_ADDRESS) || (owners && key === 'owners');
  return Object.fromEntries(Object.entries(sent).filter(([key]) => !isHidden(key))) as Partial<T>;
}

/** Conditions for the properties that the user may find by street or by owner; undefined when there is no limit. */
export function foundBy({ user, rules }: Caller, part: 'address' | 'owner'): Conditions | undefined {
  return !rules.admin && rules.property?.[`hide_property_${part}`] ? { users: { has: user.uid } } : undefined;
}

/** Refuses new links to properties that the user may not see, as a record shows the names of its properties. */
export function requireLinkableProperties(
  services: Pick<Services, 'db'>,
  call: Caller & Pick<Call, 'database'>,
  named: readonly Key[],
  there: readonly Key[] = [],
): void {
  for (const id of named.map(Number)) {
    const property = id && !there.map(Number).includes(id) && propertyRecords(services).get(call.database, id);
    if (property) requireOnProperty(call, property, 'read');
  }
}
