/*
 * Tests ContactsService together with the real classes for device and server, over a store in
 * memory and a simulated HTTP backend. Each test calls start first, which sets the shared
 * variables and fills the store. Where a request is expected, the test starts the work without
 * awaiting it, pauses until the request is out, answers it by hand and only then awaits the
 * result. Uploads are a mock that leaves the store alone, so the tests see records as they are
 * while they wait.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { CustomField } from '#core/fields/custom-field';
import { withRefusedEdits } from '#core/offline/changed-parts';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { memoryDatabase } from '#core/offline/memory-database';
import { SyncService } from '#core/offline/sync.service';
import { RequestError } from '#core/requests/request-error';
import { fillContact } from './contact';
import type { LocalContactDoc } from './contacts-device.service';
import { ContactsService } from './contacts.service';
import { LeadMigration } from './details/lead-migration.service';

const field = (field_id: string, value: unknown): CustomField => ({
  field_id,
  name: '',
  value,
  configuration: { type: 'Input', typevalue: 'string' },
});
/**
 * Only the phone varies. The note stays the same, to show that unchanged fields aren't counted as
 * changes.
 */
const fields = (phone: string): LocalContactDoc['fields'] => ({ a: [[field('phone', phone), field('note', 'x')]] });
/**
 * A contact that the server knows, with no change waiting: it has a real db_id and names no
 * action.
 */
const copy: LocalContactDoc = {
  ...fillContact({
    type: 'person',
    db_id: '42',
    code: '7',
    firstname: 'Bia',
    lastname: 'Lima',
    fullname: 'Bia Lima',
    fields: fields('1'),
  }),
  _id: 'b',
  _rev: 1,
  last_updated_at: 1,
};

let http: HttpTestingController;
let contacts: ContactsService;
let store: ReturnType<typeof memoryDatabase<LocalContactDoc>>;
let connected: boolean;
/**
 * Resolves without changing the record, so its action stays. A test can make one call fail to
 * simulate a refusal.
 */
const uploadNow = vi.fn(async (_id: string, _before?: object): Promise<void> => undefined);

/**
 * Without arguments the store is empty; with {} it holds the plain copy. Persons and leads share
 * this one store, because the replacement ignores the store's name.
 */
function start(...kept: Partial<LocalContactDoc>[]): void {
  connected = true;
  store = memoryDatabase(...kept.map((record) => ({ ...copy, ...record })));
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: PlatformService, useValue: { isInstalledApp: true, hasConnection: () => of(connected) } },
      { provide: DeviceDatabases, useValue: { store: () => store } },
      { provide: SyncService, useValue: { dataSync: () => undefined, uploadNow } },
    ],
  });
  // Must follow the configuration: the first inject builds the module, and its providers can't
  // change after that.
  http = TestBed.inject(HttpTestingController);
  contacts = TestBed.inject(ContactsService);
}
// Fails a test that leaves a request open. Tests that expect no request thus also prove that none
// was sent.
afterEach(() => http.verify());

/**
 * A timer fires after the queued promise callbacks, so the lookup on the device is over and the
 * request has been sent.
 */
const pause = (): Promise<void> => new Promise((done) => setTimeout(done));
/**
 * Subscribes at once, which starts the work. The default value keeps work that ends without a
 * value from being rejected.
 */
const done = <T>(work: Observable<T>): Promise<T | undefined> => firstValueFrom(work, { defaultValue: undefined });

it("distinguishes new contacts that the server doesn't know yet", async () => {
  start();
  const [ana, bia] = await Promise.all(
    ['Ana', 'Bia'].map((firstname) => done(contacts.insertContact({ firstname, tags: ['vip'] }, 'person'))),
  );
  // Both new contacts have "0" as code and db_id, so only _id tells them apart. A lookup by code
  // could change Ana instead.
  await done(contacts.updateContact({ _id: bia!._id!, code: '0', db_id: '0', favorite: true }, 'person'));
  expect(store.records.get(ana!._id!)).toMatchObject({
    fullname: 'Ana',
    favorite: false,
    tags: ['contacts', 'vip'],
    action: 'POST',
  });
  expect((await done(contacts.getContact(bia!._id!, '0', '0', 'person')))!.contact).toMatchObject({
    fullname: 'Bia',
    favorite: true,
  });
  await done(contacts.deleteContact(fillContact({ type: 'person', _id: ana!._id! }), 'person'));
  // A deletion only marks the record. Ana's stays in the store until an upload removes it.
  expect([...store.records.values()].map(({ action }) => action)).toEqual(['DELETE', 'POST']);
});

