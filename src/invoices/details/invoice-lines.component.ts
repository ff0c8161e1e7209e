/*
 * Lists what an invoice is made up of, what was paid on it and what goes on to the landlords.
 * Items come first, then late charges if there are any, and a total calculated here. The discount
 * decides two things at once: whether discount items are struck through and how much the total is
 * reduced. An overpaid amount follows the payments as a negative line. Payouts are left out for
 * canceled and deleted invoices, and a click on one emits it for the parent to open.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { sumMoney } from '#core/money/money';
import { type Invoice, type InvoiceOnlending, isDiscount } from '../invoice';
import { amountDueOn } from '../invoice-amounts';

/** The items, payments and payouts to landlords of an invoice. */
@Component({
  selector: 'invoice-lines',
  imports: [DetailsCardComponent, MoneyAmountComponent, TranslateKnownPipe, TranslatePipe, ValueFormatPipe],
  template: `
    @let record = invoice();
    <details-card [heading]="'invoice_items' | translate">
      @for (item of record.items; track $index) {
        <div class="line" [class.lapsed]="isDiscount(item) && !discount()">
          <span>
            {{ item.description }}
            @if (isDiscount(item)) {
              <small>{{ 'item_until_due_date' | translate }}</small>
            } @else if (record.lease) {
              <small>{{ 'lease_item_behavior_' + item.behavior | translate }}</small>
            }
          </span>
          <money-amount plain [value]="item.value" />
        </div>
      }
      @if (record.interest_value) {
        <div class="line">
          <span>{{ 'invoice_late_charges' | translate }}</span><money-amount plain [value]="record.interest_value" />
        </div>
      }
      <div class="line sum">
        <span>{{ 'total' | translate }}</span><money-amount plain [value]="total()" />
      </div>
    </details-card>
    @if (record.payments.length) {
      <details-card [heading]="'invoice_payments' | translate">
        @for (payment of record.payments; track payment.transaction_id) {
          <div class="line">
            <span
              >{{ payment.paid_at | valueFormat: 'date'
              }}<small>{{ payment.payment_method | translateKnown }}</small></span
            >
            <money-amount [value]="payment.value" />
          </div>
        }
        @if (record.overpaid_value; as value) {
          <div class="line">
            <span>{{ 'invoice_overpaid_credit' | translate }}</span><money-amount plain [value]="-value" />
          </div>
        }
      </details-card>
    }
    @if (record.onlendings.length && record.status !== 'canceled' && record.status !== 'deleted') {
      <details-card [heading]="'onlending' | translate">
        @for (item of record.onlendings; track item.landlord_account_id) {
          <button type="button" class="line" (click)="landlordChosen.emit(item)">
            <span>
              {{ item.name }}
              @if (item.fee) {
                <small>{{
                  'invoice_less_fee'
                    | translate
                      : { value: item.value | valueFormat: 'currency', fee: item.fee | valueFormat: 'currency' }
                }}</small>
              }
            </span>
            <money-amount plain [value]="item.total" />
            <i class="icon" aria-hidden="true">chevron_right</i>
          </button>
        }
      </details-card>
    }
  `,
  styleUrl: './invoice-cards.css',
  styles: `
    .lapsed money-amount {
      color: var(--ink-quiet);
      text-decoration: line-through;
    }
  `,
})
export class InvoiceLinesComponent {
  /**
   * Items are tracked by position, but payments by transaction_id and payouts by
   * landlord_account_id, so these must be unique within an invoice.
   */
  readonly invoice = input.required<Invoice>();
  readonly landlordChosen = output<InvoiceOnlending>();

  /**
   * Taken once when the component is created, so the day doesn't move on while the invoice stays
   * open.
   */
  readonly #today = inject(Dates).today();
  /**
   * The template can call only members of the class, hence this field for the imported function.
   */
  protected readonly isDiscount = isDiscount;
  /** The discount for paying in time, if the payer got it or can still get it. */
  protected readonly discount = computed(
    () => amountDueOn(this.invoice(), this.invoice().paid_at ?? this.#today).discount,
  );
  /**
   * The original value is the sum before the discount, which is why the discount is subtracted.
   * With 1000, a discount of 50 and no charges the total is 950. Once the discount has lapsed it
   * is 0, and with 21 of late charges the total becomes 1021. The day of payment decides for a
   * paid invoice, so its total doesn't change when it is opened later.
   */
  protected readonly total = computed(() =>
    sumMoney([this.invoice().original_value, -this.discount(), this.invoice().interest_value]),
  );
}
