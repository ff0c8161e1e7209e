/*
 * Runs the transaction form: it holds the record being edited beside the stored one and works out
 * from their difference what is unsaved, what to ask and what to send. The form fields write into
 * the record, while the type, repetition and payment handlers pass it through the draft functions.
 * Saving waits for uploads, asks for the needed confirmations, then creates or updates and closes
 * the screen with the id and day. A default that the form sets by itself has to go into both
 * records, or it counts as a change by the user.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, map, type Observable, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE, LARGE_FORM } from '#core/navigation/modal-sizes';
import { agreementRights } from '#core/user/agreement-rights';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import type { TransactionType } from '#core/user/user-rules';
import { editsOf } from '#core/utils/edited-over';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { preferredAccount } from '../financial-account';
import { FinancialAccountsService } from '../financial-accounts.service';
import { categoryNames } from '../financial-category';
import { RepeatTypeEnum, TransactionFormTypeEnum } from '../financial-enums';
import { FinancialRights } from '../financial-rights.service';
import type { FinancialTransaction } from '../financial-transaction';
import { FinancialTransactionsService, type RepeatOptions } from '../financial-transactions.service';
import { TransactionFileInputComponent } from '../inputs/attachments-box';
import { TransactionDateInputComponent } from '../inputs/transaction/transaction-date-input.component';
import { TransactionHistoryComponent } from '../inputs/transaction/transaction-history.component';
import {
  confirmRepeatTransactionOnUpdate,
  TransactionRepeatComponent,
} from '../inputs/transaction/transaction-repeat.component';
import { TransactionTagsInputComponent } from '../inputs/transaction/transaction-tags-input.component';
import { TransactionValueInputComponent } from '../inputs/transaction/transaction-value-input.component';
import { categoryPicker } from '../pickers/category-picker';
import { refusalTexts } from '../refusals';
import { TransactionActions } from '../transaction-actions.service';
import { dayOfTransaction, isSettled, ordersPayment, paysInvoice } from '../transaction-status';
import {
  accountOf,
  copyOf,
  isDoneByItself,
  newTransaction,
  transactionRules,
  withAccount,
  withKind,
  withDividedCommission,
  withPayment,
  withRepetition,
} from './transaction-draft';
import { TransactionPartiesComponent } from './transaction-parties.component';

/** Creates or edits an income, an expense or a transfer. */
@Component({
  selector: 'transaction-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    OptionChipsComponent,
    PickFieldComponent,
    ReadingNoteComponent,
    TransactionDateInputComponent,
    TransactionFileInputComponent,
    TransactionHistoryComponent,
    TransactionPartiesComponent,
    TransactionRepeatComponent,
    TransactionTagsInputComponent,
    TransactionValueInputComponent,
    TranslatePipe,
  ],
  templateUrl: './transaction-form.component.html',
  styleUrls: ['../../widgets/forms/form-columns.css', '../inputs/field-pairs.css', './transaction-form.component.css'],
})
export class TransactionFormComponent {
  /**
   * May be partial for a new transaction or a copy, whose gaps are filled. When editing it is used
   * as it stands, so the opener has to pass the complete record.
   */
  readonly transaction = input<Partial<FinancialTransaction>>();
  readonly formType = input<TransactionFormTypeEnum>();
  readonly screen = inject<Screen<{ transaction_id: string; day?: Day }>>(Screen);

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialTransactionsService);
  readonly #accounts = inject(FinancialAccountsService);
  readonly #actions = inject(TransactionActions);
  readonly #rights = inject(FinancialRights);
  readonly #navigation = inject(Navigation);
  readonly #chooseCategory = categoryPicker();
  readonly #dialogs = inject(Dialogs);
  /**
   * Read once, so that the defaults and the validation rules of this form work with the same day.
   */
  readonly #today = inject(Dates).today();
  protected readonly files = viewChild(TransactionFileInputComponent);

  /**
   * The opener's form type wins; otherwise a transaction id means editing. It is writable because
   * duplicate() turns an open edit into a copy.
   */
  protected readonly mode = linkedSignal(
    () => this.formType() ?? TransactionFormTypeEnum[this.transaction()?.transaction_id ? 'Edit' : 'New'],
  );
  protected readonly editing = computed(() => this.mode() === TransactionFormTypeEnum.Edit);
  /** The record before the user's changes. */
  protected readonly stored = linkedSignal(() => {
    const given = this.transaction() ?? {};
    if (this.mode() === TransactionFormTypeEnum.Duplicate) return copyOf(given, this.#today);
    return this.editing() ? (given as FinancialTransaction) : newTransaction(given, this.#today);
  });
  /**
   * Read untracked, so the record starts from the stored one but isn't reset when that changes
   * later. Otherwise the preferred account, which arrives after loading, would wipe out what the
   * user has typed by then.
   */
  protected readonly record = linkedSignal(() => untracked(this.stored));
  /**
   * The record has no field for this choice, so a transfer that names a contact is taken as going
   * to that contact.
   */
  protected readonly toContact = linkedSignal(
    () => this.stored().transaction_type === 'transference' && !!this.stored().contact,
  );
  protected readonly readOnly = computed(() => !this.#rights.mayWrite());
  /**
   * The rules get signals, not values, so they are evaluated again when the record, the rights or
   * the destination of the transfer change.
   */
  protected readonly form = form(this.record, (path) =>
    transactionRules(path, {
      entry: this.record,
      readOnly: this.readOnly,
      toContact: this.toContact,
      today: this.#today,
    }),
  );
  protected readonly attempts = new SaveAttempts(this.form, 'transaction-form');
  protected readonly saving = signal(false);

  protected readonly choices = rxResource({ stream: () => this.#accounts.getAccounts() });
  /**
   * Undefined while loading and after a failed read. hasValue() has to come first, because value()
   * throws when the resource is in error.
   */
  protected readonly accounts = computed(() =>
    this.choices.hasValue() ? this.choices.value().active_accounts : undefined,
  );
  /**
   * Tags are a mere help for typing. Without catchError, a failed read would throw wherever this
   * signal is read.
   */
  protected readonly knownTags = toSignal(this.#service.getTags().pipe(catchError(() => of([]))));
  /**
   * The prefix makes these names translation keys; setRepetition() removes it again.
   */
  protected readonly repetitions = Object.values(RepeatTypeEnum).map((type) => `transaction_${type}`);
  protected readonly kinds = computed(() => this.#rights.kinds());
  protected readonly settled = computed(() => isSettled(this.record()));
  protected readonly ofInvoice = computed(() => paysInvoice(this.record()));
  protected readonly maySeeInvoices = agreementRights().read;
  protected readonly mayDelete = computed(() => this.#rights.mayDelete() && !this.settled());
  /**
   * Looks at the stored repetition, not the edited one: a single transaction that the user is just
   * turning into a series has no others to ask about.
   */
  protected readonly inSeries = computed(() => this.editing() && this.stored().repeat_type !== 'unique');
  protected readonly title = computed(() => {
    const kind = this.record().transaction_type;
    return this.editing() ? kind : `transaction_new_${kind}`;
  });

  constructor() {
    keepTyped({
      // Files of a stored transaction are already saved when they appear here, so they alone don't
      // count as unsaved. On a new transaction they do.
      isChanged: () => Object.keys(this.#changes()).some((field) => field !== 'attachments' || !this.editing()),
      isSaving: this.saving,
      leftWith: () => this.#leftWith(),
    });
    // Fills in the preferred account once the accounts have loaded. The rest is untracked, so the
    // effect doesn't run again with each change of the record.
    effect(() => {
      const account = preferredAccount(this.accounts() ?? []);
      untracked(() => {
        // An edited transaction keeps the account it has, even none, and an account that is
        // already set isn't replaced.
        if (!account || this.editing() || accountOf(this.record())) return;
        // With the stored record updated too, this default isn't a difference, and leaving an
        // untouched form isn't taken for losing changes.
        for (const entry of [this.stored, this.record]) entry.update((before) => withAccount(before, account));
      });
    });
  }

  /**
   * followDueDate() comes last because it reads the new type: an undecided expense due today is
   * open, but becomes paid today as a transfer, and open again when switched back.
   */
  protected setKind(kind: TransactionType): void {
    this.record.update((entry) => withKind(entry, kind));
    this.toContact.set(false);
    this.followDueDate(this.record().due_date);
  }

  protected setRepetition(name: string): void {
    this.repeat(withRepetition(this.record(), name.replace('transaction_', '') as RepeatTypeEnum));
  }

  /**
   * Divides from the stored amount, not the shown one, so that trying several numbers doesn't add
   * up: a single commission of 80 gives 40 for two installments and then 20 for four, not 10.
   */
  protected repeat(entry: FinancialTransaction): void {
    this.record.set(withDividedCommission(entry, this.stored()));
  }

  protected setPaid(paid: boolean): void {
    // Setting the record by code doesn't make the field dirty, and followDueDate() needs that mark
    // to respect the user's decision.
    this.form.paid().markAsDirty();
    // When editing, switching off and on again brings back the stored payment date; without one,
    // today is used. A new transaction may take its past due date instead.
    if (this.editing()) this.#change({ paid, paid_at: paid ? (this.stored().paid_at ?? this.#today) : null });
    else this.record.update((entry) => withPayment(entry, paid, this.#today));
  }

  /** Adapts the payment of a new transaction to its type and due date, unless the user or the opener has decided. */
  protected followDueDate(due_date: Day | null): void {
    // A cleared date changes nothing here, and a payment date that came from the opener or was
    // typed by the user is never overwritten.
    if (!due_date || this.editing() || this.transaction()?.paid_at || this.form.paid_at().dirty()) return;
    // Compared with undefined, because an opener that passes false has decided as well.
    const decided = this.transaction()?.paid !== undefined || this.form.paid().dirty();
    this.record.update((before) => {
      // withPayment() keeps an existing payment date, so it is removed first. With today
      // 2026-03-10, a paid entry moved from due 2026-03-01 to 2026-03-20 then changes its payment
      // date from the 1st to the 10th.
      const entry = { ...before, due_date, paid_at: null };
      return withPayment(entry, decided ? entry.paid : isDoneByItself(entry, this.#today), this.#today);
    });
  }

  /** Opens the credit analysis that this fee belongs to. */
  protected async openAnalysis(analysisId: string): Promise<void> {
    await this.#navigation.openModal('AnalysisFinancingFormComponent', { analysisId }, LARGE_FORM);
  }

  /**
   * The transaction is read again just to see whether it still exists. The answer itself is
   * ignored, so changes typed in this form stay; an error closes the form with the id.
   */
  protected async openInvoice(invoice_id: string): Promise<void> {
    const changed = await this.#navigation.openModal('InvoiceDetailsComponent', { invoice: { invoice_id } }, LARGE);
    const transaction_id = this.record().transaction_id!;
    // If the payment was reversed in the invoice, its transaction no longer exists.
    if (changed) this.#service.get(transaction_id).subscribe({ error: () => this.screen.close({ transaction_id }) });
  }

  protected async pickCategory(element: Element): Promise<void> {
    const params = { transactionType: this.record().transaction_type };
    const line = await this.#chooseCategory(params, { element });
    // The picker can also give nothing or a list; then the category stays as it was.
    if (line && !Array.isArray(line)) this.#change(categoryNames(line));
  }

  /** Continues with a copy of the shown transaction. The original stays as it is stored. */
  protected duplicate(): void {
    // Copies the shown record, with changes that aren't saved yet. The copy has no transaction id,
    // which makes #send() create it.
    const copy = copyOf(this.record(), this.#today);
    // Has to come before the stored record is set: that signal depends on the mode, and a later
    // change of mode would replace the copy with one of the opener's transaction.
    this.mode.set(TransactionFormTypeEnum.Duplicate);
    this.stored.set(copy);
    this.record.set(copy);
  }

  protected async delete(): Promise<void> {
    if (await this.#actions.delete(this.stored())) this.screen.close({ transaction_id: this.stored().transaction_id! });
  }

  protected async save(): Promise<void> {
    // Leaving the input also takes a name or tag that the user is still typing.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    // A second click during a running save ends here. The check comes after the blur, so it sees
    // the values which that has written.
    if (this.saving() || !this.attempts.check()) return;
    this.saving.set(true);
    try {
      // Only false refuses the save. Without a file input the result is undefined and the save
      // goes on.
      if ((await this.files()?.whenSettled()) === false) return this.attempts.refuse('transaction_error_attachment');
      // Undefined keeps the form open without sending; an empty object is truthy and means to go
      // on without special options.
      const options = await this.#confirm();
      const day = dayOfTransaction(this.record());
      if (options) this.screen.close({ ...(await firstValueFrom(this.#send(options))), day });
    } catch (error) {
      // The screen stays open with the typed values, so the user can try again.
      this.attempts.refuse(
        this.#refusalOf(error, this.editing() ? 'transaction_error_update' : 'transaction_error_create'),
      );
    } finally {
      // Also runs after the early return and after a cancelled confirmation; otherwise the form
      // could not be saved again.
      this.saving.set(false);
    }
  }

  /** Returns undefined if the user cancels. */
  async #confirm(): Promise<Pick<RepeatOptions, 'update_all'> | undefined> {
    // Asks in a fixed order: are the accounts known, may the payment be ordered, and which
    // transactions of the series change. Nothing has been sent yet, so stopping at any step leaves
    // the stored data as it is.
    const entry = this.record();
    if (entry.paid && entry.transaction_type !== 'income' && !isSettled(entry) && !this.choices.hasValue()) {
      // Without the accounts we don't know whether a linked bank would send the money.
      this.choices.reload();
      this.attempts.refuse('financial_accounts_not_read');
      return undefined;
    }
    // After the check above, the empty list can stand in only for an income or a settled
    // transaction.
    const orders = entry.paid && ordersPayment(entry, this.choices.hasValue() ? this.choices.value().accounts : []);
    if (orders && !(await this.#actions.confirmPayment([entry]))) return undefined;
    // Payment state and files belong to this one transaction, so changing just them raises no
    // question about the rest of the series.
    const shared = Object.keys(this.#changes()).filter((field) => !['paid', 'paid_at', 'attachments'].includes(field));
    if (!this.inSeries() || !shared.length) return {};
    // The repetition can only be changed for this and all following transactions.
    if (shared.some((field) => field.startsWith('repeat_')))
      return (await this.#dialogs.confirm({
        title: 'attention',
        message: 'transaction_msg_series_changes',
        yes: 'transaction_btn_update',
        no: 'cancel',
      }))
        ? { update_all: 'true' }
        : undefined;
    const message =
      entry.transaction_type === 'expense' ? 'transaction_msg_expense_repeated' : 'transaction_msg_income_repeated';
    return confirmRepeatTransactionOnUpdate(this.#dialogs, message);
  }

  #send(options: Pick<RepeatOptions, 'update_all'>): Observable<{ transaction_id: string }> {
    const { transaction_id } = this.record();
    // Files without an id are left out of both requests.
    const attachments = this.record().attachments.filter((file) => file.attachment_id);
    // A new transaction is sent whole; an update carries the changed fields, and always the files
    // and the id.
    if (!transaction_id) return this.#service.create({ ...this.record(), attachments });
    return this.#service
      .update({ ...this.#changes(), attachments, transaction_id }, options)
      .pipe(map(() => ({ transaction_id })));
  }

  /** Files of a stored transaction are saved immediately, so the opener must reload it even without a save. */
  #leftWith(): { transaction_id: string } | undefined {
    const { transaction_id } = this.record();
    // For a new transaction there is nothing to reload, so the opener gets no result.
    return transaction_id && this.#changes().attachments ? { transaction_id } : undefined;
  }

  /**
   * The single source for what is unsaved, which questions come up and what an update sends. It
   * gives the record's values for the fields that differ from the stored ones.
   */
  #changes(): Partial<FinancialTransaction> {
    return editsOf(this.record(), this.stored());
  }

  #change(changes: Partial<FinancialTransaction>): void {
    this.record.update((entry) => ({ ...entry, ...changes }));
  }
}
