/*
 * Drives the document endpoints over HTTP against one local server, and reaches into its record
 * stores where a state can't be made through a request. The server starts once, so what a test
 * stores or changes stays there for the tests after it, and switches such as integrations and
 * rules have to be put back. A typical test builds a document with `toSign`, saves it through
 * `post`, and then sends back an older or altered copy of the reply to see what the server keeps,
 * merges or refuses. Signatures come with time, so some tests move the clock instead of waiting.
 */
import { vi } from 'vitest';
import type { CalendarItem } from '#calendar/calendar-item';
import type { UserRules } from '#core/user/user-rules';
import {
  type Document,
  type DocumentFee,
  type DocumentFile,
  type DocumentList,
  fillDocument,
  toDocumentContact,
  withSigner,
} from '#documents/document';
import { contactRecords } from '#local/contacts/contact-records';
import { contractRecords } from '#local/contracts/contract-records';
import { dealRecords } from '#local/deals/deal-records';
import { saveIntegration } from '#local/integrations/entries';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { documentRecords, type StoredDocument } from './document-records.ts';
import { remind } from './signature-service.ts';

/**
 * Assigned in `beforeAll`, so helpers that use the server, such as `file` and `toSign`, can run
 * only inside a test and not while the tests are being collected.
 */
let server: TestServer;
let ana: TestClient;
let santos: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
  santos = server.as('ana', 'porto-servicos');
});
afterAll(() => server.close());
afterEach(() => void vi.useRealTimers());

const MINUTE = 60_000;
/**
 * Only `Date` is faked, since requests to the server still need working timers. `Date.now()` is
 * read before the clock is replaced, so calls within a test add up: `later(4)` twice is eight
 * minutes.
 */
const later = (minutes: number): void =>
  void vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * MINUTE });
/**
 * The record carries no size, so a test of a size limit has to store that many bytes. Files are
 * named after their size unless a name is given.
 */
const file = (bytes: number, name = `${bytes}.pdf`): DocumentFile => ({
  name,
  file_type: 'application/pdf',
  url: server.services.files.put(`users/ana-martins/${name}`, 'application/pdf', Buffer.alloc(bytes, 'a')),
});
/**
 * Shared by several tests, which spread or copy the signers to change them and leave this list as
 * it is.
 */
const signers = withSigner(withSigner([], { db_id: 1, email: 'a@b.exemplo' }), { db_id: 2, email: 'c@d.exemplo' });
/**
 * `change` is spread last and so wins over the defaults. The default file is stored on each call,
 * even when `change` brings other files.
 */
const toSign = (change: Partial<Document> = {}): Document =>
  fillDocument({
    name: 'Contrato',
    document_type: 'electronic_signature',
    status: 'send_to_signature',
    signers,
    files: [file(2000)],
    ...change,
  });
/**
 * Expects success, so an unwanted refusal fails at the request itself. Tests of refusals call the
 * client directly and look at the reply.
 */
const post = async (client: TestClient, path: string, body: object): Promise<Document> => {
  const reply = await client.post<Document>(path, body);
  expect(reply.status).toBe(200);
  return reply.body;
};

// Needs an agency that has sent nothing yet, which is why it uses `santos`: one sent document
// would make the fee and the first status differ.
it("signs an agency's first document for free, after its safe was created", async () => {
  const fee = async (): Promise<DocumentFee> => (await santos.get<{ fee: DocumentFee }>('/document-fee')).body.fee;
  expect((await fee()).free_document).toBe(true);
  const waits = await post(santos, '/documents', toSign());
  expect([waits.status, waits.d4sign_uuid]).toEqual(['pending_safe_creation', null]);
  later(2);
  // The stored status `pending_safe_creation` is what lets this second attempt through. It enrolls
  // both signers and notifies them at once.
  const out = await post(santos, `/document/${waits.db_id}`, { ...waits, status: 'send_to_signature' });
  expect([out.status, out.signers.map((signer) => [signer.status, signer.message_status])]).toEqual([
    'waiting_signature',
    [
      ['pending', 'delivered'],
      ['pending', 'delivered'],
    ],
  ]);
  expect((await fee()).free_document).toBe(false);

  const read = async (): Promise<Document> => (await santos.get<Document>(`/document/${waits.db_id}`)).body;
  // Signatures are due 3 minutes after sending for the first signer and 6 for the second. After 4
  // minutes only the first has signed; after 8 both have, and the document is complete.
  later(4);
  expect((await read()).signers.map((signer) => signer.status)).toEqual(['signed', 'pending']);
  later(4);
  expect((await read()).status).toBe('signed');
  const { body } = await santos.get<{ notifications: { title: string }[] }>('/notifications');
  expect(body.notifications[0]!.title).toBe('document_signed');
  // `out` dates from before the signatures, so this sends what a page left open would send. The
  // finished document refuses a plain save and a cancellation with different messages.
  const refusal = async (change: Partial<Document>): Promise<unknown> =>
    (await santos.post(`/document/${waits.db_id}`, { ...out, ...change })).body;
  expect(await refusal({})).toEqual({ message: 'document_already_signed' });
  expect(await refusal({ status: 'canceled' })).toEqual({ message: 'Esse documento já foi finalizado' });
});

