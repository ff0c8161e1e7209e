import type { FieldGroups, CustomFieldValue } from '#core/fields/custom-field';
import type { OfflineDocument } from '#core/offline/offline-document';
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import type { ContactKind } from './contact-enums';

/** What the server has to do with an entry of a list. */
export type EntryAction = 'POST' | 'PUT' | 'DELETE';

export interface BankAccountEntry {
  id?: string;
  action?: EntryAction;
  /** 0 while no bank is chosen. */
  bank_id: number;
  bank_name: string;
  agency: string;
  account: string;
  account_type: 'checking_account' | 'savings_account';
  notes: string;
  /** A lease pays into this account, so it can't be removed. */
  linked_to_lease?: boolean;
}

export function newBankAccount(): BankAccountEntry {
  return {
    action: 'POST',
    bank_id: 0,
    bank_name: '',
    agency: '',
    account: '',
    account_type: 'checking_account',
    notes: '',
  };
}

export type PixKeyType = 'cpf_cnpj' | 'phone' | 'email' | 'key_random';

export interface PixKey {
  pix_key: string;
  pix_key_type: PixKeyType;
  default: boolean;
  /** A lease pays to this key. */
  linked_to_lease?: boolean;
}

/** The user who is responsible for a contact. */
export interface ContactManager {
  id: string;
  user?: Partial<UserProfile>;
  action?: EntryAction;
}

export interface ContactProperty {
  db_id: string;
  code: string;
  database?: string;
  cover_photo?: { url: string } | null;
  status?: string;
  active?: boolean;
  address?: string;
  address_complement?: string;
  neighborhood?: string;
  city?: string;
  rental_value?: number | null;
  sale_value?: number | null;
}

export interface ContactManagerShare {
  id: string;
  action?: EntryAction;
  user: Pick<UserProfile, 'email' | 'fullname'> & Partial<Pick<UserProfile, 'nickname' | 'profile_image_url'>>;
}

/** A link to another contact. */
export interface ContactLink {
  /** The key of the link, not of the contact. */
  id?: string;
  db_id?: string;
  db_key?: string;
  person_id?: string;
  organization_id?: string;
  contact_id?: string;
  code?: string;
  type?: ContactKind;
  name?: string;
  fullname?: string;
  associate_type?: string;
  profile_image_url?: string | null;
  database?: string;
  action?: EntryAction;
}

export interface MediaSourceEntry {
  name: string;
  date: string;
  /** "delete" marks an entry that was removed from the history. */
  action?: 'delete';
}

export interface Contact extends Partial<Pick<OfflineDocument, '_id' | '_rev' | 'action' | 'last_updated_at'>> {
  /** "0" until the server knows the contact. */
  db_id: string;
  /** The short number that users see; "0" until the server has given one. */
  code: string;
  type: ContactKind;
  firstname: string;
  lastname: string;
  fullname: string;
  /** The name of an organization. In list rows, the name of any contact. */
  name: string;
  active: boolean;
  favorite: boolean;
  private: boolean;
  review_pending: boolean;
  location: string;
  media_source: string | null;
  media_sources: MediaSourceEntry[];
  tags: string[];
  manager: ContactManager | null;
  managers_shared: ContactManagerShare[];
  deal_rotation_id: string | null;
  bank_data: BankAccountEntry[];
  pix: PixKey[];
  persons_associated: ContactLink[];
  persons: ContactLink[];
  organizations_associated: ContactLink[];
  associated_with: ContactLink[];
  /** Null until the field definitions have been read. */
  fields: FieldGroups | null;
  field_values?: CustomFieldValue[];
  profile_image_url: string | null;
  /** A new picture for the server to store, as an address or a data URL. */
  profile_image?: string | null;
  not_search_profile_picture?: boolean;
  email: string;
  emails: string[];
  phone: PhoneEntry | null;
  cellphone: PhoneEntry | null;
  birthday: string | null;
  properties: ContactProperty[];
  network?: { name: string; status: string } | null;
  /** The contact's key at the support chat. */
  crisp_people_id?: string | null;
  landlord_account_id?: string | null;
  created_at?: string;
  /** On the device: the contact with the edits that the server has refused. See `withRefusedEdits`. */
  refused?: (Contact & OfflineDocument) | null;
}

/** Fills missing fields with empty values, so that forms and details find every field. */
export function fillContact(given: Partial<Contact> & { type: ContactKind }): Contact {
  const empty: Omit<Contact, 'type'> = {
    db_id: '0',
    code: '0',
    firstname: '',
    lastname: '',
    fullname: '',
    name: '',
    active: true,
    favorite: false,
    private: false,
    review_pending: false,
    location: '',
    media_source: null,
    media_sources: [],
    tags: [],
    manager: null,
    managers_shared: [],
    deal_rotation_id: null,
    bank_data: [],
    pix: [],
    persons_associated: [],
    persons: [],
    organizations_associated: [],
    associated_with: [],
    fields: null,
    profile_image_url: null,
    email: '',
    emails: [],
    phone: null,
    cellphone: null,
    birthday: null,
    properties: [],
  };
  const known = Object.entries(given).filter(([, value]) => value !== undefined && value !== null);
  return { ...empty, ...Object.fromEntries(known), type: given.type };
}

/** The contact's phone, or the mobile if there is no other. */
export const phoneOf = ({ phone, cellphone }: Partial<Pick<Contact, 'phone' | 'cellphone'>>): PhoneEntry | null =>
  [phone, cellphone].find((one) => one?.number) ?? null;

export function contactName({ fullname, name }: Partial<Pick<Contact, 'fullname' | 'name'>>): string {
  return fullname || name || '';
}

/** One row of a list or a search. */
export interface ContactSummary {
  /** The device's key; only rows that come from the device have it. */
  _id?: string;
  db_id: string;
  code: string;
  /** "user" for the agency's own users, whom some searches find as well. */
  type: ContactKind | 'user';
  name?: string;
  fullname?: string;
  profile_image_url?: string | null;
  birthday?: string | null;
  media_source?: string | null;
  tags?: string[];
  active?: boolean;
  favorite?: boolean;
  private?: boolean;
  phone?: PhoneEntry | null;
  emails?: string[];
  /** In UTC, though the text names no zone. */
  created_at?: string;
  /** The server has refused the contact, or edits of it. They are only on this device. */
  isRefused?: boolean;
}

/** Where the next page of a list begins. */
export interface ContactCursor {
  cursor?: string;
  /** Pages received so far. */
  cursor_current_page?: number;
}

export interface ContactFilters {
  tags?: string[];
  media_source?: string[];
  order?: string;
  inactive?: boolean;
  manager_id?: string;
  smart_list?: string;
  contact_type?: string;
  limit?: number | string;
  clear_notifications?: string;
}

export interface ContactList {
  contacts: ContactSummary[];
  cursor: string;
  count: number;
  /** How many contacts match the filter. */
  search_count?: number;
  /** How many contacts wait for a review. */
  pending_count?: number;
  access_level?: string;
  rules?: Record<string, unknown>;
}

export type ContactSearchType = 'email' | 'cpf' | 'cnpj' | 'site' | 'phone_number' | 'name_begins_with';
