import { NO_MEDIA_SOURCE } from '#settings/media-source';
import type { BankAccountEntry, Contact } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { formsOfPhone, wordsOfContact } from '#contacts/matches-search';
import { digitsOf } from '#core/texts/digits';
import { plainTaxNumber } from '#core/validation/tax-number';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** Fields that the services write themselves, or that `changesOf` reads by rules of their own. */
type RuledField =
  | '_id'
  | '_rev'
  | 'action'
  | 'associated_with'
  | 'bank_data'
  | 'birthday'
  | 'cellphone'
  | 'code'
  | 'created_at'
  | 'crisp_people_id'
  | 'db_id'
  | 'email'
  | 'emails'
  | 'field_values'
  | 'fields'
  | 'firstname'
  | 'fullname'
  | 'landlord_account_id'
  | 'last_updated_at'
  | 'lastname'
  | 'manager'
  | 'managers_shared'
  | 'name'
  | 'network'
  | 'not_search_profile_picture'
  | 'organizations_associated'
  | 'persons'
  | 'persons_associated'
  | 'phone'
  | 'profile_image'
  | 'profile_image_url'
  | 'properties'
  | 'type';

/** All other fields are stored as they are sent. A new field doesn't compile until it stands here or above. */
const plain: Readonly<Record<Exclude<keyof Contact, RuledField>, true>> = {
  active: true,
  favorite: true,
  private: true,
  review_pending: true,
  location: true,
  media_source: true,
  media_sources: true,
  tags: true,
  deal_rotation_id: true,
  pix: true,
};
export const plainFields = Object.keys(plain) as (keyof typeof plain)[];

export interface StoredContact extends Stored, Pick<Contact, keyof typeof plain> {
  type: ContactKind;
  /** Persons and leads have these two, organizations only a name. */
  firstname: string;
  lastname: string;
  name: string;
  /** The uid of who looks after the contact, and of those who share it. */
  manager: string;
  shared: string[];
  bank_data: BankAccountEntry[];
  profile_image_url: string | null;
  /** Where a partner has sent the contact from. */
  network?: NonNullable<Contact['network']>;
  /** What the configurable fields hold, by field. */
  values: Record<string, unknown>;
  created_at: string;
  updated_at: string;
  /** The key that the record had on the device where it was made. */
  client_id?: string;
}

/** How one contact belongs to another. */
export interface StoredLink extends Stored {
  from: number;
  to: number;
  associate_type: string;
}

/** The digits of their CPF or CNPJ, with the letters that a CNPJ may have; empty without one. */
export const taxNumberOf = ({ values }: Pick<StoredContact, 'values'>): string =>
  plainTaxNumber(values['cnpj'] || values['cpf']);

export const phonesOf = ({ values }: Pick<StoredContact, 'values'>): PhoneEntry[] =>
  (values['phone'] as PhoneEntry[] | undefined) ?? [];
export const emailsOf = ({ values }: Pick<StoredContact, 'values'>): string[] =>
  (values['email'] as string[] | undefined) ?? [];

/** Whether the contact has this very phone or e-mail address; a search finds those that begin like it, too. */
export function hasValue(contact: StoredContact, field: string, value: string): boolean {
  if (field === 'phone_number') return phonesOf(contact).some((phone) => formsOfPhone(phone).includes(digitsOf(value)));
  return field !== 'email' || emailsOf(contact).some((email) => email.toLowerCase() === value.trim().toLowerCase());
}

/** Where a contact came from; empty where nobody knows, also if a user has said so. */
export const sourceOf = ({ media_source }: Pick<StoredContact, 'media_source'>): string =>
  media_source === NO_MEDIA_SOURCE ? '' : (media_source ?? '');

export const contactRecords = openOnce<StoredContact>({
  name: 'contact',
  columns: {
    type: (contact) => contact.type,
    name: (contact) => sortable(contact.name),
    /** Favourites stand before the letters. */
    rank: (contact) => (contact.favorite ? 0 : 1),
    active: (contact) => contact.active,
    pending: (contact) => contact.review_pending,
    tags: (contact) => contact.tags,
    source: (contact) => contact.media_source ?? '',
    /** Those of before, too. */
    sources: (contact) => contact.media_sources.map(({ name }) => name),
    manager: (contact) => contact.manager,
    shared: (contact) => contact.shared,
    private: (contact) => contact.private,
    /** The newest first, in the same direction as the names. */
    age: (contact) => -Date.parse(contact.created_at),
    touched: (contact) => contact.updated_at,
    birthday: (contact) => String(contact.values['birthday'] ?? '').slice(5),
    pictured: (contact) => !!contact.profile_image_url,
    client_id: (contact) => contact.client_id ?? '',
  },
  // The last one counts what a user may see without reading the records.
  orders: [
    ['active', 'rank', 'name'],
    ['active', 'age'],
    ['client_id'],
    ['active', 'type', 'pending', 'manager', 'private', 'shared', 'pictured'],
  ],
  words: wordsOfContact,
});

export const contactLinks = openOnce<StoredLink>({
  name: 'contact_link',
  columns: { from: (link) => link.from, to: (link) => link.to },
  orders: [['from'], ['to']],
});

/** Its own links to others, and theirs to it. */
export const linksOf = (services: Pick<Services, 'db'>, database: string, id: number): StoredLink[] =>
  [{ from: id }, { to: id }].flatMap((where) => contactLinks(services).all(database, where));

/** Names sort as people look for them: accents and case aside, and signs last. */
function sortable(name: string): string {
  const plain = name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim();
  return /^\p{L}/u.test(plain) ? plain : `~${plain}`;
}
