/*
 * Offers a contact's Pix keys, bank accounts and "none" as one choice and closes the screen with
 * it on saving. The three lists are bound to the same `chosen` signal, so a click in one deselects
 * the others. Adding an account opens the contact's form; the saved contact then replaces the
 * local copy, from which the lists are computed.
 */
import { booleanAttribute, Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { Contact } from '#contacts/contact';
import { Screen } from '#core/navigation/screen';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { AccountRowsComponent } from './account-rows.component';
import { chosenAfter, type OnlendingAccount } from './accounts';
import { PartyContacts } from '../parties/party-contacts.service';

/** Lets the user choose where a contact's payouts go. Closes with a Pix key, a bank account, or 1 for none. */
@Component({
  selector: 'onlending-account-select',
  imports: [AccountRowsComponent, FormFrameComponent],
  template: `
    <form-frame [title]="contact().fullname || contact().name" (save)="screen.close(chosen())">
      <account-rows heading="pix_keys" [entries]="pixKeys()" [(chosen)]="chosen" (add)="add('pix-container')" />
      <account-rows
        heading="bank_accounts"
        [entries]="bankAccounts()"
        [(chosen)]="chosen"
        (add)="add('banks-container')"
      />
      <account-rows [entries]="[1]" [(chosen)]="chosen" />
    </form-frame>
  `,
})
export class OnlendingAccountSelectComponent {
  readonly contact = input.required<Contact>();
  /** Set by the landlords' accounts; makes no difference here. */
  readonly landlord_account = input(false, { transform: booleanAttribute });
  /** The Pix key, or the id of the bank account, that is in use. */
  readonly current = input('');

  readonly screen = inject<Screen<OnlendingAccount>>(Screen);
  readonly #people = inject(PartyContacts);
  /**
   * A local copy, since an input can't be set from here. It starts again from the input if that
   * changes.
   */
  readonly #contact = linkedSignal(this.contact);
  protected readonly pixKeys = computed(() => this.#contact().pix ?? []);
  protected readonly bankAccounts = computed(() => this.#contact().bank_data ?? []);
  /**
   * Pix keys are searched before bank accounts. If nothing matches `current`, no row is selected,
   * which differs from choosing 1. A new contact computes this again and overrides the user's
   * choice.
   */
  protected readonly chosen = linkedSignal(
    (): OnlendingAccount | undefined =>
      this.pixKeys().find(({ pix_key }) => pix_key === this.current()) ??
      this.bankAccounts().find(({ id }) => id === this.current()),
  );

  protected async add(section: string): Promise<void> {
    const saved = await this.#people.complete(this.#contact(), section);
    if (!saved) return;
    // Both have to be read before the contact is replaced, because they are computed from it.
    const [before, chosen] = [this.#all(), this.chosen()];
    this.#contact.set(saved);
    // Restores or moves the choice after the reset. With one key before and two now, the second is
    // chosen; with nothing new, the earlier choice is found again by its key. If that account was
    // removed, nothing is chosen.
    this.chosen.set(chosenAfter(before, this.#all(), chosen));
  }

  /**
   * Includes 1, so that a choice of "none" is found again after an edit that adds no account.
   */
  #all(): OnlendingAccount[] {
    return [1, ...this.pixKeys(), ...this.bankAccounts()];
  }
}
