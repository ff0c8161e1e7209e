import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addMonths } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { DueDayFieldComponent } from '#leases/inputs/due-day-field.component';
import { ReadjustmentFieldComponent } from '#leases/inputs/readjustment-field.component';
import type { ReadjustmentIndex } from '#leases/lease';
import { withIndex } from '#leases/readjustment-day';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { WITHOUT_READJUSTMENT } from '../contract';
import { ContractBillingModeEnum } from '../contract-enums';
import { isProportional } from '../next-invoice';
import { ContractDraft } from './contract-draft.service';

/** Value and due dates of the contract, and how far it had come when it was entered. */
@Component({
  selector: 'contract-value-controls',
  imports: [
    ChoiceFieldComponent,
    DueDayFieldComponent,
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    ReadjustmentFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './contract-value-controls.component.html',
  styleUrl: '../../leases/inputs/blocks.css',
})
export class ContractValueControlsComponent {
  protected readonly draft = inject(ContractDraft);

  protected readonly billingModes: ContractBillingModeEnum[] = [
    ContractBillingModeEnum.Normal,
    ContractBillingModeEnum.Early,
  ];
  protected readonly noIndex = WITHOUT_READJUSTMENT;
  protected readonly allowProportionalInNext = computed(() => isProportional(this.draft.contract()));
  /**
   * Warns if the start is long past: the user may have forgotten to mark the contract as already running, and all its
   * months would be billed again.
   */
  protected readonly billsPastMonths = computed(() => {
    const { has_invoice, in_progress, start_at } = this.draft.contract();
    const begins = !has_invoice && !in_progress && !this.draft.isDailySignature();
    return begins && !!start_at && start_at < addMonths(this.draft.today(), -1);
  });
  protected readonly priceLabel = computed(() => {
    if (this.draft.isSale()) return 'contract_sale_installment_value';
    return this.draft.isDailySignature() ? 'daily_installment_value' : 'monthly_installment_value';
  });

  /** Prices keep all their digits, for example a third of 100, but fields show cents. */
  protected shown(amount: number): number | null {
    return toCents(amount) || null;
  }

  protected setPrice(price: number): void {
    this.draft.change(this.draft.isDailySignature() ? { daily_value: price } : { monthly_value: price });
  }

  protected setIndex(index: ReadjustmentIndex): void {
    this.draft.change(withIndex(this.draft.contract(), index, this.draft.today()));
  }

  protected takeUsualIndex(annual_readjustment: ReadjustmentIndex): void {
    if (!this.draft.contract().annual_readjustment) this.draft.suggest({ annual_readjustment });
  }
}
