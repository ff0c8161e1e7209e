/*
 * Turns the deletion of one stage or of a whole group into a choice that the caller carries out.
 * The possible destinations are computed from the given groups, the first one is preselected, and
 * a popover can replace it. The delete button closes the screen with the choice and cancel closes
 * it with false, so nothing is deleted here. The texts and the destinations depend on whether the
 * caller gave a stage or a group.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { RadioGroupComponent, type RadioOption } from '#widgets/fields/radio-group.component';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import type { Pipeline, PipelineGroup } from '../pipelines/pipeline';
import { type DeletionChoice, targetGroups } from './stage-rules';

/** Asks what to do with the deals of a stage or group that will be deleted. */
@Component({
  selector: 'pipeline-group-delete',
  imports: [PickerFieldComponent, RadioGroupComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <h2>{{ 'pipeline_delete_title' | translate: { name: (pipelineToDelete() ?? pipelineGroupToDelete())?.name } }}</h2>
    <p>{{ message() | translate }}</p>
    <radio-group [label]="things() | translate" [options]="options" [(value)]="option" />
    <picker-field
      [label]="targetGroup() ?? ''"
      [text]="pipelineToMove() ? (pipelineToMove()!.name | translateKnown) : ('pipeline' | translate)"
      [helperText]="pipelineToMove() ? '' : ('pipeline_no_target' | translate)"
      (asked)="selectPipeline($event)"
    />
    <footer>
      <button type="button" class="button" (click)="screen.close(false)">{{ 'cancel' | translate }}</button>
      <button
        type="button"
        class="button danger"
        [disabled]="option() === 'move' && !pipelineToMove()"
        (click)="delete()"
      >
        {{ 'delete' | translate }}
      </button>
    </footer>
  `,
  styleUrl: './small-dialog.css',
  host: { style: 'inline-size: min(380px, 100vw - 48px)' },
})
export class PipelineGroupDeleteOverflowComponent {
  readonly pipelineToDelete = input<Pipeline>();
  readonly pipelineGroupToDelete = input<PipelineGroup>();
  readonly currentPipelineGroup = input.required<PipelineGroup>();
  /** Groups to whose stages the deals can be moved, if they have the same type. */
  readonly pipelineGroups = input.required<readonly PipelineGroup[]>();
  readonly screen = inject<Screen<DeletionChoice | false>>(Screen);

  readonly #navigation = inject(Navigation);

  protected readonly options: RadioOption<DeletionChoice['option']>[] = [
    { value: 'move', name: 'pipeline_option_move' },
    { value: 'delete', name: 'pipeline_option_delete' },
  ];
  protected readonly option = signal<DeletionChoice['option'] | null>('move');
  protected readonly things = computed(() =>
    this.currentPipelineGroup().pipeline_type === 'cards' ? 'cards' : 'deals',
  );
  /**
   * Builds the translation key from both cases: a stage with deals gives
   * 'pipeline_deals_delete_message', a group with cards gives
   * 'pipeline_group_cards_delete_message'.
   */
  protected readonly message = computed(
    () => `pipeline_${this.pipelineToDelete() ? '' : 'group_'}${this.things()}_delete_message`,
  );
  /**
   * A stage being deleted is left out by its db_id. For a whole group that id is undefined, so the
   * caller must leave the group itself out of pipelineGroups.
   */
  readonly #targets = computed(() =>
    targetGroups(this.pipelineGroups(), this.currentPipelineGroup().pipeline_type, this.pipelineToDelete()?.db_id),
  );
  /**
   * Goes back to the first target when the targets change, so a picked stage does not outlive the
   * list it came from. With no targets it is undefined, which disables the delete button while
   * 'move' is chosen.
   */
  protected readonly pipelineToMove = linkedSignal(() =>
    this.#targets()
      .flatMap((group) => group.pipelines)
      .at(0),
  );
  protected readonly targetGroup = computed(
    () =>
      this.#targets().find((group) => group.pipelines.some(({ db_id }) => db_id === this.pipelineToMove()?.db_id))
        ?.name,
  );

  protected async selectPipeline(element: Element): Promise<void> {
    const params = {
      pipelineGroups: this.#targets(),
      currentPipelineId: this.pipelineToDelete()?.db_id ?? null,
      currentPipelineGroup: this.pipelineGroupToDelete() ?? null,
    };
    const options = { element, style: 'popover-pipelines' };
    const stage = await this.#navigation.openPopover('DealSelectPipelineComponent', params, options);
    // Closing the popover without a choice keeps the stage that was selected before.
    if (stage) this.pipelineToMove.set(stage);
  }

  protected delete(): void {
    const stageToMove = this.pipelineToMove()?.db_id;
    // The disabled button keeps 'move' without a target from getting here, where it would become
    // 'delete'.
    this.screen.close(this.option() === 'move' && stageToMove ? { option: 'move', stageToMove } : { option: 'delete' });
  }
}
