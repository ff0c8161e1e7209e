/*
 * Runs one mixed list of stored records through `sentRecords` and checks which of them come back,
 * by id and in order.
 */
import { sentRecords } from './record-cleanup.service';
import type { OfflineDocument } from './offline-document';

const record = (_id: string, more: object = {}): OfflineDocument => ({
  _id,
  _rev: 1,
  db_id: '7',
  code: '7',
  last_updated_at: Date.now(),
  ...more,
});

it('finds records that the server has, except those that unsent records refer to', () => {
  const records = [
    record('read'),
    record('taken', { action: 'OK' }),
    record('edited', { action: 'PUT' }),
    record('refused', { action: 'ERROR' }),
    record('not-told', { action: 'OK', refusal: 'Not found' }),
    record('new', { action: 'POST', db_id: '0' }),
    record('house'),
    // The photos have a store of their own.
    record('photo', { db_id: '0', photo: { property_id: 'house' }, picture: new Blob() }),
  ];
  // `house` has no pending action, just like `read`, but the photo names it in `property_id`, so
  // it is left out.
  expect(sentRecords(records).map(({ _id }) => _id)).toEqual(['read', 'taken']);
});
