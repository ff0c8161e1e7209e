import { Directive, inject, input, signal, viewChild } from '@angular/core';
import { catchError, firstValueFrom, map, type Observable, of } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { mergedEdits } from '#core/fields/merged-edits';
import { Merging } from '#core/notices/merging.service';
import type { Contact } from '../contact';
import type { ContactKind, ParentName } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { asStored, toForm } from './contact-changes';
import { ContactFieldsComponent } from './fields/contact-fields.component';
import { withOneDefault } from './fields/pix-keys';
import { keepTyped } from '#widgets/forms/keep-typed';

/** Base of the person and organization forms: saves the record, closes with it, and asks before changes are lost. */
@Directive()
export abstract class ContactFormBase {
  readonly parentName = input<ParentName>();
  /** Whether to close with "close" if the user leaves without saving. */
  readonly notifyClose = input(false);

  readonly #contacts = inject(ContactsService);
  readonly #screen = inject(Screen);
  readonly #merging = inject(Merging);
  protected readonly fields = viewChild.required(ContactFieldsComponent);
  protected readonly saving = signal(false);

  constructor() {
    keepTyped({
      isChanged: () => this.fields().isChanged(),
      isSaving: this.saving,
      leftWith: () => (this.notifyClose() ? 'close' : undefined),
    });
  }

  protected abstract kind(): ContactKind;
  protected abstract isNew(): boolean;

  submitForm(): void {
    if (!this.saving()) void this.fields().emitFieldValues();
  }

  async saveContact(contact: Contact): Promise<void> {
    if (this.saving()) return;
    this.saving.set(true);
    try {
      this.#screen.close(await this.#save(contact));
    } catch (key) {
      this.fields().refuse(typeof key === 'string' ? key : 'contact_update_error');
    } finally {
      this.saving.set(false);
    }
  }

  /**
   * Saves, then reads the record back to get the keys of new accounts and links. Without them the next edit would add
   * them again.
   */
  async #save(contact: Contact): Promise<Contact> {
    const kind = this.kind();
    let saved = contact;
    if (this.isNew()) {
      const { db_id = '0', code, _id } = await firstValueFrom(this.#contacts.insertContact(contact, kind));
      saved = { ...contact, db_id, code: String(code), ...(_id && { _id }) };
    } else {
      await this.#update(contact, this.fields().changes());
    }
    const reading = firstValueFrom(this.#contacts.getContact(saved._id ?? '', saved.code, saved.db_id, kind));
    return reading.then(
      (opened) => opened.contact,
      () => saved,
    );
  }

  /** Keeps the phones, tags and other lines that colleagues have added to lists since the form was opened. */
  #update(contact: Contact, changes: Partial<Contact>): Promise<unknown> {
    const { _id = '', code, db_id } = contact;
    const [kind, before] = [this.kind(), asStored(this.fields().opened())];
    // Without a connection the device saves the changes.
    const read = (): Observable<Contact> =>
      this.#contacts.getContact(_id, code, db_id, kind).pipe(
        map((opened) => asStored(toForm(opened.contact))),
        catchError(() => of(before)),
      );
    const required = {
      ...this.#contacts.getOnlyPersonRequiredFields(contact),
      // The form has shown the refused edits, and sends them corrected.
      ...(_id && { refused: null }),
    };
    return this.#merging.saveEdits(
      changes,
      before,
      read,
      (merged) => this.#contacts.updateContact({ ...required, ...merged }, kind),
      (own, opened, now, clashes) => {
        const merged = mergedEdits(own, opened, now, clashes);
        return own.pix ? { ...merged, pix: withOneDefault(merged.pix!, own.pix, opened.pix, now.pix) } : merged;
      },
    );
  }
}
