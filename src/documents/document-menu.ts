/*
 * Decides which actions the list offers for a document, from its kind, its status, its
 * `d4sign_uuid` and the user's rights. Actions that don't suit the document are partly left out
 * and partly shown disabled.
 */
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import type { Document } from './document';
import type { MayDo } from './document-rights';
import { documentKinds } from '#documents/document-kinds';
import { documentRefusals } from '#documents/server-refusals';

type Standing = Pick<Document, 'document_type' | 'status' | 'd4sign_uuid'>;

const isCancelled = ({ status }: Pick<Document, 'status'>): boolean => status === 'canceled';

export const isForSignature = ({ document_type }: Pick<Document, 'document_type'>): boolean =>
  !!documentKinds[document_type].signing;

/** Whether the server refused to cancel the document because everyone has signed it. */
export const isFinished = (message: string): boolean => message.includes(documentRefusals.documentIsFinished);

/** The menu of a document in the list. Duplicating needs the right to create documents. */
export function menuItems(document: Standing, may: MayDo, mayCreate: boolean): PopoverMenuItem[] {
  const { status, d4sign_uuid } = document;
  // With a `d4sign_uuid`, a document for signature can't be deleted, not even after it was
  // cancelled.
  const deletable = isForSignature(document)
    ? status !== 'signed' && status !== 'pending_safe_creation' && !d4sign_uuid
    : status !== 'notified_signers';
  const cancelable = !isCancelled(document) && status !== 'signed';
  // For example, a cancelled electronic signature without `d4sign_uuid`, with full rights, gets
  // duplicate, edit, a disabled cancel and delete. With a `d4sign_uuid`, duplicate disappears and
  // delete is disabled.
  return [
    ...(isCancelled(document) && !d4sign_uuid
      ? [{ name: 'duplicate_document', icon: 'content_copy', enabled: mayCreate }]
      : []),
    may.write
      ? { name: 'edit_document', icon: 'edit', enabled: true }
      : { name: 'view', icon: 'visibility', enabled: true },
    ...(isForSignature(document) ? [{ name: 'cancel', icon: 'clear', enabled: may.write && cancelable }] : []),
    { name: 'delete', icon: 'delete', enabled: may.delete && deletable },
  ];
}
