import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { grossByAmount, grossByPercent, withBase, withValue } from '../commission-amounts';
import type { Deal, DealGuarantee } from '../deal';
import type { PipelineType } from '../deal-enums';
import { AmountFieldComponent } from '../inputs/amount-field.component';

const GUARANTEES: (keyof DealGuarantee)[] = ['guarantor', 'bail', 'surety_bond', 'bond_application', 'credpago'];

/** The deal's value, the buyer's entry value and income, and the agency's commission. */
@Component({
  selector: 'deal-form-data',
  imports: [AmountFieldComponent, FormSectionComponent, PickerFieldComponent, TranslatePipe],
  template: `
    <form-section heading="deal_amounts">
      <div class="fields">
        <amount-field
          [label]="'value' | translate"
          [requiredText]="pipelineType() === 'cards' ? '' : 'deal_creating_value_error'"
          [amount]="deal().value"
          (focusin)="beforeTyping = deal()"
          (typed)="setValue($event)"
        />
        @if (interest() === 'buy') {
          <amount-field
            [label]="'entry_value' | translate"
            [amount]="deal().entry_value"
            (typed)="change({ entry_value: $event })"
            (focusout)="setEntryValue()"
          />
          <amount-field
            [label]="'monthly_income' | translate"
            [amount]="deal().monthly_income"
            (typed)="change({ monthly_income: $event || null })"
          />
        }
      </div>
      @if (interest() === 'rent') {
        <picker-field
          [label]="'rental_guarantee' | translate"
          [text]="propertyGuarantees() || ('none' | translate)"
          (asked)="openGaranteesOptions()"
        />
      }
      @if (pipelineType() !== 'cards') {
        <div class="fields">
          <amount-field
            percent
            [label]="'commission_percent' | translate"
            [disabled]="blockCommission()"
            [amount]="deal().commission_percent"
            (typed)="setCommissionPercent($event)"
          />
          <amount-field
            [label]="'commission' | translate"
            [disabled]="blockCommission()"
            [amount]="deal().commission"
            (typed)="setCommissionValue($event)"
          />
        </div>
      }
    </form-section>
  `,
  styleUrl: '../inputs/field-rows.css',
  styles: `
    :host {
      --least-field: 150px;
    }
  `,
})
export class DealFormDataComponent {
  readonly deal = model.required<Deal>();
  readonly pipelineType = input<PipelineType>();
  readonly blockCommission = input(false);

  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  protected readonly interest = computed(() => (this.pipelineType() === 'default' ? this.deal().interest : undefined));
  readonly #chosen = computed(() => GUARANTEES.filter((key) => this.deal().guarantee[key]));
  protected readonly propertyGuarantees = computed(() =>
    this.#chosen()
      .map((key) => this.#texts.getTranslation(key))
      .join(', '),
  );
  /**
   * The deal from before the user began to type a value. Otherwise the first digit would already change the percentage.
   */
  protected beforeTyping?: Deal;

  protected change(changes: Partial<Deal>): void {
    this.deal.update((deal) => withBase(deal, changes));
  }

  protected setValue(value: number): void {
    this.deal.update((deal) => withValue(deal, value, this.beforeTyping));
  }

  protected setEntryValue(): void {
    const { value, entry_value } = this.deal();
    if (value < (entry_value ?? 0)) this.change({ entry_value: value });
  }

  protected setCommissionPercent(percent: number): void {
    this.change(grossByPercent(this.deal(), percent));
  }

  protected setCommissionValue(amount: number): void {
    this.change(grossByAmount(this.deal(), amount));
  }

  protected async openGaranteesOptions(): Promise<void> {
    const choices = GUARANTEES.map((key) => ({ value: key, name: key }));
    const keys = await this.#dialogs.chooseSeveral({ title: 'rental_guarantee' }, choices, this.#chosen());
    if (!keys) return;
    const flags = GUARANTEES.map((key) => [key, keys.includes(key)]);
    this.change({ guarantee: Object.fromEntries(flags) as DealGuarantee });
  }
}