// Each case gives a function, because `file` needs the running server and the table is built
// before it starts. Sizes are one byte over the limit: 10,000,001 for a document to be signed and
// 25,000,001 for one that is only kept.
it.each<[string, () => Partial<Document>, string]>([
  ['without a name', () => ({ name: ' ' }), 'Name is required'],
  ['that claims to be signed', () => ({ status: 'signed' }), 'Invalid status'],
  ['without signers', () => ({ signers: [] }), 'Document has no signers'],
  ['too large to be signed', () => ({ files: [file(10_000_001)] }), 'document_file_larger_than_10mb'],
  [
    'too large to be kept',
    () => ({ files: [file(25_000_001)], document_type: 'attach_file', status: 'file_save' }),
    'document_file_larger_than_25mb',
  ],
  [
    'that leads to a script',
    () => ({ files: [{ name: 'x', file_type: 'link', url: 'javascript:alert(1)' }] }),
    'Invalid address',
  ],
])('refuses a document %s', async (_, change, message) => {
  expect(await ana.post('/documents', toSign(change()))).toMatchObject({ status: 400, body: { message } });
});

// Sending checks the integration before anything else, so a document that is otherwise complete is
// refused.
it('needs the signature service', async () => {
  saveIntegration(server.services, 'serra-azul', 'd4sign', { active: false });
  expect((await ana.post('/documents', toSign())).body).toEqual({ message: 'd4sign/integration_not_enabled' });
  // The agency is shared with the tests below, and those that send documents would be refused if
  // this stayed off.
  saveIntegration(server.services, 'serra-azul', 'd4sign', { active: true });
});

// Covers both conditions of a reminder: an address that can be reached and the pause since the
// last notice.
it('reminds a signer once an hour, and reaches nobody without an address', async () => {
  const [known, unknown] = signers;
  const { db_id, signers: out } = await post(
    ana,
    '/documents',
    toSign({ signers: [known!, { ...unknown!, signer_email: 'c' }] }),
  );
  // The address `c` doesn't have the form of an email, so that signer is enrolled and gets a key,
  // but the notice counts as not delivered.
  expect(out.map((signer) => signer.message_status)).toEqual(['delivered', 'not_delivered']);
  const client = server.as('ana');
  const ask = async (): Promise<unknown> =>
    (await client.post(`/document/${db_id}/signer/${out[1]!.d4sign_key_signer}/resend`)).body;
  // `remind` looks at the address before the pause, so this is the answer although the first
  // notice was tried only a moment ago.
  expect(await ask()).toEqual({ message: 'Signer is out of reach' });
  // After the address was corrected, a reminder can go there at once.
  await post(client, `/document/${db_id}`, { signers: out.with(1, { ...out[1]!, signer_email: 'c@d.exemplo' }) });
  expect(await ask()).toEqual({});
  // Hardly any time has passed since the reminder above, and the rest of the pause is rounded up,
  // which gives the full 60 minutes.
  expect(await ask()).toEqual({ message: 'You can send another after 60 minutes' });

  // Builds just the fields that `remind` reads, with a notice that lies a given number of minutes
  // back, so the pause can be tested without a server or a moved clock.
  const notified = (minutes: number): StoredDocument => {
    const notified_at = new Date(Date.now() - minutes * MINUTE).toISOString();
    const signer = { ...known!, status: 'pending', d4sign_key_signer: 'k', notified_at };
    return { status: 'waiting_signature', signers: [signer] } as StoredDocument;
  };
  // 60 − 20 leaves 40 minutes to wait. With 61 minutes the result is −1, which no longer holds the
  // reminder back.
  expect(() => remind(notified(20), 'k')).toThrow('You can send another after 40 minutes');
  expect(remind(notified(61), 'k')).toMatchObject([{ message_status: 'delivered' }]);
});

