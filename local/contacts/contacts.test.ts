/*
 * Tests the contact routes over HTTP as two users, ana and bruno, and checks levelOnContact
 * directly. One server serves the whole run, so whatever a test writes is still there for the
 * next. That is why many tests create people with unusual first names of their own, and why
 * changes to a contact from the starting data need care. The last test leaves the block on
 * duplicates switched on, so a test placed after it would start with that setting.
 */
import type { Contact, ContactList, ContactSummary } from '#contacts/contact';
import type { UserProfile } from '#core/user/user-profile';
import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { levelOnContact } from './contact-rights.ts';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

/** Rows of lists name their contact by this key. */
interface Found extends ContactList {
  contacts: (ContactSummary & { contact_id: number })[];
}

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  // Both clients talk to the same server, so bruno sees at once what ana changes.
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

// The rows cover the ways people type. Each word may be the beginning of a name, with or without
// accents, so "otav bitt" finds Otávio Bittencourt. A phone may be given by its start with the
// country code, without it, or by its last digits, and punctuation does not count.
it.each([
  ['name_begins_with', 'prado', 'Helena Prado'],
  ['name_begins_with', 'otav bitt', 'Otávio Bittencourt'],
  ['phone_number', '+55 (11) 98422', 'Helena Prado'],
  ['phone_number', '984221706', 'Helena Prado'],
  ['phone_number', '8422-1706', 'Helena Prado'],
  ['phone_number', '22-1706', 'Helena Prado'],
  ['phone_number', '1706', 'Helena Prado'],
  ['cpf', '529.982.247', 'Helena Prado'],
  ['email', 'helena.prado@', 'Helena Prado'],
])('finds a contact by %s "%s"', async (type, text, name) => {
  // The text must be encoded: a bare plus sign in a query is read as a space, which would spoil
  // the "+55" case.
  const { body } = await ana.get<Found>(`/contacts/search?search_type=${type}&search_text=${encodeURIComponent(text)}`);
  // Short texts such as "1706" may match further contacts, so the test asks that the name is among
  // the results, not that it stands alone.
  expect(body.contacts.map((contact) => contact.name)).toContain(name);
});

it('finds a firm whose CNPJ has letters', async () => {
  const values = [{ field_id: 'cnpj', value: '12.ABC.345/01DE-35' }];
  await ana.post('/organizations', { organization: { name: 'Serra Nova', field_values: values } });
  // Without punctuation and in lower case the stored number is 12abc34501de35. The three texts
  // cover that form, the beginning and the number as written.
  for (const text of ['12abc34501de35', '12.ABC.345', '12.ABC.345/01DE-35'])
    expect((await ana.get<Found>(`/contacts/search?search_type=cnpj&search_text=${text}`)).body.contacts).toEqual([
      expect.objectContaining({ name: 'Serra Nova' }),
    ]);
});

it('shows the contact with a typed code before those whose phone begins or ends like it', async () => {
  const { body } = await ana.post<{ db_id: number; code: string }>('/persons', { person: { firstname: 'Zuleica' } });
  // The phone is made to end like the new contact's code: code 57 gives (11) 3333-0057. Both
  // contacts therefore match the search, one by code and one by phone.
  const phone = [{ country_code: '+55', number: `(11) 3333-${body.code.padStart(4, '0')}` }];
  await ana.post('/persons', { person: { firstname: 'Abel', field_values: [{ field_id: 'phone', value: phone }] } });
  const found = await ana.get<ContactList>(`/contacts/search?search_type=phone_number&search_text=${body.code}`);
  // Alphabetical order would put Abel first, so Zuleica in front shows that the code decides.
  // Other contacts may match as well, hence the cut to two rows.
  expect(found.body.contacts.map(({ name }) => name).slice(0, 2)).toEqual(['Zuleica', 'Abel']);
});

it('finds inactive contacts only with `inactive`', async () => {
  const { body } = await ana.post<{ db_id: number }>('/persons', { person: { firstname: 'Quirina', active: false } });
  await ana.post('/persons', { person: { firstname: 'Quirino' } });
  await ana.post('/leads', { lead: { firstname: 'Quirinus', manager: { id: 'ana-martins' } } });
  const found = async (more = ''): Promise<unknown[]> =>
    (await ana.get<Found>(`/contacts/search?search_type=name_begins_with&search_text=quirin${more}`)).body.contacts;
  // The lead is expected too, because a search without a contact_type adds leads after the other
  // contacts.
  const active = [{ name: 'Quirino' }, { name: 'Quirinus', contact_type: 'lead' }];
  expect(await found()).toMatchObject(active);
  // The parameter adds inactive contacts to the active ones and does not replace them. For arrays
  // toMatchObject also compares the length, so an extra row would fail.
  expect(await found('&inactive=true')).toMatchObject([{ contact_id: body.db_id }, ...active]);
});

