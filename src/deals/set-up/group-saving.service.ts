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

/** Saves a group with its stages. Successful steps are noted in the draft, so another try doesn't repeat them. */
@Injectable({ providedIn: 'root' })
export class GroupSaving {
  readonly #groups = inject(PipelineGroupService);
  readonly #stages = inject(PipelineService);

  /** Reads the latest group first: the server saves groups as a whole, and another user may have changed this one. */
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

  /** Saves all stages, then fails if one of them couldn't be saved. */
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
    // Insert one after another: the idempotency key depends on the address, which all inserts share.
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

/** Ignores a 404: an earlier try may have deleted the record without its reply arriving. */
function unlessGone(error: unknown): void {
  if (RequestError.from(error).status !== 404) throw error;
}
