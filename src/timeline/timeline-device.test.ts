/*
 * Runs `TimelineDevice` against an in-memory store and checks which rows remain after inserts,
 * edits, deletes and uploads. The tests act out an upload by writing `OK` and a `db_id` straight
 * into the shared map. The last test covers the drafts of notes instead.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DeviceNote } from './device-notes';
import { NoteDrafts } from './notes/note-drafts.service';
import { TimelineDevice } from './timeline-device.service';
import type { TimelineItem } from './timeline-item';
import type { TimelineNote } from './timeline-note';

const note: TimelineNote = {
  parent_id: '5',
  parent_type: 'person',
  links_timeline: [],
  type: 'note',
  content: 'x',
  users_mentioned: [],
};
const item = (db_id: string, _id?: string): TimelineItem<TimelineNote> => ({
  db_id,
  type: 'note',
  created_at: '',
  created_by: null,
  details: note,
  ...(_id && { _id }),
});
/**
 * Setting an existing key of a map keeps its position, so the expected lists follow the order of
 * the first writes.
 */
const stored = new Map<string, DeviceNote>();
const store = {
  all: () => Promise.resolve([...stored.values()]),
  get: (id: string) => Promise.resolve(stored.get(id)),
  // "0" matches nothing, since it stands for every note without a key from the server.
  find: (_: string, db_id: string) =>
    Promise.resolve([...stored.values()].find((one) => db_id !== '0' && one.db_id === db_id)),
  // Resolves to the map instead of the row. That is enough here, because the service only checks
  // whether the result of a change is truthy.
  insert: (one: DeviceNote) => Promise.resolve(stored.set(one._id, one)),
  change: (id: string, edit: (one: DeviceNote) => DeviceNote) => Promise.resolve(stored.set(id, edit(stored.get(id)!))),
  remove: (id: string) => Promise.resolve(stored.delete(id)),
};

let device: TimelineDevice;
beforeEach(() => {
  stored.clear();
  const providers = [
    { provide: DeviceDatabases, useValue: { store: () => store } },
    { provide: CurrentUserService, useValue: { user: () => ({ profile: { fullname: 'Ana Martins' } }) } },
  ];
  device = TestBed.configureTestingModule({ providers }).inject(TimelineDevice);
});

const waiting = (): string[] =>
  [...stored.values()].map(({ db_id, action, details }) => `${action} ${db_id} ${details.content}`);

it('stores changes of notes until their upload', async () => {
  await device.insert(note);
  const [own] = await device.notesOf('5');
  // The upload sends only `details`. The server recognizes a repeated upload by the `_id` in them.
  expect(own!.details._id).toBe(own!._id);
  await device.update(item('0', own!._id), { content: 'y' });
  expect(waiting()).toEqual(['POST 0 y']);
  // No row has the `db_id` "7", so this inserts one. The delete after it finds that row by `db_id`
  // and keeps the content "z", while the delete of "8" has to insert the passed note with "x".
  await device.update(item('7'), { content: 'z' });
  await device.delete({ db_id: '7' }, note);
  await device.delete({ db_id: '8' }, note);
  expect(waiting()).toEqual(['POST 0 y', 'DELETE 7 z', 'DELETE 8 x']);
});

it('uploads only the edited fields of a note that the server has', async () => {
  const links_timeline = [{ type: 'Deal', link_id: '9', title: 'Casa' }];
  await device.update(item('7'), { content: 'y' });
  // Finds the row of the first edit, so `told` must gather the fields of both.
  await device.update(item('7'), { links_timeline });
  expect([...stored.values()][0]).toMatchObject({ action: 'PUT', told: { content: 'y', links_timeline } });
  // A note that was never uploaded is uploaded whole.
  await device.insert({ ...note, parent_id: '6' });
  const [own] = await device.notesOf('6');
  await device.update(item('0', own!._id), { content: 'y' });
  expect(stored.get(own!._id)).not.toHaveProperty('told');
});

it('deletes notes some time after their upload', async () => {
  await device.insert(note);
  const [id, own] = [...stored][0]!;
  // `last_updated_at` is still that of the insert a moment ago, so the uploaded note counts as
  // fresh and stays.
  stored.set(id, { ...own, action: 'OK', db_id: '9' });
  expect(await device.notesOf('5')).toHaveLength(1);
  // After two minutes the note is no longer fresh. Reading must leave it out and also remove its
  // row, hence the size 0.
  stored.set(id, { ...own, action: 'OK', db_id: '9', last_updated_at: Date.now() - 120_000 });
  expect([await device.notesOf('5'), stored.size]).toEqual([[], 0]);
});

it('keeps the draft of a record after its upload', () => {
  const drafts = TestBed.inject(NoteDrafts);
  const begun = drafts.of('person', '0', '', 'a');
  // Another last argument gives another draft for the same record key "0", while "a" still finds
  // the first draft once the key is "12".
  expect(drafts.of('person', '0', '', 'b')).not.toBe(begun);
  expect(drafts.of('person', '12', '', 'a')).toBe(begun);
});
