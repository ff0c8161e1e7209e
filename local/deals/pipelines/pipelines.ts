import { type Pipeline, type PipelineGroup, usualRadarRange } from '#deals/pipelines/pipeline';
import { pipelineRefusals } from '#deals/server-refusals';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import type { Conditions } from '#local/store/conditions';
import { logUser } from '#local/timeline/user-logs';
import { lastNumber, takeNumber } from '../deal-codes.ts';
import { dealFilters } from '../board/deal-filters.ts';
import { dealRecords } from '../deal-records.ts';
import { forgetDeal } from '../deal-saving.ts';
import {
  pipelineGroups,
  pipelineStages,
  stagesOf,
  type StoredGroup,
  type StoredStage,
  toGroup,
  toStage,
} from './pipeline-records.ts';
import { rotationsIn } from '../rotations/rotation-records.ts';
import { placeStage } from '../board/stage-places.ts';

const TYPES: readonly StoredGroup['pipeline_type'][] = ['default', 'others', 'cards'];
/** Users who may delete deals may also edit pipelines. */
const KEEPERS = { area: 'deal', needs: 'read_write_delete' } as const;

export function registerPipelines(services: Services): void {
  const { api, db } = services;
  const groups = pipelineGroups(services);
  const stages = pipelineStages(services);
  fieldDefinitions(services).readPipelineGroups((database) =>
    groups.all(database).map(({ db_id, name }) => ({ db_id: String(db_id), name })),
  );

  const shown = (call: Call, group: StoredGroup): Partial<PipelineGroup> => ({
    ...toGroup(services, call, group),
    ...(call.query['with_pipelines'] === 'true' && {
      pipelines: stagesOf(services, call.database, group.db_id).map(toStage),
    }),
  });
  const foundGroup = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredGroup =>
    groups.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
  const foundStage = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredStage =>
    stages.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');

  api.get('/pipeline-groups', {}, (call) => groups.all(call.database).map((group) => shown(call, group)));
  api.get('/pipeline-groups/:id', {}, (call) => shown(call, foundGroup(call)));
  const log = ({ database, user }: Call, action: string, { name: title }: StoredGroup): void =>
    logUser(services, database, user.uid, { log_type: 'pipeline_group', action, details: { title } });
  api.post<{ pipeline_group?: Partial<PipelineGroup> }>('/pipeline-groups', KEEPERS, (call) => {
    const group = groups.insert(call.database, checkedGroup(services, call.database, call.body.pipeline_group));
    log(call, 'create', group);
    return { db_id: group.db_id };
  });
  api.post<{ pipeline_group?: Partial<PipelineGroup> }>('/pipeline-groups/:id', KEEPERS, (call) => {
    const before = foundGroup(call);
    const sent = call.body.pipeline_group;
    db.transaction(() => {
      log(
        call,
        'update',
        groups.update(call.database, before.db_id, checkedGroup(services, call.database, sent, before))!,
      );
      // Save the order of the existing stages now. The form saves the stages themselves in separate requests, and puts
      // those that it will delete last.
      for (const { db_id, position } of sent?.pipelines ?? [])
        if (db_id && stages.get(call.database, db_id)?.group === before.db_id)
          stages.update(call.database, db_id, { position });
    });
    return { db_id: before.db_id };
  });
  api.delete('/pipeline-groups/:id', KEEPERS, (call) => {
    const { database } = call;
    const group = foundGroup(call);
    if (rotationsIn(services, database, group.db_id).length) refuse(400, 'groupHasRotation');
    db.transaction(() => {
      emptyOut(services, call, { group: group.db_id });
      for (const stage of stagesOf(services, database, group.db_id)) stages.remove(database, stage.db_id);
      for (const filter of dealFilters(services).all(database, { group: group.db_id }))
        dealFilters(services).remove(database, filter.db_id);
      groups.remove(database, group.db_id);
      log(call, 'delete', group);
    });
    return {};
  });

  api.get('/pipelines', {}, ({ database }) => stages.all(database, {}, ['group', 'position']).map(toStage));
  api.get('/pipeline/:id', {}, (call) => toStage(foundStage(call)));
  api.post<{ pipeline?: Partial<Pipeline> }>('/pipelines', KEEPERS, ({ database, body }) => {
    const sent = body.pipeline ?? refuse(400, 'Invalid request');
    const group = sent.pipeline_group?.db_id ?? groups.all(database)[0]?.db_id;
    if (!group || !groups.get(database, group)) refuse(400, 'Pipeline group not found');
    return db.transaction(() => {
      const others = stagesOf(services, database, group);
      const position = Number(sent.position) || (others.at(-1)?.position ?? 0) + 1;
      const { db_id } = stages.insert(database, { ...checkedStage(sent), group, position });
      reorder(services, database, placeStage(others, db_id, position, true));
      return { db_id };
    });
  });
  api.post<{ pipeline?: Partial<Pipeline> }>('/pipeline/:id', KEEPERS, (call) => {
    const before = foundStage(call);
    const sent = call.body.pipeline ?? refuse(400, 'Invalid request');
    db.transaction(() => {
      stages.update(call.database, before.db_id, checkedStage(sent, before));
      const position = Number(sent.position);
      if (position)
        reorder(
          services,
          call.database,
          placeStage(stagesOf(services, call.database, before.group), before.db_id, position),
        );
    });
    return { db_id: before.db_id };
  });
  api.delete('/pipeline/:id', KEEPERS, (call) => {
    const { database } = call;
    const stage = foundStage(call);
    db.transaction(() => {
      emptyOut(services, call, { stage: stage.db_id });
      stages.remove(database, stage.db_id);
      const behind = stagesOf(services, database, stage.group).filter((other) => other.position > stage.position);
      reorder(
        services,
        database,
        behind.map(({ db_id, position }) => ({ db_id, position: position - 1 })),
      );
    });
    return {};
  });
}

