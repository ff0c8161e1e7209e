/*
 * Shows the open deal's main data and starts the actions that belong to it. The state comes from
 * `OpenedDeal`: computed signals combine its group type, interest, revision and agency into flags
 * for what applies to this deal. On creation the component reads the contact and writes it back to
 * `OpenedDeal`, where the other readers find it. Quotations and lease releases live in classes
 * that are loaded at the first need and created in this component's injection context.
 */
import { Component, computed, inject, Injector, runInInjectionContext } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { writeChoice } from '#core/choices/local-choices';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { isUnanswered, messageContains, RequestError } from '#core/requests/request-error';
import { commonRefusals } from '#core/requests/server-refusals';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { stayOf } from '../details/deal-progress';
import { OpenedDeal } from '../details/opened-deal.service';
import { statementOf } from '../inputs/commission-statement';
import { maySplitCommissions } from '../inputs/deal-rights';
import { pipelineGroupSelected } from '../pipelines/pipeline';
import type { LeaseRelease } from './lease-release.service';

/** The main data of the open deal, with actions for its commission and its rental. */
@Component({
  selector: 'deal-data',
  imports: [
    DetailsCardComponent,
    LabelledValueComponent,
    LocalizedDatePipe,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
    ValueListComponent,
  ],
  templateUrl: './deal-data.component.html',
  styleUrl: './deal-data.component.css',
})
export class DealDataComponent {
  protected readonly opened = inject(OpenedDeal);
  readonly #injector = inject(Injector);
  readonly #notices = inject(NoticeService);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  /**
   * Stays undefined until a load succeeds. Its instance carries the flag that refuses a second
   * run, so replacing it during a release would lose that protection.
   */
  #release?: LeaseRelease;

