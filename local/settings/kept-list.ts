import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Shaped } from '#local/rest/shapes';
import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';
import { logUser } from '#local/timeline/user-logs';
import { tellRenamed } from './renames.ts';

type Plain<T> = Omit<T, 'db_id' | 'code'>;

export interface KeptList<T extends Stored> {
  records: Collection<T>;
  plural: string;
  single: string;
  /** The shape of the record, and the property that wraps it in a request. */
  wrap: Shaped<Partial<T>>;
  read: (call: Call) => unknown;
  /** Checks a record before it is stored, and refuses invalid ones. */
  checked: (sent: Partial<T>, database: string, before?: T) => Plain<T>;
  /** The name by which other records refer to an entry. */
  nameOf: (record: T) => string;
  /** Writes changes to the log of the user who makes them. */
  logged?: boolean;
  /** Refuses to delete an entry that other records need. */
  mayRemove?: (record: T) => void;
}

/** Registers a list that all users of an agency can read and its administrators can change. */
export function registerKeptList<T extends Stored>(
  services: Services,
  { records, plural, single, wrap, read, checked, nameOf, logged, mayRemove }: KeptList<T>,
): void {
  const { api, db } = services;
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): T =>
    records.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
  const sent = (body: Record<string, unknown>): Partial<T> => wrap.check(body[wrap.name]);
  const log = ({ database, user }: Call, action: string, entry: T): void => {
    if (logged)
      logUser(services, database, user.uid, { log_type: wrap.name, action, details: { title: nameOf(entry) } });
  };

  api.get(plural, {}, read);
  api.post(plural, { admin: true }, (call) => {
    const { database, body } = call;
    const entry = records.insert(database, checked(sent(body), database) as Plain<T>);
    log(call, 'create', entry);
    return { db_id: entry.db_id, code: entry.code };
  });
  api.post(`${single}/:id`, { admin: true }, (call) => {
    const { database } = call;
    const before = found(call);
    const changes = checked({ ...before, ...sent(call.body) }, database, before) as Partial<T>;
    return db.transaction(() => {
      const entry = records.update(database, before.db_id, changes)!;
      const [from, to] = [nameOf(before), nameOf(entry)];
      if (from !== to) tellRenamed(services, { database, kind: wrap.name, from, to, entry: before });
      log(call, 'update', entry);
      return { db_id: before.db_id, code: before.code };
    });
  });
  api.delete(`${single}/:id`, { admin: true }, (call) => {
    const record = found(call);
    mayRemove?.(record);
    records.remove(call.database, record.db_id);
    log(call, 'delete', record);
    return {};
  });
}

/** The trimmed name. An empty one is refused. */
export function namedOr400(name: string | null | undefined): string {
  return name?.trim() || refuse(400, 'Invalid request');
}
