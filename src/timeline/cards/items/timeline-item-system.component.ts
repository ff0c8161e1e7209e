/*
 * Draws a quiet card whose heading takes one of four forms: the one for a user's log, a title with
 * a linked record code, the title alone, or the details' own title as a link. The two computed
 * values steer this: one says whether the title input counts, the other where the bold part leads.
 * Content from the details is treated as markup and appears below the heading.
 */
import { Component, computed, input } from '@angular/core';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { EntryDetails } from '../../entry-details';
import type { TimelineLink } from '../../timeline-item';
import { CARD, DatedCard } from '../card-base';
import { eventTarget } from '../entry-targets';

/** All events without a card of their own. */
@Component({
  selector: 'timeline-item-system',
  imports: [CARD, SafeHtmlPipe, TranslateKnownPipe],
  template: `
    @let details = eventDetails();
    <entry-card icon="mode_edit" tone="quiet" [date]="eventDate()" [by]="eventOwner()?.name">
      <span heading>
        @if (isUserLog()) {
          {{ tellsTitle() ? (title() | translateKnown) : '' }}
          @if (details.title) {
            <b [entryLink]="target()">{{
              type() === 'integration' ? (details.title | translateKnown) : details.title
            }}</b>
          }
        } @else if (links()?.link_code; as code) {
          <b [entryLink]="target()">{{ title() | translateKnown }} ({{ 'code_short' | translate }} {{ code }})</b>
        } @else if (tellsTitle()) {
          {{ title() | translateKnown }}
        } @else {
          <b [entryLink]="target()">{{ details.title | translateKnown }}</b>
        }
      </span>
      @if (details.content) {
        <div class="markup second" [innerHTML]="details.content | safeHtml"></div>
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemSystemComponent extends DatedCard {
  readonly title = input<string>();
  /** The record's type. Only set in a user's log. */
  readonly type = input('');
  readonly eventDetails = input.required<EntryDetails>();
  readonly links = input<TimelineLink>();
  readonly isUserLog = input(false);

  /**
   * False without a title, for `user_migration` and for details with an invoice. The heading then
   * relies on `details.title`. Outside a user's log the link code is tested first, so an invoice
   * entry with a code still shows the title input.
   */
  protected readonly tellsTitle = computed(
    () => !!this.title() && this.type() !== 'user_migration' && !this.eventDetails().invoice_id,
  );
  /**
   * Depends on all three inputs. Outside a user's log, the type is normally the empty default, so
   * the details and links have to identify the target.
   */
  protected readonly target = computed(() => eventTarget(this.type(), this.eventDetails(), this.links()));
}
