/*
 * Edits one field definition in a modal. The stored definition, or a blank one for the current
 * tab, becomes a writable copy, and the signal form reads and writes that copy. The choose methods
 * change several parts of it at once through the field rules. Saving tidies the copy, runs the
 * rules and then the form's own checks, and calls the service; success closes the screen with
 * true, and a failure leaves the form open with its message.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { disabled, form, FormField, required, validate, type ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { RequestError } from '#core/requests/request-error';
import { differ } from '#core/utils/differ';
import { PipelineGroupService } from '#deals/pipelines/pipeline-group.service';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import { CustomFieldsService } from '../custom-fields.service';
import {
  type CustomFieldsTab,
  type DefinitionGroups,
  type FieldDefinition,
  type FieldGroupOption,
  fieldGroupOptions,
  newFieldDefinition,
} from '../field-definition';
import {
  fieldErrorKey,
  fieldFault,
  fieldTypeName,
  type FieldTypeName,
  fieldTypes,
  fieldValidationName,
  fieldValidations,
  isPattern,
  pipelineGroupKeys,
  preparedField,
  withFieldGroup,
  withFieldType,
} from '../field-rules';
import { ChecksFieldComponent } from '../inputs/checks-field.component';

/** Creates or edits a field. The input of a built-in field can't be changed. */
@Component({
  selector: 'custom-field-form',
  imports: [
    ChecksFieldComponent,
    ChosenChipsComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './custom-field-form.component.html',
  styleUrl: '../inputs/field-grid.css',
})
export class CustomFieldFormComponent {
  /**
   * Absent when a new field is created. This decides between create and update, and locks the
   * field id.
   */
  readonly customField = input<FieldDefinition>();
  readonly currentTab = input.required<CustomFieldsTab>();
  /** The existing fields. A new one is placed after them. */
  readonly groups = input<DefinitionGroups>({});
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(CustomFieldsService);
  readonly #pipelines = inject(PipelineGroupService);
  readonly #texts = inject(TranslateUtils);

  /**
   * Known translation keys are shown as readable names here, so this name can differ from the
   * stored one. `createField` relies on that when it decides which name to send.
   */
  readonly #original = computed(() => {
    const stored = this.customField();
    return stored
      ? { ...stored, name: this.#texts.translateKnown(stored.name) }
      : newFieldDefinition(this.currentTab(), this.groups());
  });
  /**
   * Edits stay in this copy. It starts over whenever the original is recomputed, for example when
   * another `customField` is passed in.
   */
  protected readonly field = linkedSignal(this.#original);
  protected readonly showLoading = signal(false);
  protected readonly newOption = signal<FieldValue>('');
  /**
   * The chosen validation is kept by name beside the pattern in the configuration, so both have to
   * be set together whenever either changes.
   */
  protected readonly inputValidate = linkedSignal(() => fieldValidationName(this.#original().configuration.validate));
  protected readonly fields = form(this.field, (field) => {
    required(field.name, { message: 'custom_field_name_not_found' });
    required(field.field_id, { message: 'custom_field_field_id_not_found' });
    // The id can only be typed while the field is new.
    disabled(field.field_id, () => !!this.customField());
    required(field.position, { message: 'custom_field_position_not_found' });
    // `required` accepts 0 as a filled-in number, so 0 gets its own error with the same message.
    validate(field.position, ({ value }) =>
      value() === 0 ? { kind: 'required', message: 'custom_field_position_not_found' } : null,
    );
    // Built-in fields are exempt, because their input can't be edited here and the user could not
    // repair the mistake.
    const missing = (value: unknown, message: string): ValidationError | null =>
      value || this.field().default ? null : { kind: 'required', message };
    validate(field.configuration.typevalue, ({ value }) => missing(value(), 'custom_field_type_not_found'));
    validate(field.pipelines_groups_key, ({ value }) =>
      this.currentTab() === 'deals_and_cards' ? missing(value(), 'custom_field_pipeline_group_not_found') : null,
    );
    validate(field.configuration.validate, ({ value }) =>
      this.field().default || isPattern(value()) ? null : { kind: 'pattern' },
    );
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'custom-field-form');

  protected readonly types = fieldTypes;
  protected readonly validations = fieldValidations;
  protected readonly groupsOptions = computed(() => fieldGroupOptions[this.currentTab()]);
  protected readonly inputFieldType = computed(() => fieldTypeName(this.field().configuration) ?? null);
  /**
   * Looks at the original's type, not the edited one; otherwise choosing a type for a new field
   * would lock the select at once.
   */
  protected readonly disableInputType = computed(
    () => !!fieldTypeName(this.#original().configuration) || this.field().group_name === 'additional_values',
  );
  /** Groups of the same name are chosen together. */
  protected readonly pipelineGroups = rxResource({
    // `undefined` keeps the resource idle, so the other tabs never request pipeline groups. A
    // plain `false` would count as a parameter and start the request.
    params: () => this.currentTab() === 'deals_and_cards' || undefined,
    stream: () =>
      this.#pipelines.getPipelineGroups().pipe(
        map((groups) =>
          [...new Set(groups.map(({ name }) => name))].map((name) => ({
            name,
            reference: name,
            keys: pipelineGroupKeys(
              groups.map((one) => ({ ...one, db_id: String(one.db_id) })),
              [name],
            ),
          })),
        ),
      ),
  });
  /**
   * Reading `value()` of a failed resource throws, so the list is empty until there is a value.
   */
  readonly #pipelineGroups = computed(() => (this.pipelineGroups.hasValue() ? this.pipelineGroups.value() : []));
  /**
   * Turns stored keys back into names for the chips. One matching key is enough to show a name,
   * and null stays null while nothing has been chosen.
   */
  protected readonly pipelineGroupsName = computed(() => {
    const chosen = this.field().pipelines_groups_key;
    return (
      chosen &&
      this.#pipelineGroups().flatMap(({ name, keys }) => (keys.some((key) => chosen.includes(key)) ? [name] : []))
    );
  });

  constructor() {
    const isChanged = (): boolean => differ(this.field(), this.#original());
    keepTyped({ isChanged, isSaving: this.showLoading });
  }

  protected chooseGroup(group: FieldGroupOption): void {
    this.field.update((field) => withFieldGroup(field, group, this.groups()));
  }

  /**
   * The new type can bring another pattern with it, so the validation's name is read again after
   * the update.
   */
  protected chooseType(name: FieldTypeName): void {
    this.field.update((field) => withFieldType(field, name));
    this.inputValidate.set(fieldValidationName(this.field().configuration.validate));
  }

  /**
   * Each name stands for the keys of all groups that share it. If "Sales" covers keys 3 and 8,
   * choosing it stores both; null clears the choice to an empty list.
   */
  protected choosePipelines(names: readonly string[] | null): void {
    const keys = this.#pipelineGroups().flatMap((group) => (names?.includes(group.name) ? group.keys : []));
    this.field.update((field) => ({ ...field, pipelines_groups_key: keys }));
  }

  protected chooseValidation({ name, pattern }: (typeof fieldValidations)[number]): void {
    this.inputValidate.set(name);
    this.fields.configuration.validate().value.set(pattern ?? '');
  }

  /**
   * Trims the text and skips duplicates: " Red " added to ["Red"] leaves ["Red"]. The input is
   * emptied even if nothing was added.
   */
  protected addOption(): void {
    const option = String(this.newOption() ?? '').trim();
    if (option) this.fields.configuration.values().value.update((values) => [...new Set([...values, option])]);
    this.newOption.set('');
  }

  protected removeOptionField(index: number): void {
    this.fields.configuration.values().value.update((values) => values.toSpliced(index, 1));
  }

  protected async createField(): Promise<void> {
    // An option that was typed but not yet added is still saved.
    this.addOption();
    if (this.showLoading()) return;
    // Taken before the request, so that later changes to the signals can't mix into this save.
    const [edited, tab, stored] = [this.field(), this.currentTab(), this.customField()];
    // Built-in names stay translation keys unless the user changes them.
    const name = stored && edited.name === this.#original().name ? stored.name : edited.name.trim();
    const typed = { ...edited, name, field_id: edited.field_id.trim() };
    // Built-in fields skip both the preparation and the fault check, which apply to custom fields
    // only.
    const field = typed.default ? typed : preparedField(typed, tab);
    const fault = !field.default && fieldFault(field, tab);
    // A broken rule is reported before the form's own errors are checked, and nothing has been
    // sent at this point.
    if (fault) return this.attempts.refuse(fault);
    if (!this.attempts.check()) return;
    this.showLoading.set(true);
    try {
      await firstValueFrom(
        stored ? this.#service.updateField(field, stored, tab) : this.#service.createField(field, tab),
      );
      this.screen.close(true);
    } catch (error) {
      const key = fieldErrorKey(RequestError.from(error).message);
      // Two known errors belong to an input and are shown there. Any other key finds no entry, so
      // `at` is undefined and the message stands without a field.
      const at = {
        custom_field_error_field_id: this.fields.field_id,
        custom_field_error_field_position: this.fields.position,
      }[key];
      this.attempts.refuse(key, at);
    } finally {
      // Runs after failures too; otherwise the `showLoading` check would block every further
      // attempt.
      this.showLoading.set(false);
    }
  }
}
