/*
 * Runs the form for one entry of a landlord's account, from opening to saving. The shared
 * EntryDraft keeps the entry as stored and as edited; defaults go into both, so that only the
 * user's own changes count as unsaved. New entries start from the inputs, while stored ones are
 * shown at once and then read again. Saving checks the fields, waits for attachments, asks for
 * confirmation where needed, and then creates the entry or merges the edits into the latest stored
 * one. A refusal stays visible until the entry changes.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, finalize, firstValueFrom, map, type Observable } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { foldAccents } from '#core/texts/fold-accents';
import { ItemDescriptions } from '#leases/inputs/items/item-descriptions.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import type { RepeatOptions } from '../../financial-transactions.service';
import { LandlordTransactionAttachmentsComponent } from '../../inputs/attachments-box';
import { TransactionContactInputComponent } from '../../inputs/transaction/transaction-contact-input.component';
import { TransactionDateInputComponent } from '../../inputs/transaction/transaction-date-input.component';
import { TransactionHistoryComponent } from '../../inputs/transaction/transaction-history.component';
import {
  confirmRepeatTransactionOnUpdate,
  TransactionRepeatComponent,
} from '../../inputs/transaction/transaction-repeat.component';
import { TransactionValueInputComponent } from '../../inputs/transaction/transaction-value-input.component';
import type { LandlordAccount, LandlordPayee, LandlordTransaction } from '../landlord-account';
import { LandlordAccountsService } from '../landlord-accounts.service';
import { LandlordTransactionsService } from '../landlord-transactions.service';
import { categoryPicker } from '../../pickers/category-picker';
import { refusalTexts } from '../../refusals';
import { TransactionActions } from '../../transaction-actions.service';
import { landlordRefusals } from '../server-refusals';
import { EntryDraft } from './entry-draft.service';
import { EntryLinksComponent } from './entry-links.component';
import { describesFee, isFeeCategory, knownRefusal, validateFormFields } from './entry-rules';
import { OnlendingPayeeComponent } from './onlending-payee.component';

/** The field for the agency's account. Other types move no money of the agency. */
const SIDES: Partial<Record<string, 'account_credit' | 'account_debit'>> = {
  income: 'account_credit',
  expense: 'account_debit',
};

/**
 * The two names are replaced together, so a subcategory never stays under a foreign category.
 */
type CategoryNames = Pick<LandlordTransaction, 'category' | 'subcategory'>;

/** Creates a credit, a debit or a payout on a landlord's account, or edits an entry. */
@Component({
  selector: 'landlord-transaction-form',
  imports: [
    EntryLinksComponent,
    FormFrameComponent,
    FormSectionComponent,
    InputAutocompleteComponent,
    LandlordTransactionAttachmentsComponent,
    NgTemplateOutlet,
    OnlendingPayeeComponent,
    OptionChipsComponent,
    PickFieldComponent,
    ReadingNoteComponent,
    TransactionContactInputComponent,
    TransactionDateInputComponent,
    TransactionHistoryComponent,
    TransactionRepeatComponent,
    TransactionValueInputComponent,
    TranslatePipe,
  ],
  templateUrl: './landlord-transaction-form.component.html',
  styleUrls: [
    '../../../widgets/forms/form-columns.css',
    '../../inputs/field-pairs.css',
    '../../form/transaction-form.component.css',
    './locked.css',
  ],
  styles: `
    reading-note {
      position: absolute;
      inset: 0;
      z-index: 1;
      pointer-events: none;
    }
  `,
  providers: [EntryDraft],
})
export class LandlordTransactionFormComponent implements OnInit {
  readonly landLordAccount = input.required<LandlordAccount>();
  /**
   * If set, the form edits this entry, which must have an id because it is read again. Otherwise
   * the inputs below describe a new one.
   */
  readonly transaction = input<LandlordTransaction>();
  readonly transaction_type = input<LandlordTransaction['transaction_type']>();
  readonly transaction_description = input<string>();
  readonly transaction_value = input<number>();
  /**
   * The balance that a payout can draw on. Without it, transaction_value serves as the available
   * amount.
   */
  readonly available = input<number>();
  /**
   * A payee with a contact turns the new entry into a payout to a beneficiary, whatever
   * transaction_type says.
   */
  readonly payee = input<LandlordPayee>();
  /**
   * Closes with the saved record, or with nothing if the entry can't be read.
   */
  readonly screen = inject<Screen<LandlordTransaction>>(Screen);

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(LandlordTransactionsService);
  readonly #merging = inject(Merging);
  readonly #accounts = inject(LandlordAccountsService);
  readonly #parameters = inject(ParametersService);
  readonly #actions = inject(TransactionActions);
  readonly #navigation = inject(Navigation);
  readonly #chooseCategory = categoryPicker();
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #today = inject(Dates).today();
  readonly #life = inject(DestroyRef);
  /**
   * Provided by this component, so every open form has a draft of its own, which child components
   * such as EntryLinksComponent inject as well.
   */
  protected readonly draft = inject(EntryDraft);
  protected readonly files = viewChild(LandlordTransactionAttachmentsComponent);