it('creates a record once, however often a device sends it', async () => {
  const person = { _id: 'from-a-phone', firstname: 'Nina', lastname: 'Serrano', db_id: '0', code: '0' };
  const first = await bruno.post('/persons', { person });
  expect(first.status).toBe(200);
  // Equal bodies prove that the second request was answered with the record of the first, so a
  // device that got no reply may send it again.
  expect((await bruno.post('/persons', { person })).body).toEqual(first.body);
});

it("follows the user's rules on other people's contacts", async () => {
  const { body } = await ana.get<Found>('/contacts?manager_id=ana-martins&limit=1');
  const id = body.contacts[0]!.contact_id;
  expect(await bruno.get(`/person/${id}`)).toMatchObject({ status: 200, headers: { 'x-access-level': 'read' } });
  expect((await bruno.post(`/person/${id}`, { person: { favorite: true } })).status).toBe(403);
  await ana.post(`/person/${id}`, { person: { private: true } });
  expect(await bruno.get(`/person/${id}`)).toMatchObject({ status: 403, body: { message: 'Not Permitted!' } });
  // Reads the list anew each time. The high limit keeps the contact from being missed merely
  // because it is on a later page.
  const lists = async (): Promise<boolean> => {
    const { contacts } = (await bruno.get<Found>('/contacts?contact_type=person&limit=500')).body;
    return contacts.some((contact) => contact.contact_id === id);
  };
  expect(await lists()).toBe(false);
  // A private contact stays hidden without a manager.
  await ana.post(`/person/${id}`, { person: { manager: null } });
  // The single record and the list are checked as a pair, since both must follow the same rule: a
  // contact that cannot be opened must not be listed either.
  expect([(await bruno.get(`/person/${id}`)).status, await lists()]).toEqual([403, false]);
  await ana.post(`/person/${id}`, { person: { private: false } });
  expect([(await bruno.get(`/person/${id}`)).status, await lists()]).toEqual([200, true]);
  // Gives the contact back to its manager, as later tests use the same server.
  await ana.post(`/person/${id}`, { person: { manager: { id: 'ana-martins' } } });
});

it.each<[UserRules, AccessLevel]>([
  [{ lead: { other: 'read_write' } }, 'without_permission'],
  [{ lead: { other: 'read' }, contact: { other_private: 'read_write' } }, 'read'],
  [{ lead: { other: 'read_write' }, contact: { other_private: 'read' } }, 'read'],
])('uses the lower level of both rules for a private lead: %o', (rules, level) => {
  // The user "x" is neither the manager nor among the shared users, so the rules on other people's
  // contacts apply. In the first case there is no rule for private contacts, and full rights on
  // leads do not make up for it.
  const lead = { type: 'lead' as const, manager: 'ana-martins', shared: [], private: true };
  expect(levelOnContact({ user: { uid: 'x' } as UserProfile, rules }, lead)).toBe(level);
});

it('changes only the fields of a partial record', async () => {
  const { body } = await ana.get<Found>('/contacts/search?search_type=name_begins_with&search_text=Helena%20Prado');
  const id = body.contacts[0]!.contact_id;
  const before = (await ana.get<Contact>(`/person/${id}`)).body;
  await ana.post(`/person/${id}`, { person: { favorite: false } });
  // Comparing the whole record shows that nothing else was touched. toContact leaves out
  // updated_at, so the time of saving cannot disturb this.
  expect((await ana.get<Contact>(`/person/${id}`)).body).toEqual({ ...before, favorite: false });
  expect((await ana.post(`/person/${id}`, { person: { lastname: 'Pr4do' } })).body).toEqual({
    message: 'Lastname is invalid',
  });
});

// Unlike the search, this lookup needs the complete value: "11 98422" finds nothing here, although
// a search accepts the beginning of a phone. Punctuation and upper case still make no difference.
it.each([
  ['phone_number', '(11) 98422-1706', 'Helena Prado'],
  ['phone_number', '11 98422', undefined],
  ['email', 'Helena.Prado@correio.exemplo', 'Helena Prado'],
  ['email', 'helena.prado@correio', undefined],
])('finds another contact with the %s "%s"', async (field, value, name) => {
  const { body } = await ana.get<{ contact?: { name: string } }>(
    `/contacts/exists?field=${field}&value=${encodeURIComponent(value)}`,
  );
  // Without a match the body is an empty object, so the name is undefined, as those rows expect.
  expect(body.contact?.name).toBe(name);
});

