import { Component, input, output } from '@angular/core';
import type { Contact, ContactSummary } from '../contact';
import { ContactFrameComponent } from './contact-frame.component';
import { personKind } from './details-kinds';

/**
 * Details of a person. A page that embeds them passes its back button as content:
 * `<person-details [code]="code" [contact]="row"><page-back-button (closeClick)="close()" /></person-details>`
 */
@Component({
  selector: 'person-details',
  imports: [ContactFrameComponent],
  template: `
    <contact-frame
      [kind]="kind"
      [id]="id()"
      [dbId]="personDbId()"
      [code]="code()"
      [contact]="contact()"
      [contactType]="contactType()"
      [dealId]="dealId()"
      [propertyID]="propertyID()"
      [websiteID]="websiteID()"
      (afterContactUpdated)="afterContactUpdated.emit($event)"
      (onScroll)="onScroll.emit($event)"
    >
      <ng-content />
    </contact-frame>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class PersonDetailsComponent {
  /** The device's key of the person. */
  readonly id = input('');
  readonly personDbId = input('');
  readonly code = input('');
  /**
   * The tapped row, shown until the whole person has been read. A details screen of its own shows this record as it is.
   */
  readonly contact = input<ContactSummary | Contact>();
  /** "revision" for a state from the history. */
  readonly contactType = input('');
  /**
   * The deal or property from which the user opened the person. It may allow reading a contact that is hidden
   * otherwise.
   */
  readonly dealId = input('');
  readonly propertyID = input('');
  readonly websiteID = input('');
  /** Lists needn't listen: they follow `ContactChanges`. */
  readonly afterContactUpdated = output<Contact>();
  /** Emits whether the head is scrolled away. */
  readonly onScroll = output<boolean>();
  protected readonly kind = personKind;
}
