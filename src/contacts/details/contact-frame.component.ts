/*
 * Shows one contact and keeps the page in step with it. The inputs are gathered into one choice,
 * which goes to OpenedContact; the name, tabs, timeline inputs and network block are all computed
 * from the record held there. The record also feeds back into the kind that is shown, so a lead
 * can turn into a person while the page stays open. A new choice scrolls the frame to its start,
 * and a failure without a record is reported to the parent.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { ApplyPermissionDirective } from '#core/permissions/apply-permission.directive';
import { WRITE } from '#core/permissions/permission-store.service';
import { ActionListTypeEnum, LinkTargetType } from '#core/utils/enumerations';
import { chatConversations } from '#mail/chat-conversations';
import { PendingCardComponent } from '#widgets/display/pending-card.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { type Contact, contactName, type ContactSummary } from '../contact';
import { type ContactTab, ContactTabEnum, ContactTypeEnum } from '../contact-enums';
import { ContactInfoComponent } from './head/contact-info.component';
import { ContactTabsComponent, tabName } from './head/contact-tabs.component';
import { ContactToolbarComponent } from './head/contact-toolbar.component';
import { ContactDataComponent } from './data/contact-data.component';
import { type DetailsKind, isOwnScreen, personKind } from './details-kinds';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { OpenedContact, type OpenedBy } from './opened-contact';
import { RefusedEditsComponent } from '#widgets/details/refused-edits.component';

/** Details of a person, an organization or a lead. `kind` says what differs. */
@Component({
  selector: 'contact-frame',
  imports: [
    ApplyPermissionDirective,
    ContactDataComponent,
    ContactInfoComponent,
    ContactTabsComponent,
    ContactToolbarComponent,
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    PendingCardComponent,
    RefusedEditsComponent,
    RegisteredBlockComponent,
    TranslatePipe,
  ],
  templateUrl: './contact-frame.component.html',
  styleUrl: './contact-frame.component.css',
})
export class ContactFrameComponent {
  readonly kind = input.required<DetailsKind>();
  readonly id = input('');
  readonly dbId = input('');
  readonly code = input('');
  readonly contact = input<ContactSummary | Contact>();
  readonly contactType = input('');
  readonly dealId = input('');
  readonly propertyID = input('');
  readonly websiteID = input('');
  readonly afterContactUpdated = output<Contact>();
  readonly onScroll = output<boolean>();
  /** The contact couldn't be read, and nothing is known of it. */
  readonly unreadable = output();

  readonly #navigation = inject(Navigation);
  /**
   * Decided once, at construction. It tells whether the `contact` input is a full record or just a
   * row of a list.
   */
  readonly #ownScreen = isOwnScreen(inject(Screen));
  /**
   * Set on destruction. A reply or a save may finish later, and emitting from an output of a
   * destroyed component throws.
   */
  #gone = false;

