/*
 * Turns stored contacts into what clients receive: a short row for lists, or the full record with
 * managers, fields, links and properties gathered from their own stores. If toContact gets a
 * reader, linked contacts and properties are cut down to what that reader may see; without one, no
 * such rights are applied. Related records that no longer exist become placeholders, so one
 * missing user or contact does not make the whole answer fail.
 */
import type { Contact, ContactLink, ContactProperty } from '#contacts/contact';
import type { UserProfile } from '#core/user/user-profile';
import { knownLandlordAccount } from '#local/financial/landlords/landlord-book';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { contactLinks, contactRecords, emailsOf, phonesOf, type StoredContact } from './contact-records.ts';
import { seesContact } from './contact-rights.ts';

/**
 * The part of a call that the rights checks need. A whole Call fits too, so a route can pass its
 * own.
 */
type Reader = Pick<Call, 'user' | 'rules'>;

/** The birthday, on the day itself only: clients mark the contact then. */
function birthdayToday({ birthday }: StoredContact['values']): string | null {
  // Dropping five characters removes the year and its dash: YYYY-03-14 becomes 03-14 on both sides
  // of the comparison. The result is the full birthday, year included, and a missing one gives
  // null.
  const day = String(birthday ?? '');
  return day && day.slice(5) === agencyDay().slice(5) ? day : null;
}

/** A contact as lists and searches show it. */
export function toRow(contact: StoredContact): object {
  const {
    db_id,
    code,
    type,
    name,
    profile_image_url,
    tags,
    active,
    favorite,
    private: isPrivate,
    created_at,
    values,
  } = contact;
  // Organizations get no fullname key here, whereas toContact sends them an empty one.
  return {
    contact_id: db_id,
    contact_type: type,
    code,
    name,
    ...(type !== 'organization' && { fullname: name }),
    profile_image_url,
    tags,
    active,
    favorite,
    private: isPrivate,
    phone: phonesOf(contact)[0] ?? null,
    emails: emailsOf(contact),
    birthday: birthdayToday(values),
    media_source: contact.media_source,
    created_at: created_at.replace('Z', ''),
  };
}

/** The whole contact, with its configurable fields in groups. */
export function toContact(
  services: Services,
  database: string,
  stored: StoredContact,
  reader?: Reader,
): Omit<Contact, 'db_id'> & { db_id: number } {
  // Names what must not go out as stored: client_id and updated_at are dropped, while values,
  // manager and shared return below in another form.
  const { values, manager, shared, client_id: _, updated_at: _touched, ...contact } = stored;
  const organization = contact.type === 'organization';
  const fields = fieldDefinitions(services).grouped(database, organization ? 'organizations' : 'persons_and_leads', {
    values,
  });
  const phones = phonesOf(stored);
  const knownAccount = knownLandlordAccount(services, database, stored.db_id);
  // The stored keys are spread first, so a key written below replaces a stored one of the same
  // name.
  return {
    ...contact,
    fullname: organization ? '' : contact.name,
    manager: manager ? { id: manager, user: profileOf(services, manager) } : null,
    managers_shared: shared.map((id) => ({ id, user: profileOf(services, id) })),
    ...linksOf(services, database, stored, reader),
    fields,
    emails: emailsOf(stored),
    email: emailsOf(stored)[0] ?? '',
    phone: phones[0] ?? null,
    cellphone: phones.find((phone) => phone.type === 'cellphone') ?? null,
    birthday: birthdayToday(values),
    properties: propertiesOf(services, database, stored, reader),
    landlord_account_id: knownAccount ? String(knownAccount.db_id) : null,
  };
}

/** The contact's properties. Properties with a hidden owner are left out, hidden addresses are empty. */
function propertiesOf(services: Services, database: string, owner: StoredContact, reader?: Reader): ContactProperty[] {
  // The order matters: knownProperty first adapts each property to the reader, and an empty owner
  // list then means that the owner is hidden. Without a reader the filter drops nothing, as each
  // property was found by its owner.
  return propertyRecords(services)
    .all(database, { owners: { has: String(owner.db_id) } })
    .map((property) => (reader ? knownProperty(reader, property) : property))
    .filter(({ owners }) => owners.length)
    .map((property) => {
      const { code, cover_photo, status, active, address, address_complement, neighborhood, city } = property;
      const { rental_value, sale_value } = property;
      const shown = { cover_photo, status, active, address, address_complement, neighborhood, city };
      return { db_id: String(property.db_id), code, database, ...shown, rental_value, sale_value };
    });
}

function profileOf(
  { documents }: Services,
  uid: string,
): Pick<UserProfile, 'uid' | 'fullname' | 'email'> & Partial<UserProfile> {
  const profile = documents.get<UserProfile>('usersProfile', uid);
  // A manager whose profile is gone still appears with the uid, so the contact stays readable.
  if (!profile) return { uid, fullname: 'user_not_found', email: '' };
  const { fullname, email, nickname, profile_image_url } = profile;
  return { uid, fullname, email, ...(nickname && { nickname }), ...(profile_image_url && { profile_image_url }) };
}

/** The contact's links in both directions, without contacts that the reader may not see. */
function linksOf(
  services: Services,
  database: string,
  contact: StoredContact,
  reader?: Reader,
): Pick<Contact, 'persons' | 'persons_associated' | 'organizations_associated' | 'associated_with'> {
  const records = contactRecords(services);
  const links = contactLinks(services);
  // The id is that of the link itself; the other keys with an id name the contact at its far end.
  // That contact's type decides between organization_id and person_id, and a missing contact
  // counts as a person.
  const entry = (id: number, other: number, associate_type: string): ContactLink => {
    const found = records.get(database, other);
    const key = found?.type === 'organization' ? 'organization_id' : 'person_id';
    return {
      id: String(id),
      db_id: String(other),
      [key]: String(other),
      contact_id: String(other),
      code: found?.code ?? '',
      type: found?.type ?? 'person',
      name: found?.name ?? 'contact_not_found',
      associate_type,
      profile_image_url: found?.profile_image_url ?? null,
    };
  };
  // Links to a contact that no longer exists are kept, and entry gives them a placeholder name.
  const seen = (id: number): boolean => {
    const other = records.get(database, id);
    return !reader || !other || seesContact(reader, other);
  };
  const to = links
    .all(database, { from: contact.db_id })
    .filter((link) => seen(link.to))
    .map((link) => entry(link.db_id, link.to, link.associate_type));
  const from = links
    .all(database, { to: contact.db_id })
    .filter((link) => seen(link.from))
    .map((link) => entry(link.db_id, link.from, link.associate_type));
  const organizations = (list: ContactLink[]): ContactLink[] => list.filter((link) => link.type === 'organization');
  // Leads and missing contacts count as persons here, since anything but an organization passes.
  const persons = (list: ContactLink[]): ContactLink[] => list.filter((link) => link.type !== 'organization');
  // The same link is shown under different keys at its two ends. If person A links to organization
  // B, A lists B under persons_associated and B lists A under persons. If B links to A instead, A
  // lists B under organizations_associated.
  if (contact.type === 'organization')
    return {
      persons: [...to, ...persons(from)],
      persons_associated: [],
      organizations_associated: [],
      associated_with: [],
    };
  return {
    persons: [],
    persons_associated: to,
    organizations_associated: organizations(from),
    associated_with: persons(from),
  };
}
