/*
 * Edits the price part of the lease draft and keeps the fields that depend on it in step. The
 * component stores nothing itself: its signals are computed from the draft, and its setters write
 * to the draft, which updates those signals in turn. Each setter sends all related fields in a
 * single change, so that a total never stands beside a price per night that belongs to another
 * total.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addMonths, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { DueDayFieldComponent } from '../../inputs/due-day-field.component';
import { errorsByField } from '../../inputs/faults';
import { ReadjustmentFieldComponent } from '../../inputs/readjustment-field.component';
import { BillingMode } from '../../lease-enums';
import { hasNextInvoice, isBeyondEnd } from '../charges/next-invoice';
import { LeaseDraft } from '../lease-draft.service';
import { LeasePaymentOptionComponent } from './lease-payment-option.component';
import { isStayBilled } from './lease-term';
import { LeaseTerms } from './lease-terms.service';

/** The rent and its due day, or the price of a stay and how it is paid. */
@Component({
  selector: 'lease-value-controls',
  imports: [
    ChoiceFieldComponent,
    DueDayFieldComponent,
    FormSectionComponent,
    DayFieldComponent,
    InputValueCurrencyComponent,
    LeasePaymentOptionComponent,
    ReadjustmentFieldComponent,
    SeparateLineComponent,
    SwitchFieldComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-value-controls.component.html',
  styleUrl: '../../inputs/blocks.css',
  styles: `
    #payment-option {
      display: grid;
      gap: 12px;
    }
  `,
})
export class LeaseValueControlsComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly terms = inject(LeaseTerms);

  protected readonly billingModes: BillingMode[] = [BillingMode.Normal, BillingMode.Early];
  protected readonly errors = computed(() => errorsByField(this.draft.firstStepFaults()));
  protected readonly billed = computed(() => isStayBilled(this.draft.lease()));
  /** Warns that months in the past will be billed: the user may have forgotten to set `in_progress`. */
  protected readonly billsPastMonths = computed(() => {
    // With today at 2026-12-28 the limit is 2026-11-28: a start on 2026-11-27 warns, one on the
    // limit itself doesn't. Nor does a lease without a readable start.
    const { has_invoice, in_progress, start_at } = this.draft.lease();
    const start = readDay(start_at);
    return !has_invoice && !in_progress && !!start && start < addMonths(this.draft.today(), -1);
  });
  /** The first day of the next invoice, if that one is the first with the new rent. */
  protected readonly newPriceFrom = computed(() => {
    // `lease` is the form as it stands and `known` is what it is compared with. The result is null
    // unless the lease is stored and has invoices or is in progress, its next invoice isn't beyond
    // the end, and the rent differs from the known one.
    const [lease, known] = [this.draft.lease(), this.draft.known()];
    const runs = known.db_id && (known.has_invoice || known.in_progress);
    const hasNext = hasNextInvoice(lease) && !isBeyondEnd(lease);
    return runs && hasNext && lease.value !== known.value ? lease.next_invoice_start_at : null;
  });

  protected setValue(value: number): void {
    // The value of other leases has no price per night to follow it, so it is stored alone.
    if (!this.draft.isVacationRental()) return this.draft.change({ value });
    const { duration } = this.draft.lease();
    // 2800 for 7 nights gives 400 a night. Without nights the division has no usable result, so
    // the former `daily_value` stays.
    this.draft.change({ value, ...(duration > 0 && { daily_value: toCents(value / duration) }) });
  }

  /**
   * The opposite of `setValue`: 400 a night for 7 nights gives 2800. A duration of 0 makes the
   * total 0, too.
   */
  protected setDailyValue(daily_value: number): void {
    this.draft.change(({ duration }) => ({ daily_value, value: toCents(daily_value * duration) }));
  }

  protected setBillingMode(billing_mode: BillingMode): void {
    // Early billing clears `first_rental_in_next_invoice`. Switching back to the normal mode
    // leaves it cleared, since that branch adds nothing to the change.
    this.draft.change({ billing_mode, ...(billing_mode === 'early' && { first_rental_in_next_invoice: false }) });
  }

  protected setInProgress(in_progress: boolean): void {
    // A lease in progress clears the same flag as early billing does; turning the switch off
    // doesn't restore it.
    this.draft.change({ in_progress, ...(in_progress && { first_rental_in_next_invoice: false }) });
  }
}
