/*
 * Lets the user choose how a stay is paid, and shows the installments that result. The fields and
 * rows read from the lease draft and from the terms service, and hand every edit to that service,
 * which changes the draft and asks the server for new installments where needed. The answer comes
 * back through the draft, so this class keeps no state of its own. If the installments stop adding
 * up to the price, a warning offers to calculate them again.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { VacationRentalReceiptMethod } from '../../lease-enums';
import { totalOf } from '../../stay-installments';
import { LeaseDraft } from '../lease-draft.service';
import { InstallmentRowsComponent } from './installment-rows.component';
import { addsUpTo } from './installments';
import { isStayBilled } from './lease-term';
import { LeaseTerms } from './lease-terms.service';

/** Whether a stay is paid at once or in installments. Read-only once an installment has an invoice. */
@Component({
  selector: 'lease-payment-option',
  imports: [ChoiceFieldComponent, InputFieldComponent, InstallmentRowsComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <div class="fields">
      <choice-field
        label="stay_payment"
        prefix="stay_payment_"
        [options]="methods"
        [disabled]="billed()"
        [value]="option().method"
        (valueChange)="terms.setMethod($event)"
      />
      <input-field
        mask="days"
        defaultValue="1"
        [label]="'installments_amount' | translate"
        [disabled]="billed()"
        [value]="option().method === 'in_cash' ? 1 : terms.installmentsAmount()"
        (valueChange)="terms.setInstallmentsAmount($event === null ? null : +$event)"
      />
    </div>
    <div class="parts">
      <installment-rows
        [class.waiting]="terms.installmentsLoading()"
        [installments]="option().installments"
        [fixed]="billed()"
        (installmentsChange)="terms.setInstallments($event)"
      />
      @if (terms.installmentsLoading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      }
    </div>
    @if (differs() && !billed()) {
      <p class="warning" role="status">
        {{ 'installments_sum_is' | translate: { sum: total() | valueFormat: 'currency' } }}
        <button type="button" class="text-link" (click)="terms.calculateInstallments()">
          {{ 'installments_calculate_again' | translate }}
        </button>
      </p>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .parts {
      display: grid;
    }
    .parts > * {
      grid-area: 1 / 1;
    }
    /* The old rows keep their place, so that the form doesn't jump. */
    .waiting {
      visibility: hidden;
    }
    .spinner {
      place-self: center;
    }
  `,
  host: { id: 'lease-payment-container' },
})
export class LeasePaymentOptionComponent {
  /**
   * The number of installments lives in this service, not in the lease. When paid in cash the
   * field shows 1 whatever the service holds; typing a number there also switches the method to
   * installments.
   */
  protected readonly terms = inject(LeaseTerms);
  readonly #draft = inject(LeaseDraft);

  protected readonly methods = Object.values(VacationRentalReceiptMethod);
  protected readonly option = computed(() => this.#draft.lease().vacation_rental_receipt_option);
  /**
   * One installment with an invoice is enough to lock the method, the number and the rows, and to
   * hide the warning about the sum.
   */
  protected readonly billed = computed(() => isStayBilled(this.#draft.lease()));
  protected readonly total = computed(() => totalOf(this.option().installments));
  /**
   * Stays false while new installments are loading, because the old ones would be compared with a
   * price they weren't made for. With a price of 900 and rows of 300, 300 and 200, the warning
   * shows their sum of 800.
   */
  protected readonly differs = computed(
    () => !this.terms.installmentsLoading() && !addsUpTo(this.option().installments, this.#draft.lease().value),
  );
}
