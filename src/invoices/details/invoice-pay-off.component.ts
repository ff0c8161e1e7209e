/*
 * Collects day, amount, method and account of a payment and books it on an invoice. The day and
 * any agreed late charges determine the open amount, which in turn fills the suggested value and
 * the text about the rest. A payment passed in as "received" provides the first suggestions
 * instead. payOff() checks the input, waits for the accounts and sends the payment. The screen
 * closes with an invoice both after success and when the invoice turns out to have been changed
 * elsewhere; other failures are shown in the form.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource, toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, filter, firstValueFrom, map, of, throwError } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { addMonths, type Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { RequestError } from '#core/requests/request-error';
import { invoiceAccount } from '#financial/financial-account';
import { FinancialAccountsService } from '#financial/financial-accounts.service';
import { paymentMethods } from '#financial/financial-enums';
import { TransactionDateInputComponent } from '#financial/inputs/transaction/transaction-date-input.component';
import { accountPicker } from '#financial/pickers/account-picker';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { Invoice } from '../invoice';
import { isWaived, openOn } from '../invoice-amounts';
import { paymentMethodOf } from '../invoice-enums';
import { InvoiceService } from '../invoice.service';
import { invoiceRefusals } from '../refusals';

/** Books a payment. Suggests the whole amount that is open on the chosen day. */
@Component({
  selector: 'invoice-pay-off',
  imports: [
    InputValueCurrencyComponent,
    PickFieldComponent,
    SelectFieldComponent,
    TransactionDateInputComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  template: `
    <form novalidate (submit)="$event.preventDefault(); payOff()">
      <h2>{{ 'invoice_numbered' | translate: invoice() }} · {{ invoice().contact?.name }}</h2>
      <transaction-date-input label="paid_at" [helperText]="dayHint()" [date]="day()" (setDate)="day.set($event)" />
      <pick-field
        [label]="'invoice_late_charges' | translate"
        [value]="'' + (due().interest | valueFormat: 'currency')"
        (pick)="changeInterest($event)"
      />
      <input-value-currency
        required
        [label]="'invoice_received_value' | translate"
        [value]="value()"
        (valueChange)="value.set($event === null ? null : +$event)"
      />
      <select-field [label]="'payment_method' | translate" [items]="methods" [(value)]="method" />
      <!-- Users who may not see the accounts leave the choice to the server. -->
      @if (accounts()?.length !== 0) {
        <pick-field
          class="wide"
          [label]="'credit_account' | translate"
          [value]="account()?.name ?? ''"
          [helperText]="choices.error() ? ('landlord_accounts_retry' | translate) : ''"
          [busy]="choices.isLoading()"
          (pick)="pickAccount($event)"
        />
      }
      @if (failure(); as key) {
        <p role="alert">{{ key | translate }}</p>
      } @else if (value() && rest()) {
        <p role="status">
          {{ restText() | translate: { amount: (rest() > 0 ? rest() : -rest()) | valueFormat: 'currency' } }}
        </p>
      }
      <footer>
        <button type="button" class="button" [disabled]="saving()" (click)="screen.close()">
          {{ 'cancel' | translate }}
        </button>
        <button class="button main" cdkFocusInitial [attr.aria-busy]="saving()">
          <i class="icon" [class.turning]="saving()" aria-hidden="true">{{ saving() ? 'autorenew' : 'done' }}</i>
          {{ 'confirm' | translate }}
        </button>
      </footer>
    </form>
  `,
  styleUrl: './small-form.css',
})
export class InvoicePayOffComponent {
  /**
   * Must be a stored invoice, as payOff() sends its invoice_id.
   */
  readonly invoice = input.required<Invoice>();
  readonly received = input<ParamsOf<'invoice-pay-off'>['received']>();
  readonly screen = inject<Screen<Invoice>>(Screen);

  readonly #refusalOf = invoiceRefusals();
  readonly #service = inject(InvoiceService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #today = inject(Dates).today();
  protected readonly methods = paymentMethods;
  readonly #accounts = inject(FinancialAccountsService);
  /**
   * A 403 becomes an empty list, which hides the account field and sends no account. Other errors
   * are passed on, so the list stays undefined and the field remains visible with a hint to retry.
   */
  protected readonly choices = rxResource({
    stream: () =>
      this.#accounts.getAccounts().pipe(
        map((choices) => choices.active_accounts),
        catchError((error: unknown) => (RequestError.from(error).status === 403 ? of([]) : throwError(() => error))),
      ),
  });
  /** Undefined until the accounts have loaded. */
  protected readonly accounts = computed(() => (this.choices.hasValue() ? this.choices.value() : undefined));
  readonly #pickAccount = accountPicker(this.accounts, this.choices);
  /**
   * Emits as soon as no reading is under way. It is created as a field because toObservable()
   * needs an injection context, which payOff() doesn't have.
   */
  readonly #accountsSettled = toObservable(this.choices.isLoading).pipe(filter((isLoading) => !isLoading));

  protected readonly day = linkedSignal<Day | null>(() => this.received()?.paid_at ?? this.#today);
  /** With last year's date, a late payment would have no fine and interest. */
  protected readonly dayHint = computed(() =>
    (this.day() ?? this.#today) < addMonths(this.invoice().due_date, -6) ? 'financial_date_implausible' : '',
  );
  /** Fine and interest that the user has agreed with the payer instead of the calculated ones. */
  readonly #agreed = signal<number | undefined>(undefined);
  /**
   * Without a chosen day today is used, so that the amounts stay defined while the date field is
   * empty.
   */
  protected readonly due = computed(() => openOn(this.invoice(), this.day() ?? this.#today, this.#agreed()));
  /**
   * An invoice that is already overpaid has nothing open, so the suggestion doesn't go below zero.
   */
  readonly #open = computed(() => Math.max(this.due().open, 0));
  /** Follows the open amount until the user types another one. */
  protected readonly value = linkedSignal<number, number | null>({
    source: this.#open,
    computation: (open, before) => {
      // With 1000 open, a received 1015 is below 1500 and is suggested as it is, while 2400 is
      // replaced by 1000. Without a received payment this is simply the open amount.
      const received = this.received()?.value ?? open;
      // A much larger amount pays other invoices too. A slightly larger one may be that of an old bank slip.
      if (!before) return received < 1.5 * open ? received : open;
      // "before" holds the last open amount and the last value. If they differ, the value was
      // typed or received and is kept: 900 stays 900 when another day raises the open amount from
      // 1000 to 1020. If they are equal, the value moves along to 1020.
      return before.value !== before.source ? before.value : open;
    },
  });
  /**
   * Positive if something stays open, negative if too much is paid. For 1000 open and 950 entered,
   * the difference is 50. The subtraction can leave tiny fractions, such as 0.3 - 0.1, which would
   * otherwise count as a rest.
   */
  protected readonly rest = computed(() => toCents(this.#open() - (this.value() ?? 0)));
  protected readonly restText = computed(() => {
    if (this.rest() < 0) return 'invoice_overpaid';
    return isWaived(this.invoice(), this.rest()) ? 'invoice_rest_waived' : 'invoice_rest_open';
  });
  protected readonly method = linkedSignal<string | null>(
    () => this.received()?.payment_method ?? paymentMethodOf[this.invoice().receipt_method],
  );
  /**
   * Prefers the account of the received payment if it is among the loaded ones. It is worked out
   * again when the accounts arrive; a choice by the user then stands until they are read again.
   */
  protected readonly account = linkedSignal(() => {
    const accounts = this.accounts() ?? [];
    return accounts.find(({ db_id }) => db_id === this.received()?.account_id) ?? invoiceAccount(accounts);
  });
  protected readonly saving = signal(false);
  /**
   * Clears the message as soon as the day, value or accounts change. The source builds a new array
   * each time, so it never equals the previous one and the reset can't be skipped.
   */
  protected readonly failure = linkedSignal({
    source: () => [this.day(), this.value(), this.accounts()],
    computation: () => '',
  });

  constructor() {
    // Typed values aren't reported as changes here; what is passed on is whether a payment is
    // being saved.
    keepTyped({ isChanged: () => false, isSaving: this.saving });
  }

  protected async changeInterest(element: Element): Promise<void> {
    const params = { invoice: this.invoice(), day: this.day() ?? this.#today, value: this.due().interest };
    const agreed = await this.#navigation.openPopover('InvoiceInterestValueComponent', params, { element });
    // Undefined means that the popover was left without an answer. Zero must get through, as it
    // waives the charges.
    if (agreed !== undefined) this.#agreed.set(agreed);
  }

  protected async pickAccount(element: Element): Promise<void> {
    const account = await this.#pickAccount(element);
    if (account) this.account.set(account);
  }

  protected async payOff(): Promise<void> {
    // Ignores a second submit while the first is under way, which would book the payment twice.
    if (this.saving()) return;
    const [paid_at, value] = [this.day(), this.value() ?? 0];
    if (!paid_at || paid_at > this.#today) return this.failure.set('invoice_paid_at_invalid');
    // A small rest of an earlier payment can be waived.
    const isOpen = this.#open() > 0 && !isWaived(this.invoice(), this.#open());
    // Zero is accepted if nothing is open or if the open rest may be waived. Otherwise an amount
    // is needed.
    if (!value && isOpen) return this.failure.set('transaction_value_required');
    // Read before the waiting below, so that the amounts sent are those the user confirmed. The
    // open amount goes along unclamped, and interest_value stays undefined unless other charges
    // were agreed.
    const [open_before, interest_value] = [this.due().open, this.#agreed()];
    // Must be set before the first await, or a second submit could slip in while the accounts
    // load.
    this.saving.set(true);
    await firstValueFrom(this.#accountsSettled);
    if (!this.accounts()) {
      // Without the accounts the server would choose one that the user hasn't seen.
      this.saving.set(false);
      // Starts another reading right away. The list stays undefined until it succeeds, so the
      // message set next remains until the accounts are there and then clears itself.
      this.choices.reload();
      return this.failure.set('financial_accounts_not_read');
    }
    // Read after the waiting, because the account may not have been known when the user confirmed.
    const how = { payment_method: this.method() ?? '', account_id: this.account()?.db_id };
    try {
      const payment = { paid_at, value, open_before, interest_value, ...how };
      // On success saving stays true, so the closing form can't be submitted again.
      this.screen.close(await firstValueFrom(this.#service.payOff(this.invoice().invoice_id!, payment)));
    } catch (error) {
      const refusal = this.#refusalOf(error, 'invoice_not_paid_off');
      const isClosed = refusal === 'invoice_error_paid' || refusal === 'invoice_error_canceled';
      // Paid and canceled share one notice, while a change made meanwhile keeps its own text. The
      // notice is needed because the form, where messages usually appear, goes away.
      if (isClosed || refusal === 'invoice_error_changed_meanwhile') {
        // A colleague has changed the invoice. Close, so that the screen below reads it again.
        this.#notices.error(isClosed ? 'invoice_no_longer_open' : refusal, { duration: 6000 });
        return this.screen.close(this.invoice());
      }
      // The form stays open with everything that was entered, and resetting saving allows another
      // try.
      this.failure.set(refusal);
      this.saving.set(false);
    }
  }
}
