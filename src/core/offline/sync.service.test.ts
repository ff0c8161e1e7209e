/*
 * Runs `SyncService` against stores in memory and a fake HTTP backend. A test fills the stores and
 * starts the upload, then answers the requests one by one, and finally looks at what the stores
 * still hold. The service sends a record only after the previous one is settled, so each request
 * has to be answered before the next one appears. The backend, the stores and the user are shared
 * variables that are set anew before each test.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { DeviceDatabases, type StoreOwner } from './device-databases.service';
import { memoryDatabase } from './memory-database';
import type { OfflineDocument } from './offline-document';
import { SyncService } from './sync.service';

type Kept = OfflineDocument & { type: string; name: string };

/**
 * A record that the server has never seen. It is older than `known`, 1 against 2, so it is
 * uploaded first wherever a test lists it.
 */
const made: Kept = {
  _id: 'a',
  _rev: 1,
  action: 'POST',
  db_id: '0',
  code: '0',
  last_updated_at: 1,
  type: 'person',
  name: 'Ana',
};
/**
 * An edit of a record that the server has. It changes no list, so it is sent without reading the
 * server's record first.
 */
const known: Kept = {
  ...made,
  _id: 'b',
  action: 'PUT',
  db_id: '42',
  code: '7',
  last_updated_at: 2,
  name: 'Bia',
  changed: ['name'],
};

let http: HttpTestingController;
let stores: Record<string, ReturnType<typeof memoryDatabase<Kept>>>;
let user: { uid: string } | undefined;

beforeEach(() => {
  // Has to be set before the providers, because `authUser` takes this very object. A test that
  // changes its `uid` changes it for the service too.
  user = { uid: 'ana' };
  stores = {};
  const owners = ['here', 'there'].map((database): StoreOwner => ({ uid: 'ana', database }));
  // The service asks for the store of every kind, also those that a test doesn't fill. They are
  // created empty on first use and then kept, so that the test and the service see the same
  // records.
  const store = (name: string, { database } = owners[0]!): unknown =>
    (stores[`${name}:${database}`] ??= memoryDatabase());
  // The service uploads inside a lock of the browser. This one grants it at once.
  Object.assign(navigator, { locks: { request: (_: string, work: () => unknown) => work() } });
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: PlatformService, useValue: { isInstalledApp: true } },
      { provide: TranslateUtils, useValue: { translateKnown: (name: string) => `${name}_text` } },
      { provide: CurrentUserService, useValue: { user: () => user, authUser: user } },
      {
        provide: DeviceDatabases,
        useValue: { store, owners: async () => owners, isInUse: ({ database }: StoreOwner) => database === 'here' },
      },
    ],
  });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request open. That is why tests end with a pause: a surplus request
// gets the time to show up.
afterEach(() => http.verify());

/**
 * Lets the promises between two requests finish. It is far shorter than the 5 seconds after which
 * `RetryTimer` starts another run, so no retry interferes.
 */
const pause = (): Promise<void> => new Promise((done) => setTimeout(done, 5));

function start(kept: Record<string, Kept[]>): SyncService {
  // The stores must be in place before the service asks for them, or it would get empty ones.
  for (const [name, records] of Object.entries(kept)) stores[name] = memoryDatabase(...records);
  const sync = TestBed.inject(SyncService);
  sync.dataSync();
  return sync;
}

async function next(): Promise<TestRequest> {
  await pause();
  // Also checks that exactly one request is open, so records never go out side by side.
  return http.expectOne(() => true);
}

async function answer(status = 200, body: object | string = {}): Promise<string> {
  const sent = await next();
  const { method, url, headers } = sent.request;
  // The service reads replies as text and parses them itself. Strings go out unchanged, so that a
  // test can answer with a page or with nothing.
  sent.flush(typeof body === 'string' ? body : JSON.stringify(body), { status, statusText: String(status) });
  return `${method} ${url.split('/v1/')[1]} ${headers.get('X-Current-Database')}`;
}

const left = (name: string): string[] =>
  [...stores[name]!.records.values()].map(({ action, db_id }) => `${action} ${db_id}`);

it('sends each record once, in order, to its own agency', async () => {
  const uploaded: string[] = [];
  const sync = start({
    'contacts:here': [known, made],
    'leads:there': [{ ...known, _id: 'c', action: 'DELETE', db_id: '5', type: 'lead' }],
  });
  sync.uploaded.subscribe(({ _id }) => uploaded.push(_id));
  // The agencies take turns as a whole, so the lead of `there` comes last. Within the contacts,
  // the lower `last_updated_at` goes first, although `known` is listed before `made`.
  expect([await answer(201, { db_id: 50, code: 9 }), await answer(), await answer(204)]).toEqual([
    'POST persons here',
    'POST person/42 here',
    'DELETE lead/5 there',
  ]);
  await pause();
  expect([left('contacts:here'), left('leads:there')]).toEqual([['OK 42', 'OK 50'], []]);
  // The keys of another agency's records mean nothing in this one.
  expect(uploaded).toEqual(['a', 'b']);
});

