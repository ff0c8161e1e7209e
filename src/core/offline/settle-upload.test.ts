/*
 * Checks `settleUpload` with a table of cases, each standing for one upload and its reply. The
 * record as it was sent and the changes made to it since then are separate columns, which the test
 * joins into the stored record. The result is either a record with certain properties or
 * undefined, which removes it from the device.
 */
import type { OfflineDocument } from './offline-document';
import { settleUpload, type UploadReply } from './settle-upload';

const made: OfflineDocument = { _id: 'a', _rev: 2, action: 'POST', db_id: '0', code: '0', last_updated_at: 1 };
const known: OfflineDocument = { ...made, action: 'PUT', db_id: '7', code: '3' };
/**
 * The key is a number here while the rows expect '7', because `settleUpload` turns keys into
 * strings.
 */
const created: UploadReply = { status: 200, db_id: 7, code: '3' };
/**
 * A revision other than the sent one, here 5 against 2, is all that marks a record as edited
 * during the upload.
 */
const edited = { _rev: 5 };

// In the row with `sent: 1`, the first attempt had revision 1 and this one has 2. The server may
// hold the older content, so even a successful POST ends as PUT.
it.each<[string, OfflineDocument, Partial<OfflineDocument>, UploadReply, Partial<OfflineDocument> | undefined]>([
  ['takes the keys of a new record', made, {}, created, { action: 'OK', db_id: '7', code: '3' }],
  ['takes a 201 as well', made, {}, { ...created, status: 201 }, { action: 'OK', db_id: '7' }],
  ['sends edits that were made during the upload', made, edited, created, { action: 'PUT', db_id: '7', code: '3' }],
  [
    'deletes a record that was deleted during the upload',
    made,
    { ...edited, action: 'DELETE' },
    created,
    { action: 'DELETE', db_id: '7' },
  ],
  [
    'keeps a refused change',
    known,
    {},
    { status: 400, message: 'Lastname is invalid' },
    { action: 'ERROR', db_id: '7' },
  ],
  ['tells why', made, {}, { status: 400, message: 'No' }, { action: 'ERROR', refusal: 'No', db_id: '0' }],
  ['sends an edit that was made after a lost reply', { ...made, sent: 1 }, {}, created, { action: 'PUT', db_id: '7' }],
  [
    'keeps a record that the server refuses to delete',
    { ...known, action: 'DELETE' },
    {},
    { status: 400 },
    { action: 'OK' },
  ],
  [
    'keeps edits of a record that the server refuses to delete',
    { ...known, action: 'DELETE', changed: ['name'] },
    {},
    { status: 400 },
    { action: 'ERROR', changed: ['name'] },
  ],
  [
    'keeps single changes of lists',
    { ...known, action: 'DELETE', changed: [], told: { photos: [] } },
    {},
    { status: 400 },
    { action: 'ERROR', told: { photos: [] } },
  ],
  [
    'sends a refused record again if it was edited during the upload',
    known,
    edited,
    { status: 400 },
    { action: 'PUT' },
  ],
  ['waits without a connection', known, {}, { status: 0 }, { action: 'PUT' }],
  ['waits for a broken server', known, {}, { status: 503 }, { action: 'PUT' }],
  ['waits for a new sign-in', known, {}, { status: 401 }, { action: 'PUT' }],
  ['lets go of a deleted record', { ...known, action: 'DELETE' }, {}, { status: 204 }, undefined],
  [
    'removes a deleted record that the server no longer has',
    { ...known, action: 'DELETE' },
    {},
    { status: 404 },
    undefined,
  ],
])('%s', (_name, sent, since, reply, expected) => {
  const settled = settleUpload({ ...sent, ...since }, sent, reply, 9);
  // `toMatchObject` ignores properties that a row doesn't name, so each row lists just what it is
  // about.
  if (expected) expect(settled).toMatchObject(expected);
  else expect(settled).toBeUndefined();
});
