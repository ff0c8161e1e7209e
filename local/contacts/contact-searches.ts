/*
 * Answers requests that list contacts, search them or look for a duplicate. The list and the
 * contact search settle which area applies, require its read right and report the level before any
 * row is read. Searches build on one another: search runs one query through readContacts,
 * searchAll adds leads to its result, and searchRealtors puts matching users in front. Results
 * stay stored contacts until show turns them into rows, so that merging and sorting can still use
 * their codes.
 */
import type { UserProfile } from '#core/user/user-profile';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { readContacts } from './contact-lists.ts';
import { contactRecords, type StoredContact } from './contact-records.ts';
import { areaOf, seesContact } from './contact-rights.ts';
import { toRow } from './contact-view.ts';
import { contactWith } from './known-contact.ts';
import { matchesSearch, wantedWords } from './matches-search.ts';

interface Found {
  rows: StoredContact[];
  cursor: string;
  count: number;
}

interface ShownContacts extends Omit<Found, 'rows'> {
  contacts: object[];
}

const show = ({ rows, cursor, count }: Found): ShownContacts => ({ contacts: rows.map(toRow), cursor, count });

export function listContacts(services: Services, call: Call): object {
  const area = areaOf(call.query['contact_type']);
  call.require(area, 'read');
  call.answerLevel(call.level(area));
  const { rows, cursor, count, pending } = readContacts(contactRecords(services), call);
  return { contacts: rows.map(toRow), cursor, count, search_count: count, pending_count: pending };
}

export function searchContacts(services: Services, call: Call): ShownContacts {
  const { contact_type: kind } = call.query;
  // Some users may only see leads.
  const onlyLeads = kind ? kind === 'lead' : !allows(call.level('contact'), 'read');
  // Without a kind, a user who may not read contacts is checked against leads. Someone who names a
  // kind is checked against the area of that kind and may be refused.
  const area = areaOf(onlyLeads ? 'lead' : kind);
  call.require(area, 'read');
  call.answerLevel(call.level(area));
  return show(kind ? search(services, call) : searchAll(services, call));
}

/** Finds the agency's users, too: all of them, but only contacts that the user may see. */
export function searchRealtors(services: Services, call: Call): ShownContacts {
  const found = show(search(services, call));
  // Users belong to the first page. A request with a cursor continues a list that already began
  // with them, so adding them again would repeat them on each page.
  if (call.query['cursor']) return found;
  const users = usersNamed(services.documents.find<UserProfile>('usersProfile'), call);
  return { ...found, contacts: [...users, ...found.contacts], count: found.count + users.length };
}

/** Finds another contact with the same phone or e-mail address. */
export function findSameContact(services: Services, call: Call): object {
  // Users who may only see leads ask this too, when they add one.
  if (!allows(call.level('contact'), 'read')) call.require('lead', 'read');
  const { field = '', value = '', except } = call.query;
  const same = contactWith(services, call.database, field, value, except);
  if (!same) return {};
  // Users who may not see the contact only get to know that it exists.
  const readable = seesContact(call, same);
  // Spreading false adds nothing, so name and code are absent from the answer, not null, when the
  // user may not read the contact.
  return {
    contact: { db_id: String(same.db_id), type: same.type, ...(readable && { name: same.name, code: same.code }) },
  };
}

function search(services: Services, asked: Call): Found {
  const { contact_type: kind, ...others } = asked.query;
  // "all" stands for persons and organizations.
  const call = kind === 'all' ? { ...asked, query: others } : asked;
  const { search_type: type, search_text = '', cursor: isNextPage } = call.query;
  const text = search_text.trim();
  const records = contactRecords(services);
  const { rows, cursor, count } = readContacts(records, call, { search: wantedWords(type, text) });
  // Many phones begin or end like a contact's code: the contact with this code comes first.
  const isCode = /^\d+$/.test(text) && !isNextPage;
  // A text of digits alone, such as "1706", starts a second query for exactly that code; "22-1706"
  // does not. Later pages skip it, as the first one has shown the match.
  const coded = isCode ? readContacts(records, call, { search: [{ words: text, where: { code: text } }] }).rows : [];
  // Once the code has matched, its contact is dropped from the ordinary rows, or it would appear
  // twice.
  const rest = rows.filter(({ code }) => !coded.length || code !== text);
  return { rows: [...coded, ...rest], cursor, count };
}

/** Without a kind, the search also finds leads. */
function searchAll(services: Services, call: Call): Found {
  const found = search(services, call);
  if (call.query['cursor'] || !seesContact(call, { type: 'lead', manager: call.user.uid, shared: [], private: false }))
    return found;
  const leads = search(services, { ...call, query: { ...call.query, contact_type: 'lead' } });
  // The sort is stable: a row with the typed code gets 0 and moves to the front, even a lead,
  // while the others keep their order, contacts before leads.
  const rank = ({ code }: StoredContact): number => (code === call.query['search_text']?.trim() ? 0 : 1);
  const rows = [...found.rows, ...leads.rows].sort((a, b) => rank(a) - rank(b));
  return { ...found, rows, count: found.count + leads.count };
}

/**
 * Keeps profiles with an active entry for this agency's database, then matches name, e-mail and
 * phones by the same search type and text as contacts.
 */
function usersNamed(profiles: { data: UserProfile }[], { database, query }: Call): object[] {
  const { search_type: type, search_text: text = '' } = query;
  return profiles
    .filter(({ data }) => data.databases_config.some((agency) => agency.database === database && agency.active))
    .filter(({ data: { fullname: name, email, phones: phone = [] } }) =>
      matchesSearch({ name, code: '', values: { email: [email], phone } }, type, text),
    )
    .map(({ data }) => ({
      db_id: data.uid,
      type: 'user',
      name: data.fullname,
      fullname: data.fullname,
      email: data.email,
      profile_image_url: data.profile_image_url ?? null,
      tags: [],
    }));
}
