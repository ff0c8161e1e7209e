/*
 * Shows a lead's message in one of two forms. With a privacy policy title, the message is taken as
 * a record of values and listed line by line under fixed labels; without one, it is shown as text
 * with its links made clickable. The byline needs an owner: it gives the owner's name if the lead
 * has an `origin_lead_id`, and otherwise says that the lead came from the site.
 */
import { Component, computed, input } from '@angular/core';
import { linkifyText } from '#core/markup/linkify-text';
import { destination } from '#core/navigation/destination';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { EntryDetails } from '../../entry-details';
import { CARD, DatedCard } from '../card-base';

/** The labels of the values that an acknowledgement of the privacy policy records, separated by dashes. */
const ACKNOWLEDGED = ['timeline_item_ip_address', 'timeline_item_browser', 'timeline_item_operational_system'];

/** A lead has sent a message through the agency's site. */
@Component({
  selector: 'timeline-item-lead',
  imports: [CARD, LocalizedDatePipe, SafeHtmlPipe],
  template: `
    @let lead = timelineLead();
    @let owner = eventOwner();
    <entry-card
      icon="mode_edit"
      [date]="eventDate()"
      [by]="owner ? (lead.origin_lead_id ? owner.name : ('timeline_item_from_site' | translate)) : undefined"
    >
      <span heading>
        @if (lead.title_privacy_policy) {
          {{ 'policy_privacy' | translate }}
        } @else if (lead.property_code) {
          {{ 'contact_from' | translate }} {{ name() }} {{ 'from_site' | translate }}
        }
        @if (property(); as target) {
          <b [entryLink]="target">{{ lead.property_address }}</b>
        }
      </span>
      @if (lead.message && lead.title_privacy_policy) {
        <h3>{{ 'took_science_in' | translate }} {{ lead.date_privacy_policy | localizedDate: 'dd MMM y, H:mm' }}</h3>
        @for (label of acknowledged; track label) {
          <p class="second">{{ label | translate }}: {{ message_policy_privacy()[$index] }}</p>
        }
      } @else if (lead.message) {
        <div class="markup" [innerHTML]="message() | safeHtml"></div>
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemLeadComponent extends DatedCard {
  readonly timelineLead = input.required<EntryDetails>();
  readonly name = input('');

  /**
   * Gives the template access to the labels, whose order must match the order of the values in the
   * message.
   */
  protected readonly acknowledged = ACKNOWLEDGED;
  /**
   * The result is markup, which is why the template binds it to `innerHTML` rather than printing
   * it.
   */
  protected readonly message = computed(() => linkifyText(this.timelineLead().message));
  /**
   * The template pairs parts and labels by index: 'x-y-z' puts x after the first label, y after
   * the second and z after the third. A missing message gives an empty list.
   */
  protected readonly message_policy_privacy = computed(() => this.timelineLead().message?.split('-') ?? []);
  /**
   * Without a property code there is no target, and the template then leaves out the address too.
   */
  protected readonly property = computed(() => {
    const { property_code: code, database } = this.timelineLead();
    return code ? destination('properties-page', { code, database }) : undefined;
  });
}
