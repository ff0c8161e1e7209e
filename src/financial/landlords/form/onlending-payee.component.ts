/*
 * Shows and edits where a payout's money comes from and who receives it. No state is kept here:
 * the fields write to the shared draft, through its methods or the two-way bound entry, and the
 * computed values follow from it. A digital account gets one picker that opens a dialog for Pix
 * keys and accounts; otherwise the Pix field appears when the entry has a Pix key or QR code, and
 * the bank account field when it has neither. The payee decides whose accounts those fields and
 * the dialog offer, so a new beneficiary clears the earlier destination.
 */
import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type ContactLink, contactName } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { TransactionFormTypeEnum } from '../../financial-enums';
import { NO_PIX, PIX_KINDS, toAccountChoice } from '../../inputs/counterpart';
import { LandlordBankAccountComponent } from '../../inputs/landlord-bank-account.component';
import { LandlordPixComponent } from '../../inputs/landlord-pix.component';
import type { LandlordAccount } from '../landlord-account';
import { EntryDraft } from './entry-draft.service';

/** The account that a payout leaves, the payee's account, the fields in between, and the payee. */
@Component({
  selector: 'onlending-payee',
  imports: [LandlordBankAccountComponent, LandlordPixComponent, LinksComponent, PickFieldComponent, TranslatePipe],
  template: `
    @let entry = draft.entry();
    <pick-field
      id="accountFromField"
      [class.disable-field]="draft.locked('accountFromField')"
      [label]="'debit_account' | translate"
      [value]="entry.account_debit?.name || ('none' | translate)"
      [helperText]="draft.choices.error() ? ('landlord_accounts_retry' | translate) : ''"
      [busy]="draft.choices.isLoading()"
      [disabled]="draft.locked('accountFromField')"
      (pick)="draft.pickAccount('account_debit', $event)"
    />
    @if (draft.bankAccountType() === 'digital_account') {
      <pick-field
        id="splitField"
        [class.disable-field]="draft.locked('splitField')"
        [label]="'onlending_pix_and_bank' | translate"
        [value]="destination()"
        [disabled]="draft.locked('splitField')"
        (pick)="selectOnlendingAccount()"
      />
    } @else if (entry.pix_key || entry.qrcode) {
      @defer (on immediate) {
        <landlord-pix
          id="landlordPixField"
          [class.disable-field]="draft.locked('landlordPixField')"
          [inert]="draft.locked('landlordPixField')"
          [contactId]="payee().id"
          [contactType]="payee().type"
          [formType]="mode()"
          [(transaction)]="draft.entry"
        />
      }
    } @else {
      @defer (on immediate) {
        <landlord-bank-account
          id="accountToField"
          [class.disable-field]="draft.locked('accountToField')"
          [inert]="draft.locked('accountToField')"
          [contactId]="payee().id"
          [contactType]="payee().type"
          [formType]="mode()"
          [(transaction)]="draft.entry"
        />
      }
    }
    <ng-content />
    <div
      id="beneficiaryField"
      [class.disable-field]="draft.locked('beneficiaryField')"
      [inert]="draft.locked('beneficiaryField')"
    >
      <links
        id="contactField"
        [class.disable-field]="draft.locked('contactField')"
        contactType="all"
        [inert]="draft.locked('contactField')"
        [required]="false"
        [label]="'beneficiary_of_onlending' | translate"
        [contactLink]="link()"
        (linkSelected)="setBeneficiary($event)"
        (linkRemoved)="setBeneficiary()"
      />
    </div>
  `,
  styleUrl: './locked.css',
  host: { style: 'display: contents' },
})
export class OnlendingPayeeComponent {
  /**
   * The payee whenever the entry has no contact of its own. Its contact id is also what
   * setBeneficiary compares a found contact with.
   */
  readonly landlord = input.required<LandlordAccount>();

