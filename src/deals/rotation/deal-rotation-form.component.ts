/*
 * Edits one rule for distributing deals, as a new rule, a stored one or a copy. The given rule is
 * turned into an unchanged original and a writable model, and the fields and the helper methods
 * all write to that model. The original later shows whether something was typed, and it is the
 * base for merging. Saving runs the checks, adjusts what the chosen kind doesn't use, and then
 * creates or updates the rule depending on its id. A failure leaves the form open with its
 * contents.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, forkJoin, type Observable, switchMap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { clockAt, instantOf } from '#core/dates/instant';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { MediaSourceService } from '#settings/media-source.service';
import { PropertyTypeService } from '#settings/property-type.service';
import { InputTimePickerComponent } from '#widgets/dates/input-time-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { isPicked } from '#widgets/users/user-selection';
import { type DealRotation, DealRotationType, fillDealRotation, type RotationPlace } from '../deal-rotation';
import { DealRotationService } from '../deal-rotation.service';
import { PipelineGroupService } from '../pipelines/pipeline-group.service';
import { DealRotationPropertyFormComponent } from './deal-rotation-property-form.component';
import { DealRotationUsersComponent } from './deal-rotation-users.component';
import { DealRotationFormMode } from './rotation-rules';

/**
 * Indexed by the form's mode, so the order must match the values of `DealRotationFormMode`.
 */
const TITLES = ['rotation_form_new', 'rotation_form_edit', 'rotation_form_clone'];
/** The end of a working day. */
const USUAL_END = '18:00';

const toEdit = (stored: DealRotation): DealRotation => {
  // The deep copy keeps edits of nested values, such as the users, away from the caller's rule.
  const rule = fillDealRotation(structuredClone(stored));
  return { ...rule, end_time: rule.end_time ?? USUAL_END };
};

/**
 * Keeps only the id and name of a group or stage. It must be a stored one, as the `!` doesn't
 * check the id.
 */
const placeOf = ({ db_id, name }: { db_id: number | null; name: string }): RotationPlace => ({ db_id: db_id!, name });