  protected readonly tabName = tabName;
  protected readonly frame = viewChild.required(DetailsFrameComponent);
  /**
   * When `equal` returns true the computed keeps its old value, and whatever depends on it stays
   * quiet. `given` is compared by identity, so on a screen of its own another object counts as
   * another choice. A change of just `dealId` or `propertyID` doesn't.
   */
  readonly #choice = computed<OpenedBy>(
    () => {
      const row = this.contact();
      // Only a screen of its own is handed the full record; elsewhere the same input serves as a
      // row to show until the reply comes.
      const given = this.#ownScreen ? (row as Contact | undefined) : undefined;
      const chosen = {
        type: this.kind().type,
        code: this.code(),
        db_id: this.dbId(),
        _id: this.id(),
        dealId: this.dealId(),
        propertyID: this.propertyID(),
      };
      return { ...chosen, given, ...(row && { row: row as ContactSummary }) };
    },
    // Ignore `row`, which changes with every edit, to avoid reading the contact again.
    {
      equal: (one, other) =>
        (['type', 'code', 'db_id', '_id', 'given'] as const).every((key) => one[key] === other[key]),
    },
  );
  /** A page that was opened for a lead shows a person if the lead has been converted. */
  protected readonly shownAs = computed(() =>
    this.kind().type === 'lead' && this.opened.record()?.type === 'person' ? personKind : this.kind(),
  );
  /**
   * Has to come after `shownAs` and `#choice`, which are passed by value here. `shownAs` reads
   * `opened` in turn, which works because a computed doesn't run until it is read. The written
   * type spares TypeScript from inferring through that cycle.
   */
  protected readonly opened: OpenedContact = new OpenedContact(this.shownAs, this.#choice, (contact) => {
    if (!this.#gone) this.afterContactUpdated.emit(contact);
  });

  protected readonly name = computed(() => contactName(this.opened.record() ?? {}));
  protected readonly isRevision = computed(() => this.contactType() === ContactTypeEnum.Revision);
  protected readonly isRevoked = computed(() => this.opened.record()?.network?.status === 'revoked');
  protected readonly reviewRight = computed(() => ({
    permission_at: this.shownAs().area,
    permissions_needed: WRITE,
  }));

  protected readonly contactTabList = computed(() => this.shownAs().tabs);
  readonly #chosenTab = signal<ContactTab | undefined>(undefined);
  /**
   * The user's tab wins, then the data tab for a given record, then the first tab. A wanted tab
   * that the kind lacks also ends at the first: with 'performance' chosen on a person, a lead with
   * 'activities' and 'data' shows 'activities'. `#chosenTab` itself is kept, so the choice holds
   * again once the list has it. The list of tabs must not be empty.
   */
  protected readonly selectedTab = computed(() => {
    const wanted = this.#chosenTab() ?? (this.#choice().given ? ContactTabEnum.data : undefined);
    return this.contactTabList().find((tab) => tab === wanted) ?? this.contactTabList()[0]!;
  });

  /**
   * A revision passes undefined here in place of its record.
   */
  readonly #conversations = chatConversations(this.websiteID, () =>
    this.isRevision() ? undefined : this.opened.record(),
  );
  /** Set to true to make the timeline read its activities again. */
  protected readonly updateTimeline = signal(false);
  /**
   * `||` and not `??`, because the input is an empty string by default. A revision gives
   * 'revision', a plain person gives 'person'.
   */
  protected readonly parentType = computed(() => this.contactType() || this.shownAs().type);
  /**
   * The `!` checks nothing, so these inputs are meant for use once a record exists.
   */
  protected readonly timelineInputs = computed(() => ({
    parent: this.opened.record()!,
    parentType: this.parentType(),
    actionListType:
      screenType() === ScreenType.desktop ? ActionListTypeEnum.SelectPopover : ActionListTypeEnum.PopoverActionList,
    updateTimeline: this.updateTimeline(),
    websiteID: this.websiteID(),
    conversations: this.#conversations(),
  }));
  /**
   * An arrow property keeps `this` when it is handed on as a plain function. The flag must go back
   * to false, since setting a signal to true twice notifies nobody and the next request would go
   * unnoticed.
   */
  protected readonly timelineUpdated = (): void => this.updateTimeline.set(false);
  protected readonly parentGone = (): void => this.opened.readAgain();
  /**
   * An empty id opens nothing, and `void` drops the result of the navigation.
   */
  protected readonly showDealDetails = (deal_id: string): void =>
    void (deal_id && this.#navigation.push('deal/details', { deal_id }));
  /**
   * Undefined while there is no record or its network has no name.
   */
  protected readonly networkBlock = computed(() => {
    const { network, db_id, code } = this.opened.record() ?? {};
    if (!network?.name) return undefined;
    return { proposalType: LinkTargetType.Contact, networkInfo: network, itemDbId: db_id, itemCode: code };
  });
  /** On desktops the timeline has its own button for this. */
  protected readonly canAddActivity = computed(
    () => !this.isRevoked() && !this.isRevision() && screenType() !== ScreenType.desktop,
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.#gone = true));
    // A failure while a record is still held emits nothing.
    effect(() => {
      if (this.opened.failure() && !this.opened.record()) this.unreadable.emit();
    });
    // Waits for the render because `frame` is a required view child and can't be read before the
    // view exists. Only `#choice` is tracked; without `untracked`, signals read while scrolling
    // could make the page jump back to its start.
    afterRenderEffect(() => {
      this.#choice();
      untracked(() => this.frame().scrollToStart());
    });
  }

  protected tabChanged(tab: ContactTab): void {
    this.#chosenTab.set(tab);
    this.frame().scrollToStart();
  }

  protected async showItemOptions(event: Event): Promise<void> {
    const added = await this.#navigation.openPopover(
      'ActionListComponent',
      { contact: this.opened.record()!, parentType: this.parentType() },
      { event, style: 'contact-action-list-popover' },
    );
    // An organization's timeline is read again even if the popover reports nothing added. For
    // other kinds a dismissed popover leaves it alone.
    if (added || this.kind().type === 'organization') this.updateTimeline.set(true);
  }
}
