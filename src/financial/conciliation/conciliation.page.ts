/*
 * Shows one month of an account's statement and lets the user upload a statement file or undo an
 * import. The account and day go into `month.shown`, and the template and computed values read the
 * lines and replies back from the same StatementMonth. That service and StatementLinks are
 * provided here, so the page and the statement lines inside it share one instance of each.
 * Uploading and undoing go through ConciliationService and then have the month read again. What an
 * upload contained is known only from the reply that follows it.
 */
import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { type Day, firstOfMonth } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { noticeComplaints } from '#widgets/forms/notice-complaints';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ConciliationService } from '../conciliation.service';
import type { ConciliationList } from '../conciliation';
import type { FinancialAccount } from '../financial-account';
import { FinancialRights } from '../financial-rights.service';
import { TransactionPeriodComponent } from '../inputs/transaction/transaction-period.component';
import { refusalTexts } from '../refusals';
import { BalanceComparisonComponent } from './balance-comparison.component';
import { StatementLineComponent } from './statement-line.component';
import { StatementLinks } from './statement-links.service';
import { StatementMonth } from './statement-month.service';

/** Compares a month of an account's bank statement with the agency's transactions. */
@Component({
  selector: 'conciliation-page',
  imports: [
    BalanceComparisonComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LocalizedDatePipe,
    LongListComponent,
    PageHeaderComponent,
    StatementLineComponent,
    TransactionPeriodComponent,
    TranslatePipe,
  ],
  templateUrl: './conciliation.page.html',
  styleUrls: ['./statement-columns.css', './conciliation.page.css'],
  providers: [StatementMonth, StatementLinks],
})
export class ConciliationPage {
  readonly account = input.required<FinancialAccount>();
  /** Any day of the month to show first. */
  readonly date = input<Day>();
  readonly screen = inject<Screen<{ accountId?: string }>>(Screen);

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(ConciliationService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rights = inject(FinancialRights);
  protected readonly month = inject(StatementMonth);
  protected readonly today = inject(Dates).today();

  protected readonly mayWrite = computed(() => this.#rights.mayWrite());
  protected readonly mayDelete = computed(() => this.#rights.mayDelete());
  /**
   * A failure of the list itself goes before a failure to load more of it.
   */
  protected readonly failure = computed(() =>
    this.#refusalOf(this.month.lines.failed() ?? this.month.lines.moreFailed(), 'conciliation_get_error'),
  );
  /**
   * Looks only at the lines loaded so far, and is false while there are none.
   */
  protected readonly simulated = computed(() => this.month.lines.rows().some((line) => line.simulated));
  protected readonly countingSeconds = signal(0);
  /** Whether the next reply is the first one after an upload. */
  #uploaded = false;

  constructor() {
    const links = inject(StatementLinks);
    // `showMonth` reads the account within this effect, so a new account also leads back to
    // `date`, or to today's month without one. A month that the user picked stays until one of
    // these inputs changes.
    effect(() => this.showMonth(this.date() ?? this.today));
    // Counts from 0 each time fetching starts. The cleanup stops the interval when fetching ends,
    // when the effect runs again and when the page is destroyed, so two counters never run side by
    // side.
    effect((onCleanup) => {
      if (!this.month.gettingMoreTransactions()) return;
      this.countingSeconds.set(0);
      const counter = setInterval(() => this.countingSeconds.update((seconds) => seconds + 1), 1000);
      onCleanup(() => clearInterval(counter));
    });
    // `#uploaded` is no signal, so setting it starts nothing: the effect waits for the next reply.
    // `untracked` keeps the month that `#tellImport` reads from becoming another trigger.
    effect(() => {
      const file = this.month.conciliations()?.last_file;
      if (file && this.#uploaded) untracked(() => this.#tellImport(file));
    });
    noticeComplaints(
      () => ({ text: this.month.lines.failed() || this.month.lines.moreFailed() ? this.failure() : '', count: 0 }),
      this.month.lines.loading,
    );
    // The opener must reload the account: links and transactions created here change it.
    this.screen.mayClose = async () => {
      // Must come before closing, because the opener reloads the account with what it gets. The
      // page closes itself with that result, so the request to close is answered with false.
      await links.finish();
      this.screen.close(this.mayWrite() ? { accountId: this.account().db_id } : {});
      return false;
    };
  }

  protected showMonth(month: Day): void {
    this.month.shown.set({ account: this.account(), month });
  }

  protected async upload(file: File | undefined): Promise<void> {
    if (!file) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#service.uploadFile(file, this.account().db_id!)));
      this.#notices.show('conciliation_imported');
      // Set only after a successful upload and before the month is asked for again. Otherwise the
      // reply's `last_file` would be taken for an older import and not be reported.
      this.#uploaded = true;
      this.showMonth(this.month.shown()!.month);
    } catch {
      this.#notices.error('conciliation_upload_error', { duration: 5000 });
    }
  }

  /** Shows the month of the file's last line, and the lines that couldn't be read. */
  #tellImport({ last_day, unread }: NonNullable<ConciliationList['last_file']>): void {
    // Cleared first, as showing another month brings a further reply, which must not report the
    // same file again.
    this.#uploaded = false;
    // With May shown, a file that ends on 30 April moves the page to April, and one that ends on
    // 31 May leaves it where it is.
    if (last_day && firstOfMonth(last_day) !== firstOfMonth(this.month.shown()!.month)) this.showMonth(last_day);
    if (!unread?.length) return;
    const params = { count: unread.length };
    void this.#dialogs.alert('conciliation_unread', 'conciliation_unread_text', { list: unread, params });
  }

  protected async undoImport({ id, lines, linked }: NonNullable<ConciliationList['last_file']>): Promise<void> {
    const message = linked ? 'conciliation_undo_import_linked' : 'conciliation_undo_import_text';
    const question = { title: 'conciliation_undo_import', message, params: { lines, linked } };
    if (!(await this.#dialogs.confirm({ ...question, yes: 'conciliation_undo', no: 'cancel', danger: true }))) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#service.undoImport(this.account().db_id!, id)));
      this.#notices.show('conciliation_import_undone');
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, 'conciliation_undo_error'), { duration: 5000 });
    }
    // Also runs after a failed undo, so that the page shows the server's state. A cancelled
    // question returns before this.
    this.month.reload();
  }
}
