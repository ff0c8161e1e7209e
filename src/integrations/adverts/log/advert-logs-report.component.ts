/*
 * Shows a report with a title, a line with the total and the count, and a table. The report
 * arrives as columns, which `rowsOf` turns into rows with keys of their own. `rows` begins with
 * the report from the input and, if there is an `advert_key`, goes on with pages from the server,
 * each found by the cursor of the page before. `counted` follows the loaded rows, so the count
 * grows with each further page.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { ReportTable } from '#properties/property-answers';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { besideHelp } from '#widgets/popovers/beside-help';
import { PopoverTextListComponent } from '#widgets/popovers/popover-text-list.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { AdvertsService } from '../../adverts.service';

/**
 * The cells have the order of the report's labels, and the key must be unique across all loaded
 * pages.
 */
interface ReportRow {
  key: string;
  cells: unknown[];
}

/**
 * Translation keys for the help popover, shown in this order.
 */
const CHARGES = [
  'advert_log_charge_description_first_paragraph',
  'advert_log_charge_description_second_paragraph',
  'advert_log_charge_description_third_paragraph',
];

/** Shows a report as a table. For the log of an advert it reads further pages; other reports are given as a whole. */
@Component({
  selector: 'advert-logs-report',
  imports: [DataTableComponent, ItemEmptyMessageComponent, PageHeaderComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <page-header [title]="report().title | translate">
      @if (advert_key()) {
        <button
          id="help-description"
          type="button"
          class="icon-button"
          [attr.aria-label]="'advert_log_help' | translate"
          (click)="openHelperModal($event)"
        >
          <i class="icon" aria-hidden="true">help</i>
        </button>
      }
    </page-header>
    <p class="summary" role="status">
      @if (advert_key() || total_value()) {
        <b>{{ total_value() | valueFormat: 'currency' }}</b> ・
      }
      {{ counted() }}
    </p>
    <data-table [label]="report().title | translate" [rows]="rows" [columns]="columns()" failedText="advert_log_error">
      <item-empty-message whenEmpty icon="receipt_long" [message]="advert_key() ? 'advert_log_empty' : 'not_found'" />
    </data-table>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .summary {
      margin: 0;
      padding: 12px 16px;
      border-block-end: 1px solid var(--line);
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    b {
      color: var(--ink);
      font-weight: 650;
    }
  `,
})
export class AdvertLogsReportComponent {
  readonly report = input.required<ReportTable>();
  /** The number of rows in the given report. */
  readonly source_quantity = input(0);
  /** In the agency's currency. */
  readonly total_value = input(0);
  readonly advert_key = input('');
  /** The cursor of the next page in the advert's log. */
  readonly cursor = input('');

  readonly #service = inject(AdvertsService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  protected readonly rows = pagedList<ReportRow>({
    key: ({ key }) => key,
    load: (cursor) => {
      // The first page needs no request, because the report is already there. Without an
      // `advert_key` the cursor becomes an empty string, so no further page is asked for.
      if (!cursor) return of({ rows: rowsOf(this.report(), ''), cursor: this.advert_key() && this.cursor() });
      // An answer without a page gives no rows and an empty cursor, which ends the list. The
      // requested cursor goes into the row keys, so that row 0 of this page differs from row 0 of
      // the first.
      return this.#service
        .getAdvertLogsReport(this.advert_key(), cursor)
        .pipe(map((page) => ({ rows: rowsOf(page?.advert_logs_report, cursor), cursor: page?.cursor ?? '' })));
    },
  });
  /**
   * Column i reads cell i, so the labels and the columns of values must have the same order. For a
   * column that isn't a currency, the spread of `false` adds no `onPhone`.
   */
  protected readonly columns = computed(() =>
    this.report().labels.map(({ name, value_type }, i): TableColumn<ReportRow> => ({
      name,
      format: value_type,
      width: value_type === 'text' ? 160 : 120,
      // Other texts may be names, which must not be translated.
      value: ({ cells }) => (name === 'status' ? this.#texts.translateKnown(String(cells[i] ?? '')) : cells[i]),
      ...(value_type === 'currency' && { onPhone: 'beside' }),
    })),
  );
  protected readonly counted = computed(() => {
    // Rows beyond the given report come from further pages. With 20 rows in the report and 50 in
    // the list, 30 are added to `source_quantity`. While the list holds fewer rows than the
    // report, as before its first page, the difference would be negative, so it is held at 0.
    const added = Math.max(0, this.rows.rows().length - (this.report().values.items[0]?.length ?? 0));
    const count = this.source_quantity() + added;
    const sourceName = this.#texts.getTranslationPluralized(count, this.report().source);
    // A count of 0 is shown as the translated word for "without" instead of the digit.
    return `${count || this.#texts.getTranslation('without')} ${sourceName}`;
  });

  protected openHelperModal(event: Event): void {
    // The texts are translated at each opening, so they follow the language in use at that moment.
    const items = CHARGES.map((key) => this.#texts.getTranslation(key));
    void this.#navigation.openPopover(
      PopoverTextListComponent,
      { items },
      { event, box: besideHelp(event), style: 'popover-account-real-estate' },
    );
  }
}

/** Converts the report's columns to rows. */
function rowsOf(report: ReportTable | undefined, page: string): ReportRow[] {
  const columns = report?.values.items ?? [];
  // The first column decides the number of rows, and a shorter column leaves undefined cells. On
  // the first page, the columns [a, b] and [1, 2] become the rows [a, 1] and [b, 2] with the keys
  // " 0" and " 1".
  return (columns[0] ?? []).map((_, row) => ({ key: `${page} ${row}`, cells: columns.map((column) => column[row]) }));
}
