import { NO_MEDIA_SOURCE } from '#settings/media-source';
import type { BankAccountEntry, Contact } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { digitsOf } from '#core/texts/digits';
import { plainTaxNumber } from '#core/validation/tax-number';
import type { PhoneEntry } from '#core/user/user-profile';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { fieldNames } from '#local/store/field-names';
import { openOnce } from '#local/store/open-once';
import { formsOfPhone, wordsOfContact } from './matches-search.ts';

/** Fields that the services set themselves, or that `changesOf` reads by special rules. */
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
  | 'refused'
  | 'type';

/** Fields that are stored as sent. A new field of `Contact` doesn't compile until it is here or above. */
export const plainFields = fieldNames<Exclude<keyof Contact, RuledField>>({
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
});

export interface StoredContact extends Stored, Pick<Contact, (typeof plainFields)[number]> {
  type: ContactKind;
  /** For persons and leads; an organization only has `name`. */
  firstname: string;
  lastname: string;
  name: string;
  /** The uid of the manager, and the uids of the users with whom the contact is shared. */
  manager: string;
  shared: string[];
  bank_data: BankAccountEntry[];
  profile_image_url: string | null;
  /** The partner network from which the contact was sent. */
  network?: NonNullable<Contact['network']>;
  /** Values of the configurable fields, by field key. */
  values: Record<string, unknown>;
  created_at: string;
  updated_at: string;
  /** The key on the device that created the record, to recognize a repeated upload. */
  client_id?: string;
}

export interface StoredLink extends Stored {
  from: number;
  to: number;
  associate_type: string;
}

/** The CNPJ or CPF without punctuation; empty if there is none. */
export const taxNumberOf = ({ values }: Pick<StoredContact, 'values'>): string =>
  plainTaxNumber(values['cnpj'] || values['cpf']);

export const phonesOf = ({ values }: Pick<StoredContact, 'values'>): PhoneEntry[] =>
  (values['phone'] as PhoneEntry[] | undefined) ?? [];
export const emailsOf = ({ values }: Pick<StoredContact, 'values'>): string[] =>
  (values['email'] as string[] | undefined) ?? [];

/** Compares the whole phone or e-mail address. A search also finds contacts whose value only begins like it. */
export function hasValue(contact: StoredContact, field: string, value: string): boolean {
  if (field === 'phone_number') return phonesOf(contact).some((phone) => formsOfPhone(phone).includes(digitsOf(value)));
  return field !== 'email' || emailsOf(contact).some((email) => email.toLowerCase() === value.trim().toLowerCase());
}

/** The media source; empty if none is set, or if a user has chosen "none". */
export const sourceOf = ({ media_source }: Pick<StoredContact, 'media_source'>): string =>
  media_source === NO_MEDIA_SOURCE ? '' : (media_source ?? '');

export const contactRecords = openOnce<StoredContact>({
  name: 'contact',
  columns: {
    type: (contact) => contact.type,
    name: (contact) => sortable(contact.name),
    /** Favorites come first. */
    rank: (contact) => (contact.favorite ? 0 : 1),
    active: (contact) => contact.active,
    pending: (contact) => contact.review_pending,
    tags: (contact) => contact.tags,
    source: (contact) => contact.media_source ?? '',
    /** With the earlier ones. */
    sources: (contact) => contact.media_sources.map(({ name }) => name),
    manager: (contact) => contact.manager,
    shared: (contact) => contact.shared,
    private: (contact) => contact.private,
    /** Negative, so that the newest come first in ascending order, like the names. */
    age: (contact) => -Date.parse(contact.created_at),
    touched: (contact) => contact.updated_at,
    birthday: (contact) => String(contact.values['birthday'] ?? '').slice(5),
    pictured: (contact) => !!contact.profile_image_url,
    client_id: (contact) => contact.client_id ?? '',
  },
  // The last index counts a user's visible contacts without reading the records.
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

/** Links in both directions. */
export const linksOf = (services: Pick<Services, 'db'>, database: string, id: number): StoredLink[] =>
  [{ from: id }, { to: id }].flatMap((where) => contactLinks(services).all(database, where));

/** Sorts without accents and case. Names that don't begin with a letter come last. */
function sortable(name: string): string {
  const plain = name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim();
  return /^\p{L}/u.test(plain) ? plain : `~${plain}`;
}
