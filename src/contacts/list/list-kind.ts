import type { ParamsOf } from '#core/navigation/names';
import type { LocalChoice } from '#core/choices/local-choices';
import type { SmartListTable } from '#widgets/smart-lists/smart-list-catalog.service';
import type { ContactFilters, ContactList, ContactSummary } from '../contact';
import type { ContactKind } from '../contact-enums';

/** What can be added from a list, with the form that does it. */
export interface AddOption {
  /** A translation key. */
  name: string;
  icon: string;
  /** The form's navigation name. */
  form: 'PersonAddModalComponent' | 'OrganizationAddModalComponent' | 'LeadAddModalComponent';
  params?: ParamsOf<AddOption['form']>;
  /** What the form makes, when its record doesn't say. */
  type: ContactKind;
}

/** What tells the list of contacts from the list of leads. */
export interface ListKind {
  /** Its title, its smart lists and its counter in the menu go by this name. */
  source: 'contacts' | 'leads';
  contactType?: 'lead';
  smartLists: SmartListTable;
  /** The smart list that was chosen last. */
  smartList: LocalChoice<string>;
  /** A translation key for what couldn't be loaded. */
  failed: string;
  /** And for an agency that has none yet. */
  empty: string;
  /** And for the place beside the list while nobody is open. */
  choose: string;
  add: readonly AddOption[];
}

export const NO_FILTER: ContactFilters = { tags: [], media_source: [], order: 'asc', inactive: false };

const NEWEST_FIRST = ['pending', 'new_contacts', 'new_leads'];
const WITH_TIMES = [...NEWEST_FIRST, 'out_of_date_90_days'];

/** The order that a list is read in; some smart lists have one of their own. */
export function orderOf({ order, smart_list = '' }: ContactFilters): string {
  return NEWEST_FIRST.includes(smart_list) ? 'recently_created' : order || 'asc';
}

export function showsCreatedAt({ smart_list = '' }: ContactFilters): boolean {
  return WITH_TIMES.includes(smart_list);
}

/** Whether something besides the smart list narrows the list down. */
export function isFiltered({ tags, media_source, inactive, manager_id }: ContactFilters): boolean {
  return !!(tags?.length || media_source?.length || inactive || manager_id);
}

const startsWithLetter = /^\p{L}/u;

/** What neighbouring rows have in common: "★" for the favourites, which come first by name, then the first letter. */
export function headingIn(order: string): ((contact: ContactSummary) => string) | undefined {
  if (order === 'recently_created') return undefined;
  return ({ favorite, name, fullname }) => {
    if (favorite && order === 'asc') return '★';
    const first = (fullname || name || '').trim().normalize('NFD')[0] ?? '';
    return startsWithLetter.test(first) ? first.toUpperCase() : '#';
  };
}

/** The device answers with everything that it has at once, in no order. */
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
