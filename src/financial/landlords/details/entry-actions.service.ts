/*
 * Runs what a user can do with a landlord's account and its entries: opening forms and statements,
 * jumping to related pages, and deleting. The entry menu built by choose is the main way in, and
 * the item picked there runs editTransaction, showStatement, deleteTransaction or a navigation.
 * Entry forms and payout forms all pass through openForm, which shares one flag so that a single
 * form is being opened at a time. The boolean results travel back up to the caller, which uses
 * them to decide whether to read the account again.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE, LARGE_FORM, MEDIUM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { messageContains, RequestError } from '#core/requests/request-error';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { openNotaFiscal } from '#invoices/notas/open-nota-fiscal';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { FinancialRights } from '../../financial-rights.service';
import { agreementRights } from '#core/user/agreement-rights';
import type { LandlordAccount, LandlordTransaction } from '../landlord-account';
import { LandlordAccountsService } from '../landlord-accounts.service';
import { LandlordTransactionUtilsService } from '../landlord-transaction-utils.service';
import { LandlordTransactionsService } from '../landlord-transactions.service';
import { refusalTexts } from '../../refusals';
import { landlordRefusals } from '../server-refusals';

/**
 * The account is left out because openForm adds it from its own argument.
 */
type FormParams = Omit<ParamsOf<'LandlordTransactionFormComponent'>, 'landLordAccount'>;
/**
 * Taken from the third parameter of delete, so the answers of #askToDelete keep fitting that
 * method.
 */
type DeleteOptions = Parameters<LandlordTransactionsService['delete']>[2];

/** Called when the question is closed, whatever the answer, and as soon as the entry is gone. */
export interface Deletion {
  answered: () => void;
  deleted: () => void;
}

/**
 * Text keys for two refusals of a deletion. A match found with them wins over the general text for
 * a failed deletion.
 */
const DELETION_REFUSALS = {
  entryIsReconciled: 'transaction_error_delete_has_conciliation',
  payoutWasSent: 'transaction_error_onlending_paid_linked',
};

/** Actions on landlord accounts and their entries. Each returns whether the account may have changed. */
@Injectable({ providedIn: 'root' })
export class EntryActions {
  readonly #refusalOf = refusalTexts();
  readonly #service = inject(LandlordTransactionsService);
  readonly #accounts = inject(LandlordAccountsService);
  readonly #kinds = inject(LandlordTransactionUtilsService);
  readonly #rights = agreementRights();
  readonly #ofCashBook = inject(FinancialRights);
  readonly #integrations = inject(AgencyIntegrations);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  /** Prevents a double click from opening two forms, each offering the whole balance. */
  #opening = false;

  mayWrite(): boolean {
    return this.#rights.write();
  }

