/*
 * Shows the landlord accounts as a paged list and finds the open account among the loaded rows.
 * The chosen smart list or the contact filter forms one question, and a new question restarts the
 * list and clears the totals. Each page that arrives brings its rows, a cursor, a count and the
 * totals, which are stored on the side while the rows go to the list. The read permission is part
 * of what the list depends on, so losing it also restarts the list.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { type ContactSummary, contactName } from '#contacts/contact';
import { ContactSearchBarComponent } from '#contacts/list/search/contact-search-bar.component';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { agreementRights } from '#core/user/agreement-rights';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { SmartListCatalog, type SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import type { LandlordAccount, LandlordAccountFilter, LandlordAccountList } from '../landlord-account';
import { LandlordAccountsService } from '../landlord-accounts.service';
import { landlordSmartLists } from '../landlord-smart-lists';
import { LandlordAccountDetailsComponent } from '../details/landlord-account-details.component';
import { LandlordAccountListItemComponent } from './landlord-account-list-item.component';
import { LandlordAccountsBalanceComponent } from './landlord-accounts-balance.component';

/** The accounts of all landlords, beside the details of the open one. */
@Component({
  selector: 'financial-landlord-page',
  imports: [
    ContactSearchBarComponent,
    ItemEmptyMessageComponent,
    LandlordAccountDetailsComponent,
    LandlordAccountListItemComponent,
    LandlordAccountsBalanceComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRowDirective,
    LongListComponent,
    ResultStripComponent,
    SmartListComponent,
    SplitPageComponent,
    TranslatePipe,
  ],
  templateUrl: './financial-landlord.page.html',
  host: { style: 'display: block; block-size: 100%' },
})
export class FinancialLandlordPage {
  readonly landlordAccountId = input<RecordKey>();

  /**
   * Reads the pages of accounts; the rows themselves are held by the paged list below.
   */
  readonly #service = inject(LandlordAccountsService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #mayRead = agreementRights().read;
  /** The right was taken away while the page was open. */
  protected readonly refused = computed(() => this.#permissions.rulesKnown() && !this.#mayRead());
  /**
   * Templates reach only members of the class, so the imported function is passed on here.
   */
  protected readonly nameOf = contactName;
  protected readonly choosingList = signal(false);
  protected readonly searchToggle = signal(false);
  /**
   * The first entry is the initial choice, so the array of smart lists must not be empty.
   */
  protected readonly smartList = signal(landlordSmartLists[0]!);
  /**
   * The list with the filter 'all' gets the general title; any other list shows its own name.
   */
  protected readonly smartListTitle = computed(() =>
    this.smartList().filter === 'all' ? 'landlord_accounts' : this.smartList().name,
  );
  protected readonly contactFilter = signal<ContactSummary | undefined>(undefined);
  /** A search for a contact ignores the smart list. */
  readonly #question = computed((): LandlordAccountFilter => {
    // A contact wins over the smart list, and the two are not combined: with a contact set, no
    // smart_list is sent.
    const contact = this.contactFilter();
    return contact
      ? { contact_id: contact.db_id, contact_type: contact.type }
      : { smart_list: this.smartList().filter };
  });
  /**
   * A new question sets this back to undefined, so the sums of the previous question don't stand
   * beside the new rows. The load step below fills it again.
   */
  protected readonly totals = linkedSignal<LandlordAccountFilter, LandlordAccountList | undefined>({
    source: this.#question,
    computation: () => undefined,
  });
  /** Not all services send the sums. */
  protected readonly hasSums = computed(() => typeof this.totals()?.total_balance === 'number' && !this.refused());
  protected readonly landlordAccounts = pagedList({
    // Without the right, the list starts anew, and is refused.
    question: () => [this.#question(), this.refused()] as const,
    // Rows are identified by their account id, the same field that the open account is looked up
    // by.
    key: (account: LandlordAccount) => account.landlord_account_id,
    // The page is spread in last, so it is added to the question without changing it. Only the
    // question is taken from the pair; the refused flag is there to trigger the restart.
    load: (page, [question]) =>
      this.#service.getList({ ...question, page }).pipe(
        map((list) => {
          // Runs for each page that arrives, so the sums are those of the latest answer.
          this.totals.set(list);
          return { rows: list.accounts, cursor: list.next_page, count: list.count };
        }),
      ),
  });
  /**
   * The key is turned into text because the lookup below compares strictly: 42 becomes '42' and
   * can match a row id '42'. A missing key becomes an empty string.
   */
  protected readonly openId = computed(() => String(this.landlordAccountId() ?? ''));
  /**
   * Undefined as long as the open account is not among the rows loaded so far, for example when it
   * is on a later page.
   */
  protected readonly landlordAccount = computed(() =>
    this.landlordAccounts.rows().find((account) => account.landlord_account_id === this.openId()),
  );

  /**
   * Both the injections and takeUntilDestroyed() without an argument need the injection context
   * that the constructor provides. The subscription ends with the page.
   */
  constructor() {
    inject(SmartListCatalog).register('landlord-accounts', () => landlordSmartLists);
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.landlordAccounts.restart());
  }

  /**
   * The contact filter has to be cleared too: it takes precedence in the question, so the newly
   * chosen list would otherwise have no effect.
   */
  protected onSmartListSelected(entry: SmartListEntry): void {
    this.smartList.set(entry);
    this.choosingList.set(false);
    this.contactFilter.set(undefined);
    this.onHideSearch();
  }

  /** The list still shows the chosen owner. */
  protected onHideSearch(): void {
    // Only the toggle changes. The contact filter stays, so the question and the rows stay as they
    // are.
    this.searchToggle.set(false);
  }
}
