import { Component, computed, inject, input } from '@angular/core';
import type { ScreenParams } from '#core/navigation/screen';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import type { ContactSummary } from '../contact';
import { chosenContact, contactKey } from './contact-key';
import { ContactPanesComponent } from './contact-panes.component';
import { ContactRows } from './contact-rows';
import { contactsKind } from './contacts-kind';

/** The agency's persons and organizations. */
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
  /** "person-12" or "organization-12"; "all" opens nobody. */
  readonly show = input<string>();
  /** The contact's key on the server. */
  readonly contactId = input<string | number>();
  /** The key of a contact that this device keeps, with its kind. */
  readonly _id = input<string>();
  readonly contactType = input<string>();
  /** The row that was tapped. */
  readonly contact = input<ContactSummary>();
  /** Where the person came from. */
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
