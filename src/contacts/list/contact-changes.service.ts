import { inject, Injectable } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import type { ContactSummary } from '../contact';
import { ContactsService } from '../contacts.service';
import { type ChosenContact, contactKey, toRow } from './contact-key';

export interface ContactChange {
  key: string;
  /** The contact as it is now; nothing when it has been deleted. */
  row?: ContactSummary;
}

/** Tells every open list, also those below the page, what has become of a contact. */
@Injectable({ providedIn: 'root' })
export class ContactChanges {
  readonly #contacts = inject(ContactsService);
  readonly #changes = new Subject<ContactChange>();
  readonly changes: Observable<ContactChange> = this.#changes.asObservable();

  saved(row: ContactSummary): void {
    this.#changes.next({ key: contactKey(row), row });
  }

  deleted(contact: ContactSummary): void {
    this.#changes.next({ key: contactKey(contact) });
  }

  /** For those who only know that something about the contact is different. */
  reread({ _id, code, db_id, type }: ChosenContact): void {
    this.#contacts.getContact(_id, code, db_id, type).subscribe({
      next: ({ contact }) => this.saved(toRow(contact)),
      // The list is right again when it is next read.
      error: () => undefined,
    });
  }
}
