/*
 * Checks the services for timelines, user logs and revisions against a fake HTTP backend, with the
 * device store and the synchronization replaced by stubs. A table covers the request and the
 * failure key of each call in the browser. The other tests switch to the installed app, where
 * notes go to the device and histories fall back to pages read before, or call the pure functions
 * for queries and merging directly.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, type Observable, Subject } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { SyncService, type UploadedRecord } from '#core/offline/sync.service';
import { NoticeService } from '#core/notices/notice.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type DeviceNote, withDeviceNotes } from './device-notes';
import { RevisionService } from './revision.service';
import { toRevisionQuery } from './revision';
import { TimelineDevice } from './timeline-device.service';
import type { TimelineItem } from './timeline-item';
import type { TimelineNote } from './timeline-note';
import { TimelineService } from './timeline.service';
import { UserLogsService } from './user-logs.service';

const note: TimelineNote = {
  parent_id: '5',
  parent_type: 'person',
  links_timeline: [],
  type: 'note',
  content: 'x',
  users_mentioned: [],
};
const item = {
  db_id: '7',
  type: 'note',
  created_at: '2026-03-01T10:00:00Z',
  created_by: null,
  details: { ...note },
} as unknown as TimelineItem;
/**
 * The tests change `isInstalledApp`, and the service reads it on each call. The connection always
 * counts as present, so a missing reply has to be simulated by a failing request.
 */
const platform = { isInstalledApp: false, hasConnection: () => of(true) };
/**
 * Shared by all tests of the file, so a lasting change of a result has to be undone by the test
 * that makes it.
 */
const device = { insert: vi.fn(() => Promise.resolve()), notesOf: vi.fn(() => Promise.resolve([] as DeviceNote[])) };

/**
 * Stands in for the uploads that the synchronization reports. Tests push replies into it.
 */
const uploaded = new Subject<Pick<UploadedRecord, 'kind' | 'reply'>>();

let http: HttpTestingController;
beforeEach(() => {
  // A test may have left this set to true.
  platform.isInstalledApp = false;
  const providers = [
    { provide: PlatformService, useValue: platform },
    { provide: TimelineDevice, useValue: device },
    { provide: DeviceDatabases, useValue: { owner: () => ({ uid: 'ana', database: 'here' }) } },
    { provide: SyncService, useValue: { dataSync: vi.fn(), uploaded } },
  ];
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), ...providers] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unanswered. This also proves that storing a note in the
// installed app sends nothing.
afterEach(() => http.verify());

const timeline = (): TimelineService => TestBed.inject(TimelineService);
const logs = (): UserLogsService => TestBed.inject(UserLogsService);
const revisions = (): RevisionService => TestBed.inject(RevisionService);