  protected readonly suggestions = toSignal(inject(ItemDescriptions).of('Landlord'), { initialValue: [] });
  protected readonly repetitions = ['transaction_unique', 'transaction_installment'];
  /**
   * True at once for a new entry, but for a stored one only after it was read. The usual account
   * isn't filled in earlier.
   */
  protected readonly ready = signal(false);
  protected readonly showCategoryLoading = signal(false);
  /**
   * Blocks a second save and tells keepTyped that the form is busy.
   */
  protected readonly saving = signal(false);
  /**
   * Gives keys such as new_debit or edit_credit. Payouts share one title, and other types use
   * their own name as the key.
   */
  protected readonly title = computed(() => {
    const kind = this.draft.stored().transaction_type;
    if (kind !== 'income' && kind !== 'expense') return this.draft.isOnlending() ? 'onlending_balance' : kind;
    return `${this.draft.editing() ? 'edit' : 'new'}_${kind === 'income' ? 'credit' : 'debit'}`;
  });
  /**
   * Undefined for payouts, fees and invoices. The code that links category and account does
   * nothing for them.
   */
  protected readonly sideOf = computed(() => SIDES[this.draft.stored().transaction_type]);
  /** The available amount when the form opened. */
  readonly #available = linkedSignal(() => this.available() ?? this.transaction_value());
  /** The part of it that the form suggests. */
  readonly #suggested = linkedSignal(this.transaction_value);
  /** The entry when it was opened, or when the user last chose a category. */
  readonly #chosen = linkedSignal(this.draft.stored);
  /** The account before the entry became a fee. */
  #formerAccount: LandlordTransaction['account_debit'] = null;
  /**
   * Mistakes stay hidden until the first attempt to save. After that they follow each change of
   * the entry.
   */
  readonly #attempted = signal(false);
  /**
   * Falls back to '' whenever the entry changes, so a message of the server disappears once the
   * user corrects something. Code that changes the entry and reports a refusal must therefore set
   * the refusal last.
   */
  readonly #refusal = linkedSignal({ source: this.draft.entry, computation: () => '' });
  protected readonly failure = computed(
    () => this.#refusal() || (this.#attempted() ? validateFormFields(this.draft.entry()) : ''),
  );

