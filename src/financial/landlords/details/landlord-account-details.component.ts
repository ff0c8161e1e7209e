/*
 * Shows one landlord's account with its entries in three tabs and keeps it current after each
 * action. A change of account or filter makes an effect open the book, whose signals feed the rows
 * and everything derived from them. Actions on entries go through EntryActions, and follow then
 * reads the book again and tells the parent if something may have changed. Further pages are read
 * when the end of the list comes into view.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ListHeadingDirective, ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { LandlordAccount, LandlordTransactionFilter, LandlordTransactionStatus } from '../landlord-account';
import { type LandlordEntryRow, rowsOf } from './day-groups';
import { EntryActions } from './entry-actions.service';
import { LandlordAccountDetailsHeaderComponent } from './landlord-account-details-header.component';
import { LandlordBook } from './landlord-book.service';
import { LandlordTransactionItemComponent } from './landlord-transaction-item.component';
import { LandlordTransactionsComponent } from './landlord-transactions.component';
import { LandlordTransactionsGroupComponent } from './landlord-transactions-group.component';

const ADDITIONS = [
  { name: 'landlord_debit', icon: 'north_east', kind: 'expense' },
  { name: 'landlord_credit', icon: 'south_west', kind: 'income' },
] as const;
/** The number of future entries in view above the paid ones when the account opens. */
const AHEAD = 3;

/** A landlord's account: its balance and its entries by day. */
@Component({
  selector: 'landlord-account-details',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    LandlordAccountDetailsHeaderComponent,
    LandlordTransactionItemComponent,
    LandlordTransactionsComponent,
    LandlordTransactionsGroupComponent,
    ListHeadingDirective,
    ListRowDirective,
    LongListComponent,
    ReadingNoteComponent,
    ResultStripComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './landlord-account-details.component.html',
  styleUrl: './landlord-account-details.component.css',
  providers: [LandlordBook],
})
export class LandlordAccountDetailsComponent {
  readonly landlordAccountId = input.required<string>();
  /** The row of the list, shown until the account has been read. */
  readonly landlordAccount = input<LandlordAccount>();
  readonly closeDetails = output();
  /**
   * Emitted after an action that may have changed the account, once the new reading has been
   * started.
   */
  readonly updateBalance = output();

  readonly #navigation = inject(Navigation);
  /**
   * Provided by this component, so each instance has its own book that ends with it. EntryActions,
   * in contrast, is shared by the whole app.
   */
  protected readonly book = inject(LandlordBook);
  protected readonly actions = inject(EntryActions);
  protected readonly list = viewChild<LongListComponent<LandlordEntryRow>>(LongListComponent);
  protected readonly end = viewChild<ElementRef<HTMLElement>>('end');

  /**
   * Falls back to the list row while the book has no account, as happens right after switching to
   * another one.
   */
  protected readonly account = computed(() => this.book.account() ?? this.landlordAccount());
  protected readonly additions = computed(() => (this.actions.mayWrite() ? ADDITIONS : []));
  /**
   * Can be set by the filter panel, but returns to an empty filter when another account is shown.
   */
  protected readonly filterParams = linkedSignal<string, LandlordTransactionFilter>({
    source: this.landlordAccountId,
    computation: () => ({}),
  });
  /**
   * A filter that holds only empty values, such as a start_at of null, counts as no filter.
   */
  protected readonly filtered = computed(() => Object.values(this.filterParams()).some(Boolean));
  protected readonly selectedTab = signal<LandlordTransactionStatus>('paid');
  protected readonly tabs = [
    { value: 'paid', name: 'landlord_tab_paid' },
    { value: 'predicted', name: 'landlord_tab_predicted' },
    { value: 'overdue', name: 'landlord_tab_overdue' },
  ];
  /** Lists future days above the paid ones. */
  protected readonly rows = computed(() => {
    // Without lists the rows stay undefined, which differs from an empty array: not read yet, as
    // opposed to no entries.
    const [lists, tab] = [this.book.lists(), this.selectedTab()];
    const statuses = tab === 'paid' ? (['predicted', 'paid'] as const) : [tab];
    return lists && statuses.flatMap((status) => rowsOf(lists[status].days, status));
  });
  protected readonly keyOf = (row: LandlordEntryRow): string => row.entry.landlord_transaction_id!;
  /**
   * The status is part of the heading because the paid tab also lists predicted days, and one date
   * may occur in both. The date alone would merge the two.
   */
  protected readonly headingOf = (row: LandlordEntryRow): string => `${row.status} ${row.date}`;
  /**
   * Later rows replace earlier ones under the same heading. That does no harm, as rows of one day
   * group share their date, status and balance.
   */
  protected readonly days = computed(() => new Map(this.rows()?.map((row) => [this.headingOf(row), row])));
  protected readonly hasLater = computed(() => this.selectedTab() !== 'overdue' && !!this.book.lists()?.predicted.next);
  /** Whether the end of the list reads a further page. Predicted days are added above, so the end stays in view. */
  protected readonly earlier = computed(() => {
    // For paid and overdue the value is the page mark itself. It changes with each page, so the
    // watcher is made anew and reports again if the end is still in view. For predicted it stays
    // true, so pages don't load one after another while the end remains visible.
    const next = this.book.lists()?.[this.selectedTab()].next;
    return this.selectedTab() === 'predicted' ? !!next : next;
  });

