/*
 * Binds the shared contact frame to the lead kind and holds no state of its own. Inputs go down to
 * the frame under the frame's names, and the frame's events come back up unchanged. Projected
 * content passes through to the frame, and the host has no box of its own, so the frame takes part
 * directly in the layout around this element.
 */
import { Component, input, output } from '@angular/core';
import type { Contact, ContactSummary } from '../contact';
import { ContactFrameComponent } from './contact-frame.component';
import { leadKind } from './details-kinds';

/** Details of a lead; see `PersonDetailsComponent`. */
@Component({
  selector: 'lead-details',
  imports: [ContactFrameComponent],
  template: `
    <contact-frame
      [kind]="kind"
      [id]="id()"
      [dbId]="leadId()"
      [code]="code()"
      [contact]="lead()"
      [websiteID]="websiteID()"
      (afterContactUpdated)="afterLeadUpdated.emit($event)"
      (onScroll)="onScroll.emit($event)"
      (unreadable)="unreadable.emit()"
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
export class LeadDetailsComponent {
  /** The tapped row, shown until the whole lead has been read. */
  readonly lead = input<ContactSummary | Contact>();
  /**
   * Reaches the frame as `dbId`, while `id` is passed on separately.
   */
  readonly leadId = input('');
  readonly id = input('');
  readonly code = input('');
  readonly websiteID = input('');
  readonly afterLeadUpdated = output<Contact>();
  readonly onScroll = output<boolean>();
  /**
   * Carries no value; the parent learns only that it happened.
   */
  readonly unreadable = output();
  protected readonly kind = leadKind;
}
