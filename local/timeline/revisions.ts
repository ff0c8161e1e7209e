import { addDays } from '#core/dates/day';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Renaming } from '#local/settings/renames';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { Hook } from '#local/store/hook';
import type { RegisterType, RevisionAction, RevisionRestoreResult } from '#timeline/revision';
import { logUser, type StoredLog } from './user-logs.ts';

/** A record as it was stored. */
export type RecordState = Record<string, unknown>;

export interface StoredRevision extends Stored {
  kind: RegisterType;
  /** The record's key. */
  record: string;
  record_code: string;
  action: RevisionAction;
  /** The record after the change, or before its deletion. */
  state: RecordState;
  /** Data of the record in other collections, as `RevisedRecords.parts` returns it. */
  parts?: RecordState | undefined;
  changed: string[];
  /** The uid of the user who changed it. */
  by: string;
  at: string;
  /**
   * Set if the state was stored again below a later change: when it really arose, or an empty text if nobody knows.
   */
  since?: string;
}

export const revisionRecords = openOnce<StoredRevision>({
  name: 'revision',
  columns: {
    kind: (revision) => revision.kind,
    record: (revision) => revision.record,
    record_code: (revision) => revision.record_code.toLowerCase(),
    action: (revision) => revision.action,
    by: (revision) => revision.by,
    at: (revision) => revision.at,
  },
  orders: [
    ['kind', 'at'],
    ['kind', 'record', 'at'],
  ],
});

/** How the revisions of one kind of record are shown and restored. */
export interface RevisedRecords<T extends object, P extends object = RecordState> {
  /** The record's name in the user's log. */
  title: (state: T) => string;
  /** The code, if it differs from the stored one. */
  code?: (state: T) => string;
  /** The keys of all records that have had a code such as "VND-12". */
  findByCode?: (database: string, code: string) => string[];
  /**
   * The list's columns, by the translation keys of their headings. Texts are translated; amounts must be numbers. `zone`
   * is the reader's time zone.
   */
  columns: (state: T, changed: readonly string[], zone: string) => Record<string, unknown>;
  /** The whole record, as its own screen expects it. */
  show: (call: Call, state: T) => object;
  /** The changes of the record after a tag, category or other named entry was renamed. */
  renamed?: (state: T, renaming: Renaming) => Partial<T>;
  /** Data of the record in other collections, to be stored with each state. */
  parts?: (database: string, id: number) => P;
  /** Restores the state and returns the keys that open the record. */
  restore: (call: Call, state: T, parts: P | undefined) => RevisionRestoreResult;
  /** The entry in the user's log, if it differs from the kind with its title. */
  logged?: (state: T, database: string) => Pick<StoredLog, 'log_type'> & Partial<Pick<StoredLog, 'details' | 'links'>>;
}

const revised = new Hook<Map<RegisterType, RevisedRecords<RecordState>>>();

/** Areas register here how revisions of their records are shown and restored. */
export function registerRevisedRecords<T extends object, P extends object = RecordState>(
  services: Pick<Services, 'db'>,
  kind: RegisterType,
  records: RevisedRecords<T, P>,
): void {
  revised.set(
    services,
    (revised.get(services) ?? new Map<RegisterType, RevisedRecords<RecordState>>()).set(
      kind,
      records as RevisedRecords<RecordState>,
    ),
  );
}

export function revisedRecords(services: Pick<Services, 'db'>, kind: string): RevisedRecords<RecordState> | undefined {
  return revised.get(services)?.get(kind as RegisterType);
}

function latest(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): StoredRevision | undefined {
  const where = { kind, record: String(id) };
  return revisionRecords(services).page(database, { where, order: ['at'], descending: true, limit: 1 }).rows[0];
}

/** The last state of a record, which may be deleted. */
export const lastState = <T extends object, P extends object = RecordState>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): { action: RevisionAction; state: T; parts?: P } | undefined =>
  latest(services, database, kind, id) as { action: RevisionAction; state: T; parts?: P } | undefined;

/** The stored states of a record, the earliest first. */
export const statesOf = <T extends object, P extends object = RecordState>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): { at: string; state: T; parts?: P }[] =>
  revisionRecords(services).all(database, { kind, record: String(id) }, ['at']) as unknown as {
    at: string;
    state: T;
    parts?: P;
  }[];

export interface Change {
  kind: RegisterType;
  id: number | string;
  /** `before` is undefined for a creation, `after` for a deletion. */
  before?: object | undefined;
  after?: object | undefined;
  /** The uid of the user who made the change. */
  by: string;
  at?: string;
}

/** These fields change along with others, so they don't count as changes. */
const FOLLOWING = new Set(['db_id', 'updated_at', 'moved', 'last_entry', 'last_media', 'told']);

/** The names of the fields that differ. Configurable fields are named like the others. */
export function changedFields(before: RecordState, after: RecordState): string[] {
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].flatMap((field) => {
    const [old, now] = [before[field], after[field]];
    if (FOLLOWING.has(field) || JSON.stringify(old) === JSON.stringify(now)) return [];
    return field === 'values' ? changedFields((old ?? {}) as RecordState, (now ?? {}) as RecordState) : field;
  });
}

/** When a state without revisions arose, and by whom, as far as the record tells. */
function originOf(state: Partial<Record<'created_by' | 'created_at' | 'updated_at', string>>): {
  by: string;
  since: string;
} {
  const { created_by = '', created_at = '', updated_at = created_at } = state;
  return { by: updated_at === created_at ? created_by : '', since: updated_at };
}

/** Administrators look through the last weeks of revisions, so older states are hard to find. */
const DAYS_IN_SIGHT = 7;

/**
 * Stores the state of a record after a change, so that it can be restored, and writes the change into the user's log.
 * Areas call this when a user creates, changes or deletes one of their records.
 */
export function keepRevision(
  services: Pick<Services, 'db'>,
  database: string,
  { kind, id, before, after, by, at = new Date().toISOString() }: Change,
): void {
  const state = (after ?? before) as RecordState;
  const changed = before && after ? changedFields(before as RecordState, after as RecordState) : [];
  if (before && after && !changed.length) return;
  const action: RevisionAction = !before ? 'created' : !after ? 'deleted' : 'updated';
  const records = revisedRecords(services, kind);
  const code = records?.code?.(state) ?? String(state['code'] ?? '');
  const keep = (revision: Omit<StoredRevision, 'db_id' | 'code' | 'kind' | 'record' | 'record_code'>): void =>
    void revisionRecords(services).insert(database, { kind, record: String(id), record_code: code, ...revision });
  const known = before && after && latest(services, database, kind, id);
  const inSight = addDays(at.slice(0, 10), -DAYS_IN_SIGHT);
  // Users look for the previous state right below the change, so store it again unless the last revision is recent.
  if (before && after && (!known || known.at < inSight))
    keep({
      action: 'updated',
      state: before as RecordState,
      changed: [],
      ...(known ? { by: known.by, since: known.at } : originOf(before)),
      at: new Date(Date.parse(at) - 1).toISOString(),
    });
  const parts = records?.parts?.(database, Number(id));
  keep({ action, state, changed, by, at, ...(parts && { parts }) });
  const title = records?.title(state) ?? String(state['title'] ?? state['name'] ?? code);
  const details = {
    title,
    code,
    db_id: String(id),
    db_key: String(id),
    database,
    ...(kind === 'lease' && { lease_code: code }),
  };
  logUser(services, database, by, {
    log_type: kind,
    details,
    ...records?.logged?.(state, database),
    action: action.slice(0, -1),
    at,
  });
}
