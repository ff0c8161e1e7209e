/*
 * Shows one property and carries out what the user does with it. The inputs are joined into one
 * choice, which `opened` follows to supply the record; tabs, proposals and the address are derived
 * from these through signals. Edits, deletions and copies run in the actions service, and their
 * results are put back here before the lists are told to read again. Beside the list, the
 * property's keys live in the screen's parameters and closing is an event for the parent;
 * elsewhere the screen itself closes.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, NEVER, tap } from 'rxjs';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { ActionListTypeEnum, LinkTargetType } from '#core/utils/enumerations';
import { ProposalService } from '#networks/proposal.service';
import { Device } from '#platform/device/device';
import type { AddedActivity } from '#timeline/names';
import { DetailsFrameComponent } from '#widgets/details/details-frame.component';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { RefusedEditsComponent } from '#widgets/details/refused-edits.component';
import { PendingCardComponent } from '#widgets/display/pending-card.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { PropertyChanges } from '../list/property-changes.service';
import type { Property, PropertyKeys } from '../property';
import { PropertyViewType } from '../property-enums';
import { PropertyDataComponent } from './data/property-data.component';
import { DocumentShortcut } from './document-shortcut';
import { type ChosenProperty, keysOf, OpenedProperty, type QuickUpdate } from './opened-property';
import { PropertyActions } from './property-actions.service';
import { PropertyDocumentShortcutComponent } from './property-document-shortcut.component';
import { PropertyHeaderComponent } from './head/property-header.component';
import { type PropertyTab, PropertyTabsComponent } from './head/property-tabs.component';
import { PropertyToolbarComponent } from './head/property-toolbar.component';
import { webAddress } from './share-address';

/** The details of a property: beside the list, as a modal, or as a read-only revision. */
@Component({
  selector: 'property-details',
  imports: [
    DetailsFrameComponent,
    DetailsPlaceholderComponent,
    PendingCardComponent,
    PropertyDataComponent,
    PropertyDocumentShortcutComponent,
    PropertyHeaderComponent,
    PropertyTabsComponent,
    PropertyToolbarComponent,
    RefusedEditsComponent,
    RegisteredBlockComponent,
    TranslatePipe,
  ],
  templateUrl: './property-details.component.html',
  styleUrl: './property-details.component.css',
})
export class PropertyDetailsComponent {
  /**
   * Wins over `code` and `database`, and may be a whole record or only its keys.
   */
  readonly property = input<Property | PropertyKeys>();
  /**
   * Any value but the default marks the property as given, so it is shown as passed in.
   */
  readonly propertyType = input<PropertyViewType>(PropertyViewType.Default);
  /** The parameters of the modal. */
  readonly code = input<RecordKey>();
  readonly database = input('');
  readonly onAfterPropertyDeleted = output();
  readonly onAfterHeaderBackgroundChange = output<boolean>();
  readonly onAfterPropertyClose = output();
  readonly refreshPropertyList = output();

  readonly screen = inject<Screen<{ deleted: boolean }>>(Screen);
  readonly #actions = inject(PropertyActions);
  readonly #changes = inject(PropertyChanges);
  readonly #device = inject(Device);
  readonly #dialogs = inject(Dialogs);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #proposalService = inject(ProposalService);
  /**
   * Throws when it is read before the view exists, so it is used only after a render or in
   * handlers.
   */
  protected readonly frame = viewChild.required(DetailsFrameComponent);
  /** Whether it is beside the list. Then the page's parameters hold the property's keys. */
  readonly #embedded = this.screen.name === 'properties-page';

