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
  /** The record after the change; of a deleted one, its last state. */
  state: RecordState;
  /** What other collections hold of the record, by the name that its area gives it. */
  parts?: RecordState | undefined;
  changed: string[];
  /** The uid of who changed it. */
  by: string;
  at: string;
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

/** How the states of one kind of record are shown and restored. */
export interface RevisedRecords<T extends object, P extends object = RecordState> {
  /** What people call the record, and its code where that isn't the stored one. */
  title: (state: T) => string;
  code?: (state: T) => string;
  /** The list's columns besides the date and the user. Each is a key of its heading; texts are shown translated, amounts are numbers. */
  columns: (state: T, changed: readonly string[]) => Record<string, unknown>;
  /** The whole record as its own screen takes it. */
  show: (call: Call, state: T) => object;
  /** What the record takes up when an entry of the agency's lists gets another name. */
  renamed?: (state: T, renaming: Renaming) => Partial<T>;
  /** What other collections hold of the record. It is kept with each state. */
  parts?: (database: string, id: number) => P;
  /** Puts the state back and tells what opens the record. */
  restore: (call: Call, state: T, parts: P | undefined) => RevisionRestoreResult;
  /** What the log of the user's doings says of it, where that isn't the kind with its title. */
  logged?: (state: T, database: string) => Pick<StoredLog, 'log_type'> & Partial<Pick<StoredLog, 'details' | 'links'>>;
}

const revised = new Hook<Map<RegisterType, RevisedRecords<RecordState>>>();

/** An area whose records keep their states says here how those are shown and restored. */
export function revises<T extends object, P extends object = RecordState>(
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

/** How a record stood last: also one that is deleted by now. */
export const lastState = <T extends object, P extends object = RecordState>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): { action: RevisionAction; state: T; parts?: P } | undefined =>
  latest(services, database, kind, id) as { action: RevisionAction; state: T; parts?: P } | undefined;

/** How a record has stood, the earliest state first, as far as changes have kept it. */
export const statesOf = <T extends object>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): { at: string; state: T }[] =>
  revisionRecords(services).all(database, { kind, record: String(id) }, ['at']) as unknown as {
    at: string;
    state: T;
  }[];

export interface Change {
  kind: RegisterType;
  id: number | string;
  /** Nothing before a creation, and nothing after a deletion. */
  before?: object | undefined;
  after?: object | undefined;
  /** The uid of who made the change. */
  by: string;
  at?: string;
}

/** They follow from other changes. */
const FOLLOWING = new Set(['db_id', 'updated_at', 'moved', 'last_entry', 'last_media']);

/** The fields that differ, with those that the agency has configured by their own names. */
export function changedFields(before: RecordState, after: RecordState): string[] {
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].flatMap((field) => {
    const [old, now] = [before[field], after[field]];
    if (FOLLOWING.has(field) || JSON.stringify(old) === JSON.stringify(now)) return [];
    return field === 'values' ? changedFields((old ?? {}) as RecordState, (now ?? {}) as RecordState) : field;
  });
}

/** The page of revisions begins with the last month. */
const DAYS_IN_SIGHT = 7;

/**
 * Keeps the state that a change has left a record in, so that it can be restored, and writes the change
 * into the user's log. Areas call it wherever a user creates, changes or deletes one of their records.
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
  const keep = (revision: Pick<StoredRevision, 'action' | 'state' | 'parts' | 'changed' | 'by' | 'at'>): void =>
    void revisionRecords(services).insert(database, { kind, record: String(id), record_code: code, ...revision });
  const known = before && after && latest(services, database, kind, id);
  const inSight = addDays(at.slice(0, 10), -DAYS_IN_SIGHT);
  // Who undoes a change looks right beside it for what was before, however long that had stood.
  if (before && after && (!known || known.at < inSight))
    keep({
      action: 'updated',
      state: before as RecordState,
      changed: [],
      by: known?.by ?? String((before as RecordState)['created_by'] ?? ''),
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