it('keeps the files and signatures of a document that was sent', async () => {
  const { body } = await ana.get<DocumentList>(
    '/documents?status=waiting_signature&document_type=electronic_signature',
  );
  // Takes a document from the existing data that is half done: its first signer has signed and the
  // document still waits for others.
  const out = body.documents.find((document) => document.signers[0]!.status === 'signed')!;
  // Asks to remove all signers, including the one who has signed. That one has to survive, and so
  // do the files, though the request sends an empty list. Only the name may change.
  const removed = out.signers.map((signer) => ({ ...signer, action: 'DELETE' as const }));
  const after = await post(ana, `/document/${out.db_id}`, { ...out, name: 'Outro nome', files: [], signers: removed });
  expect([after.name, after.files, after.signers]).toEqual(['Outro nome', out.files, [out.signers[0]]]);
  // A removed party must be added and sign again. A removed witness isn't needed for the document to be signed.
  expect(after.status).toBe('waiting_signature');
  const path = `/document/${out.db_id}`;
  // Adds the removed signers again under another `item_action`, so that removing them a second
  // time leaves no missing party behind.
  const back = out.signers.map((signer) => ({ ...signer, item_action: '5' }));
  expect((await post(ana, path, { ...after, signers: back })).signers).toHaveLength(out.signers.length);
  const signers = back.map((signer) => ({ ...signer, action: 'DELETE' as const }));
  // Now the remaining signer has signed and no party is missing, so the removal itself completes
  // the document.
  expect((await post(ana, path, { ...after, signers })).status).toBe('signed');
});

// `draft` and `out` play the part of pages that were opened before someone else saved.
it("refuses to undo a colleague's later change of status", async () => {
  const draft = await post(ana, '/documents', toSign({ status: 'draft' }));
  const path = `/document/${draft.db_id}`;
  const out = await post(ana, path, { ...draft, status: 'send_to_signature' });
  const changed = { status: 400, body: { message: 'document_changed' } };
  expect(await ana.post(path, draft)).toMatchObject(changed);
  // A signer who is absent from a later save isn't removed: `out` knows two signers, and the third
  // stays. Removal takes an explicit `DELETE`.
  const joined = withSigner(out.signers, { db_id: 3, email: 'e@f.exemplo' });
  await post(ana, path, { ...out, signers: joined });
  expect((await post(ana, path, { ...out, name: 'Outro' })).signers).toHaveLength(3);
  await post(ana, path, { status: 'canceled' });
  // `out` still says `waiting_signature`, and saving it would bring a canceled document back.
  expect(await ana.post(path, out)).toMatchObject(changed);
});

// Files are compared by address, so a stale copy can't bring back a file that a save has replaced.
it('refuses a file that a colleague has replaced, but no typed link to it', async () => {
  const [old, own] = ['old', 'new'].map((name) => file(2000, `documents/${name}.pdf`));
  const draft = await post(ana, '/documents', toSign({ status: 'draft', files: [old!] }));
  const path = `/document/${draft.db_id}`;
  await post(ana, path, { files: [own] });
  // The same file with a host in front of its path. It has to be recognized as the replaced file
  // in this form too.
  const url = `https://a.exemplo${old!.url}`;
  const changed = { status: 400, body: { message: 'document_changed' } };
  expect(await ana.post(path, { ...draft, files: [{ ...old!, url }] })).toMatchObject(changed);
  // The refused save must not have touched the file that the document names now.
  expect((await server.app.inject(own!.url)).statusCode).toBe(200);
  // With `file_type: 'link'` the same address is something the user typed, and it is kept as
  // given.
  const link = { name: 'Link', file_type: 'link', url };
  expect((await post(ana, path, { files: [own, link] })).files).toMatchObject([{ name: own!.name }, link]);
});