// Each row holds the method with the path, the expected failure key and the call. The query is
// compared as text, so the order of its parameters and the escaping count: the cursor "a+b" must
// arrive as "a%2Bb".
it.each<[request: string, failure: string, ask: () => Observable<unknown>]>([
  [
    'GET /timeline?parent_id=5&parent_type=person&filter=all',
    'timeline_get_error',
    () => timeline().getTimeline('5', 'person', 'all', ''),
  ],
  [
    'GET /timeline?parent_id=5&parent_type=Deal&filter=note&cursor=a%2Bb&deal_id=9',
    'timeline_get_error',
    () => timeline().getTimeline('5', 'Deal', 'note', 'a+b', '9'),
  ],
  ['GET /timeline/7', 'note_get_error', () => timeline().getTimelineItem('7')],
  ['POST /timeline', 'note_insert_error', () => timeline().insertNote(note)],
  ['POST /timeline/7', 'note_update_error', () => timeline().updateNote({ ...item, details: note }, { content: 'y' })],
  ['DELETE /timeline/7', 'note_delete_error', () => timeline().deleteTimelineItem('7', 'note', item)],
  ['GET /user-logs/ana?action_type=all', 'user_logs_get_error', () => logs().getUserLogs('ana', '', 'all')],
  [
    'GET /user-logs/ana?cursor=x%26y&action_type=text-template',
    'user_logs_get_error',
    () => logs().getUserLogs('ana', 'x&y', 'text-template'),
  ],
  [
    'GET /revision/deal?start_at=2024-5-7&cursor=c',
    'revisions_get_error',
    () => revisions().getRevisions('deal', 'start_at=2024-5-7', 'c'),
  ],
  ['GET /revision/deal?cursor=c', 'revisions_get_error', () => revisions().getRevisions('deal', '', 'c')],
  ['GET /revision/deal/3', 'revision_get_error', () => revisions().getRevision('deal', '3')],
  ['POST /revision/deal/3', 'revision_restore_error', () => revisions().restoreRevision('deal', '3')],
])('sends %s and fails with %s', (request, failure, ask) => {
  const [method, path] = request.split(' ') as [string, string];
  const sent = { method, url: TestBed.inject(ApiUrlService).apiUrl() + path };
  let got: unknown;
  ask().subscribe((reply) => (got = reply));
  // The body is flushed as text, yet the caller must receive the parsed object.
  http.expectOne(sent).flush('{"db_id":7}');
  expect(got).toEqual({ db_id: 7 });
  // Asks a second time, because the first request is already answered. `got` now takes the error.
  ask().subscribe({ error: (key: unknown) => (got = key) });
  // The message only starts with the refusal about the contact. Restoring a deal must therefore
  // still fail with the general key, unlike in the next test, where the message is exactly that
  // refusal.
  http
    .expectOne(sent)
    .flush('{"message":"it is necessary to restore contact first. Or not."}', { status: 400, statusText: '' });
  expect(got).toBe(failure);
});

it('explains that the contact of a deal has to be restored first', () => {
  let got: unknown;
  revisions()
    .restoreRevision('deal', '3')
    .subscribe({ error: (key: unknown) => (got = key) });
  http
    .expectOne(() => true)
    .flush('{"message":"it is necessary to restore contact first."}', { status: 400, statusText: '' });
  expect(got).toBe('revision_deal_restore_error');
});

// The filter "all", a blank code and an empty user add nothing to the query, and the spaces around
// "VND-1" are trimmed.
it.each<[string, Partial<Parameters<typeof toRevisionQuery>[0]>]>([
  ['', { action: 'all', code: ' ', user_id: '' }],
  ['&action=deleted&user_id=ana&code=VND-1', { action: 'deleted', code: ' VND-1 ', user_id: 'ana' }],
])('asks for revisions with "%s"', (more, filter) => {
  // Months count from 0 in `Date`, so 4 is May and gives "2024-5-7". The hour 23 must not move the
  // end beyond "2024-6-1".
  const range = { register_type: 'deal', start_at: new Date(2024, 4, 7), end_at: new Date(2024, 5, 1, 23) } as const;
  expect(toRevisionQuery({ ...range, action: '', user_id: '', code: '', ...filter }, 'DESC')).toBe(
    `start_at=2024-5-7&end_at=2024-6-1&order_date=DESC${more}`,
  );
});

it('stores notes on the device in the installed app, except for contacts that are not uploaded yet', async () => {
  platform.isInstalledApp = true;
  await firstValueFrom(timeline().insertNote(note));
  expect(device.insert).toHaveBeenCalledWith(note);
  // The parent "0" is refused before the device is asked, even in the installed app.
  await expect(firstValueFrom(timeline().insertNote({ ...note, parent_id: '0' }))).rejects.toBe('contact_not_sync');
});

it('names mentioned users who may not open the record, also after a later upload', () => {
  // Creates the service, whose constructor subscribes to the uploads. A `Subject` doesn't repeat
  // earlier values, so this has to come before `next`.
  timeline();
  uploaded.next({ kind: 'timeline', reply: { status: 200, untold: ['Bruno'] } });
  const [notice] = TestBed.inject(NoticeService).notices();
  expect(notice).toMatchObject({ text: 'note_mention_untold', params: { names: 'Bruno' } });
});

