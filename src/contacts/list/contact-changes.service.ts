import { Injectable } from '@angular/core';
import { type Observable, Subject } from 'rxjs';
import type { ContactSummary } from '../contact';
import { contactKey } from './contact-key';

export interface ContactChange {
  key: string;
  /** The changed contact; undefined if it was deleted. */
  row?: ContactSummary;
}

/** Tells all open lists and details about changed and deleted contacts. */
@Injectable({ providedIn: 'root' })
export class ContactChanges {
  readonly #changes = new Subject<ContactChange>();
  readonly changes: Observable<ContactChange> = this.#changes.asObservable();
  /** Contacts that the user has deleted in a list, or given to a colleague. A page that shows one of them closes it. */
  readonly deletedInList = new Subject<readonly ContactSummary[]>();

  saved(row: ContactSummary): void {
    this.#changes.next({ key: contactKey(row), row });
  }

  /** After an upload. Until then a new contact was listed by the device's key, so both keys are announced. */
  uploaded(row: ContactSummary): void {
    this.#changes.next({ key: contactKey({ ...row, code: '' }), row });
    this.saved(row);
  }

  deleted(contact: ContactSummary): void {
    this.#changes.next({ key: contactKey(contact) });
  }
}
