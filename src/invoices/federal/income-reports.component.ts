/*
 * Reads the reports of the year input, shows them with their sums, opens single documents and
 * sends reports by e-mail. The selection decides what is sent, and no selection stands for all
 * reports. After sending, the selection is narrowed to the landlords who weren't reached and the
 * list is read again, so a second tap on the button repeats just the failures.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { agreementRights } from '#core/user/agreement-rights';
import { SumCardsComponent } from '#financial/inputs/sum-cards.component';
import { Device } from '#platform/device/device';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import type { Selection } from '#widgets/lists/list-selection';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import type { LandlordIncomeReport } from '../federal-income';
import { FederalIncomeService } from '../federal-income.service';
import { invoiceRefusals } from '../refusals';
import { figureColumns, figureSums } from './income-figures';

/**
 * The landlord is an object, so this column needs a function that picks the name; the others are
 * read from the field of the same name.
 */
const COLUMNS: TableColumn<LandlordIncomeReport>[] = [
  { name: 'landlord', title: 'landlord', width: 150, sortable: true, value: (row) => row.landlord.name },
  { name: 'sent_at', title: 'invoice_sent_at', width: 120, fixed: true, sortable: true, format: 'date' },
  ...figureColumns,
];

/** The landlords' incomes of a year. A tap opens a report; the button sends the selected reports, or all. */
@Component({
  selector: 'income-reports',
  imports: [DataTableComponent, ItemEmptyMessageComponent, ReadingNoteComponent, SumCardsComponent, TranslatePipe],
  template: `
    @if (reading.error(); as error) {
      <reading-note [failure]="refusal(error, 'federal_not_read')" (again)="reading.reload()" />
    } @else {
      <sum-cards [parts]="sums()" [waiting]="!reading.value()" />
      <p class="bar">
        <span>{{ 'income_reports_hint' | translate }}</span>
        @if (mayWrite()) {
          <button type="button" class="button main" [disabled]="!chosen().length" (click)="send()">
            {{ (selected() ? 'income_reports_send_chosen' : 'income_reports_send_all') | translate }}
          </button>
        }
      </p>
      <data-table
        opens
        [selectable]="mayWrite()"
        [label]="'income_reports' | translate"
        [rows]="reading.value()"
        [key]="keyOf"
        [columns]="columns"
        [(selected)]="selected"
        (opened)="open($event)"
      >
        <item-empty-message whenEmpty icon="description" message="income_reports_empty" />
      </data-table>
    }
  `,
  styleUrl: './federal.css',
})
export class IncomeReportsComponent {
  readonly year = input.required<number>();

  readonly #service = inject(FederalIncomeService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  protected readonly refusal = invoiceRefusals();
  protected readonly columns = COLUMNS;
  /**
   * The landlord's key identifies the row, the entry in the selection and the recipient in the
   * request. The three must agree, or the selection would match no report.
   */
  protected readonly keyOf = (report: LandlordIncomeReport): string => report.landlord.db_id;

  /**
   * Without this right there is neither a send button nor a way to select rows, but reports can
   * still be opened.
   */
  protected readonly mayWrite = agreementRights().write;
  protected readonly reading = rxResource({
    params: this.year,
    stream: ({ params }) => this.#service.getIncomeReports(params),
  });
  protected readonly sums = computed(() => figureSums(this.reading.value()));
  /**
   * Returns to undefined when the year changes, so landlords picked for one year aren't carried
   * over to the next.
   */
  protected readonly selected = linkedSignal<number, Selection>({ source: this.year, computation: () => undefined });
  /**
   * Undefined selects everything: of three reports, no selection gives three and a set with one
   * key gives one. An empty set gives none, which disables the button.
   */
  protected readonly chosen = computed(() =>
    (this.reading.value() ?? []).filter((report) => this.selected()?.has(this.keyOf(report)) ?? true),
  );
  /**
   * A plain field is enough, because the template doesn't read it.
   */
  #sending = false;

  protected async open({ year, landlord }: LandlordIncomeReport): Promise<void> {
    try {
      const document = firstValueFrom(this.#service.getIncomeReportDocument(year, landlord.db_id));
      // The device gets the promise instead of waiting for the address, so it is called while the
      // tap is still being handled. Browsers may refuse to open a window later than that.
      await this.#dialogs.during(this.#device.openWhenKnown(document.then(({ url }) => url)));
    } catch (error) {
      this.#notices.error(this.refusal(error, 'federal_not_read'));
    }
  }

  protected async send(): Promise<void> {
    if (this.#sending) return;
    // The reports and the year are fixed before the question is asked, so what is sent matches the
    // count that the user confirms.
    const reports = this.chosen();
    const params = { count: reports.length, year: this.year() };
    // Set before the dialog opens, so a second tap can't ask the question twice. Cancelling
    // returns through the finally block, which releases it.
    this.#sending = true;
    try {
      if (
        !(await this.#dialogs.confirm({
          title: 'income_reports',
          message: 'income_reports_send_text',
          params,
          yes: 'send',
          no: 'cancel',
        }))
      )
        return;
      const { sent, failed } = await this.#dialogs.during(
        firstValueFrom(this.#service.sendIncomeReports(params.year, reports.map(this.keyOf))),
      );
      // The reply has only keys, so the names come from the reports that were sent. A failed key
      // without a report among them is skipped.
      const names = reports
        .flatMap(({ landlord }) => (failed.includes(landlord.db_id) ? landlord.name : []))
        .join(', ');
      // One notice covers the outcome: if four of five were reached, the message names the fifth
      // and the success notice is left out.
      if (names) this.#notices.error('income_reports_not_reached', { params: { names }, duration: 10_000 });
      else this.#notices.show('income_reports_sent', { params: { count: sent.length } });
      // Keep the landlords selected whom the e-mail didn't reach.
      this.selected.set(failed.length ? new Set(failed) : undefined);
      // Reading again brings in the new dates of sending.
      this.reading.reload();
    } catch (error) {
      // The selection isn't touched here, so the user can try again with the same landlords.
      this.#notices.error(this.refusal(error, 'income_reports_not_sent'));
    } finally {
      this.#sending = false;
    }
  }
}
