/*
 * Checks over requests to a test server how bodies are fitted to the types of their routes. Values
 * of a wrong type must be refused before anything is written, while partial records, nulls and
 * unknown fields are accepted and adapted. The tests share one server and its data, so those that
 * change a person create their own first.
 */
import type { Contact } from '#contacts/contact';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/**
 * SQLite counts the rows inserted, changed or deleted on this connection, so an equal count before
 * and after a request shows that it wrote nothing to any table.
 */
const writes = (): number => server.services.db.one<{ n: number }>('SELECT total_changes() AS n')!.n;

// The last column is the path to the refused value, with list positions as numbers; a body that is
// itself wrong has no path and is called 'body'. The 30th of February is a valid string but not a
// day, and 1e15 exceeds the limit of 1e13. The '__proto__' case needs JSON.parse, because an
// object literal would set the prototype instead of adding a key.
it.each<[string, object, string]>([
  ['/user/ana-martins', { user: { nickname: 7 } }, 'user.nickname'],
  ['/user/ana-martins', { user: { fullname: null } }, 'user.fullname'],
  ['/user/ana-martins', { user: { phones: [{ number: ['9'] }] } }, 'user.phones.0.number'],
  ['/contracts', { due_day: 7 }, 'due_day'],
  ['/contracts', { start_at: '2026-02-30' }, 'start_at'],
  ['/contracts', [], 'body'],
  ['/lease/1', { first_rental_installment: 7 }, 'first_rental_installment'],
  ['/lease/1', { due_day: '' }, 'due_day'],
  ['/lease/calculate?type=invoice', { start_at: '2026-01-01', items: 7 }, 'lease.items'],
  ['/financial/transactions', { transaction_type: 'income', value: 1e15 }, 'value'],
  ['/organizations', { organization: { name: 'Vale', tags: [null] } }, 'organization.tags.0'],
  ['/persons', { person: { firstname: 'Rui', active: 'yes' } }, 'person.active'],
  ['/persons', { person: { firstname: 'Rui', field_values: [{ field_id: 'email', value: 7 }] } }, 'field_values.email'],
  ['/media-sources', { media_source: { name: 7 } }, 'media_source.name'],
  ['/media-sources', {}, 'media_source'],
  ['/signup', { signup: { profile: { nickname: 7 } } }, 'signup.profile.nickname'],
  ['/persons', JSON.parse('{"person":{"__proto__":{"active":1}}}') as object, '__proto__'],
  ['/parameters', { site_params: { 'constructor.prototype.needs': 'read' } }, 'constructor.prototype.needs'],
])('refuses %s with %j, names the field and stores nothing', async (path, body, field) => {
  const before = writes();
  expect(await ana.post(path, body)).toMatchObject({ status: 400, body: { message: `Params '${field}' is invalid` } });
  expect(writes()).toBe(before);
});

// The columns are the title, the fields sent and the part of the stored person to expect. Fields
// missing from the last column aren't compared.
it.each<[string, object, object]>([
  ['a part of a record', { favorite: true }, { favorite: true, firstname: 'Rui', tags: ['contact', 'vip'] }],
  ['null for what is empty', { location: null, pix: null, media_source: null }, { location: '', pix: [] }],
  ['null for what is never empty', { active: null }, { active: true }],
  ['fields that it does not know', { folded: [null], location: 'Centro' }, { location: 'Centro' }],
  ['a key as a number', { db_id: 1, persons_associated: [{ person_id: 1 }] }, { persons_associated: [{ db_id: '1' }] }],
  [
    'a new entry without its empty fields',
    { bank_data: [{ agency: '12' }] },
    { bank_data: [{ agency: '12', notes: '' }] },
  ],
])('takes %s', async (_, person, kept) => {
  // Starts with a location, so that the null case shows 'Sul' being cleared and not just a field
  // that was empty anyway.
  const made = await ana.post<Contact>('/persons', { person: { firstname: 'Rui', location: 'Sul', tags: ['vip'] } });
  const path = `/person/${made.body.db_id}`;
  expect((await ana.post(path, { person })).status).toBe(200);
  expect((await ana.get(path)).body).toMatchObject(kept);
});

it('keeps the missing fields of a changed list entry', async () => {
  const made = await ana.post<Contact>('/persons', { person: { firstname: 'Rui', bank_data: [{ agency: '12' }] } });
  const path = `/person/${made.body.db_id}`;
  // The id marks the entry as an existing one. Without it, the entry would count as new and its
  // missing fields would be filled as empty, so the agency '12' would be lost.
  await ana.post(path, { person: { bank_data: [{ id: '1', notes: 'Aluguel' }] } });
  expect((await ana.get<Contact>(path)).body.bank_data).toMatchObject([{ agency: '12', notes: 'Aluguel' }]);
});
