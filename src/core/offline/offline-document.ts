/** What an upload must do with a document; afterwards how it went. */
export type OfflineAction = 'POST' | 'PUT' | 'DELETE' | 'OK' | 'ERROR';

/** A record that the installed app keeps on the device, with what is still to be told to the server. */
export interface OfflineDocument {
  /** The store's key. */
  _id: string;
  /** Grows with every change, so that an upload notices an edit made while it ran. */
  _rev: number;
  action?: OfflineAction;
  /** "0" until the server knows the record. */
  db_id: string;
  code: string;
  /** Milliseconds since 1970. */
  last_updated_at: number;
  /** The revision that was first sent to be created; the server may know it even if no reply came. */
  sent?: number;
  /** What was written since the server's copy, where the store keeps count: an update tells no more than that. */
  changed?: string[];
  /** What an update tells in place of whole lists, where others may have changed the rest of them: single photos, say. */
  told?: object;
  /** Why the server has refused it, until the user has been told. */
  refusal?: string;
}

/** Whether the document is to go up by itself. */
export function isWaiting({ action }: Pick<OfflineDocument, 'action'>): boolean {
  return action === 'POST' || action === 'PUT' || action === 'DELETE';
}

/** Whether the document holds something that the server hasn't taken, be it that it has refused it. */
export function isPending(document: Pick<OfflineDocument, 'action'>): boolean {
  return isWaiting(document) || document.action === 'ERROR';
}
