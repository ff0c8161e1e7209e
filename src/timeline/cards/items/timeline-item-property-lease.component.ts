/*
 * Shows a change in a property's lease as a sentence made of the lease code, the tenant, the
 * status and the term. The card as a whole opens nothing; the code and the status link to the
 * lease, and the tenant's name links to the contact. Without a tenant title, the name and the
 * avatar are both left out.
 */
import { Component, computed, input } from '@angular/core';
import type { Entry, EntryDetails } from '../../entry-details';
import { CARD, DatedCard } from '../card-base';
import { ContactAvatarComponent } from '../contact-avatar.component';
import { contactTarget, leaseTarget } from '../entry-targets';
import { EntryTermComponent } from '../entry-term.component';

/**
 * Statuses that have a text of their own; a new one needs an entry here and a `property_lease_`
 * translation.
 */
const STATUSES = ['ended', 'canceled', 'suspended', 'active', 'reactivated', 'deleted'];

@Component({
  selector: 'timeline-item-property-lease',
  imports: [CARD, ContactAvatarComponent, EntryTermComponent],
  template: `
    @let tenant = timelineLease().links;
    <entry-card icon="home" [date]="eventDate()" [by]="eventOwner()?.name">
      <span heading>
        <span [entryLink]="lease()">
          {{ 'lease_code' | translate }} {{ details().lease_code }} {{ tenant?.title ? ('to' | translate) : '' }}
        </span>
        @if (tenant?.title) {
          <b [entryLink]="contact()">{{ tenant?.title }}</b>
          &ngsp;
        }
        <span [entryLink]="lease()">{{ status() | translate }}</span>
        <entry-term [of]="details()" />
      </span>
      @if (tenant?.title) {
        <contact-avatar [contact]="tenant!" />
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemPropertyLeaseComponent extends DatedCard {
  readonly details = input.required<EntryDetails>();
  readonly timelineLease = input.required<Entry>();

  protected readonly lease = computed(() => leaseTarget(this.details().lease_code));
  protected readonly contact = computed(() => {
    const { links } = this.timelineLease();
    return contactTarget(links?.type, links?.link_code);
  });
  /**
   * 'active' becomes 'property_lease_active'. A missing or unlisted status gives an empty key
   * instead of one made from an unknown word.
   */
  protected readonly status = computed(() => {
    const { status = '' } = this.details();
    return STATUSES.includes(status) ? `property_lease_${status}` : '';
  });
}
