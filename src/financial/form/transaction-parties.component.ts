/*
 * Shows and changes who pays whom: the accounts, the contact, the way of a transfer and the
 * payment method. The transaction and the destination choice are two-way models, so a change made
 * here reaches the parent's signals at once. Which account fields appear follows from these two,
 * and changing the way or the method also clears details that belong to the former choice.
 */
import { Component, computed, input, model } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { AccountChoice, FinancialAccount } from '../financial-account';
import { paymentMethods, type TransactionFormTypeEnum } from '../financial-enums';
import type { FinancialTransaction } from '../financial-transaction';
import { NO_PIX } from '../inputs/counterpart';
import { LandlordBankAccountComponent } from '../inputs/landlord-bank-account.component';
import { LandlordPixComponent } from '../inputs/landlord-pix.component';
import { TransactionContactInputComponent } from '../inputs/transaction/transaction-contact-input.component';
import { accountPicker } from '../pickers/account-picker';
import { isSettledByBank } from '../transaction-status';
import { withMethod } from './transaction-draft';

type Side = 'account_debit' | 'account_credit';

/** The payer, the payee, the accounts and the payment method. */
@Component({
  selector: 'transaction-parties',
  imports: [
    LandlordBankAccountComponent,
    LandlordPixComponent,
    OptionChipsComponent,
    PickFieldComponent,
    SelectFieldComponent,
    TransactionContactInputComponent,
    TranslatePipe,
  ],
  templateUrl: './transaction-parties.component.html',
  styleUrl: '../inputs/field-pairs.css',
  host: { class: 'pairs' },
})
export class TransactionPartiesComponent {
  readonly transaction = model.required<FinancialTransaction>();
  /** Whether the transfer goes to a contact instead of another account of the agency. */
  readonly toContact = model.required<boolean>();
  /**
   * The same data as a field tree, from which the disabled state is taken.
   */
  readonly form = input.required<FieldTree<FinancialTransaction>>();
  readonly formType = input.required<TransactionFormTypeEnum>();
  /** The active accounts; undefined while loading. */
  readonly accounts = input.required<readonly FinancialAccount[] | undefined>();

  readonly #pickAccount = accountPicker(this.accounts);
  protected readonly methods = paymentMethods;
  protected readonly linkType = ContactLinkTypeEnum.Link;
  protected readonly ways = ['transfer_between_accounts', 'transfer_to_contact'];
  protected readonly readOnly = computed(() => this.form()().disabled());
  /**
   * Stricter than read-only: a transaction that its bank has settled is locked even for users who
   * may write.
   */
  protected readonly locked = computed(() => this.readOnly() || isSettledByBank(this.transaction()));
  protected readonly between = computed(
    () => this.transaction().transaction_type === 'transference' && !this.toContact(),
  );
  /**
   * Two accounts appear for a transfer between own accounts. Otherwise there is one: the credit
   * side for an income, the debit side for an expense or a transfer to a contact.
   */
  protected readonly sides = computed((): { side: Side; label: string }[] => {
    if (this.between())
      return [
        { side: 'account_debit', label: 'debit_account' },
        { side: 'account_credit', label: 'credit_account' },
      ];
    const side = this.transaction().transaction_type === 'income' ? 'account_credit' : 'account_debit';
    return [{ side, label: 'transaction_account' }];
  });
  /** The contact whose bank accounts and Pix keys are offered. */
  protected readonly payee = computed(() => {
    // An income has no payee. A contact without an id, or one of type user, gives undefined too,
    // so nothing is offered for it.
    const { transaction_type, contact } = this.transaction();
    return transaction_type !== 'income' && contact?.db_id && contact.type !== 'user' ? contact : undefined;
  });

  /** Repeated transactions may name an account that was closed since. */
  protected isInactive(account: AccountChoice | null): boolean {
    // While the accounts are loading the result is false, so no account is marked too early. With
    // a loaded but empty list, any account counts as inactive.
    return !!account && !!this.accounts()?.every(({ db_id }) => db_id !== account.db_id);
  }

  protected async pickAccount(side: Side, element: Element): Promise<void> {
    const account = await this.#pickAccount(element);
    // Copies just the id and name, not the whole account. Without a choice the former account
    // stays.
    if (account) this.#change({ [side]: { db_id: account.db_id, name: account.name } });
  }

  protected setWay(way: unknown): void {
    this.toContact.set(way === 'transfer_to_contact');
    // The contact belongs to one way and the credit account to the other, so either would stay in
    // the record unseen after a switch. The debit account is kept.
    this.#change({ ...NO_PIX, contact: null, account_credit: null, payment_method: '' });
  }

  protected setMethod(method: string | null): void {
    // No method is stored as an empty string. Choosing the current method again changes nothing,
    // so a Pix key already entered survives.
    this.transaction.update((entry) => withMethod(entry, method ?? ''));
  }

  #change(changes: Partial<FinancialTransaction>): void {
    this.transaction.update((entry) => ({ ...entry, ...changes }));
  }
}
