/*
 * Lists notas fiscais page by page, filtered by period, status and contact, and shows their total.
 * The filter signals flow into `#question`, which `pagedList` hands to the loader for its
 * requests. The loader returns the rows with the cursor and count, and writes `total` on the side.
 * `allDates` decides whether the period is part of the question. Opening a row shows the form, and
 * the list starts again if the record was changed there.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { type ContactSummary, contactName } from '#contacts/contact';
import { ContactSearchBarComponent } from '#contacts/list/search/contact-search-bar.component';
import { Dates } from '#core/dates/dates.service';
import { Navigation } from '#core/navigation/navigation.service';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import { monthOf, type TransactionPeriod } from '#financial/inputs/period';
import { TransactionPeriodComponent } from '#financial/inputs/transaction/transaction-period.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import { DatedRowComponent } from '../inputs/dated-row.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import { StatusChoiceComponent } from '../inputs/status-choice.component';
import { type NotaFiscalRow, type NotaFiscalStatus, notaFiscalStatuses } from '../nota-fiscal';
import { type NotaFiscalFilter, NotaFiscalService } from '../nota-fiscal.service';
import { openNotaFiscal } from './open-nota-fiscal';

/**
 * The cells of "client" and "status" are drawn by the `tableCell` templates with the same names
 * below, so a column must be renamed in both places. The other columns have no template here and
 * depend on `name` and `format`.
 */
const COLUMNS: TableColumn<NotaFiscalRow>[] = [
  { name: 'dataCompetencia', title: 'date', width: 112, fixed: true, format: 'date' },
  { name: 'numero', title: 'number', width: 84, fixed: true },
  { name: 'client', title: 'nota_fiscal_client', width: 200 },
  { name: 'status', width: 124, fixed: true },
  { name: 'valorTotal', title: 'value', width: 140, fixed: true, format: 'currency' },
];

