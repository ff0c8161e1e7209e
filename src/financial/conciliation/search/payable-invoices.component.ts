/*
 * Proposes invoices that the money of a statement line could pay, and hides itself when there are
 * none. Amount, day and search text form the request, and the reply is filtered again and sorted
 * here. The button opens the pay-off popover filled with the received money. If that adds a
 * payment, the key of its transaction is emitted, so that the parent can link it to the line.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import type { Day } from '#core/dates/day';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { agreementRights } from '#core/user/agreement-rights';
import type { Invoice } from '#invoices/invoice';
import { openOn, settles } from '#invoices/invoice-amounts';
import { isOwed } from '#invoices/invoice-choices';
import { InvoiceService } from '#invoices/invoice.service';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';

/** Open invoices that incoming money may pay. Recording the payment books the transaction for the statement line. */
@Component({
  selector: 'payable-invoices',
  imports: [ListTextComponent, LocalizedDatePipe, MoneyAmountComponent, TranslatePipe],
  template: `
    @if (invoices().length) {
      <h3>{{ 'conciliation_open_invoices' | translate }}</h3>
      <ul>
        @for (invoice of invoices(); track invoice.invoice_id) {
          <li>
            <list-text
              [main]="invoice.contact?.name || invoice.description"
              [more]="('invoice_numbered' | translate: invoice) + ' · ' + (invoice.due_date | localizedDate: 'dd/MM')"
            />
            <money-amount [value]="openOn(invoice, day()).open" />
            <button type="button" class="button" (click)="payOff(invoice, $event)">
              {{ 'invoice_pay_off' | translate }}
            </button>
          </li>
        }
      </ul>
    }
  `,
  styleUrl: './proposals.css',
})
export class PayableInvoicesComponent {
  /** The amount received, its day, and the account. */
  readonly value = input.required<number>();
  /**
   * The open amounts are worked out for this day, not for today.
   */
  readonly day = input.required<Day>();
  readonly accountId = input<string>();
  /** The bank's text. */
  readonly words = input('');
  /** Searches for another payer or number. Without it, only invoices of this amount are shown. */
  readonly search = input('');
  /** The key of the payment's transaction. */
  readonly paid = output<string>();

  readonly #service = inject(InvoiceService);
  readonly #navigation = inject(Navigation);
  readonly #mayPay = agreementRights().write;
  protected readonly openOn = openOn;

  readonly #found = rxResource({
    // Undefined keeps the resource idle, so nothing is requested without the right to write or for
    // an amount of 0 or less.
    params: () =>
      this.#mayPay() && this.value() > 0
        ? { value: this.value(), day: this.day(), search_text: this.search().trim() }
        : undefined,
    // A search text replaces the amount both in the request and in the filter. For 100 received,
    // an empty search keeps owed invoices that 100 settles on that day, while a search for "42"
    // keeps all owed ones the server finds, whatever their amount.
    stream: ({ params: { value, day, search_text } }) =>
      this.#service
        .getList({ without_deleted: true, ...(search_text ? { search_text } : { settled_by: value, settled_on: day }) })
        .pipe(
          map(({ invoices }) =>
            invoices
              .filter((invoice) => isOwed(invoice) && (search_text || settles(invoice, day, value)))
              .toSorted((one, other) => one.due_date.localeCompare(other.due_date)),
          ),
        ),
  });
  /**
   * Reading the value of a failed resource throws, hence the check. A failure looks the same as no
   * invoices.
   */
  protected readonly invoices = computed(() => (this.#found.hasValue() ? this.#found.value() : []));

  protected async payOff(invoice: Invoice, event: Event): Promise<void> {
    // Matches the whole word in any case: "PIX RECEBIDO" does, "pixel" doesn't.
    const payment_method = /\bpix\b/i.test(this.words()) ? 'Pix' : undefined;
    const received = { paid_at: this.day(), value: this.value(), account_id: this.accountId(), payment_method };
    const after = await this.#navigation.openPopover('invoice-pay-off', { invoice, received }, { event });
    if (!after) return;
    this.#found.reload();
    // The popover returns the invoice but doesn't say which payment is new, so the keys from
    // before are compared. With 7 and 9 before and 7, 9 and 12 after, 12 is emitted. Without a new
    // key nothing is.
    const known = invoice.payments.map(({ transaction_id }) => transaction_id);
    const payment = after.payments.find(({ transaction_id }) => !known.includes(transaction_id));
    if (payment) this.paid.emit(payment.transaction_id);
  }
}
