import type { Collection, ListQuery, Stored } from '#local/store/collection';
import { refuse } from '#local/refusal';
import type { Api, Call, RouteOptions } from './api.ts';

export interface ResourceDefinition<T extends Stored> {
  records: Collection<T>;
  /** "/media-sources": lists and creates. */
  plural: string;
  /** "/media-source": reads, changes and deletes one record by its key. */
  single: string;
  /** The name that the record is wrapped in on its way here; plain records have none. */
  wrap?: string;
  options?: RouteOptions;
  /** What a list reads, from the request's query. */
  list?: (call: Call) => ListQuery;
  /** The list's reply; by default the bare list of records. */
  answerList?: (page: { rows: T[]; cursor: string; count: number }, call: Call) => unknown;
  /** Refuses what can't be stored, and fills in what the server adds. */
  check?: (record: Partial<T>, call: Call<never>, before?: T) => Partial<T>;
}

/** The five usual operations of a resource. */
export function resource<T extends Stored>(api: Api, definition: ResourceDefinition<T>): void {
  const { records, plural, single, wrap, options = {} } = definition;
  const check = definition.check ?? ((record) => record);
  const given = (body: Record<string, unknown>): Partial<T> => {
    const record = wrap ? body[wrap] : body;
    if (record === null || typeof record !== 'object') refuse(400, 'Invalid request');
    return record as Partial<T>;
  };
  const found = (call: Call): T => records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'Not found');

  api.get(plural, options, (call) => {
    const page = records.page(call.database, { limit: 500, ...definition.list?.(call) });
    return definition.answerList ? definition.answerList(page, call) : page.rows;
  });
  api.get(`${single}/:id`, options, found);
  api.post(plural, options, (call) => {
    const { db_id, code } = records.insert(call.database, check(given(call.body), call as Call<never>) as T);
    return { db_id, code };
  });
  api.post(`${single}/:id`, options, (call) => {
    const before = found(call);
    const { db_id, code } = records.update(
      call.database,
      before.db_id,
      check(given(call.body), call as Call<never>, before),
    )!;
    return { db_id, code };
  });
  api.delete(`${single}/:id`, options, (call) => {
    records.remove(call.database, found(call).db_id);
    return {};
  });
}
