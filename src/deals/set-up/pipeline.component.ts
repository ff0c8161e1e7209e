/*
 * Reads groups and stages together, joins them into one list and shows it for sorting and editing.
 * Moves appear on the screen at once and are sent through a queue, after which the list is read
 * again. Adding and editing share one dialog loop that saves, reports a failure and opens again
 * with the input. Deletion comes out of the same dialog but changes the local list instead of
 * reading it again. Requests for all these changes go through one helper that turns errors into a
 * notice and a boolean.
 */
import { CdkScrollable } from '@angular/cdk/scrolling';
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, forkJoin, map, type Observable } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { KeptReading } from '#core/requests/reading';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { maySetUpPipelines } from '../inputs/deal-rights';
import { ReadStateComponent } from '../inputs/read-state.component';
import type { Pipeline, PipelineGroup } from '../pipelines/pipeline';
import { PipelineGroupService } from '../pipelines/pipeline-group.service';
import { PipelineService } from '../pipelines/pipeline.service';
import { type EditedStage, PipelineEditComponent } from './pipeline-edit.component';

const MOST_STAGES = 7;
const READ_ERROR = 'error_getting_the_list_of_pipelines';

/** The stages of all groups. Each change is saved at once. */
@Component({
  selector: 'page-pipeline',
  imports: [
    CdkScrollable,
    FormSectionComponent,
    PageHeaderComponent,
    ReadStateComponent,
    SortableItemComponent,
    SortableListComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'pipeline_stages_title' | translate" />
    <read-state [failedText]="readError" emptyText="board_without_groups" [read]="read" />
    <div class="groups" cdkScrollable>
      @for (group of groups(); track group.db_id) {
        <form-section
          [heading]="group.name"
          [action]="maySetUp() ? 'deal_new_pipeline' : ''"
          (act)="newPipeline(group)"
        >
          <sortable-list [disabled]="!maySetUp()" [items]="group.pipelines" (moved)="reorderItems(group, $event)">
            @for (stage of group.pipelines; track stage.db_id) {
              <sortable-item [fixed]="!maySetUp()" [name]="stage.name">
                <button type="button" [disabled]="!maySetUp()" (click)="editPipeline(stage)">
                  {{ $index + 1 }} - {{ stage.name }}
                </button>
              </sortable-item>
            }
          </sortable-list>
        </form-section>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .groups {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(320px, 100%), 1fr));
      align-items: start;
      gap: 16px;
      padding: 16px;
      overflow: auto;
    }
    button {
      flex: 1;
      align-self: stretch;
      text-align: start;
    }
    button:enabled:hover {
      color: var(--link);
    }
  `,
})
export class PipelineComponent {
  protected readonly readError = READ_ERROR;
  readonly #stages = inject(PipelineService);
  readonly #groups = inject(PipelineGroupService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /** Saves moves one after another, because users make them faster than the server replies. */
  #moves = Promise.resolve();
  /**
   * Moves that were made but not answered yet.
   */
  #waiting = 0;

  readonly #rules = inject(PermissionStoreService).rules;
  protected readonly maySetUp = computed(() => maySetUpPipelines(this.#rules()));
  /**
   * Both requests must succeed, since forkJoin fails if either does. Each stage is then put under
   * the group whose db_id it names, in the order in which the server listed the stages.
   */
  protected readonly read = new KeptReading(
    () =>
      forkJoin([this.#groups.getPipelineGroups(), this.#stages.getPipelineList()]).pipe(
        map(([groups, stages]) =>
          groups.map((group) => ({
            ...group,
            pipelines: stages.filter((one) => one.pipeline_group?.db_id === group.db_id),
          })),
        ),
      ),
    READ_ERROR,
  );
  /**
   * Holds local changes, such as a move not yet saved, until the next reading replaces them.
   */
  protected readonly groups = linkedSignal(() => this.read.value() ?? []);

  /**
   * Both indexes start at 0 and to counts in the list without the moved stage. Moving A in A, B,
   * C, D from 0 to 2 gives B, C, A, D, and position 3 is sent.
   */
  protected reorderItems(group: PipelineGroup, { from, to }: { from: number; to: number }): void {
    const stage = group.pipelines[from]!;
    const pipelines = group.pipelines.toSpliced(from, 1).toSpliced(to, 0, stage);
    // The group is found by identity, so it must be the object the template got from the current
    // list.
    this.groups.update((groups) => groups.map((one) => (one === group ? { ...group, pipelines } : one)));
    this.#waiting++;
    // A refused request does not stop the queue, because #sent returns false instead of throwing.
    this.#moves = this.#moves.then(async () => {
      await this.#sent(this.#stages.updatePipeline({ ...stage, position: to + 1 }), 'pipeline_save_error');
      // Show the server's order, which differs if a move was refused.
      if (!--this.#waiting) void this.read.again();
    });
  }

  protected async newPipeline({ db_id, pipelines }: PipelineGroup): Promise<void> {
    // A group with seven stages is refused before the dialog opens. With six, the new stage gets
    // position 7.
    if (pipelines.length >= MOST_STAGES) return this.#notices.error('pipeline_limit_exceeded');
    await this.#edit({ db_id: null, name: '', position: pipelines.length + 1 }, (stage) =>
      this.#stages.insertPipeline({ ...stage, pipeline_group: { db_id: db_id! } }),
    );
  }

  protected editPipeline({ db_id, name, position }: Pipeline): Promise<void> {
    return this.#edit({ db_id, name, position }, (stage) => this.#stages.updatePipeline(stage));
  }

  /**
   * Repeats until the request succeeds or the user closes the dialog. The save function is handed
   * on, so a retry still inserts or updates as the first attempt did.
   */
  async #edit(stage: EditedStage, save: (stage: EditedStage) => Observable<unknown>): Promise<void> {
    const result = await this.#navigation.openModal(PipelineEditComponent, stage, { style: 'modal-question' });
    if (!result) return;
    if ('delete' in result) {
      // After a failed deletion the list stays as it is, and the dialog does not open again.
      if (!(await this.#sent(this.#stages.deletePipeline(stage.db_id!), 'error_deleting_the_pipeline'))) return;
      this.#notices.show('pipeline_deleted');
      return this.#drop(stage.db_id!);
    } else if (!(await this.#sent(save(result), 'pipeline_save_error'))) {
      // Open the dialog again with the user's input.
      return this.#edit(result, save);
    }
    void this.read.again();
  }

  /** Removes a deleted stage and renumbers the others, as the server does. */
  #drop(key: number): void {
    const without = (stages: readonly Pipeline[]): Pipeline[] =>
      stages.filter(({ db_id }) => db_id !== key).map((stage, i) => ({ ...stage, position: i + 1 }));
    this.groups.update((groups) => groups.map((group) => ({ ...group, pipelines: without(group.pipelines) })));
  }

  async #sent(request: Observable<unknown>, failure: string): Promise<boolean> {
    try {
      // Waits for the first value only. A request that completes without a value also rejects here
      // and counts as failed.
      await firstValueFrom(request);
      return true;
    } catch {
      this.#notices.error(failure, { duration: 5000 });
      return false;
    }
  }
}