// A user may name a contact he can't see himself if the document also names a property or deal
// through which he knows that contact.
it('names hidden contacts only with the property or deal that they belong to', async () => {
  const { services } = server;
  const bruno = server.as('bruno');
  const home = propertyRecords(services)
    .all('serra-azul', { active: true, links: { has: 'bruno-nakamura listing broker' } })
    .find(({ owners }) => owners.length)!;
  const { db_id, type } = contactRecords(services).get('serra-azul', home.owners[0]!.id)!;
  // Leaves the owner to another manager and shares him with nobody, so that Bruno's only way to
  // him is through the links.
  contactRecords(services).update('serra-azul', db_id, { private: true, manager: 'sofia-camargo', shared: [] });
  const hidden = withSigner([], { db_id, type, email: 'a@b.exemplo' });
  const property = { db_id: String(home.db_id), code: home.code, address: home.address };
  // Returns the status instead of using `post`, since one of the saves is expected to fail. Drafts
  // keep the signature service out of it.
  const save = async (more: Partial<Document>): Promise<number> =>
    (await bruno.post('/documents', toSign({ status: 'draft', signers: hidden, ...more }))).status;
  const own = dealRecords(services).all('serra-azul', { user: 'bruno-nakamura' })[0]!;
  const participants = [{ participant_id: String(db_id), participant_type: type, type: 'Cônjuge' }];
  // Puts the hidden contact into one of Bruno's own deals, which gives the second allowed way.
  dealRecords(services).update('serra-azul', own.db_id, { participants });
  const deal = { deal_key: String(own.db_id), title: own.title };
  expect([await save({}), await save({ property }), await save({ deal })]).toEqual([403, 200, 200]);
});

// Rows of a list come without `text_templates`, and a page may save such a row. A field that is
// absent from the request must therefore keep its stored value.
it('leaves the text of a document that a list saves, and copies it to be sent anew', async () => {
  const text_templates = [{ title: 'Modelo', content: '<p>Texto</p>' }];
  const lease = { db_id: '1', code: '1', title: 'Locação 1', source: '' };
  const draft = await post(ana, '/documents', toSign({ status: 'draft', text_templates, files: [], lease }));
  const { body } = await ana.get<DocumentList>('/documents?status=draft');
  const row = body.documents.find((document) => document.db_id === draft.db_id)!;
  const canceled = await post(ana, `/document/${row.db_id}`, { ...row, status: 'canceled' });
  expect([canceled.status, canceled.text_templates]).toEqual(['canceled', text_templates]);
  // The source is canceled, yet the copy starts as a draft without the service's id, and takes
  // over the texts and the lease.
  const copy = await post(ana, `/document/${row.db_id}/duplicate`, {});
  expect(copy).toMatchObject({ status: 'draft', text_templates, lease, d4sign_uuid: null });
  // A document names a lease or a contract, not both: setting the contract clears the lease.
  const contract = { ...lease, title: 'Contrato 1' };
  expect(await post(ana, `/document/${copy.db_id}`, { contract })).toMatchObject({ contract, lease: null });
  expect((await ana.delete(`/document/${copy.db_id}`)).status).toBe(200);
});

// The signer isn't passed in `contacts`, so the filter by contact has to cover signers as well.
it('finds a document under somebody who only signs it', async () => {
  const { db_id, type } = contactRecords(server.services).all('serra-azul', { type: 'person' })[0]!;
  const named = withSigner([], { db_id, contact_type: type, email: 'a@b.exemplo' });
  const document = await post(ana, '/documents', toSign({ signers: named, status: 'draft' }));
  const { documents } = (await ana.get<DocumentList>(`/documents?contact_id=${db_id}`)).body;
  expect(documents.map((one) => one.db_id)).toContain(document.db_id);
});

