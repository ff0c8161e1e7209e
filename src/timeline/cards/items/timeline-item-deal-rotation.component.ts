/*
 * Shows a changed deal rotation as a single heading line with its date. The `title` input passes
 * through the translation pipe, while the title inside the details is printed as it is. The card
 * opens nothing and names no author.
 */
import { Component, input } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { EntryDetails } from '../../entry-details';
import { DatedCard } from '../card-base';
import { EntryCardComponent } from '../entry-card.component';

/** A user has changed the rotation that distributes new deals. */
@Component({
  selector: 'timeline-item-deal-rotation',
  imports: [EntryCardComponent, TranslateKnownPipe],
  template: `
    <entry-card icon="mode_edit" tone="quiet" [date]="eventDate()">
      <span heading>
        {{ title() | translateKnown }} <b>{{ eventDetails().title }}</b>
      </span>
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemDealRotationComponent extends DatedCard {
  readonly title = input.required<string>();
  readonly eventDetails = input.required<EntryDetails>();
}
