import type { Edits } from '#core/fields/merged-edits';

/** The upload that the record waits for; "OK" or "ERROR" when it is done. */
export type OfflineAction = 'POST' | 'PUT' | 'DELETE' | 'OK' | 'ERROR';

/** A record that the installed app stores on the device, with the state of its upload. */
export interface OfflineDocument {
  /** The key in the device's store. */
  _id: string;
  /** Increases with each change. The upload compares it to notice edits made while it was running. */
  _rev: number;
  action?: OfflineAction;
  /** "0" until the server has the record. */
  db_id: string;
  code: string;
  /** Milliseconds since 1970. */
  last_updated_at: number;
  /** The first revision that was sent as a new record. The server may have it even if its reply was lost. */
  sent?: number;
  /**
   * Names of the properties that were changed since the server's copy. Only these are uploaded. Not all stores use it.
   */
  changed?: string[];
  /**
   * The changed properties and fields as the server had them. The upload needs them to merge lists line by line. Records
   * without it replace the server's lists.
   */
  before?: Edits;
  /** Sent instead of whole lists, such as a single changed photo: other users may have changed the rest of the list. */
  told?: object;
  /** Why the server refused the record. Removed once the user has been notified. */
  refusal?: string;
  /** The record with the edits that the server has refused, until the user corrects or discards them. */
  refused?: OfflineDocument | null;
}

/** Whether the record waits for its upload. */
export function isWaiting({ action }: Pick<OfflineDocument, 'action'>): boolean {
  return action === 'POST' || action === 'PUT' || action === 'DELETE';
}

/** Whether the record has changes that the server doesn't have: they wait, or were refused. */
export function isPending(document: Pick<OfflineDocument, 'action'>): boolean {
  return isWaiting(document) || document.action === 'ERROR';
}
