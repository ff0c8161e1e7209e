import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addMonths } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { ReadjustmentFieldComponent } from '#leases/inputs/readjustment-field.component';
import type { ReadjustmentIndex } from '#leases/lease';
import { dueDays } from '#leases/lease-enums';
import { withIndex } from '#leases/readjustment-day';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ContractBillingModeEnum } from '../contract-enums';
import { isDueDate, isProportional } from '../next-invoice';
import { ContractDraft } from './contract-draft.service';

/** Value and due dates of the contract, and how far it had come when it was entered. */
@Component({
  selector: 'contract-value-controls',
  imports: [
    ChoiceFieldComponent,
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    ReadjustmentFieldComponent,
    SelectFieldComponent,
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
  protected readonly dueDays = dueDays;
  protected readonly noIndex = { name: '', db_id: null };
  protected readonly isProportional = isProportional;
  protected readonly hasInstallment = computed(() => this.draft.isSale() && this.draft.contract().in_progress);
  /** The user has emptied the field for the current installment since it was shown. */
  protected readonly lacksInstallment = linkedSignal({ source: this.hasInstallment, computation: () => false });
  /** Only the choice of a due day unlocks the switch. */
  protected readonly allowProportionalInNext = signal(false);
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

  protected setDueDay(due_day: string): void {
    this.draft.change({ due_day });
    const { start_at } = this.draft.contract();
    this.allowProportionalInNext.set(!!start_at && !isDueDate(due_day, start_at));
  }

  protected setInstallment(typed: number): void {
    this.lacksInstallment.set(!typed);
    this.draft.changeInstallment(typed);
  }

  protected setIndex(index: ReadjustmentIndex): void {
    this.draft.change(withIndex(this.draft.contract(), index, this.draft.today()));
  }

  protected takeUsualIndex(annual_readjustment: ReadjustmentIndex): void {
    if (!this.draft.contract().annual_readjustment) this.draft.suggest({ annual_readjustment });
  }
}