it('shows the cached history with new notes on top while the server does not reply', async () => {
  platform.isInstalledApp = true;
  // Reads the first page once and gives the contents of its history, or the failure key. Without a
  // `reply`, the request fails like a lost network.
  const read = async (reply?: object): Promise<unknown> => {
    const shown = firstValueFrom(timeline().getTimeline('5', 'person', 'all')).then(
      ({ timeline_items }) => timeline_items.history.map(({ details }) => details['content']),
      (key: unknown) => key,
    );
    await Promise.resolve();
    const sent = http.expectOne(() => true);
    if (reply) sent.flush(reply);
    else sent.error(new ProgressEvent('error'));
    return shown;
  };
  // Neither a page read before nor a note on the device exists, so the failure must reach the
  // caller.
  expect(await read()).toBe('timeline_get_error');
  const written = { _id: 'n', action: 'POST', db_id: '0', created_at: '', author: 'Ana' } as DeviceNote;
  device.notesOf.mockResolvedValue([{ ...written, details: { ...note, _id: 'n', content: 'new' } }]);
  // A note on the device is enough to show a history that was never read.
  expect(await read()).toEqual(['new']);
  // Applies to the next read only, so the page is remembered with just "x". The read after it gets
  // the device's note again and must put "new" on top of the remembered page.
  device.notesOf.mockResolvedValueOnce([]);
  expect(await read({ timeline_items: { future: [], history: [item] }, cursor: '' })).toEqual(['x']);
  expect(await read()).toEqual(['new', 'x']);
  // Restores the empty default, since the mock outlives this test.
  device.notesOf.mockResolvedValue([]);
});

it("shows notes that are not uploaded yet in place of the server's versions", () => {
  // A fixed time makes the age of each note exact.
  const now = Date.parse('2026-03-02T12:00:00Z');
  const waiting = (more: Partial<DeviceNote>): DeviceNote => ({
    _id: 'n',
    _rev: 1,
    code: '0',
    db_id: '0',
    action: 'POST',
    author: 'Ana',
    created_at: '2026-03-02T11:00:00Z',
    last_updated_at: now,
    details: { ...note, _id: 'n', content: 'new' },
    ...more,
  });
  // Merges the notes into a history that holds just the server's note "7" with the content "x".
  const shown = (...notes: DeviceNote[]): string[] =>
    withDeviceNotes([item], notes, now).map(({ db_id, details }) => `${db_id} ${String(details['content'])}`);
  expect(shown(waiting({}))).toEqual(['0 new', '7 x']);
  expect(shown(waiting({ db_id: '7', action: 'PUT' }))).toEqual(['7 new']);
  // With `told`, only the fields in it replace the server's. It is empty here, so "x" stays
  // although the stored details say "new".
  expect(shown(waiting({ db_id: '7', action: 'PUT', told: {} }))).toEqual(['7 x']);
  expect(shown(waiting({ db_id: '7', action: 'DELETE' }))).toEqual([]);
  // Once uploaded, the server's version of the same note wins.
  expect(shown(waiting({ db_id: '7', action: 'OK' }))).toEqual(['7 x']);
  const [refused] = withDeviceNotes([], [waiting({ action: 'ERROR' })], now);
  expect(refused!.details['refused']).toBe(true);
  // Corrected offline, while the cached history still has the refused note.
  expect(withDeviceNotes([refused!], [waiting({})], now)[0]!.details['refused']).toBe(false);
  // First uploaded after the server's reply was read, then long ago, so that the server must have deleted it.
  expect(shown(waiting({ db_id: '8', action: 'OK' }))).toEqual(['8 new', '7 x']);
  // 90 seconds after its upload the note is no longer fresh, so its absence from the server's
  // history counts.
  expect(shown(waiting({ db_id: '8', action: 'OK', last_updated_at: now - 90_000 }))).toEqual(['7 x']);
  // A changed note that is on a later page.
  expect(shown(waiting({ db_id: '8', action: 'PUT' }))).toEqual(['7 x']);
});
