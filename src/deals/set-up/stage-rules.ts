import { toQueryText } from '#core/requests/query-text';
import { editedOver } from '#core/utils/edited-over';
import { fillPipeline, type Pipeline, type PipelineGroup } from '../pipelines/pipeline';

/** A stage in the group's form. `key` is the form's own key, because new stages have no `db_id`. */
export type DraftStage = Pipeline & { key: string };
export type DraftGroup = Omit<PipelineGroup, 'pipelines'> & { pipelines: DraftStage[] };

/** What to do with the deals of a stage or group that is deleted. */
export interface DeletionChoice {
  option: 'move' | 'delete';
  stageToMove?: number;
}

export const isLive = (stage: Pick<Pipeline, 'action'>): boolean => stage.action !== 'DELETE';

export const draftStage = (stage: Partial<Pipeline>): DraftStage => ({
  ...fillPipeline(stage),
  key: crypto.randomUUID(),
});

/**
 * Applies the form's edits to the group as it is `now`. `before` is the group with which the form began. The stages
 * keep the form's order.
 */
export function groupOver(edited: DraftGroup, before: PipelineGroup, now: PipelineGroup): DraftGroup {
  const pipelines = edited.pipelines.flatMap((stage) => {
    const [old, latest] = [before, now].map((group) => group.pipelines.find(({ db_id }) => db_id === stage.db_id));
    if (!stage.db_id || !old) return stage;
    // Another user has deleted the stage.
    return latest ? { ...editedOver(stage, old, latest), position: stage.position } : [];
  });
  return { ...editedOver(edited, before, now), code: edited.code, pipelines };
}

/** Numbers the stages in their order. Stages marked for deletion come last. */
export function reorderPipelines(stages: readonly DraftStage[]): DraftStage[] {
  return [...stages.filter(isLive), ...stages.filter((stage) => !isLive(stage))].map((stage, i) => ({
    ...stage,
    position: i + 1,
  }));
}

/** Moves a stage to a position, from 1. */
export function placeAt(stages: readonly DraftStage[], key: string, position: number): DraftStage[] {
  const placed = stages.filter((stage) => stage.key === key);
  const others = stages.filter((stage) => stage.key !== key);
  return reorderPipelines(others.toSpliced(Math.max(position, 1) - 1, 0, ...placed));
}

/**
 * Marks a stage for deletion. Deals of other deleted stages that were to move into it move to its own target instead.
 * Returns undefined if there is no such target: the user hasn't agreed to delete the deals of the other stages.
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

/** Sends only one of the two options: given both, the server deletes the deals. */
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

/** Stored stages to which deals can be moved, by group. */
export function targetGroups(groups: readonly PipelineGroup[], type: string, except?: number | null): PipelineGroup[] {
  return groups
    .filter((group) => group.pipeline_type === type)
    .map((group) => ({
      ...group,
      pipelines: group.pipelines.filter((stage) => stage.db_id && stage.db_id !== except && isLive(stage)),
    }));
}

/** The difference must be between 1 and 30 percent. */
export const limitedPercentage = (typed: unknown): number => Math.min(30, Math.max(1, Number(typed) || 1));