/** The list of the agency's notas fiscais with their status. */
@Component({
  selector: 'notas-fiscais-page',
  imports: [
    ContactSearchBarComponent,
    DataTableComponent,
    DatedRowComponent,
    InvoiceStatusComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    MoneyAmountComponent,
    PageHeaderComponent,
    ResultStripComponent,
    StatusChoiceComponent,
    TableCellDirective,
    TransactionPeriodComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'Notas Fiscais' | translate">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'search' | translate"
        [attr.aria-expanded]="searching()"
        (click)="searching.set(!searching())"
      >
        <i class="icon" aria-hidden="true">search</i>
      </button>
    </page-header>
    @if (searching()) {
      <div class="search">
        @defer (on immediate) {
          <contact-search-bar
            clearOnSelect="false"
            [searchTerm]="client()"
            (contactSelected)="contact.set($event)"
            (clearSearch)="contact.set(undefined)"
            (hideSearch)="searching.set(false)"
          />
        }
      </div>
    }
    @if (client(); as name) {
      <result-strip [withLink]="false" (cleared)="contact.set(undefined)">{{ name }}</result-strip>
    }
    <div class="tools">
      <status-choice [statuses]="statuses" [(status)]="status" />
      <transaction-period
        [initialRange]="period()"
        [personalizedDate]="allDates()"
        (changePeriod)="setPeriod($event)"
      />
      @if (total() !== undefined) {
        <p>{{ 'notas_fiscais_total' | translate }} <money-amount plain [value]="total()" /></p>
      }
    </div>
    <data-table
      opens
      failedText="notas_fiscais_not_read"
      [label]="'Notas Fiscais' | translate"
      [rows]="rows"
      [columns]="columns"
      (opened)="open($event)"
    >
      <list-text
        *tableCell="let row of rows; named: 'client'"
        [main]="row.cliente.nome"
        [more]="row.motivoStatus || row.servico.descricao"
      />
      <invoice-status *tableCell="let row of rows; named: 'status'" [status]="row.status" />
      <dated-row
        *listRow="let row of rows"
        [day]="row.dataCompetencia"
        [main]="row.cliente.nome"
        [more]="row.motivoStatus || row.servico.descricao"
      >
        <money-amount plain [value]="row.valorTotal" />
        <invoice-status [status]="row.status" />
      </dated-row>
      <item-empty-message whenEmpty icon="request_quote" message="notas_fiscais_empty" />
    </data-table>
  `,
  styleUrl: '../../financial/inputs/book-page.css',
  styles: `
    .search {
      padding: 8px 16px;
      border-block-end: 1px solid var(--line);
    }
    contact-search-bar {
      max-inline-size: 480px;
      margin-inline-start: auto;
    }
    p {
      margin: 0 0 0 auto;
      color: var(--ink-second);
    }
    p money-amount {
      margin-inline-start: 6px;
      color: var(--ink);
      font-size: 17px;
      font-weight: 650;
    }
    @media (max-width: 719px) {
      p {
        flex-basis: 100%;
        padding-block-end: 8px;
      }
    }
  `,
})
export class NotasFiscaisPage {
  readonly #service = inject(NotaFiscalService);
  readonly #navigation = inject(Navigation);

  protected readonly columns = COLUMNS;
  protected readonly statuses = notaFiscalStatuses;
  /**
   * Undefined means that the list isn't limited to one status.
   */
  protected readonly status = signal<NotaFiscalStatus | undefined>(undefined);
  /**
   * The page opens on the current month.
   */
  protected readonly period = signal(monthOf(inject(Dates).today()));
  /**
   * Closing the search bar leaves `contact` as it is, so the list stays filtered. The result strip
   * then still shows the name and offers to clear it.
   */
  protected readonly searching = signal(false);
  protected readonly contact = signal<ContactSummary | undefined>(undefined);
  /**
   * The template uses this name both as the search term and as the condition for the result strip,
   * which is hidden while the name is empty.
   */
  protected readonly client = computed(() => contactName(this.contact() ?? {}));
  /** Drafts and denied ones still have to be issued, so they are shown for all months, and so are those of a contact. */
  protected readonly allDates = linkedSignal(
    () => !!this.contact() || this.status() === 'Negada' || this.status() === 'draft',
  );
  /**
   * With `allDates` on, the period is left out of the question altogether. For example, status
   * "draft" without a contact gives just `{ status: 'draft' }`, while no status and no contact
   * gives the range of the period and an undefined status. Spreading `false` or `undefined` adds
   * no keys.
   */
  readonly #question = computed((): NotaFiscalFilter => ({
    ...(!this.allDates() && this.period()),
    status: this.status(),
    ...(this.contact() && { contact_id: this.contact()!.db_id, contact_type: this.contact()!.type }),
  }));
  /**
   * Goes back to undefined whenever the question changes, so the sum of the previous filter is
   * never shown beside the new one. The template hides the total until the next answer sets it.
   */
  protected readonly total = linkedSignal<NotaFiscalFilter, number | undefined>({
    source: this.#question,
    computation: () => undefined,
  });
  protected readonly rows = pagedList({
    question: this.#question,
    // Rows come from the server's list and are expected to have a key, although the type allows
    // none.
    key: (row: NotaFiscalRow) => row.db_key!,
    load: (page, question) =>
      this.#service.getList({ ...question, page }).pipe(
        map(({ notas_fiscais: rows, next_page: cursor, count, total }) => {
          // Each loaded page overwrites the total with the one from its answer; the pages are not
          // added up here.
          this.total.set(total);
          return { rows, cursor, count };
        }),
      ),
  });

  protected setPeriod(period: TransactionPeriod): void {
    this.period.set(period);
    // Choosing a period turns it on even for drafts, denied ones or a contact. This lasts until
    // `allDates` is computed again: with status "draft" and a chosen month, selecting a contact
    // brings back all months. While a contact is set, the status isn't read there, so changing the
    // status alone keeps the chosen period.
    this.allDates.set(false);
  }

  protected async open(notaFiscal: NotaFiscalRow): Promise<void> {
    // Closing the form without a change resolves with false, and the rows loaded so far stay in
    // place.
    if (await openNotaFiscal(this.#navigation, { notaFiscal })) this.rows.restart();
  }
}
