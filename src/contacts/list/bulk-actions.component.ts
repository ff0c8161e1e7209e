import { Component, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { BulkWork } from '#widgets/list-pane/bulk-work.service';
import { type Contact, type ContactSummary, contactName } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from './contact-changes.service';
import type { CheckedContacts } from './contact-list.component';

type Action = 'inactivate' | 'delete';

/** Actions for all checked contacts. Contacts for which the action fails stay checked. */
@Component({
  selector: 'bulk-actions',
  imports: [TranslatePipe],
  template: `
    @if (!inactives()) {
      <button
        type="button"
        class="icon-button"
        [disabled]="!contactsChecked()?.length"
        [attr.aria-label]="'inactivate' | translate"
        (click)="ask('inactivate')"
      >
        <i class="icon" aria-hidden="true">archive</i>
      </button>
    }
    <button
      type="button"
      class="icon-button"
      [disabled]="!contactsChecked()?.length"
      [attr.aria-label]="'delete' | translate"
      (click)="ask('delete')"
    >
      <i class="icon" aria-hidden="true">delete</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class BulkActionsComponent {
  readonly contactsChecked = model.required<CheckedContacts>();
  /** Whether the list shows inactive contacts, which can only be deleted. */
  readonly inactives = input(false);
  readonly finished = output();

  readonly #contacts = inject(ContactsService);
  readonly #changes = inject(ContactChanges);
  readonly #bulk = inject(BulkWork);

  protected async ask(action: Action): Promise<void> {
    const ran = await this.#bulk.run({
      action,
      items: this.contactsChecked() ?? [],
      nameOf: contactName,
      step: (contact) => this.#step(action, contact),
      settled: (done, failed) => {
        if (action === 'delete') this.#changes.deletedInList.next(done);
        for (const contact of done) {
          if (action === 'delete') this.#changes.deleted(contact);
          else this.#changes.saved({ ...contact, active: false });
        }
        this.contactsChecked.set(failed.length ? failed : undefined);
      },
    });
    if (ran) this.finished.emit();
  }

  #step(action: Action, contact: ContactSummary): Observable<unknown> {
    const { type, _id, db_id, code } = contact;
    if (action === 'delete') return this.#contacts.deleteContact(contact as Contact, type as ContactKind);
    return this.#contacts.updateContact({ ...(_id && { _id }), db_id, code, active: false }, type as ContactKind);
  }
}
