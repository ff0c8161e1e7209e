/*
 * Turns the deal held by `OpenedDeal` into the inputs of the blocks around it, such as the
 * timeline and the network proposal. These inputs are computed from signals, so a deal that has
 * been read again reaches the blocks without further calls. What the blocks report comes back
 * through callbacks, which read the deal or its reserves again, or switch the shared
 * `updateTimeline` flag. Editing and deleting are left to the parent.
 */
import { Component, computed, inject, output, signal, viewChild } from '@angular/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { BlockInputs } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { ActionListTypeEnum, LinkTargetType } from '#core/utils/enumerations';
import { chatConversations, supportChat, supportChatSite } from '#mail/chat-conversations';
import type { ProposalLists } from '#networks/network-proposal';
import type { AddedActivity } from '#timeline/names';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { DealClosing } from './deal-closing.service';
import { DealInfoComponent } from './head/deal-info.component';
import { type DealTab, DealTabsComponent } from './head/deal-tabs.component';
import { DealToolbarComponent } from './head/deal-toolbar.component';
import { DealLinkedItemsComponent } from './links/deal-linked-items.component';
import { OpenedDeal } from './opened-deal.service';
import { DealDetailsDataComponent } from './panels/deal-details-data.component';

/** The layout of the open deal: side by side on desktops; tabs on other screens and for revisions. */
@Component({
  selector: 'deal-frame',
  imports: [
    DealDetailsDataComponent,
    DealInfoComponent,
    DealLinkedItemsComponent,
    DealTabsComponent,
    DealToolbarComponent,
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    RegisteredBlockComponent,
  ],
  templateUrl: './deal-frame.component.html',
  styleUrl: './deal-frame.component.css',
  providers: [DealClosing],
})
export class DealFrameComponent {
  /**
   * `DealDetailsPage` answers both: it edits through the same `OpenedDeal`, and asks for
   * confirmation before it deletes.
   */
  readonly edit = output();
  readonly delete = output();

  protected readonly opened = inject(OpenedDeal);
  readonly #navigation = inject(Navigation);
  /**
   * Reading a required query before the view exists throws, so this is read only when a tab
   * changes.
   */
  private readonly frame = viewChild.required(DetailsFrameComponent);

  protected readonly proposalType = LinkTargetType.Deal;
  protected readonly currentTab = signal<DealTab>('details');
  protected readonly sideBySide = computed(() => screenType() === ScreenType.desktop && !this.opened.isRevision());
  /**
   * False until the deal has been read. The chat conversations and the button for new activities
   * depend on it.
   */
  protected readonly isLive = computed(
    () => !!this.opened.details() && !this.opened.isRevision() && !this.opened.isForeign(),
  );

  protected readonly proposals = signal<ProposalLists | undefined>(undefined);
  /**
   * This and the next handler are arrow functions, so they keep `this` when they are passed on as
   * values, as `parentGone` does below.
   */
  protected readonly proposalsFound = (found: ProposalLists): void => this.proposals.set(found);
  protected readonly proposed = (): void => void this.opened.readAgain();
  /**
   * Undefined for revisions and for deals without a network. The assertion on `db_id` relies on
   * that: a deal that only has default values has no key, but no network either, and returns
   * early.
   */
  protected readonly networkBlock = computed(() => {
    const deal = this.opened.deal();
    if (!deal.network || this.opened.isRevision()) return undefined;
    const { network: networkInfo, proposal, db_id } = deal;
    return { proposalType: this.proposalType, networkInfo, proposal, itemDbId: db_id!, deal };
  });

  readonly #chat = supportChat();
  /** The contact's profile at the support chat opens even if the agency doesn't use the chat any more. */
  protected readonly websiteID = computed(() => this.#chat()?.website_id ?? '');
  /**
   * The contact is looked up in a function, so it follows the open deal. It is null for revisions
   * and for deals of other agencies.
   */
  readonly #conversations = chatConversations(supportChatSite(this.#chat), () =>
    this.isLive() ? this.opened.contact() : null,
  );
  /** The history of another agency's deal isn't accessible. */
  protected readonly hasTimeline = computed(() => !this.opened.isForeign());
  /**
   * The history belongs to the contact if there is one, otherwise to the deal itself. A revision
   * gets only three inputs, without the flag and the conversations. Each change of a signal read
   * here, such as `updateTimeline`, makes a new object of inputs.
   */
  protected readonly timelineInputs = computed((): BlockInputs<'timeline'> => {
    const [deal, contact] = [this.opened.deal(), this.opened.contact()];
    if (this.opened.isRevision()) return { parent: deal, parentType: 'revision', deal };
    return {
      parent: contact ?? deal,
      parentType: contact?.type ?? 'Deal',
      deal,
      openDeal: true,
      pipelineType: 'deal',
      actionListType: this.sideBySide() ? ActionListTypeEnum.SelectPopover : ActionListTypeEnum.PopoverActionList,
      updateTimeline: this.opened.updateTimeline(),
      websiteID: this.websiteID(),
      conversations: this.#conversations(),
    };
  });
  /**
   * `timelineUpdated` has to reset the flag: a signal that is set to the value it already has
   * notifies nobody, so the next `set(true)` would go unnoticed.
   */
  protected readonly timelineOutputs = {
    timelineUpdated: (): void => this.opened.updateTimeline.set(false),
    activityAdded: (added: AddedActivity): void => this.#afterSelectedAction(added),
    parentGone: this.proposed,
    showDealDetails: (deal_id: string): void => {
      if (deal_id && deal_id !== this.opened.deal().db_id) void this.#navigation.push('deal/details', { deal_id });
    },
  };
  /** On desktops the timeline has its own button for this. */
  protected readonly canAddActivity = computed(() => this.isLive() && !this.sideBySide());

  /**
   * Choosing the current tab again only scrolls to the start, and leaves a requested update of the
   * timeline alone.
   */
  protected tabChanged(tab: DealTab): void {
    // The timeline reads its entries when its tab opens, so don't ask it to read them again.
    if (tab !== this.currentTab()) this.opened.updateTimeline.set(false);
    this.currentTab.set(tab);
    this.frame().scrollToStart();
  }

  protected async showItemOptions(event: Event): Promise<void> {
    const added = await this.#navigation.openPopover(
      'DealActionListComponent',
      { deal: this.opened.deal(), contact: this.opened.contact() },
      { event, style: 'deal-action-list-popover' },
    );
    // Set even if the popover returns nothing. Only an added activity also reads the deal again.
    this.opened.updateTimeline.set(true);
    if (added) this.#afterSelectedAction(added);
  }

  /** For new visits, the page listens to the calendar. */
  #afterSelectedAction({ action }: AddedActivity): void {
    // The timeline and the popover both end here. Neither read is awaited. A new reserve needs the
    // second one, because `OpenedDeal` reads the reserves separately from the deal.
    void this.opened.readAgain();
    if (action === 'add_reserve') void this.opened.readReserves();
  }
}
