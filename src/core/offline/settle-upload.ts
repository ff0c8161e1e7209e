import type { Edits } from '#core/fields/merged-edits';
import { sentValues } from './changed-parts';
import type { OfflineDocument } from './offline-document';

export interface UploadReply {
  /** 0 if there was no reply. */
  status: number;
  db_id?: string | number;
  code?: string | number;
  message?: string;
  /** What was read, if the request was a GET. */
  record?: Edits;
  /** For notes: the names of mentioned users who weren't notified because they may not open the record. */
  untold?: string[];
}

/** "later": the server didn't decide about the record, so it is sent again. */
export type UploadVerdict = 'taken' | 'refused' | 'later';

export function verdictOf({ status }: UploadReply, action: OfflineDocument['action']): UploadVerdict {
  if (status >= 200 && status < 300) return 'taken';
  // The record was already deleted.
  if (action === 'DELETE' && status === 404) return 'taken';
  return status >= 400 && status < 500 && ![401, 408, 425, 429].includes(status) ? 'refused' : 'later';
}

/**
 * The stored record after its upload. It may have been edited since it was sent. Undefined deletes it from the device.
 */
export function settleUpload<T extends OfflineDocument>(
  stored: T,
  sent: OfflineDocument,
  reply: UploadReply,
  now: number,
): T | undefined {
  const verdict = verdictOf(reply, sent.action);
  const edited = stored._rev !== sent._rev;
  if (verdict === 'later' || (verdict === 'refused' && edited)) return stored;
  const { sent: firstSent, changed, told, before, refusal: _, ...record } = stored;
  const known = { db_id: String(reply.db_id ?? stored.db_id), code: String(reply.code ?? stored.code) };
  const unsent = { ...(changed && { changed }), ...(told && { told }), ...(before && { before }) };
  if (verdict === 'refused') {
    // The server refused to delete it, so it has the record. Only unsent edits are still an error.
    const action = sent.action === 'DELETE' && !changed?.length && !told ? 'OK' : 'ERROR';
    return { ...record, ...known, ...unsent, action, refusal: reply.message ?? '', last_updated_at: now } as T;
  }
  if (sent.action === 'DELETE')
    return edited && stored.action !== 'DELETE'
      ? ({ ...record, action: 'POST', db_id: '0', code: '0' } as T)
      : undefined;
  // An earlier attempt may have created the record with its first content. Then send the current content as an update.
  const isOlder = sent.action === 'POST' && firstSent !== undefined && firstSent !== sent._rev;
  if (!edited && !isOlder) return { ...record, ...known, action: 'OK', last_updated_at: now } as T;
  return {
    ...record,
    ...known,
    ...unsent,
    // Edits made during the upload started from what was sent.
    before: isOlder ? undefined : sentValues(sent, stored),
    action: stored.action === 'DELETE' ? 'DELETE' : 'PUT',
  } as T;
}
