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

/** A record that has a history. A deal stands here only when it has no contact. */
export type TimelineParent = Contact | Property | Deal | Lease | Contract;

/** What can be added to a record. */
export type ActionKey =
  | 'timeline_add_note'
  | 'timeline_add_call'
  | 'timeline_add_task'
  | 'timeline_add_visit'
  | 'timeline_add_email'
  | 'timeline_add_deal'
  | 'add_reserve'
  | 'whatsapp'
  | 'documents';

/** What was added, and what its form has closed with. */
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
    /** The five lists of what can be added open as popovers, and answer once the chosen form has saved something. */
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
    /** It brings its own margins, and reads further pages as whatever scrolls around it nears its end. */
    timeline: Shows<
      {
        parent: TimelineParent;
        /** "person", "organization", "lead", "property", "duplicate", "Deal", "lease", "contract" or "revision". */
        parentType: string;
        /** `SelectPopover` puts the list of what can be added into the timeline's head. */
        actionListType?: ActionListTypeEnum;
        /** Narrows a contact's history to this deal, to which new notes and activities then belong. */
        deal?: Deal;
        /** It stands on the deal's own page. */
        openDeal?: boolean;
        pipelineType?: string;
        /** Shows the documents alone. */
        documentFilter?: boolean;
        /** True reads the entries again; the host takes it back at `timelineUpdated`. */
        updateTimeline?: boolean;
        websiteID?: string;
        /** Only where the agency has a support chat. */
        conversations?: readonly ChatConversation[] | undefined;
      },
      {
        timelineUpdated: true;
        showDealDetails: string;
        activityAdded: AddedActivity;
        /** A note was refused because the record has been deleted; the host reads it again. */
        parentGone: true;
      }
    >;
    /** What a user has done. It pages like the timeline. */
    'user-logs-timeline': Shows<{ userId: string }>;
  }
}