  /** Only real-estate groups show the interest. Deals in other groups have one too, but without meaning. */
  protected readonly interest = computed(() =>
    this.opened.pipelineType() === 'default' ? this.opened.deal().interest : undefined,
  );
  /**
   * Builds on `interest`, so a deal outside a "default" group gives false here even if its own
   * interest is "buy".
   */
  protected readonly simulates = computed(() => this.interest() === 'buy' && !this.opened.isRevision());
  /**
   * Stricter than `simulates`: a deal of another agency is excluded as well.
   */
  protected readonly rents = computed(
    () => this.interest() === 'rent' && !this.opened.isRevision() && !this.opened.isForeign(),
  );
  /**
   * Doesn't depend on `interest`, so deals in groups other than "default" can have commissions
   * too, except those of type "cards".
   */
  protected readonly hasCommissions = computed(
    () =>
      hasProperties(getAccountType(this.#user()?.profile)) &&
      this.opened.pipelineType() !== 'cards' &&
      !this.opened.isForeign(),
  );
  /**
   * Both conditions must hold: the right to write this deal and the user's rule for splitting
   * commissions.
   */
  protected readonly splits = computed(() => this.opened.canWrite() && maySplitCommissions(this.#rules()));
  protected readonly leadsToBoard = computed(() => !this.opened.isRevision() && !this.opened.isForeign());
  /**
   * The number also chooses between singular and plural, so that 1 and 3 get different words. The
   * time zone is the one from the user's date style, not necessarily the browser's.
   */
  protected readonly totalDays = computed(() => {
    const { days } = stayOf(this.opened.deal(), this.#dates.style().timeZone);
    return `${days} ${this.#texts.getTranslationPluralized(days, 'day').toLowerCase()}`;
  });

  constructor() {
    // Not awaited, so the data that the deal already has can be shown while the contact is being
    // read.
    void this.#getContact();
  }

  /** Returns to the board of the deal's group. */
  protected goBack(): void {
    // Goes back in the history only if the page was opened with a back button and without
    // `pipelineOtherDeals`. In the other cases the board becomes the root page.
    const { pipelineOtherDeals, hasBackButton } = this.#screen.params();
    if (hasBackButton && !pipelineOtherDeals) return void this.#navigation.back();
    // Stored before the navigation, so that the choice is already there when the board opens.
    writeChoice(pipelineGroupSelected, this.opened.deal().pipeline_group!);
    void this.#navigation.setRoot('deals');
  }

  /**
   * The popover has one item, so a truthy result is enough to open the simulator.
   */
  protected async showOptionsInterestBuy(element: Element): Promise<void> {
    const items = [{ name: 'simulator_title', type: 'simulator' }];
    if (await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element, style: 'popover-default' }))
      this.openSimulator();
  }

  protected openSimulator(): void {
    void this.#navigation.openModal('FinancingSimulatorComponent', { saleValue: this.opened.deal().value }, LARGE);
  }

  protected viewCommissionApportionment(): void {
    void this.opened.edit({ formSection: 'deal-commission' });
  }

  protected getCommissionStatement(): void {
    const params = statementOf(this.opened.deal(), this.opened.contact());
    void this.#navigation.openModal('CommissionReportsComponent', params, LARGE);
  }

  /**
   * Creates a new instance for each click, which is fine because the class keeps no state between
   * calls. After a failed load it is undefined and the call is skipped; `#load` has already told
   * the user.
   */
  protected async showOptions(element: Element): Promise<void> {
    const quotations = await this.#load(import('./deal-quotations.service').then((m) => m.DealQuotations));
    await quotations?.showOptions(element);
  }

  /** Keeps a single instance for the page, so that a second click finds a release that is under way. */
  protected async releaseLeaseOnline(): Promise<void> {
    // Two quick clicks may both arrive here before the first load ends, and each then creates an
    // instance of its own.
    const release = this.#release ?? (await this.#load(import('./lease-release.service').then((m) => m.LeaseRelease)));
    // `??=` keeps the instance that arrives first. The second click drops its own and calls the
    // kept one, which returns at once while it is running. If the load failed, the field stays
    // undefined and the next click tries again.
    await (this.#release ??= release)?.releaseLeaseOnline();
  }

  /** Reads the whole contact, which the deal may only name. The deal gives access to it. */
  async #getContact(): Promise<void> {
    const contact = this.opened.contact();
    // In another agency, the same key means another contact.
    if (!contact || this.opened.isRevision() || this.opened.isForeign()) return;
    const { code, db_id, type } = contact;
    const { ContactsService } = await import('#contacts/contacts.service');
    // Passes the deal's key along with the contact's, since it is the deal that gives the access.
    const reading = this.#injector
      .get(ContactsService)
      .getContact('', code, db_id, type, '', '', this.opened.deal().db_id!, false);
    try {
      // Replaces the contact for the whole page, so that actions started later work with the full
      // one.
      this.opened.setContact((await firstValueFrom(reading)).contact);
    } catch (error) {
      // Tells three cases apart: the server refuses this contact, no answer came, or another
      // refusal. In each of them `OpenedDeal` keeps the contact that the deal names.
      if (messageContains(RequestError.from(error).message, commonRefusals.notReadable))
        this.#notices.error('contact_access_not_permitted', { duration: 5000 });
      else this.#notices.error(isUnanswered(error) ? 'without_connection_message' : 'not_permitted');
    }
  }

  /** Loads code on demand that few users of the page need. */
  async #load<T>(loading: Promise<new () => T>): Promise<T | undefined> {
    // A failed load ends in a notice and leaves `Work` without a value, so callers get undefined
    // instead of an exception.
    const Work = await loading.catch(() => this.#notices.error('page_load_error'));
    // The loaded classes call `inject` in their field initializers, which throws outside an
    // injection context, and the context doesn't survive the `await`. This component's injector
    // also gives them the same `OpenedDeal` that the page uses.
    return Work ? runInInjectionContext(this.#injector, () => new Work()) : undefined;
  }
}
