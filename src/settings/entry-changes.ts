import { differ } from '#core/utils/differ';

/** What is to change in an entry of a list. The rest stays as a colleague may have left it meanwhile. */
export type EntryChanges<T extends { db_id: number | null }> = Pick<T, 'db_id'> & Partial<T>;

export function entryChanges<T extends { db_id: number | null }>(edited: T, before: T): EntryChanges<T> {
  const changed = Object.entries(edited).filter(([member, value]) => differ(value, before[member as keyof T]));
  return { ...(Object.fromEntries(changed) as Partial<T>), db_id: edited.db_id };
}
