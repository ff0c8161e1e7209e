/*
 * Combines status, period and search text into one question that drives both the list and the sums
 * above it. The first page of each answer also brings the totals, so list and cards come from the
 * same request. A new question clears the totals until that page arrives, while a restart keeps
 * them on screen and then replaces them. The list restarts when the screen is shown again and
 * after an invoice was added or changed.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { sumMoney } from '#core/money/money';
import { Screen } from '#core/navigation/screen';
import { CopyMode } from '#core/utils/enumerations';
import { monthOf, type TransactionPeriod } from '#financial/inputs/period';
import { type SumCard, SumCardsComponent } from '#financial/inputs/sum-cards.component';
import { TransactionPeriodComponent } from '#financial/inputs/transaction/transaction-period.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import { StatusChoiceComponent } from '../inputs/status-choice.component';
import type { Invoice } from '../invoice';
import { InvoiceActions } from '../invoice-actions.service';
import { type InvoiceStatus, invoiceStatuses } from '../invoice-enums';
import { type InvoiceFilter, InvoiceService, type InvoiceTotals } from '../invoice.service';
import { InvoiceTableComponent } from './invoice-table.component';

/** All invoices of the agency, by due date, with their totals. */
@Component({
  selector: 'invoices-page',
  imports: [
    AddButtonComponent,
    InvoiceTableComponent,
    PageHeaderComponent,
    SearchBoxComponent,
    StatusChoiceComponent,
    SumCardsComponent,
    TransactionPeriodComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'invoices' | translate">
      @if (onPhone()) {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'search' | translate"
          [attr.aria-expanded]="searching()"
          (click)="showSearch(!searching())"
        >
          <i class="icon" aria-hidden="true">search</i>
        </button>
      }
      <add-button [options]="additions()" (chosen)="add()" />
    </page-header>
    <div class="tools">
      <status-choice [statuses]="statuses" [(status)]="status" />
      <transaction-period
        [initialRange]="period()"
        [personalizedDate]="allDates()"
        (changePeriod)="setPeriod($event)"
      />
      @if (!onPhone() || searching()) {
        <search-box
          hint="invoices_search"
          [permanent]="!onPhone()"
          [text]="typed()"
          (typed)="typed.set($event)"
          (cleared)="typed.set('')"
          (left)="showSearch(false)"
        />
      }
    </div>
    @if (!rows.failed() || totals()) {
      <sum-cards [parts]="sums()" [waiting]="!totals()" />
    }
    <invoice-table
      class="rows"
      [rows]="rows"
      [emptyText]="status() || typed() ? 'invoices_none_found' : 'financial_invoices_list_empty'"
    />
  `,
  styleUrl: '../../financial/inputs/book-page.css',
})
export class InvoicesPage {
  readonly #service = inject(InvoiceService);
  readonly #actions = inject(InvoiceActions);

  /**
   * The list is loaded without deleted invoices, so a choice of that status could find nothing.
   */
  protected readonly statuses = invoiceStatuses.filter((status) => status !== 'deleted');
  protected readonly onPhone = computed(() => screenType() === ScreenType.phone);
  protected readonly additions = computed(() => (this.#actions.mayWrite() ? [{ name: 'invoice', icon: 'add' }] : []));
  protected readonly searching = signal(false);
  protected readonly typed = signal('');
  protected readonly status = signal<InvoiceStatus | undefined>(undefined);
  protected readonly period = signal(monthOf(inject(Dates).today()));
  readonly #search = settledText(this.typed);
  /** A search and the overdue invoices cover all dates, until the user chooses a period. */
  readonly #reaches = computed(() => !!this.#search() || this.status() === 'expired');
  /**
   * Starts again from #reaches whenever that flips, and can be overwritten in between. A search
   * sets it to true, choosing a period then sets it to false, and that choice holds while the
   * search text is only edited.
   */
  protected readonly allDates = linkedSignal(this.#reaches);

  /**
   * With all dates, the spread of false adds no keys, so the question has no period at all.
   */
  readonly #question = computed((): InvoiceFilter => ({
    ...(!this.allDates() && this.period()),
    status: this.status(),
    search_text: this.#search(),
  }));
  protected readonly totals = linkedSignal<InvoiceFilter, Partial<InvoiceTotals> | undefined>({
    source: this.#question,
    // Undefined means that the sums are still awaited, and the cards show it. It also keeps the
    // sums of the last question from standing above the rows of the new one.
    computation: () => undefined,
  });
  protected readonly rows = pagedList({
    question: this.#question,
    key: (row: Invoice) => row.invoice_id!,
    // Only the first page, which has no cursor, asks for totals. They cover the whole question, so
    // later pages needn't repeat them.
    load: (page, question) =>
      this.#service.getList({ ...question, without_deleted: true, with_totals: !page, page }).pipe(
        map(({ invoices: rows, next_page: cursor, count, totals }) => {
          // An answer without totals stores an empty object, which ends the waiting; undefined
          // would keep the cards waiting.
          if (!page) this.totals.set(totals ?? {});
          return { rows, cursor, count };
        }),
      ),
  });
  protected readonly sums = computed((): SumCard[] => {
    const { received, open, overdue } = this.totals() ?? {};
    // Without a received sum the total stays undefined, so that missing data isn't shown as an
    // amount of zero.
    const total = received === undefined ? undefined : sumMoney([received, open, overdue]);
    return [
      { name: 'total', value: total, plain: true, minor: true },
      { name: 'received', value: received },
      { name: 'not_received', value: open, plain: true },
      { name: 'expired', value: overdue, plain: true, alarming: true },
    ];
  });

  constructor() {
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.rows.restart());
  }

  protected setPeriod(period: TransactionPeriod): void {
    this.period.set(period);
    // The chosen period must count even during a search or for overdue invoices, which otherwise
    // cover all dates.
    this.allDates.set(false);
  }

  protected showSearch(shown: boolean): void {
    // The text is cleared on closing too: on a phone the box disappears, and a leftover text would
    // go on filtering unseen.
    this.typed.set('');
    this.searching.set(shown);
  }

  /** Opens the new invoice, because it may not be in the list: it can be due in another month. */
  protected async add(): Promise<void> {
    const invoice = await this.#actions.openForm({ formType: CopyMode.New });
    // Nothing was saved if the form closes without an invoice.
    if (!invoice) return;
    this.rows.restart();
    // The list already restarted behind the details, so it is read a second time only if the
    // invoice was changed there.
    if (await this.#actions.show(invoice)) this.rows.restart();
  }
}
