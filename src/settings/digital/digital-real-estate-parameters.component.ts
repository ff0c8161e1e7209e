/*
 * Edits the agency's settings for online renting. The stored settings, filled up with defaults,
 * become a writable copy that the signal form, the pickers and the billing days modal all change.
 * Saving checks this copy, stores it through the inherited editor and puts the result in place of
 * what was read before.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { disabled, form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { DigitalRealEstateParameters } from '#core/agency/agency-parameters';
import { fillDigitalParameters } from '#core/agency/fill-parameters';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { DefaultUserComponent } from '../parameters/default-user.component';
import { ParametersEditor } from '../parameters/parameters-editor';
import { AgreementFieldComponent } from './agreement-field.component';
import { billingDaysInfo, daysToStore } from './billing-days';
import { BillingDaysComponent } from './billing-days.component';
import { defaultAgreements, digitalFault } from './digital-rules';

/** By law, a deposit is at most three rents. */
const MOST_RENTS = 3;

/** Settings for renting properties online. Agencies that have never saved them start with the defaults. */
@Component({
  selector: 'digital-real-estate-settings',
  imports: [
    AgreementFieldComponent,
    DefaultUserComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputTextareaComponent,
    PickFieldComponent,
    SelectFieldComponent,
    ReadingNoteComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './digital-real-estate-parameters.component.html',
  styleUrl: '../inputs/field-grid.css',
  styles:
    'fieldset { max-inline-size: 1040px; margin-inline: auto } .agreements { grid-template-columns: repeat(auto-fit, minmax(min(max(300px, 40%), 100%), 1fr)) }',
})
export class DigitalRealEstateParametersComponent extends ParametersEditor {
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * Recomputed when the stored settings change, which also starts the edited copy over.
   */
  readonly #original = computed(() => fillDigitalParameters(this.stored()?.digital_real_estate));
  protected readonly digital = linkedSignal(this.#original);
  protected readonly fields = form(this.digital, (digital) => {
    // Set on the root, so the whole form is disabled for users who may only read.
    disabled(digital, () => this.readOnly());
    required(digital.take_off_keys_text);
  });

  /**
   * Ten entries, residential and commercial for each of five kinds. "_guarantor" with
   * "residential" gives the member `agreement_residential_guarantor_default`; only the pair
   * without a guarantee is required.
   */
  protected readonly agreements = defaultAgreements;
  protected readonly mostRents = MOST_RENTS;
  protected readonly deposits = [1, 2, MOST_RENTS].map((reference) => ({ reference, name: `bail_rents_${reference}` }));
  /**
   * Null when the stored number is not 1, 2 or 3, so the select then shows no choice.
   */
  protected readonly deposit = computed(
    () => this.deposits.find(({ reference }) => reference === this.digital().bail_guarantee)?.name ?? null,
  );
  /**
   * The days 5, 10 and 15 read "5,10,15"; with the last day added as a fourth, the text becomes
   * "5,10,15...".
   */
  protected readonly billingDaysInfo = computed(() =>
    billingDaysInfo(this.digital().allowed_billing_days, (key) => this.#texts.getTranslation(key)),
  );

  constructor() {
    super();
    // Has to come after `super()`, because both signals are fields of this class and don't exist
    // while the base constructor runs.
    this.keep(this.digital, this.#original);
  }

  /**
   * Replaces the object instead of changing it in place, so that the signal notifies its readers.
   */
  protected change(changes: Partial<DigitalRealEstateParameters>): void {
    this.digital.update((digital) => ({ ...digital, ...changes }));
  }

  protected async chooseBillingDays(): Promise<void> {
    // Passes the edited settings, so days chosen earlier but not yet saved are ticked when the
    // modal opens again.
    const params = { digitalRealEstateParams: this.digital() };
    const days = await this.#navigation.openModal(BillingDaysComponent, params, SLIM);
    // No result means the modal was dismissed, and the days stay as they are. A list containing
    // "all" is stored as just ["all"].
    if (days) this.change({ allowed_billing_days: daysToStore(days) });
  }

  protected async save(): Promise<void> {
    const digital_real_estate = fillDigitalParameters(this.digital());
    // Finds one mistake at a time: first the default user, then the commercial and residential
    // agreements, then the text about the keys. That text is trimmed here, so one of only spaces
    // is refused although `required` accepts it.
    const fault = digitalFault(digital_real_estate);
    if (fault) {
      this.failure.set(fault);
      return showFirstMistake('digital-real-estate-form');
    }
    // Checked after the rules and before the request, so a text that is still unresolved is shown
    // to the user and not stored.
    if (hasUnresolvedText('digital-real-estate-form')) return showFirstMistake('digital-real-estate-form');
    const saved = await this.store({ digital_real_estate });
    // Without a saved result the edits stay in the form and no success notice appears.
    if (!saved) return;
    this.read.set(saved);
    this.notices.show('digital_real_estate_update');
  }
}
