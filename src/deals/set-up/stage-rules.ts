import { toQueryText } from '#core/requests/query-text';
import { editedOver } from '#core/utils/edited-over';
import { fillPipeline, type Pipeline, type PipelineGroup } from '../pipelines/pipeline';

/** A stage in the group's form. Its key is the form's own, and lasts from before the server knows it. */
export type DraftStage = Pipeline & { key: string };
export type DraftGroup = Omit<PipelineGroup, 'pipelines'> & { pipelines: DraftStage[] };

/** What becomes of the deals of a stage or group that goes. */
export interface DeletionChoice {
  option: 'move' | 'delete';
  stageToMove?: number;
}

export const isLive = (stage: Pick<Pipeline, 'action'>): boolean => stage.action !== 'DELETE';

export const draftStage = (stage: Partial<Pipeline>): DraftStage => ({
  ...fillPipeline(stage),
  key: crypto.randomUUID(),
});

/** The group as it is `now`, with what was edited in the form that began with `before`. Its stages keep the form's order. */
export function groupOver(edited: DraftGroup, before: PipelineGroup, now: PipelineGroup): DraftGroup {
  const pipelines = edited.pipelines.flatMap((stage) => {
    const [old, latest] = [before, now].map((group) => group.pipelines.find(({ db_id }) => db_id === stage.db_id));
    if (!stage.db_id || !old) return stage;
    // A colleague has deleted it.
    return latest ? { ...editedOver(stage, old, latest), position: stage.position } : [];
  });
  return { ...editedOver(edited, before, now), code: edited.code, pipelines };
}

/** Numbers the stages in their order; those that are to go stand last. */
export function reorderPipelines(stages: readonly DraftStage[]): DraftStage[] {
  return [...stages.filter(isLive), ...stages.filter((stage) => !isLive(stage))].map((stage, i) => ({
    ...stage,
    position: i + 1,
  }));
}

/** Puts a stage at a place, from 1; the others keep their order. */
export function placeAt(stages: readonly DraftStage[], key: string, position: number): DraftStage[] {
  const placed = stages.filter((stage) => stage.key === key);
  const others = stages.filter((stage) => stage.key !== key);
  return reorderPipelines(others.toSpliced(Math.max(position, 1) - 1, 0, ...placed));
}

/**
 * Marks a stage to go. Deals that were to move into it go on to where its own go. Where its own are
 * to be deleted, there is no answer: nobody has said so of the others.
 */
export function markDeleted(
  stages: readonly DraftStage[],
  key: string,
  { option, stageToMove }: DeletionChoice,
): DraftStage[] | undefined {
  const gone = stages.find((stage) => stage.key === key)!;
  const sendsHere = (stage: DraftStage): boolean => stage.pipeline_to_id === gone.db_id;
  const target = option === 'move' ? stageToMove : undefined;
  if (!target && stages.some(sendsHere)) return undefined;
  const choice = target ? { pipeline_to_id: target } : option === 'delete' ? { exclude_all_deals: true } : {};
  return reorderPipelines(
    stages.map((stage): DraftStage => {
      if (stage === gone) return { ...unmarked(stage), action: 'DELETE', ...choice };
      return sendsHere(stage) ? { ...stage, ...choice } : stage;
    }),
  );
}

export function restored(stages: readonly DraftStage[], key: string): DraftStage[] {
  return reorderPipelines(stages.map((stage) => (stage.key === key ? unmarked(stage) : stage)));
}

function unmarked({ action: _action, pipeline_to_id: _to, exclude_all_deals: _all, ...stage }: DraftStage): DraftStage {
  return stage;
}

/** Never both: told to delete the deals and to move them, the server deletes them. */
export function deletionQuery({ option, stageToMove }: DeletionChoice): string {
  return toQueryText({
    pipeline_to_id: (option === 'move' && stageToMove) || '',
    exclude_all_deals: option === 'delete' || '',
  });
}

export function choiceOf({ exclude_all_deals, pipeline_to_id }: Pipeline): DeletionChoice {
  return exclude_all_deals
    ? { option: 'delete' }
    : { option: 'move', ...(pipeline_to_id && { stageToMove: pipeline_to_id }) };
}

/** The stored stages that can take over deals, under their groups. */
export function targetGroups(groups: readonly PipelineGroup[], type: string, except?: number | null): PipelineGroup[] {
  return groups
    .filter((group) => group.pipeline_type === type)
    .map((group) => ({
      ...group,
      pipelines: group.pipelines.filter((stage) => stage.db_id && stage.db_id !== except && isLive(stage)),
    }));
}

/** The radar looks between 1 and 30 percent away from a deal's value. */
export const limitedPercentage = (typed: unknown): number => Math.min(30, Math.max(1, Number(typed) || 1));