// A copy shares the addresses of its source, so a file may end only when the last document that
// names it lets go of it.
it("ends the addresses of a document's files with it, unless a copy names them, and never those of other files", async () => {
  // The first two lie under `documents/` and end with their documents. The photo lies elsewhere
  // and has to outlive both.
  const [slip, old, photo] = ['documents/1.pdf', 'documents/2.pdf', 'photo.pdf'].map((name) => file(2000, name));
  const opens = async ({ url }: DocumentFile): Promise<number> => (await server.app.inject(url)).statusCode;
  const filed = toSign({ document_type: 'attach_file', status: 'file_save', files: [slip!, old!, photo!] });
  const document = await post(ana, '/documents', filed);
  const copy = await post(ana, `/document/${document.db_id}/duplicate`, {});
  // The copy drops the second file, but the source still names it, so both addresses keep working.
  await post(ana, `/document/${copy.db_id}`, { files: [slip] });
  expect([await opens(slip!), await opens(old!)]).toEqual([200, 200]);
  // With the source dropping it too, nothing names the second file any more and its address gives
  // 404. The first is still named twice.
  await post(ana, `/document/${document.db_id}`, { files: [slip, photo] });
  expect([await opens(slip!), await opens(old!)]).toEqual([200, 404]);
  await ana.delete(`/document/${document.db_id}`);
  expect(await opens(slip!)).toBe(200);
  await ana.delete(`/document/${copy.db_id}`);
  expect([await opens(slip!), await opens(photo!)]).toEqual([404, 200]);
});

// A draft shows contacts as they are now; once sent, it keeps what it was sent with.
it('follows corrected names and addresses of contacts in a draft, unless others were typed for it', async () => {
  const records = contactRecords(server.services);
  const [one, two] = records.all('serra-azul', { type: 'person' }).slice(5);
  // Sets the name to the email as well, so one value shows that both were followed.
  const correct = (contact: typeof one, email: string): unknown =>
    records.update('serra-azul', contact!.db_id, { name: email, values: { ...contact!.values, email: [email] } });
  const named = [one!, two!].reduce<Document['signers']>(
    (list, { db_id, type }, i) => withSigner(list, { db_id, type, email: `${i}@errado.exemplo` }),
    [],
  );
  // Changes the address after `withSigner` has set it, as typing in the form would. The first
  // signer keeps the address he was built with, and only his follows the contact.
  const typed = named.with(1, { ...named[1]!, signer_email: 'digitado@b.exemplo' });
  const draft = await post(
    ana,
    '/documents',
    toSign({ status: 'draft', signers: typed, contacts: [toDocumentContact(one!)] }),
  );
  correct(one, 'certo@a.exemplo');
  correct(two, 'certo@b.exemplo');
  const read = async (): Promise<Document> => (await ana.get<Document>(`/document/${draft.db_id}`)).body;
  const emails = ({ signers: now }: Document): string[] => now.map(({ signer_email }) => signer_email);
  expect(emails(await read())).toEqual(['certo@a.exemplo', 'digitado@b.exemplo']);
  const { contacts, signers: signing } = await read();
  expect([contacts[0]!.name, Object.keys(signing[0]!.signer_number)]).toEqual([
    'certo@a.exemplo',
    ['country_code', 'number'],
  ]);
  await post(ana, `/document/${draft.db_id}`, { ...(await read()), status: 'send_to_signature' });
  // A correction after sending must not reach the signer, who was notified at the earlier address.
  correct(one, 'outro@a.exemplo');
  expect(emails(await read())).toEqual(['certo@a.exemplo', 'digitado@b.exemplo']);
});

// Brokers are limited twice: the list holds back documents of others, and asking for one by its id
// gives 403.
it("shows brokers their own documents, and sorts by the list's headings", async () => {
  const all = async (who: string, query = ''): Promise<DocumentList> =>
    (await server.as(who).get<DocumentList>(`/documents?${query}`)).body;
  const own = await all('bruno');
  expect(new Set(own.documents.map((document) => document.user!.uid))).toEqual(new Set(['bruno-nakamura']));
  const [other] = (await all('ana', 'document_type=attach_file')).documents;
  expect((await server.as('bruno').get(`/document/${other!.db_id}`)).status).toBe(403);
  // Decomposes accents and ignores case, so that the comparison follows the order of the list and
  // not that of raw character codes.
  const names = (await all('ana', 'order_by=name&sort_by=desc')).documents.map((document) =>
    document.name.normalize('NFD').toLowerCase(),
  );
  expect(names).toEqual([...names].sort().reverse());
});

