import { Component, computed, inject, input } from '@angular/core';
import type { ScreenParams } from '#core/navigation/screen';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import type { ContactSummary } from '../contact';
import { chosenContact, contactKey } from './contact-key';
import { ContactPanesComponent } from './contact-panes.component';
import { ContactRows } from './contact-rows';
import { contactsKind } from './contacts-kind';

@Component({
  selector: 'contacts-page',
  imports: [ContactPanesComponent],
  template: `<contact-panes
    [rows]="rows"
    [chosen]="chosen()"
    [paramsOf]="paramsOf"
    [dealId]="dealId() ?? ''"
    [propertyID]="propertyID() ?? ''"
  />`,
})
export class ContactsPage {
  /** A key such as "person-12", or "all" for the list alone. */
  readonly show = input<string>();
  /** The server's key of the contact. */
  readonly contactId = input<string | number>();
  /** The device's key of a contact, with its kind. */
  readonly _id = input<string>();
  readonly contactType = input<string>();
  /** The tapped row, shown until the whole contact has been read. */
  readonly contact = input<ContactSummary>();
  /** The deal or property from which the user opened the contact. */
  readonly dealId = input<string>();
  readonly propertyID = input<string>();

  protected readonly rows = inject(LeftLists).take('contacts', () => new ContactRows(contactsKind));
  protected readonly chosen = computed(() =>
    chosenContact({
      show: this.show(),
      contactId: this.contactId(),
      _id: this._id(),
      contactType: this.contactType(),
      contact: this.contact(),
    }),
  );

  protected readonly paramsOf = (contact?: ContactSummary): ScreenParams => ({
    show: contact && contactKey(contact),
    contactId: contact?.db_id,
    _id: contact?._id,
    contactType: contact?.type,
    contact,
    dealId: undefined,
    propertyID: undefined,
  });
}
