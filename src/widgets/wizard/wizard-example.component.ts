/*
 * Fills a wizard frame with three steps over one `lease` signal. The form writes the user's input
 * into that signal, and the frame checks the steps before it emits `save`. Then `save` either
 * hands a refusal back to the frame, which keeps the wizard open, or closes the screen with the
 * lease.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { Screen } from '#core/navigation/screen';
import { FormMode } from '#core/utils/enumerations';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { WizardFrameComponent } from './wizard-frame.component';
import { WizardStepComponent } from './wizard-step.component';

/**
 * Also the mark of an untouched lease: `changed` compares with this very object, so it must not be
 * copied or modified.
 */
const EMPTY = { title: '', tenant: '', guarantor: '', agreed: false };

/** A wizard for the showcase. Its fake server refuses the title "Taken" and fails at the title "Broken". */
@Component({
  selector: 'wizard-example',
  imports: [
    FormField,
    FormSectionComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  template: `
    <wizard-frame
      title="A lease"
      [form]="fields"
      [formType]="formType()"
      [changed]="changed()"
      [loadFailure]="unreachable() && !retried() ? 'page_load_error' : ''"
      (retry)="retried.set(true)"
      (save)="save()"
    >
      <wizard-step name="data" [fields]="[fields.title]">
        <form-section heading="data"><input-field label="Title" [formField]="fields.title" /></form-section>
      </wizard-step>
      <wizard-step name="contacts" [fields]="[fields.tenant, fields.guarantor]">
        <form-section heading="contacts">
          <input-field label="Tenant" [formField]="fields.tenant" />
          <input-field label="Guarantor" [formField]="fields.guarantor" />
        </form-section>
      </wizard-step>
      <wizard-step name="finish" [problem]="lease().agreed ? '' : 'field_required'">
        <form-section><input-checkbox label="Both sides agree" [formField]="fields.agreed" /></form-section>
      </wizard-step>
    </wizard-frame>
  `,
})
export class WizardExampleComponent {
  readonly formType = input<FormMode>(FormMode.New);
  readonly unreachable = input(false);

  readonly screen = inject<Screen<typeof EMPTY>>(Screen);
  private readonly wizard = viewChild.required(WizardFrameComponent);
  /**
   * With `unreachable`, the load failure shows until the first retry, which then succeeds.
   */
  protected readonly retried = signal(false);
  protected readonly lease = signal(EMPTY);
  /**
   * Compares identity, not content. An edit puts a new object into `lease`, so typing a letter and
   * deleting it again still counts as a change.
   */
  protected readonly changed = computed(() => this.lease() !== EMPTY);
  /**
   * The guarantor is optional. `agreed` has no rule here because the last step checks it through
   * `problem`, which blocks the step without a form error.
   */
  protected readonly fields = form(this.lease, (lease) => {
    required(lease.title);
    required(lease.tenant);
  });

  protected save(): void {
    const { title } = this.lease();
    // With a field, the refusal appears at the title and the frame goes back to the first step,
    // which lists that field. The next one names no field, so it shows above the buttons.
    if (title === 'Taken') this.wizard().refuse('field_invalid', this.fields.title);
    else if (title === 'Broken') this.wizard().refuse('contact_insert_error');
    else this.screen.close(this.lease());
  }
}
