/*
 * Gives the template of the fee form its choices, its error messages and the figures derived from
 * the lease. The derived values are computed from the shared draft, so they follow a change made
 * in another part of the wizard without being called. The management type is written from here,
 * while LeaseFees has the methods that change an amount together with its percentage.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { errorsByField } from '../../inputs/faults';
import { ManagementFeeField, type ManagementType, managementTypes } from '../../lease-enums';
import { LeaseDraft } from '../lease-draft.service';
import {
  beginsRentFree,
  installmentHasLinkInvoice,
  installmentTotalValue,
  isFeeBase,
  managementFaults,
  paidInTime,
  percentageOf,
} from './fees';
import { LeaseFees } from './lease-fees.service';
import { leavesDebt } from './onlending';

/** The agency's fee on each rent and on the first rent, which may be split into installments. */
@Component({
  selector: 'lease-fee-controls',
  imports: [
    ChoiceFieldComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-fee-controls.component.html',
  styleUrl: '../../inputs/blocks.css',
})
export class LeaseFeeControlsComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly fees = inject(LeaseFees);

  protected readonly beginsRentFree = beginsRentFree;
  protected readonly isFeeBase = isFeeBase;
  protected readonly types = managementTypes;
  protected readonly fields = ManagementFeeField;
  /**
   * The strings "1" to "10". LeaseFees.setInstallmentsAmount takes a number, so a choice has to be
   * converted first.
   */
  protected readonly counts = Array.from({ length: 10 }, (_, i) => String(i + 1));
  protected readonly errors = computed(() => errorsByField(managementFaults(this.draft.lease())));
  protected readonly billed = computed(() => installmentHasLinkInvoice(this.draft.lease()));
  protected readonly rest = computed(() => {
    const value = installmentTotalValue(this.draft.lease());
    // The percentage refers to the rent, not to the fee: 1,500 on a rent of 3,000 is 50.
    return { value, percent: percentageOf(value, this.draft.lease().value) };
  });

  protected readonly paidInTime = computed(() => paidInTime(this.draft.lease()));
  protected readonly leavesDebt = computed(() => leavesDebt(this.draft.lease(), this.draft.pjBankAccountType()));

  protected setManagementType(management_type: ManagementType): void {
    // The other fee fields are spread first, so amounts and percentages survive a switch to
    // another type and back.
    this.draft.change(({ management_fee }) => ({ management_fee: { ...management_fee, management_type } }));
  }
}