/** Creates, edits or copies a rule. Closes with true after saving. */
@Component({
  selector: 'deal-rotation-form',
  imports: [
    DealRotationPropertyFormComponent,
    DealRotationUsersComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputTimePickerComponent,
    RadioGroupComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './deal-rotation-form.component.html',
  styles: `
    #deal-rotation-form,
    .own {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(380px, 100%), 1fr));
      align-content: start;
      align-items: start;
      gap: 12px;
    }
    p {
      margin: -4px 0 0;
      color: var(--ink-second);
    }
    p[role='alert'] {
      margin: 0 0 12px;
      color: var(--danger);
    }
  `,
})
export class DealRotationFormComponent {
  readonly mode = input.required<DealRotationFormMode>();
  readonly dealRotation = input.required<DealRotation>();
  /**
   * The screen closes with true or without a result, never with false.
   */
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(DealRotationService);
  readonly #merging = inject(Merging);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);
  /**
   * `forkJoin` emits once, after all three requests have completed. If one fails, none of the
   * lists is available.
   */
  readonly #choices = forkJoin({
    groups: inject(PipelineGroupService).getPipelineGroups(true),
    sources: inject(MediaSourceService).getMediaSources(),
    types: inject(PropertyTypeService).getPropertyTypes(),
  });
  protected readonly read = rxResource({ stream: () => this.#choices });
  protected readonly accountType = getAccountType(inject(CurrentUserService).user()?.profile);
  protected readonly kinds = Object.values(DealRotationType).map((value) => ({
    value,
    name: `rotation_kind_${value}`,
  }));

  /**
   * The state before any edit. Both the check for typed changes and the merge compare with it, so
   * it must go through the same preparation as the model.
   */
  readonly #original = computed((): DealRotation => {
    const rule = toEdit(this.dealRotation());
    const description = this.#texts.getTranslation('rotation_copy_of', { name: rule.description });
    // A copy has no id, so saving creates a new rule. In the other modes `copy` is false, and
    // spreading false adds nothing.
    const copy = this.mode() === DealRotationFormMode.Duplicate && { db_id: null, next_schedule: null, description };
    return { ...rule, ...copy };
  });
  /**
   * Can be written to, but starts afresh from the original when that changes, which discards
   * edits.
   */
  protected readonly rule = linkedSignal(this.#original);
  protected readonly saving = signal(false);
  protected readonly title = computed(() => TITLES[this.mode()]!);
  protected readonly isRotation = computed(() => this.rule().type === DealRotationType.Rotation);
  /**
   * The rule stores only a time, so it is put on today's date to get a full instant.
   * `setFinalDate` reads just the time back.
   */
  protected readonly finalDate = computed(() =>
    instantOf(this.#dates.today(), this.rule().end_time ?? USUAL_END, this.#dates.style().timeZone),
  );
  /**
   * Reading the value of a failed resource throws, so `hasValue` is asked first. While loading and
   * after a failure, the lists are empty.
   */
  protected readonly choices = computed(() =>
    this.read.hasValue() ? this.read.value() : { groups: [], sources: [], types: [] },
  );
  protected readonly groups = computed(() => this.choices().groups.map(placeOf));
  /**
   * Offers the stages of the chosen group only. Without a group, or before the lists have arrived,
   * there are none.
   */
  protected readonly stages = computed(() => {
    const group = this.choices().groups.find(({ db_id }) => db_id === this.rule().pipeline_group?.db_id);
    return group?.pipelines.map(placeOf) ?? [];
  });
  /**
   * An inactive source becomes an empty array, which `flatMap` removes.
   */
  protected readonly sources = computed(() =>
    this.choices().sources.flatMap(({ name, active }) => (active ? name : [])),
  );

  /**
   * The form works on the `rule` signal itself, so changes made by `change` appear in the fields
   * and the other way round.
   */
  protected readonly fields = form(this.rule, (rule) => {
    required(rule.description);
    // `required` accepts a text of spaces. The pattern asks for at least one other character.
    pattern(rule.description, /\S/, { message: 'field_required' });
    required(rule.priority, { when: () => this.isRotation() });
    required(rule.pipeline_group);
    // A list with entries isn't enough: at least one of them must be picked.
    validate(rule.users, ({ value }) => (value().some(isPicked) ? undefined : { kind: 'required' }));
    validate(rule, ({ value }) => {
      const { initial_value: from, final_value: to } = value();
      // The limits are compared only if both are set, and 0 counts as not set. From 500 to 300 is
      // an error, while from 500 to 500 is allowed.
      return from && to && from > to ? { kind: 'range', message: 'rotation_values_reversed' } : undefined;
    });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'deal-rotation-form');

  constructor() {
    // Compares contents with the original, so undoing an edit by hand counts as unchanged.
    const isChanged = (): boolean => differ(this.rule(), this.#original());
    keepTyped({ isChanged, isSaving: this.saving });
  }

  protected change(changes: Partial<DealRotation>): void {
    // Builds a new object, because a signal doesn't notify when the same object is changed in
    // place.
    this.rule.update((rule) => ({ ...rule, ...changes }));
  }

  protected chooseGroup(pipeline_group: RotationPlace): void {
    // A stage belongs to its group, so another group clears it. Choosing the same group again
    // keeps the stage.
    if (pipeline_group.db_id !== this.rule().pipeline_group?.db_id) this.change({ pipeline_group, pipeline: null });
  }

  protected setFinalDate(date: Date): void {
    // Must use the same time zone as `finalDate`, or the time would shift with each change. The
    // first five characters are hours and minutes, as in '18:00'.
    this.change({ end_time: clockAt(date, this.#dates.style().timeZone).time.slice(0, 5) });
  }

  protected async save(): Promise<void> {
    // A second press while a request is running does nothing, so a new rule isn't created twice.
    if (this.saving() || !this.attempts.check()) return;
    // A rotation is saved without an end time, and the other kinds with priority 1 if none is set.
    // This is a separate object, so after a failure the form still has the end time.
    const rule = {
      ...this.rule(),
      ...(this.isRotation() ? { end_time: null } : { priority: this.rule().priority ?? 1 }),
    };
    this.saving.set(true);
    try {
      // The id decides, not the mode: new rules and copies have none and are created.
      await firstValueFrom(rule.db_id ? this.#update(rule, rule.db_id) : this.#service.createDealRotation(rule));
      this.screen.close(true);
    } catch {
      // Also reached if reading the latest rule fails, in which case nothing has been written.
      this.attempts.refuse('rotation_save_error');
    } finally {
      this.saving.set(false);
    }
  }

  /** Read the latest rule first: the server saves rules as a whole, and another user may have changed this one. */
  #update(rule: DealRotation, key: number): Observable<unknown> {
    // The latest rule passes through `toEdit` like the original did. If the stored end time is
    // empty, both have 18:00, and the default isn't mistaken for another user's change.
    return this.#service
      .getDealRotation(key)
      .pipe(
        switchMap((now) => this.#service.updateDealRotation(this.#merging.over(rule, this.#original(), toEdit(now)))),
      );
  }
}
