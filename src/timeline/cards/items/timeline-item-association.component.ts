/*
 * Shows that a contact was associated with the record, as a sentence whose wording follows the
 * details. Without an association type it names just the contact; a `cast_type` of 'association'
 * puts the contact before the type, and other values put it after. The name and the card's head
 * lead to the same contact.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { Entry } from '../../entry-details';
import { CARD } from '../card-base';
import { contactTarget } from '../entry-targets';

@Component({
  selector: 'timeline-item-association',
  imports: [CARD, TranslateKnownPipe],
  template: `
    @let entry = timelineAssociation();
    @let details = entry.details;
    <entry-card
      icon="person"
      [date]="entry.created_at"
      [by]="entry.created_by?.name"
      [opens]="!!contact() && 'head'"
      (opened)="openContactDetails()"
    >
      <span heading>
        @if (!details.association_type) {
          {{ 'relationship_with' | translate }} <b [entryLink]="contact()">{{ details.contact_name }}</b>
        } @else if (details.cast_type === 'association') {
          <b [entryLink]="contact()">{{ details.contact_name }}</b> {{ 'as' | translate }}
          {{ details.association_type | translateKnown }}
        } @else {
          {{ details.association_type | translateKnown }} {{ 'of' | translate }}
          <b [entryLink]="contact()">{{ details.contact_name }}</b>
        }
      </span>
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemAssociationComponent {
  readonly timelineAssociation = input.required<Entry>();

  readonly #navigation = inject(Navigation);
  /**
   * Undefined when the contact has no code, which switches off both the link on the name and the
   * opening of the card.
   */
  protected readonly contact = computed(() => {
    const { contact_type, contact_code } = this.timelineAssociation().details;
    return contactTarget(contact_type, contact_code);
  });

  protected async openContactDetails(): Promise<void> {
    // The assertion holds because the card emits `opened` only while `contact()` is set.
    const { name, params } = this.contact()!;
    if (await this.#navigation.makeRoom()) await this.#navigation.push(name, params);
  }
}
