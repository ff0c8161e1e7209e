/*
 * Shows the Pix key or copied Pix code that the payee is paid with, and lets the user choose
 * another. On a new Pix entry the contact's default key is filled in when the base class delivers
 * the contact. The entry holds either a key or a code after a choice, since both kinds of choice
 * clear the other one.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact, PixKey } from '#contacts/contact';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { BeneficiaryBox, type PayableEntry } from './beneficiary-box';
import { NO_PIX, PIX_KINDS } from './counterpart';

/** Chooses one of the payee's Pix keys, or a copied Pix code. */
@Component({
  selector: 'landlord-pix',
  imports: [PickFieldComponent, TranslatePipe],
  template: `
    <pick-field
      [class.disable-field]="locked()"
      [label]="'transfer_to_pix_key' | translate"
      [value]="text() || ('transaction_destination_account_none' | translate)"
      [helperText]="hint() && (hint() | translate)"
      [busy]="loading()"
      [disabled]="locked()"
      (pick)="selectPix()"
    />
  `,
})
export class LandlordPixComponent<T extends PayableEntry> extends BeneficiaryBox<T> {
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * A copied code takes precedence over a key. Kinds missing from `PIX_KINDS` are translated under
   * their own name, and an empty kind leaves the key alone, without a colon. With no key the
   * result is empty, and the template shows its text for "none".
   */
  protected readonly text = computed(() => {
    const { qrcode, pix_key, pix_key_type } = this.transaction();
    if (qrcode) return `${this.#texts.getTranslation('pix_copy_and_paste')}: ${qrcode}`;
    const kind = this.#texts.translateKnown(PIX_KINDS[pix_key_type] ?? pix_key_type);
    return pix_key && [kind, pix_key].filter(Boolean).join(': ');
  });
  protected readonly hint = computed(() => {
    if (this.failed()) return 'beneficiary_not_read';
    return this.text() ? '' : 'beneficiary_click_to_add';
  });

  protected forget(): void {
    this.change(NO_PIX);
  }

  protected arrived({ pix }: Contact): void {
    // Opening a stored entry must not replace its key, and other payment methods need none.
    if (this.transaction().payment_method !== 'Pix' || this.editing()) return;
    const key = pix.find((one) => one.default);
    if (key) this.#setKey(key);
    else this.change({ pix_key: '', pix_key_type: '' });
  }

  protected async selectPix(): Promise<void> {
    const contact = this.contact();
    // Without a contact the picker has nothing to offer, so a click only repeats a failed reading.
    if (!contact) return this.retry();
    const choice = await this.#navigation.openModal('PixKeySelectComponent', { contact }, SLIM);
    if (!choice) return;
    // The picker returns a plain string for a copied code and an object for a key.
    if (typeof choice === 'string') return this.change({ ...NO_PIX, qrcode: choice });
    this.#setKey(choice);
    // Remember a key that the user has added in the picker.
    if (!contact.pix.some(({ pix_key }) => pix_key === choice.pix_key))
      this.contact.set({ ...contact, pix: [...contact.pix, choice] });
  }

  /**
   * `NO_PIX` must be spread first: it clears a former `qrcode`, and the two fields after it then
   * override its empty ones.
   */
  #setKey({ pix_key, pix_key_type }: PixKey): void {
    this.change({ ...NO_PIX, pix_key, pix_key_type });
  }
}
