import type { FastifyInstance } from 'fastify';
import type { Contact, ContactList } from '#contacts/contact';
import { createServer } from '#local/server';

let app: FastifyInstance;
beforeAll(async () => ({ app } = await createServer({ folder: ':memory:', demoPassword: 'a-password', crowd: 100 })));

async function as(
  who: string,
): Promise<<T>(method: 'GET' | 'POST' | 'DELETE', url: string, body?: object) => Promise<{ status: number; body: T; level?: string }>> {
  const signedIn = await app.inject({ method: 'POST', url: '/identity/sign-in', payload: { email: `${who}@kavori.local`, password: 'a-password' } });
  const { idToken } = signedIn.json<{ idToken: string }>();
  return async (method, url, payload) => {
    const reply = await app.inject({
      method,
      url: `/v1${url}`,
      headers: { authorization: idToken, 'x-current-database': 'serra-azul' },
      ...(payload && { payload }),
    });
    return { status: reply.statusCode, body: reply.json(), level: String(reply.headers['x-access-level']) };
  };
}

it.each([
  ['name_begins_with', 'prado', 'Helena Prado'],
  ['name_begins_with', 'otav bitt', 'Otávio Bittencourt'],
  ['phone_number', '+55 (11) 98422', 'Helena Prado'],
  ['phone_number', '984221706', 'Helena Prado'],
  ['phone_number', '8422-1706', 'Helena Prado'],
  ['cpf', '529.982.247', 'Helena Prado'],
  ['email', 'helena.prado@', 'Helena Prado'],
])('finds a contact by %s "%s"', async (type, text, name) => {
  const ana = await as('ana');
  const { body } = await ana<ContactList>('GET', `/contacts/search?search_type=${type}&search_text=${encodeURIComponent(text)}`);
  expect(body.contacts.map((contact) => contact.name)).toContain(name);
});

it('creates a record once, however often a device sends it', async () => {
  const bruno = await as('bruno');
  const person = { _id: 'from-a-phone', firstname: 'Nina', lastname: 'Serrano', db_id: '0', code: '0' };
  const first = await bruno('POST', '/persons', { person });
  expect(first.status).toBe(200);
  expect((await bruno('POST', '/persons', { person })).body).toEqual(first.body);
});

it("follows the user's rules on other people's contacts", async () => {
  const [ana, bruno] = [await as('ana'), await as('bruno')];
  const { body } = await ana<ContactList>('GET', '/contacts?manager_id=ana-martins&limit=1');
  const [{ contact_id: id }] = body.contacts as unknown as [{ contact_id: number }];
  expect(await bruno('GET', `/person/${id}`)).toMatchObject({ status: 200, level: 'read' });
  expect((await bruno('POST', `/person/${id}`, { person: { favorite: true } })).status).toBe(403);
  await ana('POST', `/person/${id}`, { person: { private: true } });
  expect(await bruno('GET', `/person/${id}`)).toMatchObject({ status: 403, body: { message: 'Not Permitted!' } });
  const seen = await bruno<ContactList>('GET', '/contacts?manager_id=ana-martins&limit=500');
  expect((seen.body.contacts as unknown as { contact_id: number }[]).some((contact) => contact.contact_id === id)).toBe(false);
});

it('changes what a partial record names and nothing else', async () => {
  const ana = await as('ana');
  const { body } = await ana<ContactList>('GET', '/contacts/search?search_type=name_begins_with&search_text=Helena%20Prado');
  const [{ contact_id: id }] = body.contacts as unknown as [{ contact_id: number }];
  const before = (await ana<Contact>('GET', `/person/${id}`)).body;
  await ana('POST', `/person/${id}`, { person: { favorite: false } });
  expect((await ana<Contact>('GET', `/person/${id}`)).body).toEqual({ ...before, favorite: false });
  expect((await ana('POST', `/person/${id}`, { person: { lastname: 'Pr4do' } })).body).toEqual({ message: 'Lastname is invalid' });
});

it.each([
  ['phone_number', '(11) 98422-1706', 'Helena Prado'],
  ['phone_number', '11 98422', undefined],
  ['email', 'Helena.Prado@correio.exemplo', 'Helena Prado'],
  ['email', 'helena.prado@correio', undefined],
])('knows who else has the %s "%s"', async (field, value, name) => {
  const ana = await as('ana');
  const { body } = await ana<{ contact?: { name: string } }>('GET', `/contacts/exists?field=${field}&value=${encodeURIComponent(value)}`);
  expect(body.contact?.name).toBe(name);
});

it('turns a won lead into a person, once', async () => {
  const ana = await as('ana');
  const { body } = await ana<{ db_id: number }>('POST', '/leads', { lead: { firstname: 'Iara', lastname: 'Pontes' } });
  await ana('POST', `/lead/${body.db_id}`, { lead: { type: 'person', tags: ['contact'] } });
  expect((await ana<Contact>('GET', `/person/${body.db_id}`)).body).toMatchObject({ type: 'person', tags: ['contact'], fullname: 'Iara Pontes' });
});

it('keeps a contact that others need', async () => {
  const ana = await as('ana');
  const [owner] = (await ana<ContactList>('GET', '/contacts/search?search_type=name_begins_with&search_text=Marina%20Bittencourt')).body.contacts;
  const id = (owner as unknown as { contact_id: number }).contact_id;
  expect(await ana('DELETE', `/person/${id}`)).toMatchObject({ status: 400, body: { message: 'Contact is linked to a property' } });
});
