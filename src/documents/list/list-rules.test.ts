/*
 * Checks two sets of rules as tables: which status survives a change of kind in the filter, and
 * which menu entries a document offers for its kind, status, key and the user's rights.
 */
import type { DocumentKindEnum, DocumentStatusEnum } from '../document-enums';
import type { MayDo } from '../document-rights';
import { menuItems } from '../document-menu';
import { type KindChoice, setDocumentStatus, type StatusChoice } from './filter-rules';

// Each row holds the kind, the status before and the status expected after. For attach_file the
// fallback is file_save, its only choice, while kinds with several statuses fall back to 'all'.
it.each<[KindChoice, StatusChoice, StatusChoice]>([
  ['attach_file', 'signed', 'file_save'],
  ['all', 'file_save', 'file_save'],
  ['notify_signers', 'signed', 'all'],
  ['face_to_face_signature', 'signed', 'signed'],
  ['face_to_face_signature', 'pending_safe_creation', 'all'],
  ['request_document', 'draft', 'all'],
])('a filter for %s turns %s into %s', (document_type, status, fitting) => {
  expect(setDocumentStatus({ document_type, status }).status).toBe(fitting);
});

const ALL: MayDo = { write: true, delete: true };

// Items in brackets are shown but disabled.
it.each<[DocumentKindEnum, DocumentStatusEnum, string | null, MayDo, string]>([
  ['electronic_signature', 'canceled', null, ALL, 'duplicate_document edit_document (cancel) delete'],
  ['electronic_signature', 'canceled', 'key', ALL, 'edit_document (cancel) (delete)'],
  ['electronic_signature', 'pending_safe_creation', null, ALL, 'edit_document cancel (delete)'],
  ['face_to_face_signature', 'signed', null, ALL, 'edit_document (cancel) (delete)'],
  ['notify_signers', 'notified_signers', null, ALL, 'edit_document (delete)'],
  ['attach_file', 'file_save', null, ALL, 'edit_document delete'],
  ['electronic_signature', 'draft', null, { write: false, delete: false }, 'view (cancel) (delete)'],
])('the menu of %s, %s (%#)', (document_type, status, d4sign_uuid, may, entries) => {
  // The write right is passed twice, within the rights and as the last argument.
  const items = menuItems({ document_type, status, d4sign_uuid }, may, may.write);
  // One joined string checks presence, order and enabled state together. A disabled cancel, for
  // instance, must appear as "(cancel)" in its place.
  expect(items.map(({ name, enabled }) => (enabled ? name : `(${name})`)).join(' ')).toBe(entries);
});
