/*
 * Shows the price of the signature, the cost of SMS and WhatsApp messages where there is any, and
 * the total. All amounts come in through two inputs, and the free mark and the total are computed
 * from them, so nothing has to be refreshed by hand.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { sumMoney } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { DocumentFeeValues } from '../../document';

/** The bill for an electronic signature. */
@Component({
  selector: 'fee-lines',
  imports: [TranslatePipe, ValueFormatPipe],
  template: `
    @let fees = totals();
    <dl>
      <dt>{{ 'electronic_signature' | translate }}</dt>
      <dd class="document-fee-value" [class.free]="free_document()">
        {{ free_document() ? ('document_free' | translate) : (documentValue() | valueFormat: 'currency') }}
      </dd>
      @if (fees?.sms_value) {
        <dt>{{ 'sms_values' | translate }} ({{ fees?.sms_count }})</dt>
        <dd>{{ fees?.sms_value | valueFormat: 'currency' }}</dd>
      }
      @if (fees?.whatsapp_value) {
        <dt>{{ 'whats_values' | translate }} ({{ fees?.whatsapp_count }})</dt>
        <dd>{{ fees?.whatsapp_value | valueFormat: 'currency' }}</dd>
      }
      <dt class="total">{{ 'total' | translate }}</dt>
      <dd class="total">{{ totalValue() | valueFormat: 'currency' }}</dd>
    </dl>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: 1fr auto;
      gap: 8px 0;
      margin: 0;
    }
    dd {
      margin: 0;
      padding-inline-start: 16px;
      font-variant-numeric: tabular-nums;
      text-align: end;
    }
    .free {
      color: var(--good);
      font-weight: 550;
    }
    .total {
      padding-block-start: 8px;
      border-block-start: 1px solid var(--line);
      font-weight: 650;
    }
  `,
})
export class FeeLinesComponent {
  readonly documentValue = input<number>();
  /**
   * A message line appears only if its value isn't zero. Its count is shown within that line, so a
   * count with a value of 0 stays hidden.
   */
  readonly totals = input<DocumentFeeValues>();

  /**
   * Compares strictly with 0, so a value that hasn't arrived yet (undefined) isn't announced as
   * free.
   */
  protected readonly free_document = computed(() => this.documentValue() === 0);
  /**
   * A free document can still cost something: with a document value of 0, SMS for 1.05 and
   * WhatsApp for 0.90, the total is "1.95". The result is a string with two decimals, which the
   * template's pipe then formats as currency.
   */
  protected readonly totalValue = computed(() =>
    sumMoney([this.documentValue(), this.totals()?.sms_value, this.totals()?.whatsapp_value]).toFixed(2),
  );
}