function reorder(services: Services, database: string, places: readonly { db_id: number; position: number }[]): void {
  for (const { db_id, position } of places) pipelineStages(services).update(database, db_id, { position });
}

/** Before a stage or group is deleted, its deals are moved or deleted, as the request says. */
function emptyOut(services: Services, { database, user, query }: Call, where: Conditions): void {
  const { pipeline_to_id, exclude_all_deals } = query;
  const records = dealRecords(services);
  const deals = records.all(database, where, ['number']);
  if (!deals.length) return;
  if (exclude_all_deals === 'true') {
    for (const deal of deals) forgetDeal(services, database, deal, user.uid);
    return;
  }
  const target = pipelineStages(services).get(database, pipeline_to_id ?? '') ?? refuse(400, 'Pipeline has deals');
  if (target.db_id === where['stage'] || target.group === where['group']) refuse(400, 'Pipeline has deals');
  for (const deal of deals) {
    const elsewhere = deal.group !== target.group;
    records.update(database, deal.db_id, {
      stage: target.db_id,
      favorite: 0,
      ...(elsewhere && { group: target.group, number: takeNumber(services, database, target.group) }),
    });
  }
}

type GroupContent = Omit<StoredGroup, 'db_id' | 'code'>;

function checkedGroup(
  services: Services,
  database: string,
  sent: Partial<PipelineGroup> | undefined,
  before?: StoredGroup,
): GroupContent {
  if (!sent) refuse(400, 'Invalid request');
  const name = (sent.name ?? before?.name)?.trim() || refuse(400, 'groupNameInvalid');
  const description_key = (sent.description_key ?? before?.description_key ?? '').trim().toUpperCase();
  const taken = pipelineGroups(services)
    .all(database, { key: description_key.toLowerCase() })
    .some((group) => group.db_id !== before?.db_id);
  // The key begins the codes of the group's deals, such as "VND-12".
  if (!/^[\p{L}\d]{1,8}$/u.test(description_key) || taken) refuse(400, 'groupKeyInvalid');
  const next = Number(sent.new_code ?? (before ? before.next : sent.code)) || 1;
  const last = before ? lastNumber(services, database, before.db_id) : 0;
  if (next <= last) refuse(400, `${pipelineRefusals.numberTaken}:${last}`);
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

function checkedStage(
  sent: Partial<Pipeline>,
  before?: StoredStage,
): Omit<StoredStage, 'db_id' | 'code' | 'group' | 'position'> {
  const flag = (
    name: 'digital_real_estate_allow_lease_create' | 'radar_enabled' | 'network_sync' | 'not_expires_reserves',
    usual = false,
  ): boolean => Boolean(sent[name] ?? before?.[name] ?? usual);
  return {
    name: (sent.name ?? before?.name)?.trim() || refuse(400, `Kavori Error: ${pipelineRefusals.stageNameMissing}`),
    digital_real_estate_allow_lease_create: flag('digital_real_estate_allow_lease_create'),
    radar_enabled: flag('radar_enabled', true),
    network_sync: flag('network_sync'),
    not_expires_reserves: flag('not_expires_reserves'),
    stagnant_after: Math.max(0, Math.trunc(Number(sent.stagnant_after ?? before?.stagnant_after ?? 15)) || 0),
  };
}
