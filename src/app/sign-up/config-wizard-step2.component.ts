/*
 * Presents the wizard's second step and leaves validation, sending and moving between steps to the
 * parent. The fields belong to the `FieldTree` passed in, so entries go straight into the parent's
 * model, and `nextStep` and `backStep` carry no data.
 */
import { Component, inject, input, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { AppConstants } from '#core/utils/app-constants';
import { Device } from '#platform/device/device';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { ACCOUNT_TYPES, AMOUNTS_OF_PEOPLE, type InitialConfig } from './signup';

/** The type of the new agency, and what its founder does. */
@Component({
  selector: 'config-wizard-step2',
  imports: [
    FormField,
    InputCheckboxComponent,
    InputFieldComponent,
    InputTextareaComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './config-wizard-step2.component.html',
  styleUrls: ['../introduction/entrance.css', './config-wizard-step.css'],
})
export class ConfigWizardStep2Component {
  readonly initialConfig = input.required<FieldTree<InitialConfig>>();
  readonly isFinalStep = input(false);
  readonly loadingButton = input(false);
  /** Translation key of an error that doesn't belong to a field. */
  readonly failure = input<string>();
  readonly nextStep = output<void>();
  readonly backStep = output<void>();

  readonly #device = inject(Device);
  /**
   * `as const` keeps the names as literal types instead of `string`, as typed lookups by these
   * names need.
   */
  protected readonly services = ['lease_management', 'sales_launches', 'sales_third_party'] as const;
  protected readonly termsAddress = AppConstants.LEGALTERMSURL;
  /**
   * A template reaches only members of its class, so the imported constants are repeated as
   * fields.
   */
  protected readonly accountTypes = ACCOUNT_TYPES;
  protected readonly amountsOfPeople = AMOUNTS_OF_PEOPLE;

  protected openTermsOfUser(event: Event): void {
    event.preventDefault();
    this.#device.openInSystem(this.termsAddress);
  }

  protected next(event: Event): void {
    // An uncancelled submit event would make the browser send the form itself and load a new page,
    // which loses the answers held in memory.
    event.preventDefault();
    this.nextStep.emit();
  }
}
