import type { ParamsOf } from '#core/navigation/names';
import type { LocalChoice } from '#core/choices/local-choices';
import type { SmartListTable } from '#widgets/smart-lists/smart-list-catalog.service';
import type { ContactFilters, ContactList, ContactSummary } from '../contact';
import type { ContactKind } from '../contact-enums';

/** An entry of the "add" button, with the form that it opens. */
export interface AddOption {
  /** A translation key. */
  name: string;
  icon: string;
  form: 'PersonAddModalComponent' | 'OrganizationAddModalComponent' | 'LeadAddModalComponent';
  params?: ParamsOf<AddOption['form']>;
  /** The kind of the new contact, if the saved record names none. */
  type: ContactKind;
}

/** What differs between the lists of contacts and of leads. */
export interface ListKind {
  /** The key of the list's title, smart lists and menu counter. */
  source: 'contacts' | 'leads';
  contactType?: 'lead';
  smartLists: SmartListTable;
  /** The last chosen smart list, stored on the device. */
  smartList: LocalChoice<string>;
  /** The text shown if the list can't be loaded, as a translation key. */
  failed: string;
  /** The text shown if the agency has no contacts of this kind yet. */
  empty: string;
  /** The text shown beside the list until a contact is opened. */
  choose: string;
  add: readonly AddOption[];
}

export const NO_FILTER: ContactFilters = { tags: [], media_source: [], order: 'asc', inactive: false };

const NEWEST_FIRST = ['pending', 'new_contacts', 'new_leads'];

/** Some smart lists are always sorted by date. */
export function orderOf({ order, smart_list = '' }: ContactFilters): string {
  return NEWEST_FIRST.includes(smart_list) ? 'recently_created' : order || 'asc';
}

export function showsCreatedAt(
  { smart_list = '' }: ContactFilters,
  { contactType }: Pick<ListKind, 'contactType'>,
): boolean {
  return NEWEST_FIRST.includes(smart_list) || (contactType === 'lead' && smart_list === 'out_of_date_90_days');
}

/** Whether any filter is set besides the smart list. */
export function isFiltered({ tags, media_source, inactive, manager_id }: ContactFilters): boolean {
  return !!(tags?.length || media_source?.length || inactive || manager_id);
}

const startsWithLetter = /^\p{L}/u;

/** The headings of groups: "★" for favorites, which come first, then the first letters. */
export function headingIn(order: string): ((contact: ContactSummary) => string) | undefined {
  if (order === 'recently_created') return undefined;
  return ({ favorite, name, fullname }) => {
    if (favorite && order === 'asc') return '★';
    const first = (fullname || name || '').trim().normalize('NFD')[0] ?? '';
    return startsWithLetter.test(first) ? first.toUpperCase() : '#';
  };
}

/** Recognizes a reply of the device, which isn't sorted and has no pages. */
export function isFromDevice({ contacts, cursor, pending_count }: ContactList): boolean {
  return !cursor && pending_count === undefined && contacts.every(({ _id }) => !!_id);
}

export function sortStored(contacts: readonly ContactSummary[]): ContactSummary[] {
  const { compare } = new Intl.Collator('pt', { sensitivity: 'base' });
  const nameOf = ({ fullname, name }: ContactSummary): string => (fullname || name || '').trim();
  const rank = (contact: ContactSummary): number =>
    contact.favorite ? 0 : startsWithLetter.test(nameOf(contact)) ? 1 : 2;
  return contacts.toSorted((one, other) => rank(one) - rank(other) || compare(nameOf(one), nameOf(other)));
}
