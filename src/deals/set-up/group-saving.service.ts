import { inject, Injectable, type WritableSignal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { keepAgency } from '#core/requests/keep-agency';
import { RequestError } from '#core/requests/request-error';
import { fillPipelineGroup, type Pipeline, type PipelineGroup, pipelineGroupSelected } from '../pipelines/pipeline';
import { PipelineGroupService } from '../pipelines/pipeline-group.service';
import { PipelineService } from '../pipelines/pipeline.service';
import {
  choiceOf,
  type DeletionChoice,
  deletionQuery,
  type DraftGroup,
  type DraftStage,
  groupOver,
  isLive,
} from './stage-rules';

const asStage = ({ key: _, ...stage }: DraftStage): Pipeline => stage;

/** Stores a group with its stages. What the server has taken is noted in the draft at once, so another try doesn't repeat it. */
@Injectable({ providedIn: 'root' })
export class GroupSaving {
  readonly #groups = inject(PipelineGroupService);
  readonly #stages = inject(PipelineService);

  /** A group is written whole, and a colleague may have saved it while its form was open. */
  async catchUp(draft: WritableSignal<DraftGroup>, before: PipelineGroup): Promise<void> {
    if (!before.db_id) return;
    const now = await firstValueFrom(this.#groups.getPipelineGroup(before.db_id, true));
    draft.update((edited) => groupOver(edited, before, fillPipelineGroup(now)));
  }

  async saveGroup(draft: WritableSignal<DraftGroup>, oldCode: number): Promise<void> {
    const { code, pipelines } = draft();
    const group: PipelineGroup = {
      ...draft(),
      pipelines: pipelines.map(asStage),
      ...(code !== oldCode && { new_code: code }),
    };
    const db_id = await firstValueFrom(
      group.db_id ? this.#groups.updatePipelineGroup(group) : this.#groups.insertPipelineGroup(group),
    );
    draft.update((saved) => ({ ...saved, db_id }));
    writeChoice(pipelineGroupSelected, { ...group, db_id });
  }

  /** Fails when one of them has, once all have answered. */
  async savePipelines(draft: WritableSignal<DraftGroup>): Promise<void> {
    const { db_id, pipelines } = draft();
    const here = keepAgency();
    const sent = (stage: DraftStage): Pipeline => ({ ...asStage(stage), pipeline_group: { db_id: db_id! } });
    const note = (change: (stages: DraftStage[]) => DraftStage[]): void =>
      draft.update((group) => ({ ...group, pipelines: change(group.pipelines) }));
    const change = async (stage: DraftStage): Promise<void> => {
      if (isLive(stage)) return void (await firstValueFrom(this.#stages.updatePipeline(sent(stage))));
      await firstValueFrom(this.#stages.deletePipeline(stage.db_id!, deletionQuery(choiceOf(stage)))).catch(unlessGone);
      note((stages) => stages.filter(({ key }) => key !== stage.key));
    };
    // One by one: they share an address, and with it the key that keeps a lost reply from making a stage twice.
    const insertAll = async (): Promise<void> => {
      for (const stage of pipelines.filter((one) => !one.db_id)) {
        const made = await here(() => firstValueFrom(this.#stages.insertPipeline(sent(stage))));
        note((stages) => stages.map((one) => (one.key === stage.key ? { ...one, db_id: made } : one)));
      }
    };
    const results = await Promise.allSettled([...pipelines.filter((stage) => stage.db_id).map(change), insertAll()]);
    const failed = results.find((result) => result.status === 'rejected');
    if (failed) throw RequestError.from(failed.reason);
  }

  async deleteGroup(group: PipelineGroup, choice: DeletionChoice): Promise<void> {
    await firstValueFrom(this.#groups.deletePipelineGroup(group.db_id!, deletionQuery(choice))).catch(unlessGone);
    writeChoice(pipelineGroupSelected, { ...group, action: 'DELETE' });
  }
}

/** An earlier try may have deleted it without our hearing of it. */
function unlessGone(error: unknown): void {
  if (RequestError.from(error).status !== 404) throw error;
}
