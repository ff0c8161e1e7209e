/*
 * Checks over requests to a test server that a write with an idempotency key runs once, and in
 * which cases it may run again. The tests share one database, so each uses its own keys and record
 * names.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { startTestServer, type TestServer } from '#local/test-client';

let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

/**
 * A higher edition under the same key stands for a repeated request whose values were changed in
 * between.
 */
const post = (who: string, path: string, name: string, key: string, edition = 0) =>
  server.as(who).post<{ db_id: number }>(
    path,
    { organization: { name } },
    {
      'idempotency-key': key,
      'idempotency-edition': String(edition),
    },
  );
/**
 * Compares only the start of the name, so that 'Uma Só' would also find an unwanted 'Uma Só
 * Ltda.'.
 */
const called = (name: string) =>
  contactRecords(server.services)
    .all('serra-azul')
    .filter((contact) => contact.name.startsWith(name))
    .map((contact) => contact.name);

it('creates a record once, even if the request is repeated with changes', async () => {
  const [first, overtaking] = await Promise.all([1, 2].map(() => post('ana', '/organizations', 'Uma Só', 'a')));
  const changed = await post('ana', '/organizations', 'Uma Só Ltda.', 'a', 1);
  expect([overtaking!.body, changed.body]).toEqual([first!.body, first!.body]);
  // The reply names the edition that was stored, 0, although the request sent 1.
  expect(changed.headers['idempotency-edition']).toBe('0');
  expect(called('Uma Só')).toEqual(['Uma Só']);
});

it('stores a record and its idempotency key together, or neither', async () => {
  const { db } = server.services;
  const log = vi.spyOn(console, 'error').mockReturnValue();
  // The key is inserted after the record is written, so this failure comes when the organization
  // already exists in the transaction and must be rolled back with it.
  db.exec("CREATE TRIGGER full BEFORE INSERT ON written_once BEGIN SELECT RAISE(ABORT, 'full'); END");
  expect((await post('ana', '/organizations', 'Inteira', 'f')).status).toBe(500);
  db.exec('DROP TRIGGER full');
  log.mockRestore();
  expect(called('Inteira')).toEqual([]);
  // The failed attempt left no row for the key, so the same request now runs.
  await post('ana', '/organizations', 'Inteira', 'f');
  expect(called('Inteira')).toEqual(['Inteira']);
});

it('accepts a repeated change with other values, and a repeated request that was refused', async () => {
  // A refusal is thrown before the key is stored, so 'b' is still free for the corrected request.
  expect((await post('ana', '/organizations', '', 'b')).status).toBe(400);
  const path = `/organization/${(await post('ana', '/organizations', 'Mudada', 'b', 1)).body.db_id}`;
  await post('ana', path, 'Mudada uma vez', 'c');
  // The path names an existing record, so a new edition runs again. With edition 0 it would get
  // the stored reply.
  await post('ana', path, 'Mudada de novo', 'c', 1);
  expect(called('Mudada')).toEqual(['Mudada de novo']);
});

it('keeps the replies of different users apart', async () => {
  await post('ana', '/organizations', 'Cada Qual', 'd');
  // The user's uid is part of the stored key, so the same 'd' gives two rows.
  await post('bruno', '/organizations', 'Cada Qual', 'd');
  expect(called('Cada Qual')).toHaveLength(2);
});

it('repeats a secret to the same request, and stores it encrypted', async () => {
  const make = () =>
    server.as('ana').post('/third-party-apps', { third_party_app: { name: 'Segredo' } }, { 'idempotency-key': 'e' });
  const { body, status } = await make();
  expect([status, (await make()).body]).toEqual([200, body]);
  const stored = server.services.db.all<{ reply: Uint8Array }>('SELECT reply FROM written_once');
  // The stored replies would contain 'db_id' as plain JSON, so its absence shows that they are
  // encrypted.
  expect(stored.map(({ reply }) => Buffer.from(reply).toString()).join()).not.toContain('db_id');
});