  constructor() {
    const { stored, entry } = this.draft;
    // Don't count what the user didn't type: the payee's account is preselected, and files of stored entries are saved
    // immediately.
    const typed = (record: LandlordTransaction): string =>
      JSON.stringify({ ...record, ...(this.draft.editing() ? { attachments: [] } : { account_credit: null }) });
    // Both sides are compared as JSON text, so a value that was changed and changed back doesn't
    // count as typed.
    keepTyped({ isChanged: () => typed(stored()) !== typed(entry()), isSaving: this.saving });
    // Accounts are read separately and may arrive after the draft was opened, when complete() had
    // none to offer. This fills the gap for payouts to the landlord. The entry is read untracked,
    // so that the effect follows the accounts and not every change in the form.
    effect(() => {
      const account_debit = this.ready() && this.draft.usualAccount();
      untracked(() => {
        if (account_debit && this.#paysLandlord() && !entry().account_debit?.name) this.draft.preset({ account_debit });
      });
    });
  }

  /**
   * Inputs have no values yet in the constructor, so the draft is opened here.
   */
  ngOnInit(): void {
    const given = this.transaction();
    // A negative suggestion, as from an overdrawn account, starts at 0.
    const fresh = {
      transaction_type: this.transaction_type() ?? 'expense',
      description: this.transaction_description() ?? '',
      value: Math.max(this.transaction_value() ?? 0, 0),
    };
    // The payee's own value is taken out, because the spread below would otherwise replace the
    // amount from transaction_value.
    const { value: _, ...payee } = this.payee() ?? { value: 0 };
    if (this.payee()?.contact) fresh.transaction_type = 'onlending_beneficiary';
    // A given entry is shown right away, and #getTransaction then opens it again with what the
    // server has.
    this.draft.begin(given ?? { ...fresh, ...payee }, this.landLordAccount());
    if (given) return this.#getTransaction(given.landlord_transaction_id!);
    this.ready.set(true);
    this.#getDefaultCategory(fresh.transaction_type);
  }

  protected setRepetition(name: unknown): void {
    // Frequency and total are emptied as well, so that a single entry carries no remains of a
    // plan.
    if (name === 'transaction_unique')
      this.draft.change({ repeat_type: 'unique', repeat_frequency: '', repeat_total: null });
    else
      this.draft.change({ repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 2, invoice_id: null });
  }

  /** Category and account follow the whole description, not the words that it begins with while it is typed. */
  protected followDescription(): void {
    // Compares with the last choice of a category. If a debit was filed under repairs and the user
    // types "Management fee", it moves to the fee category and loses its account. If they then
    // type "Painting" and that isn't a suggestion, the repairs category and the account return.
    const [entry, chosen] = [this.draft.entry(), this.#chosen()];
    // Only a description that was typed since then may name another category.
    const typed = entry.description === chosen.description ? '' : entry.description;
    if (!this.sideOf() || (!typed && entry.subcategory === chosen.subcategory)) return;
    const { category, subcategory } = this.#describedCategory(typed) ?? chosen;
    // Must come before #takeAsFee, which reads the new subcategory from the draft.
    this.draft.change({ category, subcategory });
    this.#takeAsFee(describesFee(typed));
  }

  protected async selectCategory(element: Element): Promise<void> {
    const transactionType = this.draft.entry().transaction_type;
    const params = { landlordAccount: true, disableRevenues: this.draft.isOnlending(), transactionType };
    const line = await this.#chooseCategory(params, { element, style: 'transaction-categories-popover' });
    // Closing the list gives nothing, and a list of lines is ignored, so the entry keeps its
    // category.
    if (!line || Array.isArray(line)) return;
    this.draft.change({ category: line.name, subcategory: line.subcategory });
    // Taken after the change, so it includes the current description. That text then no longer
    // counts as typed, and followDescription doesn't overrule the user's choice.
    this.#chosen.set(this.draft.entry());
    if (this.sideOf()) this.#takeAsFee(isFeeCategory(line.subcategory));
  }

  protected async save(): Promise<void> {
    // Leaving the input also takes a name that the user is still typing.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    // Set first, so that mistakes become visible even if this attempt ends at the checks below.
    this.#attempted.set(true);
    // Nothing is awaited between this test and setting the flag, so two quick clicks can't both
    // get through.
    if (this.saving()) return;
    if (validateFormFields(this.draft.entry()) || hasUnresolvedText('transaction-form'))
      return showFirstMistake('transaction-form');
    this.saving.set(true);
    try {
      // Only false means that a file failed. Without an attachments box the result is undefined,
      // and saving goes on.
      if ((await this.files()?.whenSettled()) === false) return this.#refusal.set('transaction_error_attachment');
      // Undefined means stop and leaves the form open. An empty object is truthy and means that
      // there was nothing to choose.
      const options = await this.#confirm();
      if (options) this.screen.close(await this.#send(options));
    } catch (error) {
      const { message } = RequestError.from(error);
      // Not awaited, so the form stops showing that it is saving while the question is open.
      if (message === landlordRefusals.itemIsSplit) void this.#showItemManagedMessage();
      else if (message === landlordRefusals.balanceHasChanged) await this.#offerAnew();
      else {
        const failure = this.draft.editing() ? 'transaction_error_update' : 'transaction_error_create';
        // Refusals that only landlords' entries have come first, then the general ones, with the
        // failure text passed along for the rest.
        this.#refusal.set(knownRefusal(error) ?? this.#refusalOf(error, failure));
      }
    } finally {
      this.saving.set(false);
    }
  }

  /**
   * A colleague has changed the account. If the amount was only suggested, replace it by what is left; if the user has
   * typed it, the next save accepts it.
   */
  async #offerAnew(): Promise<void> {
    const { landlord_account_id } = this.landLordAccount();
    const account = await firstValueFrom(this.#accounts.get(landlord_account_id)).catch(() => undefined);
    if (account) {
      const payee = this.draft.entry().contact?.db_id;
      // Both ids are compared as text. Without a contact both sides become 'undefined', which
      // finds the payee that has no contact, if there is one.
      const own = account.payees?.find(({ contact }) => String(contact?.db_id) === String(payee));
      const [before, left] = [this.#suggested(), account.available ?? account.balance];
      // The next attempt sends this amount as available_before. Without the update it would repeat
      // the outdated one.
      this.#available.set(left);
      this.#suggested.set(own?.value ?? left);
      // If 500 was suggested and 300 is left, an untouched 500 becomes 300, while a typed 400
      // stays. The change is preset, so it doesn't count as typed and the new amount can be
      // replaced again later.
      if (this.draft.entry().value === before) this.draft.preset({ value: Math.max(own?.value ?? left, 0) });
    }
    // Stands after the preset, because a change of the entry clears the refusal. It is also shown
    // if the account couldn't be read.
    this.#refusal.set('landlord_balance_changed');
  }

  /**
   * Goes by the type with which the form was opened, not by the draft, where ngOnInit may have
   * made it a payout to a beneficiary.
   */
  #paysLandlord(): boolean {
    return (this.transaction()?.transaction_type ?? this.transaction_type()) === 'onlending';
  }

  #getTransaction(id: string): void {
    const reading = this.#service.get(this.landLordAccount().landlord_account_id, id);
    reading.pipe(takeUntilDestroyed(this.#life)).subscribe({
      next: (entry) => {
        // Replaces the stored and the edited entry together, so later edits are compared with what
        // the server has now. Only then may the usual account be filled in.
        this.draft.begin(entry, this.landLordAccount());
        this.ready.set(true);
      },
      error: () => {
        this.#notices.error('transaction_error_get');
        this.screen.close();
      },
    });
  }

  /**
   * The category is a convenience: if the parameters can't be read, the form goes on without one,
   * and finalize still ends the loading sign.
   */
  #getDefaultCategory(kind: string): void {
    this.showCategoryLoading.set(true);
    this.#parameters
      .getParameters()
      .pipe(
        catchError(() => EMPTY),
        finalize(() => this.showCategoryLoading.set(false)),
        takeUntilDestroyed(this.#life),
      )
      .subscribe(({ rental }) => {
        const { rent_onlending, managed_expenses, managed_expenses_refund } = rental?.categories ?? {};
        const none = { name: '', subcategory: this.#texts.getTranslation('transaction_destination_account_none') };
        // Payouts to the landlord get the configured category itself. For credits and debits the
        // setting only decides whether "none" is preselected. Other types find no line and stay as
        // they are.
        const line = {
          onlending: rent_onlending,
          expense: managed_expenses && none,
          income: managed_expenses_refund && none,
        }[kind];
        // Preset also renews the stored entry and with it the last chosen category, to which
        // followDescription returns.
        if (line) this.draft.preset({ category: line.name, subcategory: line.subcategory });
      });
  }

  #describedCategory(description: string): CategoryNames | undefined {
    const names = (category: string, subcategory: string): CategoryNames => ({
      category: this.#texts.getTranslation(category),
      subcategory: this.#texts.getTranslation(subcategory),
    });
    // Fees are tested before the suggestions, so a suggestion with the name of a fee is still
    // filed as a fee.
    if (describesFee(description)) return names('financial_revenues', 'management_fee');
    const folded = foldAccents(description);
    // Accents don't matter, so "Agua" finds the suggestion "Água". The description has to match as
    // a whole.
    const isSuggested = this.suggestions().some(({ display_value }) => foldAccents(display_value) === folded);
    return isSuggested ? names('third_administration', 'invoice_managed_expenses') : undefined;
  }

  /** The agency keeps its fee, so no account is involved. The former one returns if it was no fee after all. */
  #takeAsFee(fee: boolean): void {
    // Callers make sure that the entry is a credit or a debit, so there is a side.
    const side = this.sideOf()!;
    const { [side]: account, subcategory } = this.draft.entry();
    if (fee) {
      // A second call finds the account already removed. Keeping the former value then prevents
      // null from overwriting it.
      this.#formerAccount = account ?? this.#formerAccount;
      this.draft.change({ account_debit: null, account_credit: null });
    } else if (!isFeeCategory(subcategory)) {
      // An account that is set now wins over the remembered one. As long as the subcategory is
      // still a management fee this branch is skipped, and the account stays remembered.
      this.draft.change({ [side]: account ?? this.#formerAccount });
      this.#formerAccount = null;
    }
    this.draft.accountLocked.set(fee);
  }

  /** Returns undefined if the user cancels. */
  async #confirm(): Promise<Pick<RepeatOptions, 'update_all'> | undefined> {
    const entry = this.draft.entry();
    const accounts = this.draft.accounts();
    // Stops the save and reads the accounts again, so the user can simply try once more.
    if (this.#isDuePayout(entry) && !accounts) {
      // Without the accounts we don't know whether a linked bank would send the money.
      this.draft.choices.reload();
      this.#refusal.set('financial_accounts_not_read');
      return undefined;
    }
    // Only an account with an integration can send money by itself. For others no payment has to
    // be confirmed.
    const linked = accounts?.some((account) => account.has_integration && account.db_id === entry.account_debit?.db_id);
    if (linked && this.#isDuePayout(entry)) {
      // The draft leaves the contact empty if the landlord is the payee, so the name comes from
      // the account.
      const contact = entry.contact ?? { name: this.landLordAccount().contact_name };
      if (!(await this.#actions.confirmPayment([{ value: entry.value, contact }]))) return undefined;
    }
    // A new entry or a single one has no siblings to update, so nothing is asked.
    if (!this.draft.editing() || entry.repeat_type === 'unique') return {};
    const message =
      entry.transaction_type === 'income' ? 'transaction_msg_income_repeated' : 'transaction_msg_expense_repeated';
    return confirmRepeatTransactionOnUpdate(this.#dialogs, message);
  }

  /**
   * Whether a linked bank sends the payout as soon as it is saved. After a refusal it tries again. Stored payouts without
   * an account get one now.
   */
  #isDuePayout({ account_credit, pix_key, qrcode, paid_at, status }: LandlordTransaction): boolean {
    // A payout for tomorrow isn't due. A stored one for today that has an account and no status
    // isn't either, so editing its description asks for no confirmation.
    const due = paid_at! <= this.#today && (!this.draft.editing() || !!status || !this.draft.hasAccount());
    // The choice "none" has a name but no db_id, so without a Pix key or QR code no bank is
    // involved.
    return this.draft.isOnlending() && due && !!(pix_key || qrcode || account_credit?.db_id);
  }

  async #send(options: Pick<RepeatOptions, 'update_all'>): Promise<LandlordTransaction> {
    const [account, entry] = [this.landLordAccount().landlord_account_id, this.draft.entry()];
    const { landlord_transaction_id: id } = entry;
    // Files without an id are left out of the record.
    const attachments = entry.attachments.filter((file) => file.attachment_id);
    if (!id) {
      const record = { ...entry, attachments };
      const available_before = this.#available();
      // Sends along the balance on which the user decided. If it no longer holds, the refusal
      // balanceHasChanged leads to #offerAnew.
      const check = this.draft.isOnlending() && available_before !== undefined ? { available_before } : {};
      await firstValueFrom(this.#service.create(account, { ...record, ...check }));
      // What was sent is returned, not an answer of the server, so the record has no id yet.
      return record;
    }
    // Merge the edits into the latest stored entry, as a colleague may have changed it meanwhile.
    const read = (): Observable<LandlordTransaction> =>
      this.#service.get(account, id).pipe(map((latest) => this.draft.complete(latest)));
    // The latest entry goes through complete() like the stored one. Otherwise a value of -100 on
    // the server would look like a colleague's change from 100.
    return this.#merging.save(entry, this.draft.stored(), read, (merged) => {
      // The list of files from the form replaces the merged one.
      const record = { ...merged, attachments };
      // The scope is passed on only if the user was asked for it. The empty object from #confirm
      // becomes undefined.
      return this.#service
        .update(account, record, 'update_all' in options ? options : undefined)
        .pipe(map(() => record));
    });
  }

  /**
   * Offers to open the financial transaction behind the entry, where the split item can be
   * handled. The page opens only if makeRoom agrees.
   */
  async #showItemManagedMessage(): Promise<void> {
    const financialTransactionId = this.draft.entry().financial_transaction_id!;
    if (!(await this.#dialogs.confirm({ title: 'attention!', message: 'transaction_is_managed_item' }))) return;
    if (await this.#navigation.makeRoom())
      await this.#navigation.push('financial-transaction-page', { financialTransactionId });
  }
}
