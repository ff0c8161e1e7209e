/*
 * Creates, changes and deletes the stages of a pipeline group and keeps their positions in order.
 * Content and position take separate paths: `checkedStage` settles the fields, while `placeStage`
 * or a shift works out positions that `reorder` then saves. Each change runs in a transaction
 * together with the renumbering it causes, and a deletion also takes care of the stage's deals and
 * rotations.
 */
import type { Pipeline } from '#deals/pipelines/pipeline';
import { pipelineRefusals } from '#deals/server-refusals';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { placeStage } from '../board/stage-places.ts';
import { dealRotations, rotationsIn } from '../rotations/rotation-records.ts';
import { clearDeals } from './clear-deals.ts';
import { pipelineGroups, pipelineStages, stagesOf, type StoredStage } from './pipeline-records.ts';

type StageCall = Call<{ pipeline?: Partial<Pipeline> }>;

export function findStage(services: Services, { database, params }: Pick<Call, 'database' | 'params'>): StoredStage {
  return pipelineStages(services).get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
}

export function createStage(services: Services, { database, body }: StageCall): { db_id: number } {
  const groups = pipelineGroups(services);
  const sent = body.pipeline ?? refuse(400, 'Invalid request');
  // A stage sent without a group goes into the first group; if there is none at all, the next line
  // refuses.
  const group = sent.pipeline_group?.db_id ?? groups.all(database)[0]?.db_id;
  if (!group || !groups.get(database, group)) refuse(400, 'Pipeline group not found');
  return services.db.transaction(() => {
    const others = stagesOf(services, database, group);
    // An absent, zero or unreadable position puts the stage at the end: after positions 1, 2 and 3
    // it gets 4, and in an empty group 1.
    const position = Number(sent.position) || (others.at(-1)?.position ?? 0) + 1;
    const { db_id } = pipelineStages(services).insert(database, { ...checkedStage(sent), group, position });
    // `others` was read before the insert and so lacks the new stage, unlike the list that
    // `updateStage` passes.
    reorder(services, database, placeStage(others, db_id, position, true));
    return { db_id };
  });
}

export function updateStage(services: Services, call: StageCall): { db_id: number } {
  const { database, body } = call;
  const before = findStage(services, call);
  const { db_id } = before;
  const sent = body.pipeline ?? refuse(400, 'Invalid request');
  services.db.transaction(() => {
    pipelineStages(services).update(database, db_id, checkedStage(sent, before));
    const position = Number(sent.position);
    // Without a position the order stays as it is. The stage also stays in its group, because
    // `checkedStage` doesn't take over a group that was sent.
    if (position) reorder(services, database, placeStage(stagesOf(services, database, before.group), db_id, position));
  });
  return { db_id };
}

export function deleteStage(services: Services, call: Call): object {
  const { database } = call;
  const stage = findStage(services, call);
  services.db.transaction(() => {
    // Must run first, as it may refuse the deletion and needs the old stage to find the deals.
    clearDeals(services, call, { stage: stage.db_id });
    moveRotations(services, call, stage);
    pipelineStages(services).remove(database, stage.db_id);
    // Closes the gap: if the stage at 2 is deleted from positions 1 to 4, those at 3 and 4 move to
    // 2 and 3.
    const behind = stagesOf(services, database, stage.group).filter((other) => other.position > stage.position);
    reorder(
      services,
      database,
      behind.map(({ db_id, position }) => ({ db_id, position: position - 1 })),
    );
  });
  return {};
}

/**
 * The rotations of a deleted stage continue in the stage that takes its deals. If there is none in the group, new deals
 * start in the first stage. A redistribution stops, because without a stage it would pass on the deals of all stages.
 */
function moveRotations(services: Services, { database, query }: Call, { db_id, group }: StoredStage): void {
  const target = pipelineStages(services).get(database, query['pipeline_to_id'] ?? '');
  // Checked again here because `clearDeals` returns before looking at the target when the stage
  // has no deals. The target can therefore be absent, in another group or the deleted stage
  // itself.
  const next = target?.group === group && target.db_id !== db_id ? target.db_id : null;
  for (const rotation of rotationsIn(services, database, group).filter(({ stage }) => stage === db_id))
    dealRotations(services).update(database, rotation.db_id, {
      stage: next,
      ...(!next && rotation.type === 'redistribution' && { active: false }),
    });
}

function reorder(services: Services, database: string, places: readonly { db_id: number; position: number }[]): void {
  for (const { db_id, position } of places) pipelineStages(services).update(database, db_id, { position });
}

function checkedStage(
  sent: Partial<Pipeline>,
  before?: StoredStage,
): Omit<StoredStage, 'db_id' | 'code' | 'group' | 'position'> {
  // A sent `false` wins over a stored `true`, because `??` passes over only null and undefined.
  // `usual` counts just for new stages, which start with `radar_enabled` on.
  const flag = (
    name: 'digital_real_estate_allow_lease_create' | 'radar_enabled' | 'network_sync' | 'not_expires_reserves',
    usual = false,
  ): boolean => Boolean(sent[name] ?? before?.[name] ?? usual);
  // `stagnant_after` becomes a whole number of at least 0: 2.9 gives 2, while -3 or unreadable
  // text gives 0. Only a value missing from both the request and the stored stage gives 15.
  return {
    name: (sent.name ?? before?.name)?.trim() || refuse(400, `Kavori Error: ${pipelineRefusals.stageNameMissing}`),
    digital_real_estate_allow_lease_create: flag('digital_real_estate_allow_lease_create'),
    radar_enabled: flag('radar_enabled', true),
    network_sync: flag('network_sync'),
    not_expires_reserves: flag('not_expires_reserves'),
    stagnant_after: Math.max(0, Math.trunc(Number(sent.stagnant_after ?? before?.stagnant_after ?? 15)) || 0),
  };
}