  readonly #contacts = inject(ContactEditor);
  readonly #navigation = inject(Navigation);
  /**
   * Lets selectOnlendingAccount notice, after waiting, that the component is gone.
   */
  readonly #life = inject(DestroyRef);
  readonly #texts = inject(TranslateUtils);
  /**
   * This component doesn't provide the draft itself, so it works on the instance of an injector
   * above it, and changes here are seen by everything that shares that instance.
   */
  protected readonly draft = inject(EntryDraft);
  protected readonly mode = computed(() => TransactionFormTypeEnum[this.draft.editing() ? 'Edit' : 'New']);
  /**
   * Null means that the landlord receives the money. The cast only informs the compiler; nothing
   * is checked at run time.
   */
  protected readonly link = computed(() => this.draft.entry().contact as ContactLink | null);
  /** The contact whose bank accounts and Pix keys are offered. */
  protected readonly payee = computed(() => ({
    id: this.link()?.db_id ?? this.landlord().contact_id,
    type: (this.link()?.type ?? this.landlord().contact_type) as ContactKind,
  }));
  /**
   * A Pix key takes precedence over an account. A key type that PIX_KINDS doesn't know gets the
   * general label 'pix_key', so the key itself still shows.
   */
  protected readonly destination = computed(() => {
    const { pix_key, pix_key_type, account_credit } = this.draft.entry();
    if (pix_key) return `${this.#texts.getTranslation(PIX_KINDS[pix_key_type] ?? 'pix_key')}: ${pix_key}`;
    // An account with an empty name means that the user chose none, and reads 'none'. A null
    // account means that nothing was chosen yet, and reads as a prompt to add one.
    return account_credit?.name || this.#texts.getTranslation(account_credit ? 'none' : 'beneficiary_click_to_add');
  });

  /** Remove the former payee's account and Pix key, or they would get the money. */
  protected setBeneficiary(found?: FoundContact): void {
    // Picking the landlord counts as having no beneficiary. Ids are compared as text because db_id
    // can be a number: with contact_id '7', a found db_id of 7 leaves `other` undefined.
    const other = found && String(found.db_id) !== this.landlord().contact_id ? found : undefined;
    // The landlord was the payee and stays so. Going on would wipe an account or Pix key that
    // still belongs to the right payee.
    if (!other && !this.link()) return;
    // Type and contact change together: 'onlending_beneficiary' goes with a contact, 'onlending'
    // with null. Picking the same beneficiary again also gets here and clears the destination.
    this.draft.change({
      ...NO_PIX,
      account_credit: null,
      transaction_type: other ? 'onlending_beneficiary' : 'onlending',
      contact: other ? { db_id: String(other.db_id), type: other.type, name: contactName(other) } : null,
    });
  }

  /**
   * Loads the payee's contact, lets the user choose in a dialog and writes the choice to the
   * draft. Pix key and account exclude each other, so each branch spreads NO_PIX first; a chosen
   * key must come after that spread, or it would be cleared again.
   */
  protected async selectOnlendingAccount(): Promise<void> {
    const contact = await this.#contacts.read('', this.payee().id, this.payee().type);
    // The form may have been closed while the contact was loading; a dialog would then open for a
    // form that no longer exists.
    if (!contact || this.#life.destroyed) return;
    // Read after the wait, so the dialog gets the destination that the draft has now.
    const { pix_key, account_credit } = this.draft.entry();
    // `current` is the Pix key if there is one, else the account's id, else an empty text.
    const params = { contact, landlord_account: true, current: pix_key || (account_credit?.db_id ?? '') };
    const choice = await this.#navigation.openModal('OnlendingAccountSelectComponent', params, SLIM);
    if (!choice) return;
    // A truthy choice that is no object means "no account". It is stored as an account with an
    // empty name, not as null, so that `destination` can tell it from an open choice.
    if (typeof choice !== 'object') this.draft.change({ ...NO_PIX, account_credit: { name: '' } });
    else if ('pix_key' in choice)
      this.draft.change({
        ...NO_PIX,
        account_credit: null,
        pix_key: choice.pix_key,
        pix_key_type: choice.pix_key_type,
      });
    else this.draft.change({ ...NO_PIX, account_credit: toAccountChoice(choice) });
  }
}