  protected readonly linkType = LinkTargetType.Property;
  protected readonly isGiven = computed(() => this.propertyType() !== PropertyViewType.Default);
  /**
   * Writable, so that a copy can take the property's place without a change of the inputs. The
   * next change of an input computes it anew and overrides what was set. It must stand above
   * `opened`, and that above `shortcut`, because fields are initialised in order.
   */
  readonly #choice = linkedSignal((): ChosenProperty => ({
    property: this.property() ?? keysOf(this.code(), this.database()),
    given: this.isGiven(),
  }));
  /**
   * Comes from the choice and not from the record, so it doesn't have to wait for the read.
   */
  protected readonly networkDatabase = computed(() => this.#choice().property.database);
  protected readonly opened = new OpenedProperty(this.#choice);
  protected readonly shortcut = new DocumentShortcut(this.opened);
  protected readonly proposed = (): void => this.opened.refresh();
  protected readonly isNetwork = computed(() => !!this.opened.record()?.network?.name);
  /**
   * Is false only beside the list on a desktop.
   */
  protected readonly showBackButton = computed(() => !this.#embedded || screenType() !== ScreenType.desktop);

  /** The sales mirror reads the agency's own units, so partners' buildings have none. */
  protected readonly hasMirror = computed(() => !!this.opened.record()?.building && !this.isNetwork());
  /**
   * Holds the tab that the user picked. Each new choice of property resets it to `undefined`,
   * which leaves the decision to the default below.
   */
  readonly #chosenTab = linkedSignal<ChosenProperty, PropertyTab | undefined>({
    source: this.#choice,
    computation: () => undefined,
  });
  /**
   * Until the record tells that it is a building the default is `details`; it then turns to
   * `sales_mirror` by itself, unless the user has picked a tab meanwhile.
   */
  protected readonly propertyTabs = computed(
    () => this.#chosenTab() ?? (this.hasMirror() ? 'sales_mirror' : 'details'),
  );

  /**
   * Nothing is requested while the id is `undefined`. A failure is reported as a notice and then
   * replaced by `NEVER`, so the resource doesn't enter its error state.
   */
  protected readonly proposals = rxResource({
    params: this.opened.ownDbId,
    stream: ({ params }) =>
      this.#proposalService.followProposals(this.linkType, params).pipe(
        tap({ error: () => this.#notices.error('proposal_get_error') }),
        catchError(() => NEVER),
      ),
  }).value;
  /**
   * A counter and not a flag: going from 1 to 2 is a change again, so each request is noticed
   * without anyone resetting it.
   */
  protected readonly refreshPropertiesSalesMirror = signal(0);
  /**
   * Stays true until `timelineUpdated` resets it. Without the reset, setting it to true once more
   * would be no change.
   */
  protected readonly updateTimeline = signal(false);
  protected readonly timelineUpdated = (): void => this.updateTimeline.set(false);
  /** Reads again after a new reserve, because it changes the property's status. */
  protected readonly activityAdded = ({ action }: AddedActivity): void => {
    if (action === 'add_reserve') this.changed();
  };
  /**
   * Opens the deal only if `makeRoom` agrees; otherwise the page stays as it is.
   */
  protected readonly showDealDetails = async (deal_id: string): Promise<unknown> =>
    (await this.#navigation.makeRoom()) && this.#navigation.push('deal/details', { deal_id });
  protected readonly actionListType = computed(() =>
    screenType() === ScreenType.desktop ? ActionListTypeEnum.SelectPopover : ActionListTypeEnum.PopoverActionList,
  );
  /** Whether to show the add button. On desktops the timeline has its own. */
  protected readonly canAddActivity = computed(
    () => !!this.opened.whole() && !this.isNetwork() && screenType() !== ScreenType.desktop,
  );

  constructor() {
    // Reads the choice just to run again when it changes. The scrolling is untracked, so that
    // signals read by the frame don't trigger it too.
    afterRenderEffect(() => {
      this.#choice();
      untracked(() => this.frame().scrollToStart());
    });
    // Keep the page's address up to date with the property's code and agency.
    effect(() => {
      // Without a whole record `code` is `undefined`, and the condition below keeps the parameters
      // as they are.
      const { code, db_id, database: own = '', member_database } = this.opened.whole() ?? {};
      // Untracked, because this effect writes the same parameters that it reads and would
      // otherwise run again for its own write.
      untracked(() => {
        const named = this.screen.params();
        // A partner's property may have been opened by its agency instead of its network. Another name would read it again.
        const database = named['database'] || own;
        // Turns `null` into `undefined`, so that it equals a parameter that isn't there.
        const agency = member_database ?? undefined;
        // Compares in a form that ignores harmless differences: a `code` of 12 in the parameters
        // matches '12' in the record, and a missing `database` matches an empty one.
        const isNamed =
          code === String(named['code']) &&
          database === (named['database'] ?? '') &&
          agency === named['member_database'];
        // Writes only if something differs, and only beside the list, where the parameters belong
        // to the property.
        if (this.#embedded && code && !isNamed)
          this.screen.setParams({ code, propertyDbId: db_id, database, member_database: agency });
      });
    });
    // Depends on the error alone; what `#giveUp` reads while leaving is untracked.
    effect(() => {
      const error = this.opened.error();
      if (error) untracked(() => void this.#giveUp(error));
    });
    this.screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.screen.params()['refreshProperty']) return;
      // Clears the request before acting on it, or every later return to this screen would read
      // again.
      this.screen.setParams({ refreshProperty: false });
      this.changed();
    });
  }

  protected close(): void {
    if (this.#embedded) this.onAfterPropertyClose.emit();
    else this.screen.close();
  }

  protected tabChanged(tab: PropertyTab): void {
    this.#chosenTab.set(tab);
    this.frame().scrollToStart(false, 'smooth');
  }

  /**
   * Makes lists read again, even if this screen was closed during the save; and this property, unless it already shows
   * the change.
   */
  protected changed(isShown = false): void {
    // An output throws when it emits after its component was destroyed. The shared service is told
    // in either case.
    if (!this.#life.destroyed) this.refreshPropertyList.emit();
    this.#changes.tell(isShown ? this.opened : undefined);
  }

  /**
   * Lists are told only after a successful save; the caller gets the result to act on a failure.
   * The page already shows the change, so it is excepted from reading again.
   */
  protected async updateProperty(update: QuickUpdate): Promise<boolean> {
    const saved = await this.opened.updateProperty(update);
    if (saved) this.changed(true);
    return saved;
  }

  /** Approves the property, and offers the authorization for its owner to sign. */
  protected async onUpdatePropertyData(): Promise<void> {
    // Takes the time of the click, before the wait for the review.
    this.shortcut.check(Date.now());
    if (await this.opened.review()) this.changed();
  }

  protected async propertyEdit(): Promise<void> {
    const saved = await this.#actions.edit(this.opened.whole()!);
    // No record came back, so there is nothing to show or to tell.
    if (!saved) return;
    // Shows the saved record at once, while the read that `changed` causes is still under way.
    this.opened.replace(saved);
    this.changed();
  }

  protected async propertyDelete(): Promise<void> {
    if (!(await this.#actions.delete(this.opened.whole()!))) return;
    // Lets go of the property before everyone is told to read again, since the deleted record is
    // no longer there to be read.
    this.opened.leave();
    this.#changes.tell();
    this.onAfterPropertyDeleted.emit();
    // Beside the list the event above is enough; the screen there belongs to the list as well and
    // must stay.
    if (!this.#embedded) this.screen.close({ deleted: true });
  }

  /**
   * Has three outcomes: `started` when the server creates the copies by itself, nothing when no
   * copy was made, and otherwise the saved copy, which this page then opens.
   */
  protected async cloneProperty(): Promise<void> {
    const copy = await this.#actions.clone(this.opened.whole()!);
    if (copy === 'started') return this.refreshSalesMirror();
    if (!copy) return;
    const { _id, code, db_id, database } = copy;
    // The copy is no building.
    const tab = this.propertyTabs() === 'sales_mirror' ? undefined : this.propertyTabs();
    // Beside the list the keys go into the parameters, along with the copy as `row`; elsewhere the
    // choice is set directly.
    if (this.#embedded) this.screen.setParams({ _id, code, propertyDbId: db_id, database, row: copy });
    else this.#choice.set({ property: copy, given: false });
    // The new choice resets the picked tab, so the old one is put back only after the next render:
    // someone on `activities` stays there. The injector is passed because there is no injection
    // context after an `await`.
    afterNextRender(() => this.#chosenTab.set(tab), { injector: this.#injector });
    this.changed();
  }

  protected refreshSalesMirror(): void {
    this.refreshPropertiesSalesMirror.update((count) => count + 1);
    this.changed();
  }

  protected async showItemOptions(event: Event): Promise<void> {
    const added = await this.#navigation.openPopover(
      'PropertyActionListComponent',
      { property: this.opened.whole()! },
      { event, style: 'options-type' },
    );
    // Nothing was added, so the timeline has nothing to update.
    if (!added) return;
    this.updateTimeline.set(true);
    this.activityAdded(added);
  }

  /** Leaves a property that can't be opened. If it was shared in a chat, its public page opens instead. */
  async #giveUp(error: unknown): Promise<void> {
    // Must be read before the screen closes below. A shared property gets no error notice, since
    // its public page may open instead.
    const isShared = !!this.screen.params()['key_id'];
    if (!isShared) this.#notices.error('property_get_error');
    // A page that was pushed over another goes back by closing its own screen, but only while it
    // is still the current one. In other cases the usual way of closing applies.
    const isPushed = this.#embedded && this.#navigation.canGoBack();
    if (isPushed && this.#navigation.page()!.screen === this.screen) this.screen.close();
    else this.close();
    // Becomes `false` or an empty string unless the error carries a real web address, and then
    // nothing is opened.
    const shared = isShared && error instanceof RequestError && webAddress(error.url_share);
    if (!shared || this.#device.openInSystem(shared)) return;
    // Browsers open windows only after a click: that on "yes" counts.
    if (await this.#dialogs.confirm({ title: 'property_shared_page' })) this.#device.openInSystem(shared);
  }
}
