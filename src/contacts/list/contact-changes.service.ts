import { Injectable } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import type { ContactSummary } from '../contact';
import { contactKey } from './contact-key';

export interface ContactChange {
  key: string;
  /** The contact as it is now; nothing when it has been deleted. */
  row?: ContactSummary;
}

/** Tells every open list, also those below the page, what has become of a contact. */
@Injectable({ providedIn: 'root' })
export class ContactChanges {
  readonly #changes = new Subject<ContactChange>();
  readonly changes: Observable<ContactChange> = this.#changes.asObservable();

  saved(row: ContactSummary): void {
    this.#changes.next({ key: contactKey(row), row });
  }

  /** The server has taken what was written on the device. A new contact was known here by the device's key alone. */
  uploaded(row: ContactSummary): void {
    this.#changes.next({ key: contactKey({ ...row, code: '' }), row });
    this.saved(row);
  }

  deleted(contact: ContactSummary): void {
    this.#changes.next({ key: contactKey(contact) });
  }
}
