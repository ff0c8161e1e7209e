/*
 * Tests the pure functions behind the contact lists: headings, order, sorting of the device's
 * rows, and the choice of the contact to open. Headings and sorting are covered with accents,
 * digits and missing names, because both must put a contact into the same group.
 */
import type { ContactSummary } from '../contact';
import { type ChosenBy, type ChosenContact, chosenContact, contactKey } from './contact-key';
import { headingIn, isFromDevice, orderOf, showsCreatedAt, sortStored } from './list-kind';

const contact = (fullname: string, more: Partial<ContactSummary> = {}): ContactSummary => ({
  db_id: '1',
  code: '1',
  type: 'person',
  fullname,
  ...more,
});

it('groups contacts as they are sorted', () => {
  const people = [
    contact('Érica', { favorite: true }),
    contact('Álvaro'),
    contact('Ana'),
    contact('', { name: 'banco' }),
    contact('24 Horas'),
    contact(''),
  ];
  // NFD splits 'É' into 'E' and its accent, so the first character is the plain letter. 'banco'
  // counts because the fullname is empty, and a digit or no name at all gives '#'.
  expect(people.map(headingIn('asc')!)).toEqual(['★', 'A', 'A', 'B', '#', '#']);
  // Favorites have a heading of their own only in 'asc'.
  expect(people.map(headingIn('desc')!)[0]).toBe('E');
  expect(headingIn('recently_created')).toBeUndefined();
});

it('uses the own order of some smart lists without changing the filter', () => {
  expect(
    ['all', 'pending', 'new_leads', 'out_of_date_90_days'].map((smart_list) => orderOf({ order: 'desc', smart_list })),
  ).toEqual(['desc', 'recently_created', 'recently_created', 'desc']);
  const shows = (smart_list: string, kind = {}): boolean => showsCreatedAt({ smart_list }, kind);
  expect([shows('pending'), shows('all'), shows('out_of_date_90_days')]).toEqual([true, false, false]);
  expect(shows('out_of_date_90_days', { contactType: 'lead' })).toBe(true);
});

it('sorts contacts of the device like the server', () => {
  const stored = ['Zélia', '3 Irmãos', 'ana', 'Álvaro', 'Otávio'].map((name) =>
    contact(name, { _id: name, favorite: name === 'Otávio' }),
  );
  // The rank decides first: 0 for the favorite, 1 for names with a letter, 2 for '3 Irmãos'.
  // Within a rank, case and accents don't count, so 'Álvaro' comes before 'ana' because of l and
  // n.
  expect(sortStored(stored).map(({ fullname }) => fullname)).toEqual(['Otávio', 'Álvaro', 'ana', 'Zélia', '3 Irmãos']);
  expect(isFromDevice({ contacts: stored, cursor: '', count: 5 })).toBe(true);
  // An empty list has no row that lacks an _id, so here only pending_count tells the server's
  // reply from the device's.
  expect(isFromDevice({ contacts: [], cursor: '', count: 0, pending_count: 0 })).toBe(false);
});

it.each<[given: ChosenBy, chosen: ChosenContact | undefined]>([
  [
    { show: 'person-12', contactId: 7 },
    { type: 'person', code: '12', db_id: '7', _id: '' },
  ],
  [{ show: 'Organization-12' }, { type: 'organization', code: '12', db_id: '', _id: '' }],
  // Contacts made on the device: opened from a notification, and from the list.
  [
    { _id: 'd', contactId: 'd', contactType: 'person' },
    { type: 'person', code: '', db_id: '', _id: 'd' },
  ],
  [
    { show: 'person-d', _id: 'd', contactId: '0' },
    { type: 'person', code: '', db_id: '0', _id: 'd' },
  ],
  [{ show: 'all' }, undefined],
  [{ show: 'nonsense' }, undefined],
  [{ contactType: 'person' }, undefined],
  [{}, undefined],
])('finds the contact to open in %j', (given, chosen) => {
  expect(chosenContact(given)).toEqual(chosen);
  // The type is read in lower case, so 'Organization-12' gives the key 'organization-12'. Contacts
  // without a code are left out here.
  if (chosen?.code) expect(contactKey(chosen)).toBe(given.show!.toLowerCase());
});
