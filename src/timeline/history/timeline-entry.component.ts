/*
 * Picks the card for one entry of a history from the entry's type. History entries keep their type
 * as the choice, while planned ones must also pass a list of permitted types. The class logic
 * needs just the entry and the planned flag; the other inputs carry context about the record, its
 * deal and the users.
 */
import { Component, computed, input, output } from '@angular/core';
import { allAppointmentKinds, isAppointment } from '#calendar/appointment-kinds';
import type { UserEntry } from '#core/user/users.service';
import {
  TimelineItemCallComponent,
  TimelineItemTaskComponent,
  TimelineItemVisitComponent,
  TimelineItemWhatsappComponent,
} from '../cards/activity-cards';
import { TimelineItemEmailComponent } from '../cards/email-cards';
import { TimelineItemAnalysisComponent, TimelineItemDocumentComponent } from '../cards/paper-cards';
import { TimelineItemAssociationComponent } from '../cards/items/timeline-item-association.component';
import { TimelineItemDealComponent } from '../cards/items/timeline-item-deal.component';
import { TimelineItemLeadComponent } from '../cards/items/timeline-item-lead.component';
import { TimelineItemNoteComponent } from '../cards/items/timeline-item-note.component';
import { TimelineItemPropertyLeaseComponent } from '../cards/items/timeline-item-property-lease.component';
import { TimelineItemPropertyReserveComponent } from '../cards/items/timeline-item-property-reserve.component';
import { TimelineItemPropertyReviewComponent } from '../cards/items/timeline-item-property-review.component';
import { TimelineItemPropertyVisitComponent } from '../cards/items/timeline-item-property-visit.component';
import { TimelineItemSystemComponent } from '../cards/items/timeline-item-system.component';
import { TimelineItemWhatsappMessageComponent } from '../cards/items/timeline-item-whatsapp-message.component';
import type { Entry } from '../entry-details';

/**
 * Applies to planned entries only. A new type that can be planned has to be added here, unless it
 * is an appointment kind, or its planned entries get no card while its history entries still do.
 */
const PLANNED: readonly string[] = [...allAppointmentKinds(), 'whatsapp_message', 'property_visit', 'property_reserve'];

/** Shows an entry of a record's history with the card for its type. */
@Component({
  selector: 'timeline-entry',
  imports: [
    TimelineItemAnalysisComponent,
    TimelineItemAssociationComponent,
    TimelineItemCallComponent,
    TimelineItemDealComponent,
    TimelineItemDocumentComponent,
    TimelineItemEmailComponent,
    TimelineItemLeadComponent,
    TimelineItemNoteComponent,
    TimelineItemPropertyLeaseComponent,
    TimelineItemPropertyReserveComponent,
    TimelineItemPropertyReviewComponent,
    TimelineItemPropertyVisitComponent,
    TimelineItemSystemComponent,
    TimelineItemTaskComponent,
    TimelineItemVisitComponent,
    TimelineItemWhatsappComponent,
    TimelineItemWhatsappMessageComponent,
  ],
  templateUrl: './timeline-entry.component.html',
})
export class TimelineEntryComponent {
  readonly item = input.required<Entry>();
  /**
   * Defaults to false, so a host that doesn't set it skips the check against `PLANNED`.
   */
  readonly planned = input(false);
  /** The names of the record that the history belongs to. */
  readonly names = input<{ firstname?: string; name?: string }>({});
  readonly dealId = input('');
  readonly users = input<readonly UserEntry[]>([]);
  readonly openDeal = input<boolean>();
  readonly pipelineType = input<string>();
  /**
   * Emits no value, so a listener can't tell from the event which entry it concerns.
   */
  readonly updateTimeline = output();
  /**
   * Templates can reach only members of their component, so the imported function is exposed as a
   * field.
   */
  protected readonly isAppointment = isAppointment;
  /** The type of entry whose card is shown. Planned entries of other types have none. */
  protected readonly card = computed(() => {
    const { type } = this.item();
    // A planned `property_visit` stays `property_visit`, whereas a planned type outside the list
    // becomes "none". The same type with `planned` false is returned unchanged.
    return this.planned() && !PLANNED.includes(type) ? 'none' : type;
  });
}