it('sends only the changed properties of a record that the server has', async () => {
  // Notes send `told` instead of `details`, so `parent_id` stays out of the request. The note is
  // older than the person, 2 against 5, but its kind comes later in `syncKinds`.
  const note = { ...known, details: { content: 'new', parent_id: '5' }, told: { content: 'new' } };
  start({ 'contacts:here': [{ ...known, last_updated_at: 5, email: 'old' } as Kept], 'timelines:here': [note] });
  const sent = await next();
  expect(JSON.parse(sent.request.body as string)).toEqual({
    person: { _id: 'b', db_id: '42', code: '7', type: 'person', name: 'Bia' },
  });
  sent.flush('');
  const edited = await next();
  expect(JSON.parse(edited.request.body as string)).toEqual({ timeline: { content: 'new' } });
  edited.flush('');
  await pause();
});

it('merges edited lists into the server’s, and names lines that both have changed', async () => {
  // The type of a number is its first character, so '3' becomes a line with number '3' and type
  // '3'.
  const phones = (...numbers: string[]): object => ({
    fields: { a: [[{ field_id: 'phone', value: numbers.map((number) => ({ number, type: number[0] })) }]] },
  });
  const note = (text: string): object => ({ links: [{ id: '1', name: 'Site', text }] });
  const edited = {
    ...known,
    ...phones('1', '2'),
    ...note('mine'),
    changed: ['tags', 'links', 'field_values'],
    tags: ['vip'],
    field_values: [
      {
        field_id: 'phone',
        value: [
          { number: '1', type: '1' },
          { number: '2', type: '2' },
        ],
      },
    ],
    before: { tags: ['old'], ...note('old'), ...phones('1') },
  };
  start({ 'contacts:here': [edited as Kept] });
  // Edited lists are merged into the server's current ones, so a GET comes first. A page instead
  // of a record decides nothing, and the edit keeps waiting.
  expect(await answer(200, '<h1>Em manutenção</h1>')).toBe('GET person/42 here');
  await pause();
  expect(left('contacts:here')).toEqual(['PUT 42']);
  TestBed.inject(SyncService).dataSync();
  // The tags started as `old`; the user made them `vip` and someone else added `sale`. Both
  // changes count, which gives `sale` and `vip`. The text of the link was changed on both sides,
  // so the user's text wins and the link is reported.
  await answer(200, { db_id: 42, tags: ['old', 'sale'], ...note('theirs'), ...phones('1', '3') });
  const sent = await next();
  expect(JSON.parse(sent.request.body as string)).toMatchObject({
    person: {
      tags: ['sale', 'vip'],
      ...note('mine'),
      field_values: [{ value: [{ number: '1' }, { number: '3' }, { number: '2' }] }],
    },
  });
  // The clash is known by now, but it is told only once the server has taken the upload.
  expect(TestBed.inject(NoticeService).notices()).toEqual([]);
  // The next edits start from what was sent.
  await stores['contacts:here']!.change('b', (record) => ({ ...record, tags: [] }) as never);
  sent.flush('');
  expect(TestBed.inject(NoticeService).notices()).toEqual([]);
  await answer(200, { db_id: 42, tags: ['sale', 'vip'], ...note('mine'), ...phones('1', '3', '2') });
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ params: { lines: 'Bia: Site' } }]);
  const last = await next();
  // The new edit is compared with the user's own sent tags, `vip`, not with the merged ones.
  // Emptying the list therefore removes `vip` alone, and `sale` from the other user stays.
  expect(JSON.parse(last.request.body as string)).toMatchObject({ person: { tags: ['sale'], ...note('mine') } });
  last.flush('');
  await pause();
  expect(stores['contacts:here']!.records.get('b')).not.toHaveProperty('before');
});

it('uploads the user’s own shares if the merged ones don’t add up', async () => {
  const owners = (...shares: number[]): object => ({
    owners: shares.map((percentage, i) => ({ id: `${i}`, name: 'ABC'[i], percentage })),
  });
  // Both sides started from 50 and 50. Combining the changes would give 60, 40 and 20, which is
  // 120, so the user's 60 and 40 are sent as they are.
  const home = { ...known, ...owners(60, 40), changed: ['owners'], before: owners(50, 50) };
  start({ 'properties:here': [home as Kept] });
  await answer(200, { db_id: 42, ...owners(50, 30, 20) });
  const sent = await next();
  expect(JSON.parse(sent.request.body as string)).toMatchObject({ property: owners(60, 40) });
  sent.flush('');
  await pause();
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ params: { lines: 'Bia: B, owners_text' } }]);
});

