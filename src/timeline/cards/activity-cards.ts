/*
 * Shows calendar activities in a history and lets the user open, complete or cancel them. The base
 * class does the work, and its subclasses supply the kind, from which the icon, the rights, the
 * error texts and the type in the request follow. An action goes through `#send` to the calendar;
 * success asks the parent for a reload through `updateTimeline`, and the new `eventDetails` free
 * the buttons again. The task card also replaces the heading and the link.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, Directive, inject, input, linkedSignal, signal, type Signal } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { appointmentKinds } from '#calendar/appointment-kinds';
import { type CalendarItemKind, CalendarItemStatusEnum, CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems, type GoogleNotice, isOutdated } from '#calendar/calendar-items.service';
import { CalendarRights } from '#calendar/calendar-rights.service';
import { CalendarService } from '#calendar/calendar.service';
import { type Destination, destination } from '#core/navigation/destination';
import type { EntryDetails } from '../entry-details';
import type { TimelineLink } from '../timeline-item';
import { CARD, DatedCard } from './card-base';
import { recordTarget } from './entry-targets';

const NO_PICTURE = 'assets/images/property.png';

/** Calls, tasks, visits and WhatsApp conversations. Changes are saved in the calendar, which updates the history. */
@Directive()
abstract class ActivityCard extends DatedCard {
  readonly title = input('');
  readonly linkName = input<string>();
  readonly dealLink = input<TimelineLink>();
  readonly eventDetails = input.required<EntryDetails>();
  /** Shows the buttons "done" and "cancel". */
  readonly eventHandlerButtons = input(false);

  readonly #calendar = inject(CalendarService);
  readonly #items = inject(CalendarItems);
  readonly #rights = inject(CalendarRights);
  abstract readonly kind: Signal<CalendarItemKind>;
  protected readonly showsTitle: boolean = false;
  protected readonly icon = computed(() =>
    this.kind() === 'whatsapp' ? 'whatsapp' : appointmentKinds[this.kind()].icon,
  );
  protected readonly noPicture = NO_PICTURE;
  /** Stays true after an action until the history has been reloaded. */
  protected readonly busy = linkedSignal({ source: this.eventDetails, computation: () => false });
  /** The actions that the user has the rights for. Canceling a visit needs only the right to change it. */
  protected readonly may = computed(() => {
    const { responsible: uid, created_by } = this.eventDetails();
    // Without a responsible user there is nobody whose rights could be looked up, so both actions
    // are allowed here. If the calendar refuses one, `#send` reports it.
    if (!uid) return { complete: true, cancel: true };
    const { write, delete: all } = this.#rights.onItem({ user: { uid, fullname: '' }, created_by });
    // With the right to write but not to delete, a visit gets both actions, while a call can only
    // be completed.
    return { complete: write, cancel: this.kind() === 'visit' ? write : all };
  });
  /**
   * Goes through `link` and `targetOf`, so a subclass changes where the card leads by overriding
   * these two.
   */
  protected readonly target = computed(() => {
    const link = this.link();
    return link && this.targetOf(link);
  });

  protected heading(): string {
    return this.title();
  }

  protected link(): TimelineLink | undefined {
    return this.dealLink();
  }

  protected titleTooltip(): string {
    return 'deal_details';
  }

  protected targetOf(link: TimelineLink): Destination | undefined {
    return recordTarget(link);
  }

  protected propertyTarget(propertyDbId: string, code: string): Destination {
    return destination('properties-page', { propertyDbId, code });
  }

  protected withoutPicture(picture: HTMLImageElement): void {
    // The browser returns `src` as an absolute address, so only its end can be compared. Without
    // the check, a placeholder that fails to load would be set again after each error, without
    // end.
    if (!picture.src.endsWith(NO_PICTURE)) picture.src = NO_PICTURE;
  }

