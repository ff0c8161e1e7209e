/*
 * Loads the contact who is to be paid and lets a subclass fill in that contact's account or key.
 * An effect follows the contact's type and id: on a change it calls `forget`, then `getContact`,
 * and the reply ends in `arrived`. Subclasses write to the entry through `change` and show the
 * state held in `loading`, `failed` and `contact`.
 */
import { computed, Directive, effect, inject, input, model, signal, untracked } from '@angular/core';
import { asapScheduler, observeOn, type Subscription } from 'rxjs';
import type { Contact } from '#contacts/contact';
import { ContactsService } from '#contacts/contacts.service';
import { catchUp } from '#widgets/forms/catch-up';
import { TransactionFormTypeEnum } from '../financial-enums';
import type { Payable } from './counterpart';

export type PayableEntry = Payable & {
  payment_method?: string;
  status?: string;
  operation_id?: string | null;
  landlord_transaction_id?: string | null;
};

/** Base class of the fields for a payee's account. Reads the contact, also after it has changed. */
@Directive({ host: { style: 'display: block' } })
export abstract class BeneficiaryBox<T extends PayableEntry> {
  readonly transaction = model.required<T>();
  readonly contactId = input<string | number | null>();
  readonly contactType = input<string | null>();
  readonly formType = input<TransactionFormTypeEnum>(TransactionFormTypeEnum.New);

  protected readonly contacts = inject(ContactsService);
  protected readonly contact = signal<Contact | undefined>(undefined);
  protected readonly loading = signal(false);
  protected readonly failed = signal(false);
  protected readonly editing = computed(() => this.formType() === TransactionFormTypeEnum.Edit);
  protected readonly locked = computed(() => !!this.transaction().operation_id);
  /**
   * Joins both inputs into one string such as `person:1`, so the effect runs again only when the
   * pair really differs.
   */
  readonly #who = computed(() => `${this.contactType()}:${this.contactId()}`);
  readonly #catchUp = catchUp();
  #reading?: Subscription;

  constructor() {
    // On the first run the entry still holds its own stored account, which `forget` would wipe.
    let first = true;
    effect((onCleanup) => {
      this.#who();
      // Both methods may read other signals, such as the entry. If those were tracked, each edit
      // of the entry could start the reading again.
      untracked(() => {
        if (!first) this.forget();
        first = false;
        this.getContact();
      });
      // Runs before the next run and on destruction, so a late reply for the former contact can't
      // fill in the wrong account.
      onCleanup(() => this.#reading?.unsubscribe());
    });
  }

  /** Removes the former contact's account or key. */
  protected abstract forget(): void;
  protected abstract arrived(contact: Contact): void;

  protected getContact(): void {
    const [id, type] = [this.contactId(), this.contactType()];
    // Without an id, or with another type such as `user`, nothing is read and `contact` stays
    // undefined.
    const known = !!id && (type === 'person' || type === 'organization');
    this.contact.set(undefined);
    this.failed.set(false);
    this.loading.set(known);
    if (!known) return;
    const reading = this.contacts.getContactWs('', String(id), type);
    // Defer it, as a cached reply may come during rendering.
    this.#reading = reading.pipe(observeOn(asapScheduler)).subscribe({
      next: ({ contact }) => {
        this.#catchUp();
        this.loading.set(false);
        this.contact.set(contact);
        this.arrived(contact);
      },
      error: () => {
        this.loading.set(false);
        this.failed.set(true);
      },
    });
  }

  protected retry(): void {
    // Does nothing while a reading is still under way, so repeated clicks don't start a second
    // one.
    if (this.failed()) this.getContact();
  }

  protected change(changes: Partial<PayableEntry>): void {
    this.transaction.update((entry) => ({ ...entry, ...changes }));
  }
}