it('merges a partial record into the stored one, and remembers the changed fields', async () => {
  start({});
  await done(contacts.updateContact({ db_id: '42', code: '7', favorite: true }, 'person'));
  expect(store.records.get('b')).toMatchObject({
    fullname: 'Bia Lima',
    favorite: true,
    action: 'PUT',
    changed: ['favorite'],
  });
  await done(contacts.updateContact({ ...copy, fields: fields('2') }, 'person'));
  // The second edit adds to the first: favorite stays among the changed keys, and before still has
  // its value from the start. Of the fields only the phone counts, with its old value "1".
  expect(store.records.get('b')).toMatchObject({
    field_values: [{ field_id: 'phone', value: '2' }],
    changed: ['favorite', 'field_values'],
    fields: fields('2'),
    before: { favorite: false, fields: { changed: [[field('phone', '1')]] } },
  });
});

it('updates the summary of phones and e-mails after a change on the device', async () => {
  const [home, own] = [
    { number: '1', type: 'home' },
    { number: '2', type: 'cellphone' },
  ];
  const reach = (phones: unknown, emails: unknown): LocalContactDoc['fields'] => ({
    a: [[field('phone', phones), field('email', emails)]],
  });
  start({ phone: home as never, cellphone: own as never, email: 'a@b.exemplo', emails: ['a@b.exemplo'] });
  await done(contacts.updateContact({ ...copy, fields: reach([own], null) }, 'person'));
  // The only phone left is a cellphone, so it fills both summary fields. A null list of e-mails
  // counts as empty and clears the old address.
  expect(store.records.get('b')).toMatchObject({ phone: own, cellphone: own, email: '', emails: [] });
  await done(contacts.insertContact({ firstname: 'Caio', fields: reach([home], ['c@b.exemplo']) }, 'lead'));
  // The first phone is used whatever its type, but a home number never becomes the cellphone.
  expect([...store.records.values()].at(-1)).toMatchObject({ phone: home, cellphone: null, emails: ['c@b.exemplo'] });
});

it.each(['PUT', 'POST', 'DELETE'] as const)(
  'keeps a record in the state %s, whatever the server has',
  async (action) => {
    start({ action });
    // The contact is found by its code. Since a change waits, the copy is the answer and no
    // request goes out.
    expect((await done(contacts.getContact('', '7', '42', 'person')))!.contact).toMatchObject({
      firstname: 'Bia',
      action,
    });
    // The copy is older than the limit, so only its waiting change protects it from removal.
    expect(await done(contacts.getContactsToDelete('person', Date.now()))).toEqual([]);
  },
);

it('shows the server’s contact after a refused edit, and offers the edit until it is corrected', async () => {
  // A refused edit: the record has the edited values, and before has those that they replaced.
  start({
    action: 'ERROR',
    firstname: 'B1a',
    fields: fields('2'),
    changed: ['firstname', 'field_values'],
    field_values: [{ field_id: 'phone', value: '2' }],
    before: { firstname: 'Bia', fields: fields('1') } as never,
  });
  const opened = done(contacts.getContact('b', '7', '42', 'person'));
  await pause();
  // The new last name and phone "3" differ from both the copy and the edit, which shows where each
  // value comes from.
  const latest = { db_id: 42, code: '7', firstname: 'Bia', lastname: 'Luz', fields: fields('3') };
  http.expectOne(() => true).flush(JSON.stringify(latest));
  const { contact } = (await opened)!;
  expect(contact).toMatchObject({ firstname: 'Bia', lastname: 'Luz', fields: fields('3') });
  // The refused values lie over the server's, but only where the user had edited: the last name
  // stays "Luz".
  expect(withRefusedEdits(contact)).toMatchObject({ firstname: 'B1a', lastname: 'Luz', fields: fields('2') });
  // Removing the copy now would lose the refused edit kept beside it.
  expect(await done(contacts.getContactsToDelete('person', Date.now()))).toEqual([]);

  await done(contacts.updateContact({ _id: 'b', db_id: '42', code: '7', favorite: true }, 'person'));
  // An edit of another field leaves the refused one alone and doesn't add it to the changed keys.
  expect(store.records.get('b')).toMatchObject({ changed: ['favorite'], refused: { firstname: 'B1a' } });
  // Null is the one value of refused that an update takes over; it clears the refused edits.
  await done(contacts.updateContact({ _id: 'b', db_id: '42', code: '7', firstname: 'Bea', refused: null }, 'person'));
  expect(store.records.get('b')).toMatchObject({ firstname: 'Bea', refused: null });
});

