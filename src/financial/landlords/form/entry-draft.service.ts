import { computed, inject, Injectable, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { Dates } from '#core/dates/dates.service';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { FinancialAccountsService } from '../../financial-accounts.service';
import { accountPicker } from '../../pickers/account-picker';
import { agreementRights } from '#core/user/agreement-rights';
import { fillLandlordTransaction, type LandlordAccount, type LandlordTransaction } from '../landlord-account';
import { LandlordTransactionUtilsService } from '../landlord-transaction-utils.service';
import { type Block, checkFieldsToDisable } from './entry-rules';

/** The entry in the form, and which parts of the form are locked. */
@Injectable()
export class EntryDraft {
  readonly #service = inject(FinancialAccountsService);
  readonly #kinds = inject(LandlordTransactionUtilsService);
  readonly #rights = agreementRights();
  readonly #today = inject(Dates).today();

  /** The entry before and after the user's changes. */
  readonly stored = signal(fillLandlordTransaction({ transaction_type: 'expense' }));
  readonly entry = signal(this.stored());
  readonly editing = computed(() => !!this.stored().landlord_transaction_id);
  readonly isOnlending = computed(() => this.#kinds.isOnlending(this.stored()));
  readonly readOnly = computed(() => !this.#rights.write());
  readonly choices = rxResource({ stream: () => this.#service.getAccounts() });
  readonly accounts = computed(() => (this.choices.hasValue() ? this.choices.value().active_accounts : undefined));
  /**
   * The account that a payout leaves if it names none: the favorite, else the first. Not `preferredAccount`, because
   * payouts that users enter don't fall back to the default account.
   */
  readonly usualAccount = computed(() => {
    const accounts = this.accounts();
    const account = accounts?.find(({ favorite }) => favorite) ?? accounts?.[0];
    return account ? { db_id: account.db_id, name: account.name } : null;
  });
  /** Whether the stored payout names the account that it leaves. */
  readonly hasAccount = signal(false);
  readonly #pickAccount = accountPicker(this.accounts, this.choices);
  readonly bankAccountType = inject(AgencyIntegrations).pjBankAccountType;

  /** Set if the category or the description decides whether an account of the agency is involved. */
  readonly accountLocked = signal<boolean | undefined>(undefined);
  readonly #locks = computed(() => (this.editing() ? checkFieldsToDisable(this.stored()) : []));

  /**
   * Opens an entry. The form leaves the beneficiary empty if it is the landlord. A payout that was stored without the
   * payee's account counts as one for which "none" was chosen.
   */
  begin(
    given: Partial<LandlordTransaction> & Pick<LandlordTransaction, 'transaction_type'>,
    { contact_id }: LandlordAccount,
  ): void {
    const entry = fillLandlordTransaction(given);
    const payout = this.#kinds.isOnlending(entry);
    const own = payout && String(entry.contact?.db_id) === String(contact_id);
    const withoutAccount = payout && !!entry.landlord_transaction_id && this.bankAccountType() !== 'digital_account';
    this.hasAccount.set(!!entry.account_debit?.name);
    this.stored.set({
      ...this.complete(entry),
      contact: own ? null : entry.contact,
      account_credit: entry.account_credit ?? (withoutAccount ? { name: '' } : null),
    });
    this.entry.set(this.stored());
  }

  /** The form shows and sends amounts without their sign, and adds the day and the account that an entry lacks. */
  complete(entry: LandlordTransaction): LandlordTransaction {
    const isOwnPayout = entry.transaction_type === 'onlending';
    return {
      ...entry,
      value: Math.abs(entry.value),
      onlending_total_value: entry.onlending_total_value && Math.abs(entry.onlending_total_value),
      paid_at: entry.paid_at ?? this.#today,
      account_debit: isOwnPayout && !entry.account_debit?.name ? this.usualAccount() : entry.account_debit,
    };
  }

  change(changes: Partial<LandlordTransaction>): void {
    this.entry.update((entry) => ({ ...entry, ...changes }));
  }

  /** Sets fields automatically, without counting them as changes by the user. */
  preset(changes: Partial<LandlordTransaction>): void {
    this.stored.update((entry) => ({ ...entry, ...changes }));
    this.change(changes);
  }

  locked(block: Block): boolean {
    if (this.readOnly()) return true;
    const locked = this.#locks().includes(block);
    if (block === 'accountFromField') return locked && this.hasAccount();
    // Entries from a lease's item keep their account, whatever their category.
    if (block === 'accountField') return this.#locks().includes('leaseField') || (this.accountLocked() ?? locked);
    if (block !== 'invoiceField') return locked;
    const { lease, lease_item_index, repeat_type } = this.entry();
    return (
      locked || !lease || !!lease_item_index || repeat_type !== 'unique' || this.bankAccountType() === 'receipt_account'
    );
  }

  async pickAccount(side: 'account_debit' | 'account_credit', element: Element): Promise<void> {
    const account = await this.#pickAccount(element);
    if (account) this.change({ [side]: { db_id: account.db_id, name: account.name } });
  }
}
