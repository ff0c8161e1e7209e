/*
 * Shows a commission statement or receipt as the server's HTML page and offers it for printing and
 * as a PDF file. The inputs are gathered in one request signal, and a change to it makes the
 * resource load the page again. The download sends the same request without the device, which gets
 * the file instead of the page. The buttons appear only while there is a page to show. Failures of
 * both requests pass through failureOf, but appear in different places: in the sheet for the page,
 * as a notice for the download.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { PrintService } from '#core/printing/print.service';
import { saveFile } from '#platform/device/save-file';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { CommissionReportRequest } from '../commission-report';
import { DealService } from '../deal.service';
import type { DealPartner } from '../names';
import { CommissionReportContainerComponent } from './commission-report-container.component';

/** Shows a commission statement or a receipt, to read, print and download. */
@Component({
  selector: 'app-commission-reports',
  imports: [CommissionReportContainerComponent, PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="title()">
      @if (commissionReportTemplate.hasValue()) {
        <button type="button" class="icon-button" [attr.aria-label]="'print' | translate" (click)="print()">
          <i class="icon" aria-hidden="true">print</i>
        </button>
        <button type="button" class="icon-button" [attr.aria-label]="'download' | translate" (click)="download()">
          <i class="icon" aria-hidden="true">download</i>
        </button>
      }
    </page-header>
    <div class="sheet">
      @if (commissionReportTemplate.hasValue()) {
        <commission-report-container [commissionReportBody]="commissionReportTemplate.value().body" />
      } @else {
        <reading-note
          [failure]="commissionReportTemplate.isLoading() ? '' : failureOf(commissionReportTemplate.error())"
          (again)="commissionReportTemplate.reload()"
        />
      }
    </div>
  `,
  styleUrl: '../inputs/sheet.css',
  styles: `
    @media print {
      page-header {
        display: none;
      }
    }
  `,
})
export class CommissionReportsComponent {
  readonly dealId = input<string>();
  readonly commissionStatement = input<boolean>();
  readonly interest = input<string>();
  readonly dealCommission = input<number | string>();
  readonly grossReceipt = input<boolean>();
  /**
   * Used only for the name of the downloaded file. It isn't part of the request, so a change
   * doesn't load the page again.
   */
  readonly contact = input<DealPartner | null>();

  readonly #deals = inject(DealService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #printer = inject(PrintService);
  readonly #texts = inject(TranslateUtils);
  /**
   * Each change of an input read here makes a new object, which the resource takes as new
   * parameters.
   */
  readonly #request = computed((): CommissionReportRequest => ({
    dealId: this.dealId(),
    commissionStatement: this.commissionStatement(),
    interest: this.interest(),
    dealCommission: this.dealCommission(),
    grossReceipt: this.grossReceipt(),
  }));
  /**
   * Receipts for one commission and for the agency's share have the same title.
   */
  protected readonly title = computed(() =>
    this.#texts.getTranslation(this.commissionStatement() ? 'commission_statment_title' : 'commission_receipt'),
  );
  /** Shows the HTML page on all screens. The PDF file is for downloads. */
  protected readonly commissionReportTemplate = rxResource({
    params: this.#request,
    // The device comes after the spread so that it's always set for this request. It also decides
    // what the service returns, hence the cast to a page with a body.
    stream: ({ params }) =>
      this.#deals
        .getCommissionReportFile({ ...params, device: 'mobile' })
        .pipe(map((page) => page as { body: string })),
  });

  /**
   * The template can reach only members of the class, so the function below is exposed here.
   */
  protected readonly failureOf = failureOf;

  protected print(): void {
    // The print style hides the page header, which keeps the title and the buttons off the paper.
    this.#printer.print('portrait').subscribe();
  }

  protected async download(): Promise<void> {
    // An empty full name falls back to the name. Missing parts are dropped before joining, so
    // without a contact the file is called by the title alone, with no dangling " - ".
    const name = [this.title(), this.contact()?.fullname || this.contact()?.name].filter(Boolean).join(' - ');
    try {
      // The request is read at the click, so the file matches the inputs of that moment. If the
      // service fails or completes without emitting, the promise rejects and the catch below
      // handles it.
      const file = await this.#dialogs.during(firstValueFrom(this.#deals.getCommissionReportFile(this.#request())));
      saveFile(file as Blob, `${name}.pdf`);
    } catch (error) {
      this.#notices.error(failureOf(error));
    }
  }
}

/** The key of what keeps the document from being written. */
function failureOf(error: unknown): string {
  const { message } = RequestError.from(error);
  // One message of the server has a text of its own. Any other failure, such as a lost connection,
  // gets the general one.
  return message === 'commission_error_agency' ? message : 'commission_report_error';
}
