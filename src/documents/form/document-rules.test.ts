/*
 * Checks the rules for statuses, kinds, saving and links as plain functions, with no Angular
 * set-up. Most cases are rows of a table: a document built by the helpers below, then the result
 * that is expected for it. The rules look kinds up in the real `documentKinds`, so a change to
 * that table can make these tests fail. Where a row has a stored document, it stands for what was
 * last saved, as opposed to what the user is editing or sending.
 */
import type { PropertyReserve } from '#deals/property-reserve';
import type { Lease } from '#leases/lease';
import type { Property } from '#properties/property';
import { type Document, type DocumentFile, fillDocument, withSigner } from '../document';
import type { DocumentKindEnum, DocumentStatusEnum } from '../document-enums';
import { addContactDocument, formerLinks, reservedProperty, setLinks, withoutPeople } from './document-links';
import { afterSave, firstStepFault, isLeaving, statusesFor, toEdit, toSent, withKind } from './document-rules';

/**
 * Has no upload status by default, so it passes both file checks of the first step.
 */
const file = (more: Partial<DocumentFile> = {}): DocumentFile => ({
  name: 'a',
  file_type: 'image/png',
  url: '/a',
  ...more,
});
/**
 * Gives each document a name, so that the check for a missing name doesn't hide the faults that
 * come after it.
 */
const of = (document_type: DocumentKindEnum, status: DocumentStatusEnum, more: Partial<Document> = {}): Document =>
  fillDocument({ name: 'Laudo', document_type, status, ...more });
const ELECTRONIC = 'electronic_signature';
const PAPER = 'face_to_face_signature';

// Without a stored document there is no 'canceled'. A stored status counts only for its own kind:
// paper waiting for signatures, switched to electronic, gets the electronic choices plus
// 'canceled'. Kinds without signing, such as 'notify_signers', don't offer it at all.
it.each<[DocumentKindEnum, Document | undefined, string]>([
  [ELECTRONIC, undefined, 'draft send_to_signature'],
  [ELECTRONIC, of(ELECTRONIC, 'draft'), 'draft send_to_signature canceled'],
  [ELECTRONIC, of(ELECTRONIC, 'pending_safe_creation'), 'send_to_signature canceled'],
  [ELECTRONIC, of(ELECTRONIC, 'waiting_signature'), 'waiting_signature canceled'],
  [ELECTRONIC, of(PAPER, 'waiting_signature'), 'draft send_to_signature canceled'],
  [PAPER, of(PAPER, 'canceled'), 'draft waiting_signature signed canceled'],
  [PAPER, of(PAPER, 'signed'), 'signed'],
  ['notify_signers', of('notify_signers', 'draft'), 'draft notify_signers'],
])('offers the statuses of %s (%#)', (kind, stored, statuses) => {
  // Joining the statuses makes their order part of the check.
  expect(statusesFor(kind, stored).join(' ')).toBe(statuses);
});

// `withKind` reads the kind's own sending status or first choice, not the list from `statusesFor`,
// where 'canceled' is added for stored documents.
it.each<[Document, DocumentKindEnum, DocumentStatusEnum]>([
  [of(PAPER, 'waiting_signature'), ELECTRONIC, 'send_to_signature'],
  [of(ELECTRONIC, 'draft'), PAPER, 'draft'],
  [of('attach_file', 'file_save'), 'request_document', 'send_to_request'],
])('never cancels a document by choosing a kind (%#)', (stored, kind, status) => {
  expect(withKind(stored, kind).status).toBe(status);
});

it('keeps one file for other kinds', () => {
  expect(withKind(fillDocument({ files: [file(), file(), file()] }), 'notify_signers').files).toHaveLength(1);
});

// Reaching a status counts, not being in it: an electronic document that was already waiting for
// signatures isn't sent out again by a later save. Without a stored document, any sending status
// counts as new.
it.each<[Document, Document | undefined, boolean]>([
  [of(ELECTRONIC, 'send_to_signature'), of(ELECTRONIC, 'draft'), true],
  [of(ELECTRONIC, 'waiting_signature'), of(ELECTRONIC, 'waiting_signature'), false],
  [of(PAPER, 'waiting_signature'), undefined, true],
  [of('notify_signers', 'notify_signers'), undefined, true],
  [of(ELECTRONIC, 'draft'), undefined, false],
])('knows when people outside get a document (%#)', (sent, stored, leaves) => {
  expect(isLeaving(sent, stored)).toBe(leaves);
});

/**
 * A text with content is enough for an electronic document but not for 'attach_file', which needs
 * a file.
 */
const text_templates = [{ title: 'Termo', content: '<p>a</p>' }];
// The order of the checks matters. The document named ' ' has no file or text either, yet the name
// is reported first. One file in transfer is enough to hold back the step, even beside a finished
// one.
it.each<[Document, string]>([
  [of('attach_file', 'file_save', { files: [file(), file({ status: 'in_transfer' })] }), 'document_in_transfer'],
  [of(ELECTRONIC, 'draft', { files: [file({ status: 'error' })] }), 'document_file_not_sent'],
  [of(ELECTRONIC, 'draft', { name: ' ' }), 'document_name_required'],
  [of(ELECTRONIC, 'draft'), 'document_required'],
  [of('attach_file', 'file_save', { text_templates }), 'document_required'],
  [of(ELECTRONIC, 'draft', { text_templates }), ''],
  [of('request_document', 'send_to_request'), ''],
])('checks the first step (%#)', (document, fault) => {
  // With `true` for a document that has gone out, the missing file or text would not be reported.
  expect(firstStepFault(document, false)).toBe(fault);
});

/**
 * Both are newly added signers, with the action 'POST'. Tests that need another action replace the
 * first entry.
 */
