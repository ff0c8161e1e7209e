import type { CalendarItemKind } from '#calendar/calendar-enums';
import type { Contact } from '#contacts/contact';
import type { Contract } from '#contracts/contract';
import type { ActionListTypeEnum } from '#core/utils/enumerations';
import type { Deal } from '#deals/deal';
import type { PropertyReserve } from '#deals/property-reserve';
import type { Lease } from '#leases/lease';
import type { ChatConversation } from '#mail/chat-conversation';
import type { UserEntry } from '#core/user/users.service';
import type { Property } from '#properties/property';
import type { Report } from '#reports/report';
import type { SiteContent } from '#site/contents/site-content';
import type { TimelineItem, TimelineLink } from './timeline-item';
import type { TimelineNote } from './timeline-note';

/** A record that has a history. Deals only if they have no contact, because the contact's history includes them. */
export type TimelineParent = Contact | Property | Deal | Lease | Contract;

/** The keys that plan an appointment of a kind, see `planKey`. */
export type PlanKey = 'whatsapp' | `timeline_add_${Exclude<CalendarItemKind, 'whatsapp'>}`;
export type ActionKey =
  PlanKey | 'timeline_add_note' | 'timeline_add_email' | 'timeline_add_deal' | 'add_reserve' | 'documents';

/** What was added, with the result of its form. */
export type AddedActivity =
  | { action: 'add_reserve'; item: PropertyReserve }
  | { action: 'timeline_add_deal'; item: Deal }
  | { action: Exclude<ActionKey, 'add_reserve' | 'timeline_add_deal'>; item: unknown };

interface NoteParams {
  /** The record that the note is about. */
  entry_id: string;
  entry_type: string;
  users?: readonly UserEntry[];
}

declare module '#core/navigation/names' {
  interface Screens {
    /** These five popovers list what can be added. They close after the chosen form has saved. */
    ActionListComponent: Opens<{ contact: Contact; parentType?: string }, AddedActivity>;
    backup: Opens<{ accountType?: string }>;
    ContractActionListComponent: Opens<{ contract: Contract }, AddedActivity>;
    DealActionListComponent: Opens<{ deal: Deal; contact?: Contact | null }, AddedActivity>;
    LeaseActionListComponent: Opens<{ lease: Lease }, AddedActivity>;
    /** Closes with true when the note was deleted. */
    NoteDetailsModalComponent: Opens<NoteParams & { timeline: TimelineItem<TimelineNote> }, true>;
    /** Closes with true when the note was saved. */
    NoteFormModalComponent: Opens<
      NoteParams & { action: 'POST' | 'PUT'; timeline?: TimelineItem<TimelineNote>; links?: TimelineLink },
      true
    >;
    PropertyActionListComponent: Opens<{ property: Property }, AddedActivity>;
    RevisionSummaryComponent: Opens<{ report?: Report; content?: SiteContent }>;
  }

  interface Blocks {
    /** Has its own margins, and loads further pages as the scroll container around it nears its end. */
    timeline: Shows<
      {
        parent: TimelineParent;
        /** "person", "organization", "lead", "property", "duplicate", "Deal", "lease", "contract" or "revision". */
        parentType: string;
        /** `SelectPopover` shows the buttons for adding in the timeline's head. */
        actionListType?: ActionListTypeEnum;
        /** Shows only what belongs to this deal in a contact's history. New notes and activities are linked to it. */
        deal?: Deal;
        /** True on the deal's own page. */
        openDeal?: boolean;
        pipelineType?: string;
        /** Shows only documents. */
        documentFilter?: boolean;
        /** True reloads the entries. The host resets it on `timelineUpdated`. */
        updateTimeline?: boolean;
        websiteID?: string;
        /** Undefined if the agency has no support chat. */
        conversations?: readonly ChatConversation[] | undefined;
      },
      {
        timelineUpdated: true;
        showDealDetails: string;
        activityAdded: AddedActivity;
        /** A note was refused because the record was deleted. The host should reload the record. */
        parentGone: true;
      }
    >;
    /** The log of a user's actions. Loads pages like `timeline`. */
    'user-logs-timeline': Shows<{ userId: string }>;
  }
}
