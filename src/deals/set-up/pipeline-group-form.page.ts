/*
 * Holds a draft copy of a group and its stages in one signal, from which the form fields, the tabs
 * and the list of move targets are derived. Changes to the stages pass through one reordering step
 * that renumbers them and keeps the active tab valid. Deleting a stored stage only marks it in the
 * draft until the user saves. Saving stores the group first and its stages after it, and remembers
 * a half-finished save so that the next attempt continues from there. Deleting the whole group
 * skips the draft and is sent as soon as the user has chosen.
 */
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
} from '@angular/core';
import { applyEach, form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { pipelineTypes } from '../deal-enums';
import { fillPipelineGroup, type PipelineGroup } from '../pipelines/pipeline';
import { pipelineRefusals } from '../server-refusals';
import { GroupSaving } from './group-saving.service';
import { GroupTeamsComponent } from './group-teams.component';
import { PipelineGroupRadarRangeComponent } from './pipeline-group-radar-range.component';
import { StageEditorComponent } from './stage-editor.component';
import {
  type DraftGroup,
  type DraftStage,
  draftStage,
  isLive,
  markDeleted,
  placeAt,
  reorderPipelines,
  restored,
} from './stage-rules';

const DELETION = 'PipelineGroupDeleteOverflowComponent';
const LONG = { duration: 6000 };

/** Edits a pipeline group with its stages. Nothing is sent before the user saves or deletes. */
@Component({
  selector: 'pipeline-group-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    GroupTeamsComponent,
    InputFieldComponent,
    PipelineGroupRadarRangeComponent,
    SelectFieldComponent,
    SortableItemComponent,
    SortableListComponent,
    StageEditorComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './pipeline-group-form.page.html',
  styleUrl: './pipeline-group-form.page.css',
})
export class PipelineGroupFormPage implements OnInit {
  readonly pipelineGroup = input<PipelineGroup>();
  /** Groups to whose stages deals can be moved. */
  readonly pipelineGroups = input<readonly PipelineGroup[]>([]);
  readonly accountType = input('');
  /** The initial name of new stages. */
  readonly dealStageName = input('');
  readonly screen = inject<Screen<true>>(Screen);

  readonly #saving = inject(GroupSaving);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * The draft as JSON when the form opened, compared with the current draft to detect changes.
   */
  #original = '';
  /**
   * The code the group was last stored with. It moves on after each successful saveGroup, so a
   * second attempt does not start from an outdated code.
   */
  #oldCode = 0;
  /** Whether the group was saved, but not all of its stages. */
  #stored = false;

  /**
   * Has no stages until ngOnInit fills it, because inputs have no values yet while the class is
   * constructed.
   */
  protected readonly group = signal<DraftGroup>({ ...fillPipelineGroup(), pipelines: [] });
  protected readonly pipelineItems = computed(() => this.group().pipelines);
  protected readonly pipelineActive = signal('');
  protected readonly loading = signal(false);
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * The first type is offered only if the account type has properties.
   */
  protected readonly types = computed(() =>
    pipelineTypes.slice(!hasProperties(this.accountType()) ? 1 : 0).map((value) => ({
      value,
      name: `pipeline_group_${value}`,
    })),
  );
  protected readonly tabs = computed(() =>
    this.pipelineItems().map(({ key, name }) => ({ value: key, name: name || 'deal_new_pipeline' })),
  );
  /** The board's groups in their order, this one with its edits. */
  readonly #groups = computed((): PipelineGroup[] => {
    const own = this.group();
    const index = this.pipelineGroups().findIndex(({ db_id }) => db_id === own.db_id);
    return index < 0 ? [...this.pipelineGroups(), own] : this.pipelineGroups().with(index, own);
  });

  protected readonly fields = form(this.group, (group) => {
    required(group.name);
    required(group.description_key);
    // One to eight letters or digits of any script: 'Ação2' passes, 'a-b' and a key of nine
    // letters do not.
    pattern(group.description_key, /^[\p{L}\d]{1,8}$/u, { message: 'deal_pipeline_group_description_error' });
    // The falsy check refuses a code of 0 as well as an empty one.
    validate(group.code, ({ value }) => (value() ? undefined : { kind: 'required', message: 'field_required' }));
    applyEach(group.pipelines, (stage) => {
      // A stage marked for deletion may have empty fields, since they should not stop the user
      // from saving.
      required(stage.name, { when: ({ valueOf }) => isLive(valueOf(stage)) });
      required(stage.stagnant_after, { when: ({ valueOf }) => isLive(valueOf(stage)) });
      // A name made only of spaces counts as filled in for the required rule, so this asks for one
      // visible character.
      pattern(stage.name, /\S/, { message: 'field_required' });
    });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'pipeline-group-form', () => {
    // Stages and their fields share the same index, as both come from the draft. The first stage
    // with an invalid field becomes the active tab.
    const wrong = this.pipelineItems().find((_, i) => this.fields.pipelines[i]!().invalid());
    if (wrong) this.pipelineActive.set(wrong.key);
  });

  constructor() {
    keepTyped({ isChanged: () => JSON.stringify(this.group()) !== this.#original, isSaving: this.loading });
  }

  ngOnInit(): void {
    const given = this.pipelineGroup();
    // The clone keeps edits away from the caller's object, which save still needs as the state
    // before editing.
    const group = fillPipelineGroup(structuredClone(given));
    // A group without stages starts with two, both with the initial name, so the form has a tab to
    // activate below.
    const stages = group.pipelines.length ? group.pipelines : [1, 2].map(() => ({ name: this.dealStageName() }));
    this.group.set({ ...group, pipelines: reorderPipelines(stages.map(draftStage)) });
    this.pipelineActive.set(this.pipelineItems()[0]!.key);
    // Taken after the stages were numbered and got their keys. Taken earlier, an untouched form
    // would already count as changed.
    this.#original = JSON.stringify(this.group());
    this.#oldCode = group.code;
    if (!given) void this.#navigation.setRoot('deals');
  }

  protected change(changes: Partial<DraftGroup>): void {
    this.group.update((group) => ({ ...group, ...changes }));
  }

  /**
   * Takes the complete new list of stages. If the active stage is no longer in it, the first one
   * becomes active, or none if the list is empty.
   */
  protected reorder(stages: readonly DraftStage[]): void {
    const pipelines = reorderPipelines(stages);
    this.change({ pipelines });
    if (!pipelines.some(({ key }) => key === this.pipelineActive())) this.pipelineActive.set(pipelines[0]?.key ?? '');
  }

  protected place({ key }: DraftStage, position: number): void {
    this.reorder(placeAt(this.pipelineItems(), key, position));
  }

  protected addNewPipeline(): void {
    const stage = draftStage({ name: this.dealStageName() });
    this.reorder([...this.pipelineItems(), stage]);
    this.pipelineActive.set(stage.key);
    // Looks the input up by the stage's key only when called, because it does not exist before the
    // new stage is rendered.
    const focus = (): void => this.#host.querySelector<HTMLElement>(`[data-stage="${stage.key}"] input`)?.focus();
    // The injector is passed because a click handler runs outside an injection context, where
    // afterNextRender would throw.
    afterNextRender(focus, { injector: this.#injector });
  }

  protected async deletePipeline(stage: DraftStage, event: Event): Promise<void> {
    // The server does not know a stage without a db_id, so it leaves the draft at once, with no
    // question and no mark.
    if (!stage.db_id) return this.reorder(this.pipelineItems().filter(({ key }) => key !== stage.key));
    // The groups include this draft, so stages already marked for deletion are not offered as
    // targets.
    const params = { pipelineToDelete: stage, pipelineGroups: this.#groups(), currentPipelineGroup: this.group() };
    const choice = await this.#navigation.openPopover(DELETION, params, { event, style: 'pipeline-group-delete' });
    if (!choice) return;
    // The result is undefined if the user wants to delete the deals of a stage that is to receive
    // those of another marked stage. The draft then stays as it was.
    const marked = markDeleted(this.pipelineItems(), stage.key, choice);
    if (marked) this.reorder(marked);
    else this.#notices.error('pipeline_takes_over_deals', LONG);
  }

  protected restorePipeline({ key }: DraftStage): void {
    this.reorder(restored(this.pipelineItems(), key));
  }

  protected async save(): Promise<void> {
    // The loading check comes first, so a second click during a save starts neither a check nor
    // another request.
    if (this.loading() || !this.attempts.check()) return;
    if (!this.pipelineItems().some(isLive)) return this.attempts.refuse('deal_pipeline_group_required_pipelines');
    // Collected before the requests, because the saving steps get the draft signal itself and can
    // change its stages. The notices below depend on this list.
    const deleted = this.pipelineItems().filter((stage) => !isLive(stage));
    // Tells whether this attempt stored the group, while #stored remembers it across attempts. The
    // error handling needs the former: a retry can fail on the group again.
    let stored = false;
    this.loading.set(true);
    try {
      // The group as it was opened is the basis for catching up. After the group has been stored
      // once, that basis is outdated, so a retry leaves this step out.
      if (!this.#stored) await this.#saving.catchUp(this.group, fillPipelineGroup(this.pipelineGroup()));
      await this.#saving.saveGroup(this.group, this.#oldCode);
      this.#oldCode = this.group().code;
      // Set between the two requests, so a failure in savePipelines is reported as a partial save
      // and not as a refused group.
      stored = this.#stored = true;
      await this.#saving.savePipelines(this.group);
      // One stage with a target is enough for the message about moving, even if the deals of
      // others are deleted.
      if (deleted.some((stage) => stage.pipeline_to_id)) this.#notices.show('deal_pipeline_move_task_message', LONG);
      else if (deleted.length) this.#notices.show('deal_pipeline_delete_task_message', LONG);
      this.screen.close(true);
    } catch (error) {
      // Close the gaps of deleted stages.
      this.reorder(this.pipelineItems());
      if (stored) this.attempts.refuse('deal_pipeline_save_error');
      else this.#refuse(RequestError.from(error).message);
    } finally {
      this.loading.set(false);
    }
  }

  protected async deletePipelineGroup(event: Event): Promise<void> {
    const group = this.group();
    // Works by identity, because #groups holds the very object that group() returned. It keeps the
    // group's own stages from being offered as targets.
    const pipelineGroups = this.#groups().filter((other) => other !== group);
    const params = { pipelineGroupToDelete: group, pipelineGroups, currentPipelineGroup: group };
    const choice = await this.#navigation.openPopover(DELETION, params, { event, style: 'pipeline-group-delete' });
    if (!choice) return;
    try {
      await this.#dialogs.during(this.#saving.deleteGroup(group, choice));
      this.#notices.show('deal_pipeline_delete_or_move_task_message', LONG);
      this.screen.close(true);
    } catch (error) {
      const used = RequestError.from(error).message === pipelineRefusals.groupHasRotation;
      this.#notices.error(
        used ? 'deal_pipeline_group_delete_rotation_error' : 'deal_pipeline_group_delete_error',
        LONG,
      );
    }
  }

  /**
   * Translates the server's refusal into a message, on a field where one is known to be the cause.
   * Texts that match none of the known refusals get the general save error.
   */
  #refuse(message: string): void {
    const [, after = ''] = message.split(pipelineRefusals.numberTaken);
    // Reads the number after the first colon that follows the refusal text. If the refusal is
    // absent, the rest is empty and nothing matches.
    const taken = /^[^:]*:\s*(\d+)/.exec(after)?.[1];
    if (taken) {
      // Proposes the next number: if the server names 12, the code becomes 13 and the message
      // shows 13. The user still has to save again.
      const pipeline_code = Number(taken) + 1;
      this.change({ code: pipeline_code });
      this.attempts.refuse(this.#texts.getTranslation('has_deal_with_code', { pipeline_code }));
    } else if (message === pipelineRefusals.groupKeyInvalid)
      this.attempts.refuse('deal_pipeline_group_description_error', this.fields.description_key);
    else if (message === pipelineRefusals.groupNameInvalid || message.includes(pipelineRefusals.stageNameMissing))
      this.attempts.refuse('deal_pipeline_group_name_invalid', this.fields.name);
    else this.attempts.refuse('deal_pipeline_group_save_error');
  }
}
