/*
 * Finds earlier payments for landlords that incoming money may be giving back, and books the money
 * to the landlord's account again. Amount, day and account lead to a search over the days before,
 * from which `notReturned` drops the payments already offset by a credit. After the user confirms,
 * `creditAgain` creates the credit, empties the proposals and looks up the new transaction. Its
 * key goes to the parent through `credited`, possibly as undefined.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { addDays, type Day } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { agreementRights } from '#core/user/agreement-rights';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { ConciliationService } from '../../conciliation.service';
import type { FinancialAccount } from '../../financial-account';
import type { FinancialTransaction } from '../../financial-transaction';
import { FinancialTransactionsService } from '../../financial-transactions.service';
import { fillLandlordTransaction } from '../../landlords/landlord-account';
import { LandlordAccountsService } from '../../landlords/landlord-accounts.service';
import { LandlordTransactionsService } from '../../landlords/landlord-transactions.service';
import { refusalOf } from '../../refusals';

/** How long banks and suppliers may take to send money back. */
const DAYS = 30;

/**
 * The landlords' payments that weren't credited again. `transactions` all have the same amount. A credit whose link to the
 * statement was undone is open again, but still there.
 */
function notReturned(transactions: readonly FinancialTransaction[]): FinancialTransaction[] {
  // The account is needed to pair credits with payments, and later to book the new credit.
  const ofLandlords = transactions.filter((one) => one.landlord_account_id && one.contact);
  // Holds one entry per credit, so an account with two credits is in it twice.
  const credited = ofLandlords.filter((one) => one.transaction_type === 'income').map((one) => one.landlord_account_id);
  // Each credit cancels one payment to the same landlord account. With payments to A, A and B and
  // one credit to A, the first A uses up the credit and is dropped, while the second A and B
  // remain.
  return ofLandlords.filter(({ transaction_type, paid, landlord_account_id }) => {
    // Must come before the search in `credited`, or an unpaid expense or the credit itself would
    // use up an entry.
    if (transaction_type !== 'expense' || !paid) return false;
    const place = credited.indexOf(landlord_account_id);
    if (place >= 0) credited.splice(place, 1);
    return place < 0;
  });
}

/**
 * Payouts and landlords' costs of the same amount, which the incoming money may return. It is the landlord's, so booking
 * it as the agency's income would be wrong.
 */
@Component({
  selector: 'returned-money',
  imports: [ListTextComponent, LocalizedDatePipe, TranslatePipe],
  template: `
    @if (payments().length) {
      <h3>{{ 'conciliation_returned' | translate }}</h3>
      <ul>
        @for (payment of payments(); track payment.transaction_id) {
          <li>
            <list-text
              [main]="payment.contact?.name || payment.description"
              [more]="payment.description + ' · ' + (payment.paid_at | localizedDate: 'dd/MM')"
            />
            <button type="button" class="button" [disabled]="busy()" (click)="creditAgain(payment)">
              {{ 'conciliation_credit_again' | translate }}
            </button>
          </li>
        }
      </ul>
    }
  `,
  styleUrl: './proposals.css',
})
export class ReturnedMoneyComponent {
  /** The amount received, its day, and the account. */
  readonly value = input.required<number>();
  readonly day = input.required<Day>();
  readonly account = input.required<FinancialAccount>();
  /** The key of the credit's transaction, if the server has found it. */
  readonly credited = output<string | undefined>();

  readonly #transactions = inject(FinancialTransactionsService);
  readonly #accounts = inject(LandlordAccountsService);
  readonly #entries = inject(LandlordTransactionsService);
  readonly #matches = inject(ConciliationService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #format = new ValueFormatPipe();
  readonly #mayCredit = agreementRights().write;
  protected readonly busy = signal(false);

  readonly #found = rxResource({
    params: () =>
      this.#mayCredit() ? { value: this.value(), day: this.day(), account_id: this.account().db_id } : undefined,
    // Searches from 30 days before the money's day up to that day: for 31 March, from 1 March. The
    // exact comparison of `value` afterwards gives `notReturned` the equal amounts it relies on.
    stream: ({ params: { value, day, account_id } }) =>
      this.#transactions
        .getList({
          start_at: addDays(day, -DAYS),
          end_at: day,
          account_id,
          value,
        })
        .pipe(map(({ transactions }) => notReturned(transactions.filter((one) => one.value === value)))),
  });
  /**
   * A failed search counts as no proposals, since reading the value of a failed resource would
   * throw.
   */
  protected readonly payments = computed(() => (this.#found.hasValue() ? this.#found.value() : []));

  protected async creditAgain(payment: FinancialTransaction): Promise<void> {
    if (this.busy()) return;
    // Set before the first await, so a second click can't book the credit twice. `finally`
    // releases it on success, on failure and when the user says no.
    this.busy.set(true);
    try {
      const { contact_name, landlord_account_id } = await firstValueFrom(
        this.#accounts.get(payment.landlord_account_id!),
      );
      const params = { name: contact_name, amount: this.#format.transform(this.value(), 'currency') };
      const question = { title: 'conciliation_credit_again', message: 'conciliation_credit_again_text', params };
      if (!(await this.#dialogs.confirm({ ...question, yes: 'confirm', no: 'cancel' }))) return;
      const { contact, category, subcategory, description } = payment;
      const { db_id, name } = this.account();
      // Amount and day are those of the incoming money. Contact and categories are taken from the
      // payment, so the credit offsets it under the same headings.
      const credit = fillLandlordTransaction({
        transaction_type: 'income',
        value: this.value(),
        paid_at: this.day(),
        description: `${this.#texts.getTranslation('conciliation_returned_entry')}: ${description}`,
        account_credit: { db_id, name },
        ...{ contact, category, subcategory },
      });
      // If this fails, the proposals stay and the error is shown. Nothing has been booked before
      // this step.
      await firstValueFrom(this.#entries.create(landlord_account_id, credit));
      // Don't offer it a second time.
      this.#found.set([]);
      // The server doesn't return the key.
      const matching = this.#matches.getConciliationMatch(this.day(), this.value(), db_id);
      // The credit exists by now, so a failed lookup must not reach the outer `catch`, which would
      // report that creating it failed. An empty list leaves `last` undefined, and that is still
      // emitted.
      const matches = await firstValueFrom(matching).catch(() => []);
      // Takes the highest key as the newest. The keys are compared as numbers: of "9" and "10" it
      // picks "10", where sorting as text would put "9" on top.
      const [last] = matches.map(({ transaction_id }) => transaction_id).sort((one, other) => +other - +one);
      this.credited.emit(last);
    } catch (error) {
      this.#notices.error(refusalOf(error, 'transaction_error_create'), { duration: 5000 });
    } finally {
      this.busy.set(false);
    }
  }
}
