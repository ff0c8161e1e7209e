/*
 * Connects a record to its paged history: the inputs form the question, the chosen filter narrows
 * it, and `EntryPages` reads pages through the service. A pinned filter is the starting choice for
 * its kind of record, unless the host asks for documents only. Added activities and the host's
 * update flag lead to a reload, whereas choosing a filter restarts the list from the top.
 * Revisions are shown inert.
 */
import { Component, computed, effect, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { ActionListTypeEnum } from '#core/utils/enumerations';
import type { Deal } from '#deals/deal';
import type { ChatConversation } from '#mail/chat-conversation';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import {
  ActionListComponent,
  ContractActionListComponent,
  DealActionListComponent,
  LeaseActionListComponent,
  PropertyActionListComponent,
} from '../actions/action-lists';
import { EntryListComponent } from '../entries/entry-list.component';
import { EntryPages } from '../entries/entry-pages';
import type { AddedActivity, TimelineParent } from '../names';
import { linkToDeal } from '../notes/note-content';
import { NoteEditorComponent } from '../notes/note-editor.component';
import { mentionUsers } from '../notes/mention-users';
import { timelineFilters } from '../timeline-item';
import { TimelineService } from '../timeline.service';
import { entriesOf, pinFilter, pinnedFilter } from './timeline-choices';
import { TimelineEntryComponent } from './timeline-entry.component';

/** The history of a record and its planned activities, with actions for adding to them. */
@Component({
  selector: 'timeline',
  imports: [
    ActionListComponent,
    ContractActionListComponent,
    DealActionListComponent,
    EntryListComponent,
    LeaseActionListComponent,
    ListRowDirective,
    NoteEditorComponent,
    PropertyActionListComponent,
    RegisteredBlockComponent,
    TimelineEntryComponent,
    TranslatePipe,
  ],
  templateUrl: './timeline.component.html',
  styleUrl: '../entries/entry-frame.css',
  styles: `
    :host {
      position: relative;
    }
    .read-only {
      position: absolute;
    }
    :host([inert]) .read-only {
      inset: 0;
      z-index: 2;
      margin: 0;
      background: color-mix(in srgb, var(--ground) 60%, transparent);
    }
    .icon-button img {
      inline-size: 20px;
    }
    .actions {
      margin-inline-start: auto;
    }
    [hidden] {
      display: none;
    }
  `,
  host: { '[inert]': 'readOnly()' },
})
export class TimelineComponent {
  readonly parent = input.required<TimelineParent>();
  readonly parentType = input.required<string>();
  readonly actionListType = input<ActionListTypeEnum>();
  readonly deal = input<Deal>();
  readonly openDeal = input<boolean>();
  readonly pipelineType = input<string>();
  readonly documentFilter = input<boolean>();
  readonly updateTimeline = input<boolean>();
  readonly websiteID = input<string>();
  readonly conversations = input<readonly ChatConversation[]>();
  readonly timelineUpdated = output<true>();
  readonly showDealDetails = output<string>();
  readonly activityAdded = output<AddedActivity>();
  readonly parentGone = output<true>();

  readonly #service = inject(TimelineService);
  readonly #navigation = inject(Navigation);
  protected readonly actionList = ActionListTypeEnum;
  protected readonly users = mentionUsers();
  protected readonly readOnly = computed(() => this.parentType() === 'revision');
  /**
   * A record without an id gives an empty string, not the text "undefined".
   */
  protected readonly parentId = computed(() => String(this.parent().db_id ?? ''));
  protected readonly dealId = computed(() => this.deal()?.db_id ?? '');
  protected readonly links = computed(() => linkToDeal(this.deal()));
  protected readonly names = computed(() => this.parent() as { firstname?: string; name?: string });
  /** Decides the list of actions, and which pinned filter applies. */
  protected readonly kind = computed(() => {
    // These three types win over a deal: a property with a deal is still "property". Other types
    // become "deal" if the deal has an id, and "contact" otherwise.
    const type = this.parentType();
    if (type === 'property' || type === 'lease' || type === 'contract') return type;
    return this.dealId() ? 'deal' : 'contact';
  });
  protected readonly chat = computed(() => {
    const [conversations, websiteID = ''] = [this.conversations(), this.websiteID()];
    // Missing conversations mean no chat at all, but an empty array still produces one.
    if (!conversations) return undefined;
    return { conversations, websiteID, contactID: this.parentId(), contactType: this.parentType() };
  });

  /**
   * Writable so that `togglePin` can update it at once, and read again from the stored choices
   * when the kind changes.
   */
  readonly #pinned = linkedSignal(() => pinnedFilter(this.kind()));
  /**
   * Turns undefined and false into the same value, so that a change between them doesn't reset the
   * chosen filter below.
   */
  readonly #onlyDocuments = computed(() => !!this.documentFilter());
  /**
   * `EntryPages` writes to this when the user chooses a filter, and restores the former one if
   * reading fails while rows are shown. A change of kind or of the documents flag discards the
   * user's choice.
   */
  protected readonly timelineFilter = linkedSignal(() => {
    const wanted = this.#onlyDocuments() ? 'document' : pinnedFilter(this.kind());
    // Returns the shared object from the list, because `EntryPages` compares filters by identity.
    // No pin, or a pin of an unknown type, gives the first filter.
    return timelineFilters.find(({ type }) => type === wanted) ?? timelineFilters[0]!;
  });
  protected readonly iconFixed = computed(() => this.#pinned() === this.timelineFilter().type);

  /**
   * Must stay below `timelineFilter`, which is read while this field is initialized. It also has
   * to be created in an injection context, since `EntryPages` calls `inject`.
   */
  protected readonly entries = new EntryPages({
    // `read` ignores the fourth value. It is included so that switching to documents only counts
    // as a different history and empties the list.
    question: () => [this.parentId(), this.parentType(), this.dealId(), this.#onlyDocuments()] as const,
    filter: this.timelineFilter,
    // An empty cursor means the first page, the only one for which `entriesOf` adds planned
    // entries. A reply without items gives an empty page.
    read: (cursor, [id, type, dealId], filter) =>
      this.#service
        .getTimeline(id, type, filter.type, cursor, dealId)
        .pipe(map((page) => ({ entries: entriesOf(page.timeline_items ?? {}, !cursor), cursor: page.cursor }))),
  });
  /** An empty history shows only the note editor. */
  protected readonly isBlank = computed(
    () => this.entries.list.count() === 0 && !this.entries.list.failed() && this.timelineFilter().type === 'all',
  );

  constructor() {
    effect(() => {
      if (!this.updateTimeline()) return;
      // Keeps signals read during the reload or by listeners from becoming dependencies, which
      // would rerun the effect. The event is emitted right after requesting the reload, not when
      // the rows have arrived. The host must reset its flag before it can ask again.
      untracked(() => {
        this.getTimeLine();
        this.timelineUpdated.emit(true);
      });
    });
  }

  protected getTimeLine(): void {
    // Calls in quick succession are merged into one restart, so callers needn't avoid duplicates.
    this.entries.reload();
  }

  protected async showSubmenu(event: Event): Promise<void> {
    const options = { event, style: 'filter-type' };
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items: timelineFilters }, options);
    // Without a choice from the popover, both the filter and the scroll position stay.
    if (chosen) this.entries.choose(chosen);
  }

  protected togglePin(): void {
    // Pinning the type that is already pinned removes the pin: undefined is stored for this kind,
    // while the pins of other kinds remain. The shown filter isn't set here.
    const type = this.iconFixed() ? undefined : this.timelineFilter().type;
    pinFilter(this.kind(), type);
    this.#pinned.set(type);
  }

  protected afterSelectedAction(added: AddedActivity): void {
    this.getTimeLine();
    this.activityAdded.emit(added);
    // Deal details are requested only for a newly added deal that has an id. Other activities just
    // reload the history and are passed on to the host.
    if (added.action === 'timeline_add_deal' && added.item.db_id) this.showDealDetails.emit(added.item.db_id);
  }
}
