/*
 * Shows the account that the payee is paid on and lets the user change it. When the base class has
 * read the contact, `arrived` picks a default or completes the stored choice. A click then opens
 * the list of accounts, the editor if the contact has none, or a new attempt if the reading
 * failed. Each path ends in a change of `account_credit`.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { type Contact, newBankAccount } from '#contacts/contact';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { BeneficiaryBox, type PayableEntry } from './beneficiary-box';
import { chooseBankAccount, toAccountChoice } from './counterpart';

/** Chooses one of the payee's bank accounts, or adds one. */
@Component({
  selector: 'landlord-bank-account',
  imports: [PickFieldComponent, TranslatePipe],
  template: `
    @let account = transaction().account_credit;
    <pick-field
      [class.danger]="!!account?.name && !account?.db_id && !!transaction().status"
      [label]="'credit_account' | translate"
      [value]="
        account?.name || (account || editing() ? 'transaction_destination_account_none' : 'beneficiary_click_to_add')
          | translate
      "
      [helperText]="hint() && (hint() | translate)"
      [busy]="loading()"
      [disabled]="locked()"
      (pick)="open()"
    />
  `,
})
export class LandlordBankAccountComponent<T extends PayableEntry> extends BeneficiaryBox<T> {
  readonly #navigation = inject(Navigation);
  readonly #editor = inject(ContactEditor);

  /**
   * A failed reading comes first, as nothing is known about the accounts then. Before the contact
   * arrives the comparison with 0 is false, so no hint appears too early. Entries with a
   * `landlord_transaction_id` get no invitation to add an account.
   */
  protected readonly hint = computed(() => {
    if (this.failed()) return 'beneficiary_not_read';
    const { account_credit, landlord_transaction_id } = this.transaction();
    const lacks = this.contact()?.bank_data.length === 0 && !account_credit?.name;
    return lacks && !landlord_transaction_id ? 'beneficiary_click_to_add' : '';
  });

  protected forget(): void {
    // Null rather than an empty name: it means "not chosen yet", so a new entry gets the next
    // contact's first account.
    this.change({ account_credit: null });
  }

  protected arrived({ bank_data }: Contact): void {
    const chosen = this.transaction().account_credit;
    // Returns the same object if the choice stands, so the comparison by identity below avoids a
    // needless change of the entry.
    const account_credit = chooseBankAccount(chosen, bank_data, this.editing());
    // Don't change a stored entry without an account by opening it.
    if (account_credit !== chosen && (account_credit.name || !this.editing())) this.change({ account_credit });
  }

  protected open(): void {
    const contact = this.contact();
    // No contact means that it is still loading, has failed or can't be read; `retry` acts only on
    // a failure.
    if (!contact) this.retry();
    else if (contact.bank_data.length) void this.#selectBankAccount(contact);
    else void this.#addBankAccount(contact);
  }

  async #selectBankAccount({ bank_data }: Contact): Promise<void> {
    // The picker gets the `bank_id` as `db_id`, while `id` keeps the key of the account itself.
    // Two accounts at the same bank can thus be told apart when the choice comes back.
    const accounts = bank_data.map((entry) => ({ ...toAccountChoice(entry), db_id: entry.bank_id, id: entry.id }));
    const params = { bankList: [...accounts, { name: 'none' }], title: 'credit_account' };
    const choice = await this.#navigation.openModal('BankSelectComponent', params, SLIM);
    if (!choice) return;
    // The row `none` has no `id`, so it leads to an empty name, which stands for "no account".
    // Closing the picker has returned above and leaves the entry alone.
    const entry = choice.id && bank_data.find(({ id }) => id === choice.id);
    this.change({ account_credit: entry ? toAccountChoice(entry) : { name: '' } });
  }

  async #addBankAccount(contact: Contact): Promise<void> {
    // The editor gets one blank account in a copy of the contact, so cancelling leaves `contact`
    // unchanged.
    const saved = await this.#editor.edit({ ...contact, bank_data: [newBankAccount()] }, 'banks-container');
    if (!saved || saved === 'close' || !saved.bank_data.length) return;
    // Read the accounts again, as the server creates the key of the new one.
    const { bank_data } = await firstValueFrom(this.contacts.getContactBankData(contact.db_id, contact.type)).catch(
      () => saved,
    );
    // Stores the new accounts, so the next click offers the list instead of the editor.
    this.contact.set({ ...saved, bank_data });
    if (bank_data[0]) this.change({ account_credit: toAccountChoice(bank_data[0]) });
  }
}
