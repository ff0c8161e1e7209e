/*
 * Binds the shared contact frame to the organization kind, passing inputs down and the frame's
 * events up without keeping any state. It can be embedded in a page or loaded as a screen of its
 * own through the entries in `contactDetails`. Unlike the person's details, it has no inputs for a
 * deal or property, so the frame gets neither from here.
 */
import { Component, input, output } from '@angular/core';
import type { Contact, ContactSummary } from '../contact';
import { ContactFrameComponent } from './contact-frame.component';
import { organizationKind } from './details-kinds';

/** Details of an organization; see `PersonDetailsComponent`. */
@Component({
  selector: 'organization-details',
  imports: [ContactFrameComponent],
  template: `
    <contact-frame
      [kind]="kind"
      [id]="id()"
      [dbId]="organizationDbId()"
      [code]="code()"
      [contact]="contact()"
      [contactType]="contactType()"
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
export class OrganizationDetailsComponent {
  readonly id = input('');
  /**
   * Reaches the frame as `dbId`; `id` stays a separate key.
   */
  readonly organizationDbId = input('');
  readonly code = input('');
  readonly contact = input<ContactSummary | Contact>();
  readonly contactType = input('');
  readonly websiteID = input('');
  readonly afterContactUpdated = output<Contact>();
  readonly onScroll = output<boolean>();
  /**
   * A constant rather than an input, so a parent can't switch the kind.
   */
  protected readonly kind = organizationKind;
}
