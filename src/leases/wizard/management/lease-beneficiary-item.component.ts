/*
 * Shows one payee of the rent as an editable row: the contact, the account the money goes to, its
 * percentage, and a prompt while its document is missing. Edits replace the object in the two-way
 * model, so the parent receives each change at once. Choosing an account first gets the contact,
 * then opens a popover or a modal depending on the payout type, and merges the choice into the
 * model. The contact is read separately when the beneficiary lacks the document field, and that
 * reading can bring up the prompt as well.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { BankAccountEntry, Contact } from '#contacts/contact';
import { FoundContactComponent } from '#contacts/inputs/found-contact.component';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { OnlendingAccount } from '../../inputs/accounts/accounts';
import { documentKind, documentOf } from '../../inputs/parties/parties';
import { PartyContacts } from '../../inputs/parties/party-contacts.service';
import type { LeaseBeneficiary } from '../../lease';
import type { OnlendingType } from '../../lease-enums';
import { needsBankAccount, toAccount } from './beneficiaries';

/** A contact that receives a share of the rent, and its account. */
@Component({
  selector: 'lease-beneficiary-item',
  imports: [FoundContactComponent, InputFieldComponent, TranslatePipe],
  template: `
    @let shown = beneficiary();
    <div class="row">
      <found-contact [contact]="shown" />
      <button type="button" class="account" (click)="selectAccount($event.currentTarget)">
        <span class="note">{{ (banksOnly() ? 'bank_account' : 'onlending_pix_and_bank') | translate }}</span>
        @if (!banksOnly() && shown.split_pix; as pix) {
          {{ pix.pix_key_type | translate }}: {{ pix.pix_key }}
        } @else if (shown.bank_data; as bank) {
          {{ bank.bank_name }} ({{ bank.account }})
        } @else {
          <span class="text-link">{{ 'beneficiary_click_to_add' | translate }}</span>
        }
      </button>
      <input-field
        mask="percentage"
        placeholderFixed="%"
        [label]="'owner_share' | translate"
        [value]="shown.percent || null"
        (valueChange)="beneficiary.set({ ...shown, percent: +($event ?? 0) })"
      />
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('remove' | translate) + ' ' + shown.name"
        (click)="beneficiaryRemoved.emit()"
      >
        <i class="icon" aria-hidden="true">remove_circle_outline</i>
      </button>
    </div>
    @if (documentMissing()) {
      <button type="button" class="warning" (click)="completeDocument()">
        <i class="icon" aria-hidden="true">badge</i>
        {{ (shown.type === 'organization' ? 'contact_cnpj_click_to_add' : 'contact_cpf_click_to_add') | translate }}
      </button>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) minmax(0, 1fr) 130px auto;
      align-items: center;
      gap: 8px 12px;
    }
    .account {
      display: grid;
      align-content: center;
      min-block-size: var(--field-height);
      padding: 4px 12px;
      border-radius: var(--corner);
      background: var(--field);
      text-align: start;
      overflow-wrap: anywhere;
    }
    @media (max-width: 719px) {
      .row {
        grid-template-columns: minmax(0, 1fr) 64px var(--button);
        column-gap: 8px;
      }
      found-contact,
      input-field {
        grid-column: span 2;
      }
      .icon-button {
        grid-area: 1 / 3;
      }
    }
  `,
})
export class LeaseBeneficiaryItemComponent {
  /**
   * Replace this object through set or update and do not change it in place: the signal notifies
   * its readers when it gets a new reference.
   */
  readonly beneficiary = model.required<LeaseBeneficiary>();
  readonly onlending_type = input.required<OnlendingType>();
  readonly beneficiaryRemoved = output<void>();

