import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { Told } from '#local/store/told';
import type { RegisterType, RevisionAction, RevisionRestoreResult } from '#timeline/revision';
import { logUser, type StoredLog } from './user-logs.ts';

/** Refuses a state that needs a contact who is deleted, in the words that clients know. */
export const CONTACT_FIRST = 'it is necessary to restore contact first.';

/** A record as it was stored. */
export type State = Record<string, unknown>;

export interface StoredRevision extends Stored {
  kind: RegisterType;
  /** The record's key. */
  record: string;
  record_code: string;
  action: RevisionAction;
  /** The record after the change; of a deleted one, its last state. */
  state: State;
  /** What other collections hold of the record, by the name that its area gives it. */
  parts?: State | undefined;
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
    ['kind', 'record'],
  ],
});

/** How the states of one kind of record are shown and restored. */
export interface RevisedRecords<T extends object, P extends object = State> {
  /** What people call the record, and its code where that isn't the stored one. */
  title: (state: T) => string;
  code?: (state: T) => string;
  /** The list's columns besides the date and the user. Each is a key of its heading; texts are shown translated, amounts are numbers. */
  columns: (state: T, changed: readonly string[]) => Record<string, unknown>;
  /** The whole record as its own screen takes it. */
  show: (call: Call, state: T) => object;
  /** What other collections hold of the record. It is kept with each state. */
  parts?: (database: string, id: number) => P;
  /** Puts the state back and tells what opens the record. */
  restore: (call: Call, state: T, parts: P | undefined) => RevisionRestoreResult;
  /** What the log of the user's doings says of it, where that isn't the kind with its title. */
  logged?: (state: T, database: string) => Pick<StoredLog, 'log_type'> & Partial<Pick<StoredLog, 'details' | 'links'>>;
}

const revised = new Told<Map<RegisterType, RevisedRecords<State>>>();

/** An area whose records keep their states says here how those are shown and restored. */
export function revises<T extends object, P extends object = State>(
  services: Pick<Services, 'db'>,
  kind: RegisterType,
  records: RevisedRecords<T, P>,
): void {
  revised.tell(
    services,
    (revised.ask(services) ?? new Map<RegisterType, RevisedRecords<State>>()).set(
      kind,
      records as unknown as RevisedRecords<State>,
    ),
  );
}

export function revisedRecords(services: Pick<Services, 'db'>, kind: string): RevisedRecords<State> | undefined {
  return revised.ask(services)?.get(kind as RegisterType);
}

interface LastState<T, P> {
  action: RevisionAction;
  state: T;
  parts?: P;
}

/** How a record stood last: also one that is deleted by now. */
export function lastState<T extends object, P extends object = State>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: RegisterType,
  id: number | string,
): LastState<T, P> | undefined {
  const known = revisionRecords(services).all(database, { kind, record: String(id) }, ['at']);
  return known.at(-1) as unknown as LastState<T, P> | undefined;
}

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
export function changedFields(before: State, after: State): string[] {
  return [...new Set([...Object.keys(before), ...Object.keys(after)])].flatMap((field) => {
    const [old, now] = [before[field], after[field]];
    if (FOLLOWING.has(field) || JSON.stringify(old) === JSON.stringify(now)) return [];
    return field === 'values' ? changedFields((old ?? {}) as State, (now ?? {}) as State) : field;
  });
}

function firstState(state: State, now: string): Pick<StoredRevision, 'action' | 'state' | 'changed' | 'by' | 'at'> {
  const { created_at, updated_at = created_at, created_by } = state;
  return {
    action: updated_at === created_at ? 'created' : 'updated',
    state,
    changed: [],
    by: String(created_by ?? ''),
    at: String(updated_at ?? now),
  };
}

/**
 * Keeps the state that a change has left a record in, so that it can be restored, and writes the change
 * into the user's log. Areas call it wherever a user creates, changes or deletes one of their records.
 */
export function keepRevision(
  services: Pick<Services, 'db'>,
  database: string,
  { kind, id, before, after, by, at = new Date().toISOString() }: Change,
): void {
  const state = (after ?? before) as State;
  const changed = before && after ? changedFields(before as State, after as State) : [];
  if (before && after && !changed.length) return;
  const action: RevisionAction = !before ? 'created' : !after ? 'deleted' : 'updated';
  const records = revisedRecords(services, kind);
  const code = records?.code?.(state) ?? String(state['code'] ?? '');
  const keep = (revision: Pick<StoredRevision, 'action' | 'state' | 'parts' | 'changed' | 'by' | 'at'>): void =>
    void revisionRecords(services).insert(database, { kind, record: String(id), record_code: code, ...revision });
  // What a record was before its first change would be lost.
  if (before && after && !revisionRecords(services).count(database, { kind, record: String(id) }))
    keep(firstState(before as State, at));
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
