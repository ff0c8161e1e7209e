/*
 * Lets users read and edit the rules that hand deals to users in turn. Each save passes through
 * `checked`, which merges the body with defaults and the stored rule and gives the content to
 * store; each read passes through `toRotation`, which swaps stored keys for names. The reads first
 * call `addInvitedUsers`, and the list also `redistribute`, so they must stay ahead of the query.
 * Creating, updating and deleting each leave an entry in the user log.
 */
import type { UserProfile } from '#core/user/user-profile';
import { pick } from '#core/utils/pick';
import { type DealRotation, fillDealRotation } from '#deals/deal-rotation';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { refuseField } from '#local/rest/shapes';
import type { Services } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import { pipelineGroups, pipelineStages } from '../pipelines/pipeline-records.ts';
import { addInvitedUsers } from './joining.ts';
import { redistribute } from './rotate.ts';
import { dealRotations, rotationFields, type StoredRotation } from './rotation-records.ts';
import { nextRun } from './rotation-times.ts';

type Sent = Partial<DealRotation>;
type Content = Omit<StoredRotation, 'db_id' | 'code'>;

export function registerRotations(services: Services): void {
  const { api } = services;
  const records = dealRotations(services);

  // No rights needed: every user who adds a contact can assign it to a rotation.
  api.get('/deals-rotations', {}, (call) => {
    const { database, query } = call;
    call.answerLevel(call.level('deal_rotation'));
    // Both calls come before the query, so the answer already contains what they store.
    addInvitedUsers(services, database);
    redistribute(services, database);
    // A filter applies only if its parameter has a text. Any text for `active` other than "true"
    // selects the inactive rules.
    const where = {
      ...(query['type'] && { type: query['type'] }),
      ...(query['active'] && { active: query['active'] === 'true' }),
    };
    return {
      rotations: records
        .all(database, where, ['type', 'priority'])
        .map((rotation) => toRotation(services, database, rotation)),
    };
  });
  api.get('/deal-rotation/:id', { area: 'deal_rotation' }, ({ database, params }) => {
    addInvitedUsers(services, database);
    return toRotation(services, database, records.get(database, params['id']!) ?? refuse(404, 'Not found'));
  });
  /** Rotations have no name, so the log shows the name of their pipeline group. */
  const log = ({ database, user }: Call, action: string, { group }: StoredRotation): void => {
    const details = { content: 'deal_rotation', title: pipelineGroups(services).get(database, group)?.name ?? '' };
    logUser(services, database, user.uid, { log_type: 'deal_rotation', action, details });
  };
  api.post<{ rotation?: Sent }>('/deals-rotations', { area: 'deal_rotation' }, (call) => {
    const rotation = records.insert(call.database, checked(services, call.database, call.body.rotation));
    log(call, 'create', rotation);
    return { db_id: rotation.db_id };
  });
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredRotation =>
    records.get(database, params['id']!) ?? refuse(404, 'Not found');
  api.post<{ rotation?: Sent }>('/deal-rotation/:id', { area: 'deal_rotation' }, (call) => {
    const { database, body } = call;
    const before = found(call);
    // The arguments run from the inside out: check, store, log. A refusal in `checked` therefore
    // leaves neither a change nor a log entry.
    log(call, 'update', records.update(database, before.db_id, checked(services, database, body.rotation, before))!);
    return { db_id: before.db_id };
  });
  api.delete('/deal-rotation/:id', { area: 'deal_rotation' }, (call) => {
    const rotation = found(call);
    records.remove(call.database, rotation.db_id);
    // Uses the record read before the removal, because the log still needs its group.
    log(call, 'delete', rotation);
    return {};
  });
}

/**
 * Takes `last` and `code` out of the answer. A group or stage that isn't found becomes null.
 */
function toRotation(
  { documents, db }: Services,
  database: string,
  { group, stage, users, last: _last, code: _code, ...rotation }: StoredRotation,
): DealRotation {
  const [own, place] = [
    pipelineGroups({ db }).get(database, group),
    stage ? pipelineStages({ db }).get(database, stage) : undefined,
  ];
  return {
    ...rotation,
    pipeline_group: own ? { db_id: own.db_id, name: own.name } : null,
    pipeline: place ? { db_id: place.db_id, name: place.name } : null,
    // Without `created_at`: the users' picker takes entries with a date for new ones.
    users: users.map(({ db_id }) => ({
      db_id,
      fullname: documents.get<UserProfile>('usersProfile', db_id)?.fullname ?? 'user_not_found',
    })),
  };
}

function checked({ db }: Services, database: string, sent: Sent | undefined, before?: StoredRotation): Content {
  if (!sent) refuse(400, 'Invalid request');
  const group =
    pipelineGroups({ db }).get(database, sent.pipeline_group?.db_id ?? before?.group ?? '') ??
    refuse(400, 'Pipeline group not found');
  // A missing `pipeline` keeps the stored stage, while null clears it.
  const chosen = sent.pipeline === undefined ? before?.stage : sent.pipeline?.db_id;
  const stage = pipelineStages({ db }).get(database, chosen ?? '');
  // Later parts win, so a body with only `priority` changes nothing else. `pick` then keeps the
  // body from setting fields such as `last`.
  const given = { ...fillDealRotation(), ...before, ...sent };
  const rotation = pick(given, rotationFields);
  if (!rotation.description.trim()) refuse(400, 'Invalid request');
  // Takes "18:30" or "18:30:00", but not "9:30" or "24:00". An empty time passes, and `nextRun`
  // then uses 18:00.
  if (rotation.end_time && !/^([01]\d|2[0-3])(:[0-5]\d){1,2}$/.test(rotation.end_time))
    refuseField('rotation.end_time');
  // `toRotation` sends users without their dates, so forms can't return them. They are found here
  // again by key.
  const known = new Map(before?.users.map((user) => [user.db_id, user.created_at]));
  const users = sent.users
    ?.filter((user) => user.action !== 'DELETE')
    .map(({ db_id, created_at }) => ({
      db_id,
      created_at: created_at ?? known.get(db_id) ?? new Date().toISOString(),
    }));
  // A stage of another group is dropped. Keeping `last` lets the turns go on after an edit. The
  // next run is computed anew: saved at 19:00 with end time 18:00, it falls on tomorrow.
  return {
    ...rotation,
    group: group.db_id,
    stage: stage?.group === group.db_id ? stage.db_id : null,
    users: users ?? before?.users ?? [],
    last: before?.last ?? '',
    next_schedule: rotation.type === 'redistribution' ? nextRun(rotation.end_time) : null,
  };
}