  readonly #people = inject(PartyContacts);
  readonly #navigation = inject(Navigation);
  /** Hides a Pix key while only bank accounts can be used. It stays stored until the user chooses a bank account. */
  protected readonly banksOnly = computed(() => needsBankAccount(this.onlending_type()));
  /** The contact's key if the beneficiary was stored without CPF or CNPJ; the contact is then read. */
  readonly #unread = computed(() => {
    const payee = this.beneficiary();
    // Undefined means that the field was not stored at all. A stored value, even an empty one,
    // answers the question without a read.
    return payee[documentKind(payee.type)] === undefined ? payee.db_id : undefined;
  });
  /**
   * While the key is undefined the resource stays idle, so nothing is read. A new percentage or
   * account replaces the beneficiary but not its key, and therefore does not repeat the read.
   */
  readonly #contact = rxResource({ params: this.#unread, stream: () => this.#people.read(this.beneficiary()) });
  protected readonly documentMissing = computed(() => {
    const [payee, contact] = [this.beneficiary(), this.#contact.value()];
    // The beneficiary's own field wins over the contact's. While the contact is still being read
    // both are undefined, which does not equal a string, so the warning does not flash up in the
    // meantime.
    return (payee[documentKind(payee.type)] ?? (contact && documentOf(contact))) === '';
  });

  /**
   * The template passes currentTarget at the moment of the click, because the browser clears it
   * after dispatching the event and this method awaits the contact before it uses the element.
   * Without a contact, nothing changes.
   */
  protected async selectAccount(button: EventTarget | null): Promise<void> {
    const contact = await this.#people.open(this.beneficiary());
    if (!contact) return;
    const chosen = await (this.banksOnly()
      ? this.#bankAccountOf(contact, button as Element)
      : this.#anyAccountOf(contact));
    // The update works on the beneficiary as it is now, not as it was at the click, so a
    // percentage changed in the meantime is kept. Fields that toAccount does not return stay as
    // they are.
    if (chosen) this.beneficiary.update((payee) => ({ ...payee, ...toAccount(chosen) }));
    // The form in which users add an account asks for the CPF, too.
    if (this.documentMissing()) this.#takeDocument(await firstValueFrom(this.#people.read(this.beneficiary())));
  }

  protected async completeDocument(): Promise<void> {
    this.#takeDocument(await this.#people.complete(this.beneficiary(), documentKind(this.beneficiary().type)));
  }

  /**
   * Writes the document into the field that fits the payee's type. Once that field is filled,
   * #unread becomes undefined and documentMissing depends on the beneficiary alone. Without a
   * contact the beneficiary stays as it was.
   */
  #takeDocument(contact: Contact | undefined): void {
    if (contact) this.beneficiary.update((payee) => ({ ...payee, [documentKind(payee.type)]: documentOf(contact) }));
  }

  #anyAccountOf(contact: Contact): Promise<OnlendingAccount | undefined> {
    // If both a Pix key and a bank account are stored, the key is passed as the current choice;
    // the account's id is used without one.
    const { split_pix, bank_data } = this.beneficiary();
    return this.#navigation.openModal(
      'OnlendingAccountSelectComponent',
      { contact, current: split_pix?.pix_key ?? bank_data?.id ?? '' },
      SLIM,
    );
  }

  /** Lets the user choose one of the contact's bank accounts or add one. */
  async #bankAccountOf(contact: Contact, element: Element): Promise<BankAccountEntry | undefined> {
    const bankAccounts = contact.bank_data;
    const bankAccountSelected = bankAccounts.find(({ id }) => id === this.beneficiary().bank_data?.id);
    // With no bank account to pick from, the popover is skipped and the form for adding one opens
    // directly.
    const chosen = bankAccounts.length
      ? await this.#navigation.openPopover(
          'BankAccountPickerComponent',
          { bankAccounts, bankAccountSelected },
          { element },
        )
      : 'add';
    if (chosen !== 'add') return chosen;
    const saved = await this.#people.complete(contact, 'banks-container');
    // The new account is the one whose id was not in the list before the form opened: with 1 and 2
    // known and 1, 2 and 3 saved, it is 3. If several were added, the first of them counts. If
    // none was, the result is undefined and the beneficiary keeps its account.
    return saved?.bank_data.find(({ id }) => !bankAccounts.some((known) => known.id === id));
  }
}
