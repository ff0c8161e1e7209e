/*
 * Shows a property visit as planned or as past, depending on the period it is listed under. A
 * planned visit carries the first of its days, or else its initial date, along with its date
 * status; a past one carries the date the entry was created, and its wording tells a canceled
 * visit from one that took place. Without a contact title, the heading falls back to a sentence
 * that names nobody.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CalendarItemStatusEnum } from '#calendar/calendar-enums';
import type { Entry } from '../../entry-details';
import { ContactAvatarComponent } from '../contact-avatar.component';
import { EntryCardComponent } from '../entry-card.component';

/** A visit in the history of its property. */
@Component({
  selector: 'timeline-item-property-visit',
  imports: [ContactAvatarComponent, EntryCardComponent, LowerCasePipe, TranslatePipe],
  template: `
    @let visit = timelinePropertyVisit();
    @let planned = timelinePeriod() === 'future';
    @let canceled = visit.status === calendarStatus.Canceled;
    <entry-card
      icon="home"
      [date]="planned ? (visit.details.days?.[0] ?? visit.details.initial_date) : visit.created_at"
      [state]="planned ? visit.details.date_status : undefined"
      [by]="visit.created_by?.name"
    >
      <span heading>
        @if (!visit.links?.title) {
          <b>{{ (planned ? 'visit_scheduled' : canceled ? 'visit_canceled' : 'visit_done') | translate }}</b>
        } @else if (planned) {
          {{ 'visit_scheduled_with' | translate }} <b [title]="'view contact' | translate">{{ visit.links?.title }}</b>
        } @else {
          <b [title]="'view contact' | translate">{{ visit.links?.title }}</b>
          {{ (canceled ? 'user_canceled_visit' : 'user_visited_property') | translate | lowercase }}
        }
      </span>
      @if (visit.links; as contact) {
        <contact-avatar [contact]="contact" />
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemPropertyVisitComponent {
  readonly timelinePropertyVisit = input.required<Entry>();
  /**
   * 'future' selects the planned form; the visit's own dates are not compared with today.
   */
  readonly timelinePeriod = input.required<'future' | 'history'>();

  /**
   * Templates can reach only members of the component, so the enum is exposed here for the
   * comparison with `Canceled`.
   */
  protected readonly calendarStatus = CalendarItemStatusEnum;
}