it('fails with the reason if the server refuses a new contact at once', async () => {
  start();
  uploadNow.mockRejectedValueOnce(new RequestError(400, 'Phone belongs to another contact'));
  // This key already says what is wrong, so it comes back without a text about the failed
  // insertion before it.
  await expect(done(contacts.insertContact({ firstname: 'Ana' }, 'person'))).rejects.toBe('contact_phone_taken');
});

it('reads a stored contact again, and uses the copy if there is no reply', async () => {
  start({});
  const first = done(contacts.getContact('b', '7', '42', 'person'));
  await pause();
  http.expectOne(() => true).flush('{"db_id": 42, "code": "7", "fullname": "Bia Luz"}');
  expect((await first)!.contact.fullname).toBe('Bia Luz');
  const second = done(contacts.getContact('b', '7', '42', 'person'));
  await pause();
  // A network error has no status from the server, so it leads to the copy instead of a failure.
  http.expectOne(() => true).error(new ProgressEvent('error'));
  // The copy began as "Bia Lima", so this name proves that the first reply was stored.
  expect((await second)!.contact.fullname).toBe('Bia Luz');
});

it('fails with 404 if a stored contact was deleted on the server', async () => {
  start({});
  // Catching here at once keeps the rejection from being reported as unhandled during the pause.
  const opened = done(contacts.getContact('b', '7', '42', 'person')).catch((error: unknown) => error);
  await pause();
  http.expectOne(() => true).flush('{"message": "Contact not found"}', { status: 404, statusText: '' });
  // The error itself arrives, not a translation key, because details need its status.
  expect(await opened).toMatchObject({ status: 404 });
  expect(store.records.size).toBe(0);
});

it.each([
  ['that the server has made', 200, ''],
  ['that somebody else was faster with', 404, '{"message": "Contact not found"}'],
])('removes its copy after a deletion %s', async (_, status, reply) => {
  start({});
  const deleted = done(contacts.deleteContact(copy, 'person'));
  await pause();
  // A 404 must end like a success: the contact is gone either way, and a copy left behind would
  // still show in lists.
  http.expectOne(({ method }) => method === 'DELETE').flush(reply, { status, statusText: '' });
  await deleted;
  expect(store.records.size).toBe(0);
});

it('sends refused changes along when a lead becomes a contact, and keeps them if they are refused again', async () => {
  start({ type: 'lead', action: 'ERROR', changed: ['firstname', 'location'], firstname: 'B1a', location: 'Loja 2' });
  const migrate = async (status: number, reply: string): Promise<unknown> => {
    // The given contact has the original values, so the edited ones in the request can only come
    // from the store.
    const migrated = done(TestBed.inject(LeadMigration).migrate({ ...copy, tags: ['lead'] }));
    const outcome = migrated.catch((key: unknown) => key);
    await pause();
    const sent = http.expectOne(({ url }) => url.endsWith('/lead/42'));
    expect(JSON.parse(sent.request.body as string)).toMatchObject({
      lead: { type: 'person', tags: ['contact'], firstname: 'B1a', location: 'Loja 2' },
    });
    sent.flush(reply, { status, statusText: '' });
    return outcome;
  };
  expect(await migrate(400, '{"message": "Firstname is invalid"}')).toBe('contact_firstname_with_simbols');
  // After the second refusal the record is unchanged, so the next attempt can send the same edits
  // again.
  expect(store.records.get('b')).toMatchObject({ action: 'ERROR', firstname: 'B1a' });
  await migrate(200, '{}');
  // Once the server has accepted the change, the lead's copy is removed.
  expect(store.records.size).toBe(0);
});