const two = withSigner(withSigner([], { db_id: 1 }), { db_id: 2 });
// The second column is the status in the server's reply. The same status on both sides means a
// plain save, which keeps the wizard open only for electronic documents that are out. Signers
// marked 'DELETE' aren't counted, so two signers with one of them leaving give the text for a
// single signer.
it.each<[Document, DocumentStatusEnum, unknown]>([
  [of(ELECTRONIC, 'send_to_signature'), 'pending_safe_creation', 'safe_pending'],
  [of(ELECTRONIC, 'send_to_signature'), 'waiting_signature', { notice: 'document_send_to_signature' }],
  [of(ELECTRONIC, 'waiting_signature'), 'waiting_signature', { notice: 'document_saved' }],
  [of(PAPER, 'waiting_signature'), 'waiting_signature', 'close'],
  [of('notify_signers', 'notify_signers', { signers: two }), 'notified_signers', { notice: 'notified_signers' }],
  [
    of('notify_signers', 'notify_signers', { signers: two.with(0, { ...two[0]!, action: 'DELETE' }) }),
    'notified_signers',
    { notice: 'signer_notified' },
  ],
  [of('request_document', 'send_to_request'), 'waiting_file_attach', 'close'],
])('goes on after a save (%#)', (sent, status, next) => {
  expect(afterSave(sent, status)).toEqual(next);
});

it('sends paper without a safe, attached files without signers, and what the online rental has drafted', () => {
  expect(toSent(of(PAPER, 'pending_safe_creation')).status).toBe('waiting_signature');
  // One signer is already stored and one is new. The new one is dropped and the stored one is sent
  // as a deletion. `toMatchObject` also compares the length of arrays, so a leftover entry would
  // fail. The case relies on `fillDocument` choosing a filed kind by default.
  const signers = two.with(0, { ...two[0]!, action: 'PUT' });
  expect(toSent(fillDocument({ signers })).signers).toMatchObject([{ contact_id: '1', action: 'DELETE' }]);
  expect(toEdit(of(ELECTRONIC, 'draft', { source: 'digital_real_estate' })).status).toBe('send_to_signature');
});

describe('links', () => {
  it('takes tenants and then owners from the opener, and makes nobody a signer', () => {
    // The cast allows a lease with only the fields that `setLinks` reads.
    const lease = {
      ...{ db_id: '5', code: '12', tenants: [{ db_id: '1', type: 'person', fullname: 'Caio' }] },
    } as Lease;
    const property = {
      db_id: '9',
      code: 'AP1',
      address: 'Rua A',
      owners: [{ id: 2, type: 'organization' }],
    } as Property;
    // The numeric owner id 2 arrives as the string '2', after the tenant. The title comes from the
    // function passed in, here simply the kind and the code.
    expect(setLinks({ lease, property }, (kind, code) => `${kind} ${code}`)).toMatchObject({
      lease: { db_id: '5', title: 'lease 12' },
      property: { db_id: '9', address: 'Rua A' },
      contacts: [
        { db_id: '1', name: 'Caio' },
        { db_id: '2', contact_type: 'organization' },
      ],
      signers: [],
    });
  });

  it('adds a found contact once, as a signer too', () => {
    // With two addresses, the first becomes the signer's.
    const found = { db_id: 7, type: 'person', emails: ['a@b.exemplo', 'c@d.exemplo'] };
    const once = addContactDocument(fillDocument(), found);
    expect(once.signers).toMatchObject([{ contact_id: '7', signer_email: 'a@b.exemplo', signer: found }]);
    // `toBe` demands the same object, not an equal one. The key is a string this time, to show
    // that 7 and '7' are the same contact.
    expect(addContactDocument(once, { db_id: '7' })).toBe(once);
  });

  it('takes people out with the link that brought them', () => {
    const agreement = (db_id: string): Document['lease'] => ({ db_id, code: db_id, title: '', source: '' });
    const before = fillDocument({ lease: agreement('1'), property: { db_id: '9', code: '', address: '' } });
    expect(formerLinks(before, { ...before, lease: agreement('2') })).toMatchObject({
      lease: before.lease,
      property: null,
    });
    const linked = [7, 8].reduce((document, db_id) => addContactDocument(document, { db_id }), before);
    // Clearing the action makes the signers look like ones that came from the server instead of
    // being added just now.
    const stored = {
      ...linked,
      signers: linked.signers.map((signer) => ({ ...signer, action: undefined })),
    } as Document;
    // A signer who was only just added disappears altogether.
    expect(withoutPeople(linked, ['7'])).toMatchObject({ contacts: [{ db_id: '8' }], signers: [{ contact_id: '8' }] });
    // A stored signer stays in the list, marked for deletion. The empty object matches whatever
    // the second signer holds and only requires that there is one.
    expect(withoutPeople(stored, ['7']).signers).toMatchObject([{ contact_id: '7', action: 'DELETE' }, {}]);
  });

  it('prefers an active proposal to an earlier reserve', () => {
    const reserve = (db_id: string, status: string, proposal: boolean): PropertyReserve =>
      ({ status, proposal, property: { db_id } }) as PropertyReserve;
    const reserves = [reserve('0', 'canceled', true), reserve('2', 'active', false), reserve('3', 'active', true)];
    // Leaves out the last reserve each time. With all three, the proposal '3' wins over the
    // earlier '2'; with two, '2' is taken; the canceled '0' alone gives nothing, although it has a
    // proposal.
    const linked = [3, 2, 1].map((count) => reservedProperty(reserves.slice(0, count))?.db_id);
    expect(linked).toEqual(['3', '2', undefined]);
  });
});
