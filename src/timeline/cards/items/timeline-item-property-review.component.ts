/*
 * Shows an owner's answer and the values that came with it. The template picks its sentences by
 * `has_change`, and `lines` uses the same flag to decide whether there are values to list. The two
 * must agree on a missing flag, which both treat as a change.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { EntryDetails } from '../../entry-details';
import { DatedCard } from '../card-base';
import { EntryCardComponent } from '../entry-card.component';

/** An owner's reply to the question whether the data of their property has changed. */
@Component({
  selector: 'timeline-item-property-review',
  imports: [EntryCardComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <entry-card icon="home" [date]="eventDate()" [by]="eventOwner()?.name">
      <b heading>{{ title() | translateKnown }}</b>
      @if (details().has_change ?? true) {
        <p class="second">{{ 'timeline_property_reviewer_description_has_change_yes' | translate }}.</p>
        <p class="second">{{ 'timeline_description_reviewer_yes' | translate }}:</p>
      } @else {
        <p class="second">{{ 'timeline_property_reviewer_description_has_change_not' | translate }}.</p>
        <p class="second">{{ 'timeline_description_reviewer_not' | translate }}:</p>
      }
      @for (line of lines(); track line.label) {
        <p>
          <b>{{ line.label | translate }}:</b>
          {{ line.label === 'status' ? (line.value | translateKnown) : line.value }}
        </p>
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemPropertyReviewComponent extends DatedCard {
  readonly title = input<string>();
  readonly details = input.required<EntryDetails>();

  /**
   * Keeps only the lines with a value: a sale value and an observation alone give two lines. When
   * `has_change` is false the list is empty, whatever the details hold. The labels serve as
   * translation keys and as the tracking keys of the loop, so they must stay distinct.
   */
  protected readonly lines = computed(() => {
    const details = this.details();
    return [
      { label: 'status', value: details.property_status },
      { label: 'sale_value', value: details.property_sale_value },
      { label: 'rental_value', value: details.property_rent_value },
      { label: 'observation', value: details.property_observation },
    ].filter(({ value }) => value && details.has_change !== false);
  });
}
