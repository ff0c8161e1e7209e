/*
 * Offers a menu that inactivates or deletes the checked contacts. The choice goes to `BulkWork`,
 * which gets the contacts, the request for one contact and a callback for those that are done.
 * That callback tells the rest of the app through `ContactChanges` and then clears the shared
 * selection. The parent hears of the end through `finished`.
 */
import { Component, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { BulkWork } from '#widgets/list-pane/bulk-work.service';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { type Contact, type ContactSummary, contactName } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from './contact-changes.service';
import type { CheckedContacts } from './contact-list.component';

type Action = 'inactivate' | 'delete';

/**
 * The names of both items double as `Action` values, since `showSubmenu` casts the chosen name
 * without a check. Change them only together with the type.
 */
const INACTIVATE: PopoverMenuItem = { icon: 'archive', name: 'inactivate', enabled: true };
const DELETE: PopoverMenuItem = { icon: 'delete', name: 'delete', enabled: true };

/** Actions for all checked contacts. They end the selection. */
@Component({
  selector: 'bulk-actions',
  imports: [TranslatePipe],
  template: `
    <button
      #button
      type="button"
      class="icon-button"
      aria-haspopup="menu"
      [disabled]="!contactsChecked()?.length"
      [attr.aria-label]="'actions' | translate"
      (click)="showSubmenu(button)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
})
export class BulkActionsComponent {
  /**
   * Shared with the lists by two-way binding. Undefined and an empty array both disable the
   * button.
   */
  readonly contactsChecked = model.required<CheckedContacts>();
  /** Whether the list is the smart list of inactive contacts, which can only be deleted. */
  readonly inactives = input(false);
  readonly finished = output();

  readonly #contacts = inject(ContactsService);
  readonly #changes = inject(ContactChanges);
  readonly #bulk = inject(BulkWork);
  readonly #navigation = inject(Navigation);

  protected async showSubmenu(element: Element): Promise<void> {
    const items = this.inactives() ? [DELETE] : [INACTIVATE, DELETE];
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element });
    if (chosen) await this.#run(chosen.name as Action);
  }

  async #run(action: Action): Promise<void> {
    const ran = await this.#bulk.run({
      action,
      items: this.contactsChecked() ?? [],
      nameOf: contactName,
      step: (contact) => this.#step(action, contact),
      // Only the contacts passed in as done are announced, so the others keep their rows.
      // `deletedInList` comes before the single deletions: a page that shows one of the contacts
      // is told to close before the lists hear of each removal.
      settled: (done) => {
        if (action === 'delete') this.#changes.deletedInList.next(done);
        for (const contact of done) {
          if (action === 'delete') this.#changes.deleted(contact);
          else this.#changes.saved({ ...contact, active: false });
        }
        // Undefined rather than an empty array: it takes the checkboxes away, while an empty array
        // would keep them with nothing checked.
        this.contactsChecked.set(undefined);
      },
    });
    if (ran) this.finished.emit();
  }

  #step(action: Action, contact: ContactSummary): Observable<unknown> {
    const { type, _id, db_id, code } = contact;
    if (action === 'delete') return this.#contacts.deleteContact(contact as Contact, type as ContactKind);
    // Sends just the keys and the new state, as a list row holds only part of a contact. An empty
    // device's key is left out altogether.
    return this.#contacts.updateContact({ ...(_id && { _id }), db_id, code, active: false }, type as ContactKind);
  }
}