  /**
   * The reload is requested as soon as the details have been closed, whether or not something was
   * changed there. If reading fails or the card is gone by then, `open` skips both steps.
   */
  protected showEventDetails(): Promise<void> {
    return this.open(this.#calendar.getCalendarEvent(this.#id()), 'event_get_error', async (item) => {
      await this.#items.showDetails(item);
      this.changed();
    });
  }

  protected complete(): Promise<void> {
    // The keys of the error texts are built from the kind, for example `call_complete_error`. The
    // test of the appointment texts checks that they exist, so a new pattern belongs there too.
    return this.#send(this.#change({ done: true }), `${this.kind()}_complete_error`);
  }

  /** Canceled visits stay in the calendar, other activities are deleted. */
  protected cancel(): Promise<void> {
    const failure = `${this.kind()}_cancel_error`;
    return this.kind() === 'visit'
      ? this.#send(this.#change({ status: CalendarItemStatusEnum.Canceled }), failure)
      : this.#send(this.#calendar.deleteCalendarItem(this.#id()), failure, 'never');
  }

  #id(): string {
    return this.eventDetails().calendar_id ?? '';
  }

  /** Sends only the changed fields, because the entry's copy of the others may be outdated. */
  #change(fields: object): Observable<unknown> {
    return this.#calendar.updateCalendarItem(this.#id(), fields, CalendarItemTypeEnum[this.kind()]);
  }

  /**
   * Callers build the request before `busy` is checked. This relies on requests that are sent only
   * when `firstValueFrom` subscribes: a second tap builds another one, but it is dropped unsent.
   */
  async #send(request: Observable<unknown>, failure: string, google: GoogleNotice = 'after'): Promise<void> {
    if (this.busy()) return;
    this.busy.set(true);
    try {
      await firstValueFrom(request);
      this.changed();
    } catch (error) {
      // Only a failure frees the buttons here, so that the user can try again. After a success the
      // card still shows the old state, and a free button could send the same change twice.
      this.busy.set(false);
      this.#items.tellRefusal(error, failure, google);
      // In this case the entry itself is behind the calendar, so the card asks for fresh details
      // in addition to showing the error.
      if (isOutdated(error)) this.changed();
    }
  }
}

@Component({
  selector: 'timeline-item-call',
  imports: [CARD, LowerCasePipe],
  templateUrl: './activity-card.html',
  styleUrls: ['./card.css', './activity-card.css'],
})
export class TimelineItemCallComponent extends ActivityCard {
  readonly kind = signal<CalendarItemKind>('call');
}

@Component({
  selector: 'timeline-item-whatsapp',
  imports: [CARD, LowerCasePipe],
  templateUrl: './activity-card.html',
  styleUrls: ['./card.css', './activity-card.css'],
})
export class TimelineItemWhatsappComponent extends ActivityCard {
  readonly kind = signal<CalendarItemKind>('whatsapp');
}

@Component({
  selector: 'timeline-item-visit',
  imports: [CARD, LowerCasePipe],
  templateUrl: './activity-card.html',
  styleUrls: ['./card.css', './activity-card.css'],
})
export class TimelineItemVisitComponent extends ActivityCard {
  readonly kind = signal<CalendarItemKind>('visit');
}

/** A task, or an appointment of a kind that has no card of its own. */
@Component({
  selector: 'timeline-item-task',
  imports: [CARD, LowerCasePipe],
  templateUrl: './activity-card.html',
  styleUrls: ['./card.css', './activity-card.css'],
})
export class TimelineItemTaskComponent extends ActivityCard {
  /**
   * An input instead of a fixed signal, because the parent passes the kinds that share this card.
   * Icon, rights and requests follow it.
   */
  readonly kind = input<CalendarItemKind>('task');
  readonly statusTitle = input('');
  readonly timelineLink = input<TimelineLink>();
  protected override readonly showsTitle = true;

  protected override heading(): string {
    return this.statusTitle();
  }

  protected override link(): TimelineLink | undefined {
    return this.timelineLink();
  }

  protected override titleTooltip(): string {
    return this.timelineLink()?.type === 'Lease' ? 'lease_details' : 'deal_details';
  }

  /**
   * Contracts lead nowhere from this card, and neither does a link to the page that is already
   * open. On `leases-page`, a task's link to a lease is therefore dead, while the same link on a
   * visit still works.
   */
  protected override targetOf(link: TimelineLink): Destination | undefined {
    const target = link.type === 'Contract' ? undefined : recordTarget(link);
    return target?.name === this.navigation.activePage() ? undefined : target;
  }
}