  constructor() {
    effect(() => {
      const [id, filter] = [this.landlordAccountId(), this.filterParams()];
      // Only the id and the filter should trigger this effect, not signals read while the book
      // opens.
      untracked(() => this.book.open(id, filter));
    });
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.book.getAccountTransactions());
    // Keeps the same value when a further page arrives, so the list scrolls after a full reading
    // or a change of tab, but not while the user is paging.
    const shownTab = computed(() => this.book.lists() && this.selectedTab());
    afterRenderEffect(() => shownTab() && untracked(() => this.#scrollToToday()));
    effect((onCleanup) => {
      const end = this.end()?.nativeElement;
      if (!end || !this.earlier()) return;
      // The last record is the most recent one. The book itself ignores the call while it is busy.
      const watcher = new IntersectionObserver(
        (seen) => seen.at(-1)!.isIntersecting && this.book.doInfinite(this.selectedTab()),
      );
      watcher.observe(end);
      // Runs before the effect runs again and on destruction, so old watchers don't go on asking
      // for pages.
      onCleanup(() => watcher.disconnect());
    });
  }

  protected async follow(change: Promise<boolean>): Promise<void> {
    if (!(await change)) return;
    this.book.getAccountTransactions();
    this.updateBalance.emit();
  }

  protected choose({ entry, status }: LandlordEntryRow, element: Element): Promise<void> {
    const deletion = {
      answered: () => this.book.getAccountTransactions(),
      // Only a paid entry is taken off the displayed balance; deleting a predicted or overdue one
      // leaves it as it is.
      deleted: () => (status === 'paid' ? this.book.takeOff(entry.value) : undefined),
    };
    // Rows exist only after the book has read its lists, and the account is set together with
    // them, so there is an account here.
    return this.follow(this.actions.choose(this.account()!, entry, element, deletion));
  }

  protected showContact({ contact_id, contact_type }: LandlordAccount): void {
    void this.#navigation.push('contacts-page', { contactId: contact_id, contactType: contact_type });
  }

  protected async openFilter({ contact_id, contact_type }: LandlordAccount): Promise<void> {
    const params = { filterParams: this.filterParams(), contactId: contact_id, contactType: contact_type };
    const filter = await this.#navigation.openModal('LandlordTransactionFilterComponent', params, {
      style: 'lateral-menu-right show-backdrop',
    });
    // Closing the panel without an answer keeps the filter. Clearing it returns an empty object,
    // which is truthy, so it is set and the book is opened again.
    if (filter) this.filterParams.set(filter);
  }

  #scrollToToday(): void {
    const rows = this.rows() ?? [];
    // With 8 predicted rows the index is 8 - 3 = 5, so rows 5 to 7 stand above the first paid one.
    // With 2 the result would be -1 and is raised to 0. An empty list has no row to scroll to.
    const row = rows[Math.max(rows.filter(({ status }) => status === 'predicted').length - AHEAD, 0)];
    if (row) this.list()?.bringToTop(this.keyOf(row));
  }
}
