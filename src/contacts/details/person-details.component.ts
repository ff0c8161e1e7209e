import { Component, input, output } from '@angular/core';
import type { Contact, ContactSummary } from '../contact';
import { ContactFrameComponent } from './contact-frame.component';
import { personKind } from './details-kinds';

/**
 * Everything about a person. Whoever embeds it puts the way out inside, where it stands on the bar:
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
  /** The key of the person on this device. */
  readonly id = input('');
  readonly personDbId = input('');
  readonly code = input('');
  /** The row that was tapped, which shows until the person has been read. A screen of its own shows it as it is. */
  readonly contact = input<ContactSummary | Contact>();
  /** "revision" for a record from the history. */
  readonly contactType = input('');
  /** Where the user came from; it may let them see more. */
  readonly dealId = input('');
  readonly propertyID = input('');
  readonly websiteID = input('');
  /** Lists follow by themselves. */
  readonly afterContactUpdated = output<Contact>();
  /** Whether the head has been scrolled away. */
  readonly onScroll = output<boolean>();
  protected readonly kind = personKind;
}