  /**
   * The params may still be a promise. It is awaited inside the try, so a failed reading ends in a
   * notice and a result of false, and the flag is released.
   */
  async openForm(landLordAccount: LandlordAccount, params: FormParams | Promise<FormParams>): Promise<boolean> {
    if (this.#opening) return false;
    // Set before the first await, so that a second click finds it set even while the params are
    // still being read.
    this.#opening = true;
    try {
      return !!(await this.#navigation.openModal(
        'LandlordTransactionFormComponent',
        { landLordAccount, ...(await params) },
        LARGE_FORM,
      ));
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, 'landlord_account_not_read'));
      return false;
    } finally {
      // Released on success and on failure alike; otherwise one failed reading would block every
      // later form.
      this.#opening = false;
    }
  }

  editTransaction(account: LandlordAccount, transaction: LandlordTransaction): Promise<boolean> {
    return this.openForm(account, { transaction });
  }

  /** Opens a payout form with what is available today, for the first payee of the leases who is still to be paid. */
  payOut(account: LandlordAccount): Promise<boolean> {
    // The flag is checked here too, because #payout would start its request before openForm could
    // refuse. The account would then be read for nothing, and nobody would handle a failure of
    // that promise.
    return this.#opening ? Promise.resolve(false) : this.openForm(account, this.#payout(account));
  }

  /**
   * Reads the account again instead of using the amounts of the object passed in, which may be out
   * of date.
   */
  async #payout({ landlord_account_id }: LandlordAccount): Promise<FormParams> {
    const account = await firstValueFrom(this.#accounts.get(landlord_account_id));
    // A missing available amount falls back to the balance, while an available amount of 0 is
    // kept, as ?? replaces only null and undefined.
    const [available, payee] = [account.available ?? account.balance, account.payees?.[0]];
    // With 500 available and a first payee whose value is 300, the form proposes 300. Without a
    // payee, or with one that has no value, it proposes 500.
    const transaction_value = payee?.value ?? available;
    return { transaction_type: 'onlending', transaction_value, available, ...(payee && { payee }) };
  }

  showStatement(
    { landlord_account_id }: LandlordAccount,
    what: Omit<ParamsOf<'LandlordOnlendingComponent'>, 'landlordAccountId'>,
  ): void {
    void this.#navigation.openModal(
      'LandlordOnlendingComponent',
      { ...what, landlordAccountId: landlord_account_id },
      MEDIUM,
    );
  }

  /**
   * Resolves to true only if the picked action reports a change. The deletion callbacks are used
   * by the delete item alone.
   */
  async choose(
    account: LandlordAccount,
    entry: LandlordTransaction,
    element: Element,
    deletion: Deletion,
  ): Promise<boolean> {
    const { financial_transaction_id, invoice_id, lease, property_id, nota_fiscal_key, landlord_transaction_id } =
      entry;
    const [navigation, mayWrite] = [this.#navigation, this.mayWrite()];
    const contact = { db_id: account.contact_id, type: account.contact_type, name: account.contact_name };
    const fee = this.#kinds.isManagementFee(entry);
    // An operation id with an empty status counts as sent. If a status text is present, the entry
    // isn't treated as sent, so it gets the other receipt name and isn't kept for this reason.
    const sent = !!entry.transaction_operation_id && !entry.status;
    // Entries created by an invoice can only be deleted with it.
    const kept = sent || (!!invoice_id && (fee || entry.transaction_type === 'invoice'));
    // Returns a list of one item or none, so that spreading it leaves out what doesn't apply. The
    // first argument may be any value, such as an id, and only its truthiness counts. An item with
    // enabled set to false still appears in the list.
    const offer = (offered: unknown, name: string, icon: string, run: () => unknown, enabled = true) =>
      offered ? [{ name, icon, run, enabled }] : [];
    const items = [
      ...offer(true, mayWrite ? 'edit' : 'view', mayWrite ? 'edit' : 'visibility', () =>
        this.editTransaction(account, entry),
      ),
      ...offer(
        this.#kinds.isOnlending(entry),
        sent ? 'landlord_onlending_receipt' : 'landlord_onlending_receipt_conference',
        'print',
        () => this.showStatement(account, { landlord_transaction_id }),
      ),
      ...offer(
        financial_transaction_id && this.#ofCashBook.mayRead(),
        'view_transactions_financial',
        'reply',
        () => void navigation.push('financial-transaction-page', { financialTransactionId: financial_transaction_id! }),
      ),
      ...offer(invoice_id, 'view_invoice_tenant', 'reply', () =>
        navigation.openModal('InvoiceDetailsComponent', { invoice: { invoice_id: invoice_id! } }, LARGE),
      ),
      ...offer(lease, 'view_lease', 'reply', () => void navigation.push('leases-page', { code: lease!.code })),
      ...offer(
        property_id,
        'view_property',
        'reply',
        () => void navigation.push('properties-page', { code: entry.property_code || '0', db_id: property_id! }),
      ),
      ...offer(nota_fiscal_key, 'view_nota_fiscal', 'reply', () =>
        openNotaFiscal(navigation, { notaFiscal: { db_key: nota_fiscal_key } }),
      ),
      ...offer(
        fee && !nota_fiscal_key && mayWrite && this.#integrations.isActive('eNotas'),
        'create_nota_fiscal',
        'reply',
        () => openNotaFiscal(navigation, { contact, transactions: [entry] }),
      ),
      ...offer(
        this.#rights.delete(),
        'delete',
        'delete',
        () => this.deleteTransaction(account, entry, deletion),
        !kept,
      ),
    ];
    // Resolves to the chosen item, or to nothing if the menu is closed without a choice, which
    // then gives false.
    const item = await navigation.openPopover(PopoverMenuComponent, { items }, { element });
    // Actions marked void return undefined and so count as no change. Promises returned by the
    // others are awaited first, and their result decides.
    return !!(await item?.run());
  }

  async deleteTransaction(
    { landlord_account_id }: LandlordAccount,
    entry: LandlordTransaction,
    { answered, deleted }: Deletion,
  ): Promise<boolean> {
    const options = await this.#askToDelete(entry);
    // Called before the answer is examined and before the request starts, so it also runs when the
    // user cancels.
    answered();
    // Only undefined means cancelled. The empty object of a plain confirmation is truthy and goes
    // on to the deletion.
    if (!options) return false;
    try {
      await this.#dialogs.during(
        firstValueFrom(this.#service.delete(landlord_account_id, entry.landlord_transaction_id!, options)),
      );
      deleted();
      return true;
    } catch (error) {
      const { message } = RequestError.from(error);
      const known = findRefusal(message, landlordRefusals, DELETION_REFUSALS);
      // An entry that belongs to a lease gets a question leading to that lease, which needs its
      // code. Without a lease on the entry, the refusal is shown as a notice like the others.
      if (messageContains(message, landlordRefusals.entryIsOfLease) && entry.lease)
        await this.#alertToShowLease(entry.lease.code);
      else this.#notices.error(known ?? this.#refusalOf(error, 'transaction_error_delete'), { duration: 5000 });
    }
    return false;
  }

  async #askToDelete({ repeat_type, lease_item_index, invoice_id }: LandlordTransaction): Promise<DeleteOptions> {
    const question = { title: 'attention!', yes: 'delete', no: 'cancel', danger: true };
    if (repeat_type && repeat_type !== 'unique') {
      const choices = [
        { name: 'transaction_delete_this_only', value: false },
        { name: 'transaction_delete_this_and_next', value: true },
      ];
      const all = await this.#dialogs.choose({ ...question, message: 'transaction_delete_repeated' }, choices, false);
      // Compared with undefined because false is a real answer: it means this entry only and gives
      // delete_all null, while true gives 'true'.
      return all === undefined ? undefined : { delete_all: all ? 'true' : null };
    }
    const invoiced = !!lease_item_index && !!invoice_id;
    const message = invoiced ? 'transaction_have_invoice' : 'transaction_have_sure_to_delete';
    if (!(await this.#dialogs.confirm({ ...question, message }))) return undefined;
    // The confirmation flag is sent only after the user has agreed to the question that mentions
    // the invoice.
    return invoiced ? { confirmed_delete: true } : {};
  }

  async #alertToShowLease(code: string): Promise<void> {
    const question = { title: 'attention!', message: 'transaction_error_delete_item_managed_sub_title' };
    if (await this.#dialogs.confirm({ ...question, style: 'transaction-confirm-repeat' }))
      void this.#navigation.push('leases-page', { code });
  }
}
