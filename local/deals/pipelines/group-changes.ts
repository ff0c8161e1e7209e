/*
 * Reads, creates, changes and deletes pipeline groups for the routes. Creating and updating both
 * send the request through `checkedGroup`, which fills gaps from the stored group or from defaults
 * and refuses bad values before the group is written. Deleting takes the group's deals, stages and
 * filters along in one transaction. Each change is logged under the user who made it.
 */
import { type PipelineGroup, usualRadarRange } from '#deals/pipelines/pipeline';
import { pipelineRefusals } from '#deals/server-refusals';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import { dealFilters } from '../board/deal-filters.ts';
import { lastNumber } from '../deal-codes.ts';
import { rotationsIn } from '../rotations/rotation-records.ts';
import { clearDeals } from './clear-deals.ts';
import { pipelineGroups, pipelineStages, stagesOf, type StoredGroup, toGroup, toStage } from './pipeline-records.ts';

type GroupCall = Call<{ pipeline_group?: Partial<PipelineGroup> }>;

const TYPES: readonly StoredGroup['pipeline_type'][] = ['default', 'others', 'cards'];

export function findGroup(services: Services, { database, params }: Pick<Call, 'database' | 'params'>): StoredGroup {
  return pipelineGroups(services).get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
}

export function showGroup(services: Services, call: Call, group: StoredGroup): Partial<PipelineGroup> {
  return {
    ...toGroup(services, call, group),
    ...(call.query['with_pipelines'] === 'true' && {
      pipelines: stagesOf(services, call.database, group.db_id).map(toStage),
    }),
  };
}

export function createGroup(services: Services, call: GroupCall): { db_id: number } {
  const { database, body } = call;
  const group = pipelineGroups(services).insert(database, checkedGroup(services, database, body.pipeline_group));
  log(services, call, 'create', group);
  return { db_id: group.db_id };
}

export function updateGroup(services: Services, call: GroupCall): { db_id: number } {
  const { database, body } = call;
  const before = findGroup(services, call);
  const sent = body.pipeline_group;
  const stages = pipelineStages(services);
  // The check runs inside the transaction as well, so the last deal number it compares with
  // belongs to the same step as the write.
  services.db.transaction(() => {
    const content = checkedGroup(services, database, sent, before);
    log(services, call, 'update', pipelineGroups(services).update(database, before.db_id, content)!);
    // Save the order of the existing stages now. The form saves the stages themselves in separate requests, and puts
    // those that it will delete last.
    for (const { db_id, position } of sent?.pipelines ?? [])
      if (db_id && stages.get(database, db_id)?.group === before.db_id) stages.update(database, db_id, { position });
  });
  return { db_id: before.db_id };
}

export function deleteGroup(services: Services, call: Call): object {
  const { database } = call;
  const group = findGroup(services, call);
  // Checked before anything is touched: a group with a rotation is refused while its deals and
  // stages are still complete.
  if (rotationsIn(services, database, group.db_id).length) refuse(400, 'groupHasRotation');
  services.db.transaction(() => {
    // Goes first because it can still refuse, and because the deals need their new stage before
    // the old ones are removed.
    clearDeals(services, call, { group: group.db_id });
    for (const stage of stagesOf(services, database, group.db_id))
      pipelineStages(services).remove(database, stage.db_id);
    for (const filter of dealFilters(services).all(database, { group: group.db_id }))
      dealFilters(services).remove(database, filter.db_id);
    pipelineGroups(services).remove(database, group.db_id);
    log(services, call, 'delete', group);
  });
  return {};
}

function log(
  services: Services,
  { database, user }: Pick<Call, 'database' | 'user'>,
  action: string,
  { name: title }: StoredGroup,
): void {
  logUser(services, database, user.uid, { log_type: 'pipeline_group', action, details: { title } });
}

type GroupContent = Omit<StoredGroup, 'db_id' | 'code'>;

function checkedGroup(
  services: Services,
  database: string,
  sent: Partial<PipelineGroup> | undefined,
  before?: StoredGroup,
): GroupContent {
  if (!sent) refuse(400, 'Invalid request');
  // An absent name keeps the stored one, but a sent name that is empty or only spaces is refused,
  // since `??` skips just null and undefined.
  const name = (sent.name ?? before?.name)?.trim() || refuse(400, 'groupNameInvalid');
  const description_key = (sent.description_key ?? before?.description_key ?? '').trim().toUpperCase();
  // The key column is stored in lower case, so "vnd" and "VND" count as the same key. On an update
  // the group itself is left out of the comparison; on a create, where `before` is undefined, a
  // single hit is enough.
  const taken = pipelineGroups(services)
    .all(database, { key: description_key.toLowerCase() })
    .some((group) => group.db_id !== before?.db_id);
  // The key begins the codes of the group's deals, such as "VND-12".
  if (!/^[\p{L}\d]{1,8}$/u.test(description_key) || taken) refuse(400, 'groupKeyInvalid');
  // An update takes `new_code` or keeps the stored number and ignores `code`, while a create falls
  // back to `code`. Zero or text that isn't a number becomes 1.
  const next = Number(sent.new_code ?? (before ? before.next : sent.code)) || 1;
  const last = before ? lastNumber(services, database, before.db_id) : 0;
  // Keeps new deals from repeating a number: if the last deal has number 12, then 12 is refused
  // and 13 accepted. For a new group `last` is 0, so negative numbers are refused too.
  if (next <= last) refuse(400, `${pipelineRefusals.numberTaken}:${last}`);
  // An unknown `pipeline_type` falls back to the stored one or to `default`. The very first group
  // becomes the default group, and an update never changes that flag. `range_value` is merged
  // field by field, so a partial range keeps the rest, whereas a sent team list replaces the old
  // one, even when empty.
  return {
    name,
    description_key,
    next,
    pipeline_type: TYPES.find((type) => type === sent.pipeline_type) ?? before?.pipeline_type ?? 'default',
    default: before?.default ?? !pipelineGroups(services).count(database),
    range_value: { ...(before?.range_value ?? usualRadarRange), ...sent.range_value },
    teams: sent.teams?.map((team) => Number(team.db_id)) ?? before?.teams ?? [],
  };
}