it('converts a lead into a person, once', async () => {
  const { body } = await ana.post<{ db_id: number }>('/leads', { lead: { firstname: 'Iara', lastname: 'Pontes' } });
  // The conversion is an ordinary update that sends another type. The contact keeps its db_id,
  // under which it is read as a person below.
  await ana.post(`/lead/${body.db_id}`, { lead: { type: 'person', tags: ['contact'] } });
  // Another user's list may still show the lead, and offer to delete or deactivate it.
  expect((await ana.delete(`/lead/${body.db_id}`)).status).toBe(400);
  expect((await ana.post(`/lead/${body.db_id}`, { lead: { active: false } })).status).toBe(400);
  // The value true for active shows that the refused deactivation changed nothing.
  expect((await ana.get<Contact>(`/person/${body.db_id}`)).body).toMatchObject({
    type: 'person',
    active: true,
    tags: ['contact'],
    fullname: 'Iara Pontes',
  });
});

it('refuses to delete a contact that owns a property', async () => {
  // Relies on the starting data, in which this contact owns a property.
  const [owner] = (
    await ana.get<Found>('/contacts/search?search_type=name_begins_with&search_text=Marina%20Bittencourt')
  ).body.contacts;
  const id = owner!.contact_id;
  expect(await ana.delete(`/person/${id}`)).toMatchObject({
    status: 400,
    body: { message: 'Contact is linked to a property' },
  });
});

it('finds the location of a contact, even after a new address', async () => {
  const { body } = await ana.post<{ db_id: number }>('/persons', { person: { firstname: 'Lia' } });
  const placeOf = async (address: string, city: string): Promise<string> => {
    const field_values = Object.entries({ address, city }).map(([field_id, value]) => ({ field_id, value }));
    // The client sends a location of its own each time, and neither expected result contains it.
    await ana.post(`/person/${body.db_id}`, { person: { location: '-1,-1', field_values } });
    return (await ana.get<Contact>(`/person/${body.db_id}`)).body.location;
  };
  expect(await placeOf('Rua Joaquim Távora, 842', 'São Paulo')).toMatch(/^-23\.\d+,-46\.\d+$/);
  // No place is found for the second address, so the location must become empty; keeping the first
  // coordinates would point to the wrong city.
  expect(await placeOf('Rua do Sol, 1', 'Recife')).toBe('');
});

it('assigns a contact to the same rotation several times', async () => {
  const { rotations } = (
    await ana.get<{ rotations: { db_id: string }[] }>('/deals-rotations?type=rotation&active=true')
  ).body;
  // The manager is null in both requests, so one has to come from the rotation. Sending the same
  // rotation again must not leave the contact without a manager.
  const rotation = { manager: null, deal_rotation_id: rotations[0]!.db_id };
  const { body } = await ana.post<{ db_id: number }>('/persons', { person: { firstname: 'Caio', ...rotation } });
  await ana.post(`/person/${body.db_id}`, { person: rotation });
  expect((await ana.get<Contact>(`/person/${body.db_id}`)).body.manager?.id).toBeTruthy();
});

it('refuses repeated phones and e-mail addresses if the agency wants that', async () => {
  // An empty phone or e-mail becomes an empty list, so each case below can test one field without
  // the other interfering.
  const person = (firstname: string, phone: string, email: string): object => ({
    person: {
      firstname,
      field_values: [
        { field_id: 'phone', value: phone ? [{ type: 'cellphone', country_code: '+55', number: phone }] : [] },
        { field_id: 'email', value: email ? [email] : [] },
      ],
    },
  });
  const switchTo = (block_duplicate_contacts: boolean): Promise<unknown> =>
    ana.post('/parameters', { block_duplicate_contacts });
  await switchTo(true);
  const first = await ana.post<{ db_id: number }>(
    '/persons',
    person('Iolanda', '11970005511', 'iolanda@exemplo.com.br'),
  );
  expect(first.status).toBe(200);
  const phone = { status: 409, body: { message: 'Phone belongs to another contact' } };
  const email = { status: 409, body: { message: 'Email belongs to another contact' } };
  // The same number in other punctuation, and below the same address in other letter case, must
  // still count as repeated.
  expect(await ana.post('/persons', person('Outra', '(11) 97000-5511', ''))).toMatchObject(phone);
  expect(await ana.post('/persons', person('Outra', '', 'Iolanda@Exemplo.com.br'))).toMatchObject(email);
  // Short service numbers may be repeated.
  expect((await ana.post('/persons', person('Guarda', '190', ''))).status).toBe(200);
  const other = await ana.post<{ db_id: number }>('/persons', person('Outra', '190', ''));
  // The block applies to changes as well: this contact was saved with 190 and now asks for
  // Iolanda's phone.
  expect(await ana.post(`/person/${other.body.db_id}`, person('Outra', '11970005511', ''))).toMatchObject(phone);

  await switchTo(false);
  // With the block off, a second contact with the same phone can be saved, which sets up the edit
  // below.
  const twin = await ana.post<{ db_id: number }>('/persons', person('Outra', '11970005511', ''));
  expect(twin.status).toBe(200);
  await switchTo(true);
  // Contacts that already share a phone can still be edited.
  expect((await ana.post(`/person/${twin.body.db_id}`, person('Gêmea', '11970005511', ''))).status).toBe(200);
});
