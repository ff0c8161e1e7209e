import type { OfflineDocument } from './offline-document';

export interface UploadReply {
  /** 0 when no reply came. */
  status: number;
  db_id?: string | number;
  code?: string | number;
  message?: string;
}

/** "later": the server hasn't judged the record; it goes again. */
export type Verdict = 'taken' | 'refused' | 'later';

export function verdictOf({ status }: UploadReply, action: OfflineDocument['action']): Verdict {
  if (status >= 200 && status < 300) return 'taken';
  // What is to be deleted and isn't there any more is deleted.
  if (action === 'DELETE' && status === 404) return 'taken';
  return status >= 400 && status < 500 && ![401, 408, 425, 429].includes(status) ? 'refused' : 'later';
}

/**
 * What becomes of the stored document, which may have been edited since it was sent; nothing when
 * it has no more to wait for on the device.
 */
export function settleUpload<T extends OfflineDocument>(stored: T, sent: OfflineDocument, reply: UploadReply, now: number): T | undefined {
  const verdict = verdictOf(reply, sent.action);
  if (verdict === 'later') return stored;
  const edited = stored._rev !== sent._rev;
  if (verdict === 'refused') return edited ? stored : { ...stored, action: 'ERROR', last_updated_at: now };
  if (sent.action === 'DELETE') return edited && stored.action !== 'DELETE' ? { ...stored, action: 'POST', db_id: '0', code: '0' } : undefined;
  const known = { db_id: String(reply.db_id ?? stored.db_id), code: String(reply.code ?? stored.code) };
  if (!edited) return { ...stored, ...known, action: 'OK', last_updated_at: now };
  return { ...stored, ...known, action: stored.action === 'DELETE' ? 'DELETE' : 'PUT' };
}
