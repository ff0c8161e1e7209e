import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';

/**
 * Gives a record an earlier state. One that was deleted comes back under its old key, by which others
 * know it, and under its code, unless somebody has that by now.
 */
export function putBack<T extends Stored>({ db }: Pick<Services, 'db'>, records: Collection<T>, database: string, state: T): T {
  const { db_id, code, ...content } = state;
  const current = records.get(database, db_id);
  if (current) return records.update(database, db_id, content as unknown as Partial<T>)!;
  const inserted = records.insert(database, { ...content, ...(!records.byCode(database, code) && { code }) } as unknown as T);
  db.run(`UPDATE records_${records.name} SET db_id = ? WHERE db_id = ?`, db_id, inserted.db_id);
  db.run(`UPDATE records_${records.name}_words SET db_id = ? WHERE db_id = ?`, db_id, inserted.db_id);
  return records.get(database, db_id)!;
}
