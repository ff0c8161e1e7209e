import { editsOf } from '#core/utils/edited-over';

/** The edited parts of a list's entry, so that a colleague's changes to other parts are kept. */
export type EntryChanges<T extends { db_id: number | null }> = Pick<T, 'db_id'> & Partial<T>;

export function entryChanges<T extends { db_id: number | null }>(edited: T, before: T): EntryChanges<T> {
  return { ...editsOf(edited, before), db_id: edited.db_id };
}
