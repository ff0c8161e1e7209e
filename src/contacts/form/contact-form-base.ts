import { Directive, inject, input, signal, viewChild } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import type { Contact } from '../contact';
import type { ContactKind, ParentName } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { ContactFieldsComponent } from './contact-fields.component';

/** What the forms of persons and organizations share: they save the record, close with it, and let nothing be lost. */
@Directive({ host: { '(window:beforeunload)': 'warn($event)' } })
export abstract class ContactFormBase {
  readonly parentName = input<ParentName>();
  /** The opener wants to hear "close" when the form is left without saving. */
  readonly notifyClose = input(false);

  readonly #contacts = inject(ContactsService);
  readonly #dialogs = inject(Dialogs);
  readonly #screen = inject(Screen);
  protected readonly fields = viewChild.required(ContactFieldsComponent);
  protected readonly saving = signal(false);

  constructor() {
    this.#screen.mayClose = () => this.#mayClose();
  }

  protected abstract kind(): ContactKind;
  protected abstract isNew(): boolean;

  submitForm(): void {
    if (!this.saving()) this.fields().emitFieldValues();
  }

  async saveContact(contact: Contact): Promise<void> {
    this.saving.set(true);
    try {
      this.#screen.close(await this.#save(contact));
    } catch (key) {
      this.fields().refuse(typeof key === 'string' ? key : 'contact_update_error');
    } finally {
      this.saving.set(false);
    }
  }

  /** The record as it is kept now: new accounts and links have their keys, so that the next edit doesn't add them again. */
  async #save(contact: Contact): Promise<Contact> {
    const kind = this.kind();
    let saved = contact;
    if (this.isNew()) {
      const { db_id = '0', code, _id } = await firstValueFrom(this.#contacts.insertContact(contact, kind));
      saved = { ...contact, db_id, code: String(code), ...(_id && { _id }) };
    } else {
      await firstValueFrom(this.#contacts.updateContact(contact, kind));
    }
    const reading = firstValueFrom(this.#contacts.getContact(saved._id ?? '', saved.code, saved.db_id, kind));
    return reading.then(
      (opened) => opened.contact,
      () => saved,
    );
  }

  async #mayClose(): Promise<boolean> {
    if (this.saving()) return false;
    if (this.fields().isChanged() && !(await this.#dialogs.confirm(LEAVING))) return false;
    if (!this.notifyClose()) return true;
    // Closes by itself, with the word that the opener waits for.
    this.#screen.close('close');
    return false;
  }

  /** The browser asks before it closes the window or loads it anew. */
  protected warn(event: Event): void {
    if (this.fields().isChanged()) event.preventDefault();
  }
}

const LEAVING = { title: 'leave_without_saving', message: 'leave_without_saving_text', yes: 'discard', no: 'keep_editing', danger: true };