// Follows the links of the stored documents in both agencies. For leases and contracts the code
// has to agree as well, and a record that isn't found fails the same comparison.
it('tells a story that holds together', () => {
  const { services } = server;
  for (const database of ['serra-azul', 'porto-servicos'])
    for (const { contacts, property, deal, lease, contract } of documentRecords(services).all(database, {
      sent: [true, false],
      created_at: { to: new Date().toISOString().slice(0, 10) },
    })) {
      for (const contact of contacts) expect(contactRecords(services).get(database, contact.db_id)).toBeDefined();
      if (property) expect(propertyRecords(services).get(database, property.db_id)).toBeDefined();
      if (deal) expect(dealRecords(services).get(database, deal.deal_key)).toBeDefined();
      if (lease) expect(leaseRecords(services).get(database, lease.db_id)?.code).toBe(lease.code);
      if (contract) expect(contractRecords(services).get(database, contract.db_id)?.code).toBe(contract.code);
    }
});

it('fills a template in for a document that is still being written, from the very lease that it names', async () => {
  const lease = leaseRecords(server.services).all('serra-azul', { over: true })[0]!;
  const tenant = contactRecords(server.services).get('serra-azul', lease.tenants[0]!.id)!;
  const transform_link = { document: { db_id: '', name: 'Distrato' }, lease: { db_id: String(lease.db_id) } };
  // The reply's own field is called `body` too, hence the double access.
  const filled = async (who: string, template: string): Promise<string> =>
    (await server.as(who).post<{ body: string }>(`/text-template/${template}/transformed`, { transform_link })).body
      .body;
  expect(await filled('ana', 'locacao-boas-vindas')).toContain(`A sua locação ${lease.code} `);
  expect(await filled('ana', 'contrato-renovacao')).toContain(tenant.name);
  // The document's name is filled in while the client's placeholder stays as it is. The `s` flag
  // lets the pattern run across lines.
  expect(await filled('bruno', 'whatsapp-documento-solicitado')).toMatch(/\{\{cliente\..*\*Distrato\*/s);
});

// Reading hides parts of the visit from a user with fewer rights, and saving what he read must not
// erase those parts.
it('tells of a linked visit only what the user may see, and keeps what a reply left out', async () => {
  const { services } = server;
  const [bruno, home] = [
    server.as('bruno'),
    propertyRecords(services).all('serra-azul', { users: { has: 'sofia-camargo' } })[0]!,
  ];
  const calendar_item = {
    type: 'visit',
    title: `Visita: ${home.address}`,
    initial_date: '2031-03-01T13:00:00.000Z',
    properties: [{ db_id: String(home.db_id) }],
  };
  const item = (await ana.post<Pick<CalendarItem, 'db_id'>>('/calendar-items', { item_type: 'visit', calendar_item }))
    .body;
  const visit = {
    db_id: String(item.db_id),
    title: calendar_item.title,
    properties: [{ db_id: String(home.db_id), code: home.code, address: home.address, thumbnail: null }],
    initial_date: calendar_item.initial_date,
    final_date: calendar_item.initial_date,
    is_passed: false,
  };
  const made = await post(ana, '/documents', fillDocument({ name: 'Ficha', visit }));
  // Makes it Bruno's own document, so he may read and save it while the property stays someone
  // else's.
  documentRecords(services).update('serra-azul', made.db_id!, { user: 'bruno-nakamura' });
  const rules = services.documents.get<UserRules>('rules', 'serra-azul:bruno-nakamura')!;
  const property = { own: 'read', other: 'without_permission', without_link: 'without_permission' } as const;
  services.documents.set('rules', 'serra-azul:bruno-nakamura', { ...rules, property });
  const { body: seen } = await bruno.get<Document>(`/document/${made.db_id}`);
  // Searches the whole reply, because the address occurs in the visit's title as well as in its
  // property.
  expect(JSON.stringify(seen)).not.toContain(home.address);
  await post(bruno, `/document/${made.db_id}`, seen);
  // The rules belong to the shared server, so later requests by Bruno would be limited too if they
  // weren't restored.
  services.documents.set('rules', 'serra-azul:bruno-nakamura', rules);
  expect(documentRecords(services).get('serra-azul', made.db_id!)!.visit).toEqual(visit);
});
