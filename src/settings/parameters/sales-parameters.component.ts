/*
 * Edits the contract group and the installment choice that new service contracts start from. Both
 * are joined in one flat draft, so that a single form covers them, and `save` takes them apart
 * again. The base class reads the parameters, stores the two groups and closes the screen after a
 * success.
 */
import { Component, computed, linkedSignal } from '@angular/core';
import { disabled, form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts, showFirstMistake } from '#widgets/forms/save-attempts';
import { DefaultUserComponent } from './default-user.component';
import { InstallmentFieldComponent } from './installment-field.component';
import { ParametersEditor } from './parameters-editor';

const FORM = 'sales-parameters-form';

/** The initial settings of new service contracts. */
@Component({
  selector: 'sales-parameters',
  imports: [
    DefaultUserComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputTextareaComponent,
    InstallmentFieldComponent,
    ReadingNoteComponent,
    TranslatePipe,
  ],
  templateUrl: './sales-parameters.component.html',
  styleUrl: '../inputs/field-grid.css',
})
export class SalesParametersComponent extends ParametersEditor {
  /** 0 is invalid here, so values that were never set are shown as empty fields. */
  readonly #original = computed(() => {
    const { contract, invoice } = this.filled();
    return {
      ...contract,
      late_payment_fine_percent: contract.late_payment_fine_percent || null,
      interest_percent: contract.interest_percent || null,
      invoice_sending_suspend_days: contract.invoice_sending_suspend_days || null,
      installment: invoice.installment,
    };
  });
  /**
   * A change of `#original` replaces the draft together with its edits.
   */
  readonly #draft = linkedSignal(this.#original);
  protected readonly fields = form(this.#draft, (draft) => {
    disabled(draft, () => this.readOnly());
    // The billing days can't be edited here even when the rest can. Their value is still saved,
    // because `save` takes the whole draft and not just the enabled fields.
    disabled(draft.billing_days);
  });
  protected readonly attempts = new SaveAttempts(this.fields, FORM);

  constructor() {
    super();
    this.keep(this.#draft, this.#original);
  }

  protected async save(): Promise<void> {
    if (!this.attempts.check()) return;
    const { installment, ...draft } = this.#draft();
    // Turns empty fields back into 0, the reverse of `#original`: a stored 0 is shown as empty and
    // saved as 0 again, while a typed 2 stays 2.
    const contract = {
      ...draft,
      late_payment_fine_percent: draft.late_payment_fine_percent ?? 0,
      interest_percent: draft.interest_percent ?? 0,
      invoice_sending_suspend_days: draft.invoice_sending_suspend_days ?? 0,
    };
    // The form's own rules have passed by now. Without a default user nothing is sent, and the
    // message is shown instead.
    if (contract.user_default?.db_id) return this.storeAndClose({ contract, invoice: { installment } });
    this.failure.set('contract_user_default_required');
    showFirstMistake(FORM);
  }
}
