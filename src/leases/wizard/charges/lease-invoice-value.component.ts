/*
 * Renders what will be billed next from the shared `LeaseDraft`, while `NextInvoice` supplies the
 * loading and failure states and handles edits and retries. The template takes the first branch
 * that fits: a stay that isn't canceled, a lease billed to its end, then an active lease or one in
 * progress. A canceled stay fits none of them, and the style hides the empty host.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { wasBilledElsewhere } from '../../has-run';
import { NextInvoiceBoxComponent } from '../../inputs/next-invoice-box.component';
import { LeaseDraft } from '../lease-draft.service';
import { timeOf } from '../terms/lease-term';
import { stayInvoices } from './lease-items';
import { isBeyondEnd, isProportional } from './next-invoice';
import { NextInvoice } from './next-invoice.service';

/** Shows the next invoice of a lease, or all invoices of a vacation rental. */
@Component({
  selector: 'lease-invoice-value',
  imports: [NextInvoiceBoxComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let lease = draft.lease();
    @if (draft.isVacationRental() && lease.status !== 'canceled') {
      <next-invoice-box heading="stay_invoices_title" [value]="stay().invoicesValue">
        <p>
          {{ 'rental' | translate }} {{ 'invoice_reference_abbreviated' | translate }} {{ written(lease.start_at) }}
          {{ 'date_to' | translate }} {{ written(lease.end_at) }}
        </p>
        @let count = toBill();
        @if (count && (stay().diferenceValues || stay().invoicesValue)) {
          <p class="note">
            {{ (count > 1 ? 'will_be_generated' : 'will_be_generated2') | translate }} {{ count }}
            @if (stay().diferenceValues) {
              {{ (count > 1 ? 'invoices' : 'invoice') | translate }},
            } @else {
              {{ (count > 1 ? 'invoices_worth' : 'invoice_worth') | translate }}
              {{ stay().invoicesValue | valueFormat: 'currency' }},
            }
            {{ 'lease_automatic_invoices_when_completion' | translate }}
          </p>
        }
      </next-invoice-box>
    } @else if (isOver()) {
      <next-invoice-box>
        <p>{{ 'lease_no_next_invoice' | translate }}</p>
      </next-invoice-box>
    } @else if (lease.status === 'active' || lease.status === 'in_progress') {
      <next-invoice-box
        [value]="lease.next_invoice_value"
        [startAt]="lease.next_invoice_start_at"
        [endAt]="lease.next_invoice_end_at"
        [dueDate]="lease.next_invoice_due_date"
        [generateIn]="lease.status === 'active' ? lease.next_invoice_generate_in : null"
        [loading]="next.nextInvoiceTotalLoading()"
        [editable]="editable()"
        (editInvoiceReference)="next.onEditInvoiceReference($event)"
      >
        @if (next.failed()) {
          <p class="warning">
            {{ 'next_invoice_calculate_error' | translate }}
            <button type="button" class="text-link" (click)="next.nextInvoiceTotalUpdate()">
              {{ 'try_again' | translate }}
            </button>
          </p>
        }
      </next-invoice-box>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    :host(:empty) {
      display: none;
    }
    p {
      margin: 0;
    }
  `,
})
export class LeaseInvoiceValueComponent {
  protected readonly draft = inject(LeaseDraft);
  protected readonly next = inject(NextInvoice);
  readonly #dates = inject(Dates);

  /**
   * A lease with a `db_id` can be edited in any case. Without one, `isProportional` or
   * `wasBilledElsewhere` has to allow it.
   */
  protected readonly editable = computed(
    () => !!this.draft.lease().db_id || isProportional(this.draft.lease()) || wasBilledElsewhere(this.draft.lease()),
  );
  protected readonly isOver = computed(() => {
    const lease = this.draft.lease();
    // A missing start ends the billing only together with an earlier invoice; alone it isn't
    // enough.
    const billedToEnd = isBeyondEnd(lease) || (lease.has_invoice && !lease.next_invoice_start_at);
    // Without the loading check, the message that no invoice follows could show while a new total
    // is still on its way.
    return lease.status === 'active' && billedToEnd && !this.next.nextInvoiceTotalLoading();
  });
  protected readonly stay = computed(() => stayInvoices(this.draft.lease()));
  /**
   * Installments with an `invoice_id` are billed already: of three with one billed, the note
   * announces 2. At 0 the template leaves the note out.
   */
  protected readonly toBill = computed(
    () => this.draft.lease().vacation_rental_receipt_option.installments.filter((part) => !part.invoice_id).length,
  );

  /**
   * Takes the day from the first ten characters, so it isn't shifted by a time zone here, and the
   * time from the whole text. If `timeOf` gives 14:00 for a moment on 2024-02-10, the result is
   * 10/02/2024 14:00h.
   */
  protected written(moment: string): string {
    return `${this.#dates.format(moment.slice(0, 10), 'dd/MM/yyyy')} ${timeOf(moment)}h`;
  }
}
