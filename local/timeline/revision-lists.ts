/*
 * Serves the administrators' routes that list, show and restore revisions. The type in the path
 * must be a registered one, and the functions registered for it supply the columns, the full view
 * and the restore. Listing filters and pages the stored revisions, then formats dates in the
 * reader's time zone. Restoring first applies later renamings to the state and runs in one
 * transaction with all that the area writes.
 */
import { addDays, dayOf } from '#core/dates/day';
import { formatDate } from '#core/dates/date-format';
import { instantOf } from '#core/dates/instant';
import type { UserProfile } from '#core/user/user-profile';
import { zoneOf } from '#local/calendar/clocks';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { agencyMoney } from '#local/settings/agency-money';
import { renamedSince } from '#local/settings/renames';
import { registerTypes, type Revision, type RevisionRestoreResult, type Revisions } from '#timeline/revision';
import {
  revisedRecords,
  type RevisedRecords,
  revisionRecords,
  type RecordState,
  type StoredRevision,
} from './revisions.ts';

const PAGE = 50;

/** Lists, shows and restores earlier states of records. */
export function registerRevisions(services: Services): void {
  const { api, db } = services;
  const records = revisionRecords(services);
  const kindOf = ({ params }: Call): (typeof registerTypes)[number] =>
    registerTypes.find((type) => type === params['type']) ?? refuse(404, 'Not found');
  const known = (kind: string): RevisedRecords<RecordState> =>
    revisedRecords(services, kind) ?? refuse(404, 'Not found');
  // A key that belongs to a revision of another type is answered like an unknown one.
  const found = (call: Call): StoredRevision => {
    const revision = records.get(call.database, call.params['key'] ?? '');
    return revision?.kind === kindOf(call) ? revision : refuse(404, 'Not found');
  };

  // Where an area can search by code, the filter uses the records' keys, so it also lists
  // revisions made under another code. If nothing is found, the code itself is compared, in lower
  // case like the stored column.
  const withCode = (database: string, kind: string, code: string): Conditions => {
    const record = revisedRecords(services, kind)?.findByCode?.(database, code) ?? [];
    return record.length ? { record } : { record_code: code.toLowerCase() };
  };

  api.get('/revision/:type', { admin: true }, (call): Revisions => {
    const { start_at, end_at, order_date, action, user_id, code, cursor } = call.query;
    const zone = zoneOf(services, call.user.uid);
    const kind = kindOf(call);
    // The upper bound is the start of the day after `end_at`, so that the last day is covered in
    // full.
    const where = {
      kind,
      at: { from: startOf(start_at, zone), to: startOf(end_at, zone, 1) },
      ...(action && { action }),
      ...(user_id && { by: user_id }),
      ...(code && withCode(call.database, kind, code.trim())),
    };
    const page = records.page(call.database, {
      where,
      order: ['at'],
      descending: order_date !== 'ASC',
      limit: PAGE,
      ...(cursor && { cursor }),
    });
    // Remembers names for this request, so each user's profile is read once however many rows they
    // have.
    const names = new Map<string, string>();
    const nameOf = (uid: string): string => {
      if (!names.has(uid)) names.set(uid, services.documents.get<UserProfile>('usersProfile', uid)?.fullname ?? '');
      return names.get(uid)!;
    };
    const written = (at: string | number, pattern = 'dd/MM/yyyy HH:mm'): string =>
      formatDate(at, pattern, { timeZone: zone });
    const money = agencyMoney(services, call.database);
    // A copy stored at 09:59:59.999 for a change at 10:00 would read 09:59 without the added
    // millisecond. An empty `since` still gets it but shows no date of origin. Numeric columns are
    // written as money, so other numbers must arrive as texts.
    const row = (revision: StoredRevision): Revision => {
      const columns = revisedRecords(services, kind)?.columns(revision.state, revision.changed, zone) ?? {};
      return {
        ...toRevision(revision),
        ...(revision.since && { since: written(revision.since, 'dd/MM/yyyy') }),
        details: {
          // Earlier states are stored a millisecond before their change.
          date: written(Date.parse(revision.at) + (revision.since === undefined ? 0 : 1)),
          user: nameOf(revision.by),
          ...Object.fromEntries(
            Object.entries(columns).map(([name, value]) => [name, typeof value === 'number' ? money(value) : value]),
          ),
        },
      };
    };
    return { revisions: page.rows.map(row), cursor: page.cursor };
  });
  api.get('/revision/:type/:key', { admin: true }, (call): Revision => {
    const revision = found(call);
    const { type } = revision.state;
    const details = known(revision.kind).show(call, revision.state) as RecordState;
    return { ...toRevision(revision), details, ...(typeof type === 'string' && { type }) };
  });
  api.post('/revision/:type/:key', { admin: true }, (call): RevisionRestoreResult =>
    db.transaction(() => {
      const revision = found(call);
      const kind = known(revision.kind);
      // Each renaming works on the result of the one before: a tag renamed from A to B and then
      // from B to C ends as C. Kinds without `renamed` keep the state as stored.
      const state = renamedSince(services, call.database, revision.at).reduce(
        (then, renaming) => ({ ...then, ...kind.renamed?.(then, renaming) }),
        revision.state,
      );
      // The parts are passed on as stored; the renamings above touch only the state.
      return kind.restore(call, state, revision.parts);
    }),
  );
}

const toRevision = ({ db_id, action, changed }: StoredRevision): Omit<Revision, 'details'> => ({
  revision_key: String(db_id),
  action,
  changed,
});

/** The instant at which a day such as "2024-5-7" begins in the time zone. `later` adds days. */
function startOf(text: string | undefined, zone: string, later = 0): string | undefined {
  // Read in the order year, month, day. "2024-5-7" with `later` 1 gives the instant at which 8 May
  // begins in the zone. Without a text the parts are NaN, and if they form no day, that bound
  // stays undefined.
  const [year = NaN, month = NaN, date = NaN] = (text ?? '').split('-').map(Number);
  const day = dayOf(year, month, date);
  return day ? instantOf(addDays(day, later), '00:00', zone).toISOString() : undefined;
}
