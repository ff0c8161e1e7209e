import { editsOf } from '#core/utils/edited-over';

/** What is to change in an entry of a list. The rest stays as a colleague may have left it meanwhile. */
export type EntryChanges<T extends { db_id: number | null }> = Pick<T, 'db_id'> & Partial<T>;

export function entryChanges<T extends { db_id: number | null }>(edited: T, before: T): EntryChanges<T> {
  return { ...editsOf(edited, before), db_id: edited.db_id };
}