it('doesn’t mark records as refused while offline, and uploads them when online', async () => {
  const sync = start({ 'contacts:here': [made, known] });
  // Status 0 ends the whole run, so `known` isn't tried either.
  (await next()).error(new ProgressEvent('error'));
  await pause();
  expect(left('contacts:here')).toEqual(['POST 0', 'PUT 42']);
  // Starts a new run at once instead of waiting for the retry timer.
  sync.dataSync();
  expect(await answer(200, { db_id: 50 })).toBe('POST persons here');
  expect(await answer()).toBe('POST person/42 here');
  await pause();
});

it.each<[what: string, kept: Record<string, Kept[]>, status: number, reply: object | string, left: string]>([
  ['a page of a proxy', { 'contacts:here': [made] }, 200, '<h1>Em manutenção</h1>', 'POST 0'],
  ['a new record without its key', { 'contacts:here': [made] }, 200, {}, 'POST 0'],
  ['a page for a change', { 'contacts:here': [known] }, 200, '<h1>Em manutenção</h1>', 'PUT 42'],
  ['a page for a deletion', { 'contacts:here': [{ ...known, action: 'DELETE' }] }, 404, '<h1>404</h1>', 'DELETE 42'],
  ['a change with an empty reply', { 'contacts:here': [known] }, 200, '', 'OK 42'],
  ['a new note with an empty reply', { 'timelines:here': [made] }, 200, '', 'OK 0'],
])('counts only replies of the services: %s', async (_, kept, status, reply, expected) => {
  // A new record needs a `db_id` in the reply, or later changes couldn't address it; notes don't.
  // A 404 for a deletion normally means that the record is gone, but with a page as its body it
  // counts as 502, and the deletion waits.
  start(kept);
  await answer(status, reply);
  await pause();
  expect(left(Object.keys(kept)[0]!)).toEqual([expected]);
  http.match(() => true); // what waits is sent again
});

it('uploads edits that were made during an upload', async () => {
  start({ 'contacts:here': [made] });
  const sent = await next();
  // Falls between the request and its reply, so the stored revision is no longer the sent one. The
  // record takes its new key and goes out again as an update, not as a second creation.
  await stores['contacts:here']!.change('a', (record) => ({ ...record, name: 'Anna' }));
  sent.flush('{"db_id": 50}');
  expect(await answer()).toBe('POST person/50 here');
  await pause();
  expect(left('contacts:here')).toEqual(['OK 50']);
});

it('deletes a record that was never sent without a request', async () => {
  // With `db_id` '0' and no `sent`, no attempt to create it was ever made, so the service settles
  // the deletion by itself.
  start({ 'contacts:here': [{ ...made, action: 'DELETE' }] });
  await pause();
  expect(left('contacts:here')).toEqual([]);
});

it('sends nothing after another user has signed in', async () => {
  start({ 'contacts:here': [made, known] });
  const sent = await next();
  TestBed.inject(CurrentUserService).authUser!.uid = 'bruno';
  sent.flush('{"db_id": 50}');
  await pause();
  // The reply to the request that was already out is still stored. Before the next record the
  // service compares the user again and stops.
  expect(left('contacts:here')).toEqual(['OK 50', 'PUT 42']);
});

it("doesn't take a property's own status for one that others have changed", async () => {
  const home = { ...known, status: 'rented', changed: ['status'], before: { status: 'available' } };
  start({ 'properties:here': [home as Kept] });
  // The server's status still equals the one in `before`, so nobody else has changed it. If the
  // HTTP status 200 took its place, it would look like a change by others and raise a notice.
  await answer(200, { db_id: 42, status: 'available' });
  await answer();
  await pause();
  expect(TestBed.inject(NoticeService).notices()).toEqual([]);
});

describe('a change whose form is still open', () => {
  const refusal = { message: 'Lastname is invalid' };
  // The columns after the name are the stored change, the record to go back to, the status and
  // body of the reply, what is left on the device, and the message of the rejection.
  it.each<[string, Kept, Kept | undefined, number, object, string[], string | undefined]>([
    ['is taken', made, undefined, 200, { db_id: 50 }, ['OK 50'], undefined],
    ['is taken back if a new record is refused', made, undefined, 400, refusal, [], refusal.message],
    [
      'is taken back if an edit is refused',
      known,
      { ...known, action: 'OK' },
      400,
      refusal,
      ['OK 42'],
      refusal.message,
    ],
    ['waits if the server is broken', made, undefined, 503, {}, ['POST 0'], undefined],
  ])('%s', async (_, record, before, status, reply, expected, reason) => {
    stores['contacts:here'] = memoryDatabase(record);
    const sync = TestBed.inject(SyncService);
    const notified = vi.fn();
    sync.refused.subscribe(notified);
    // Not awaited yet, because the promise settles only after the answer below. Both outcomes
    // become a value: undefined if it resolves, which includes a change that has to wait.
    const outcome = sync.uploadNow(record._id, before).then(
      () => undefined,
      (error: Error) => error.message,
    );
    await answer(status, reply);
    expect(await outcome).toBe(reason);
    expect(left('contacts:here')).toEqual(expected);
    // The form shows the refusal.
    expect(notified).not.toHaveBeenCalled();
  });
});
