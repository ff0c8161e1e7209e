import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows, type RuledArea } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { contactRecords, type StoredContact } from './contact-records.ts';
import { newContact } from './new-contact.ts';

type Caller = Pick<Call, 'user' | 'rules'>;
type Owned = Pick<StoredContact, 'type' | 'manager' | 'shared' | 'private'>;

export const areaOf = (kind: string | undefined): RuledArea => (kind === 'lead' ? 'lead' : 'contact');

/** The user's access level on a contact. */
export function levelOnContact({ user, rules }: Caller, contact: Owned): AccessLevel {
  if (rules.admin) return 'admin';
  const own = contact.manager === user.uid || contact.shared.includes(user.uid);
  const lead = contact.type === 'lead';
  const on = (lead ? rules.lead : rules.contact) ?? {};
  const level = on[own ? 'own' : contact.manager ? 'other' : 'without_link'] ?? 'without_permission';
  if (own || !contact.private) return level;
  // Private contacts have a rule of their own for other users, even if they have no manager. Leads lack such a rule, so
  // the lower of both levels counts.
  const asPrivate = rules.contact?.other_private ?? 'without_permission';
  return lead && !allows(level, asPrivate) ? level : asPrivate;
}

/** Conditions for the contacts that the user may see in a list; undefined if they may see all. */
export function visibleTo({ user, rules }: Caller, leads: boolean): Conditions[] | undefined {
  if (rules.admin) return undefined;
  const sample = (manager: string, isPrivate = false): boolean =>
    allows(
      levelOnContact({ user, rules }, { type: leads ? 'lead' : 'person', manager, shared: [], private: isPrivate }),
      'read',
    );
  const groups: Conditions[] = [];
  if (sample(user.uid)) groups.push({ manager: user.uid }, { shared: { has: user.uid } });
  if (sample('')) groups.push({ manager: '', private: false });
  if (sample('', true)) groups.push({ manager: '', private: true });
  if (sample('somebody')) groups.push({ manager: { not: '' }, private: false });
  if (sample('somebody', true)) groups.push({ manager: { not: '' }, private: true });
  return groups;
}

export function requireOnContact(call: Caller, contact: Owned, needed: AccessLevel): AccessLevel {
  const level = levelOnContact(call, contact);
  return allows(level, needed) ? level : refuse(403, needed === 'read' ? 'notReadable' : 'notPermitted');
}

export const seesContact = (call: Caller, contact: Owned): boolean => allows(levelOnContact(call, contact), 'read');

/** The contact as shown in other records. A user who may not see the contact gets only its key, code and type. */
export function knownContact(call: Caller, contact: StoredContact): StoredContact {
  if (seesContact(call, contact)) return contact;
  const { db_id, code, type } = contact;
  return { ...newContact({}, type, ''), db_id, code };
}

type Key = string | number | null | undefined;

/**
 * Refuses links to contacts that the user may not see, since the linking record would show them, and to contacts that
 * have been deleted while a form was open. Links that exist already are kept. Other keys than contacts' are ignored.
 */
export function requireLinkable(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  named: readonly Key[],
  there: readonly Key[] = [],
): void {
  for (const id of named.map(Number)) {
    if (!id || there.map(Number).includes(id)) continue;
    const contact = contactRecords(services).get(call.database, id) ?? refuse(400, 'contactNotFound');
    requireOnContact(call, contact, 'read');
  }
}
