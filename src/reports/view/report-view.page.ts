/*
 * Ties together the parts of the report page. The inputs feed a ReportViewing, which holds the
 * outline, the choices and the result, and the computed fields derive the title, period, chart and
 * segment from it. Changes by the user go through choose, which updates the choices in one step,
 * while the money filters wait in a linked copy until then. Printing, exporting and sharing start
 * from the menu and work with the same choices.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { SMALL } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PrintService } from '#core/printing/print.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { TransactionPeriodComponent } from '#financial/inputs/transaction/transaction-period.component';
import { hasRoom } from '#widgets/details/has-room';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { isFinanceSource } from '../report';
import type { ReportFilter } from '../report-filter';
import { periodTitle } from '../report-period';
import { isCashFlow, isFinance, isTable } from '../report-view';
import { ReportsService } from '../reports.service';
import { chartOf } from './chart/report-chart';
import { CashFlowChartComponent } from './chart/cash-flow-chart.component';
import { ReportChartComponent } from './chart/report-chart.component';
import { ReportFilterComponent } from './filter/report-filter.component';
import { getSegmentStateValue, ReportSegmentEnum } from '../report-segment';
import { exportOf, type ReportChoices } from './report-question';
import { ReportTotalsComponent } from './report-totals.component';
import { ReportCurrency, ReportViewing } from './report-viewing';
import { reportWords } from './report-words';
import { CashFlowTableComponent } from './tables/cash-flow-table.component';
import { ReportFinancesTableComponent } from './tables/report-finances-table.component';
import { ReportTableComponent } from './tables/report-table.component';

/** From this width on, the filter stands beside the result instead of covering it. */
const BESIDE = 800;
const EXPORT_NOTICE = { duration: 5000 };

/** Shows the result of a saved report as a chart and a table. With the token of a public link no sign-in is needed. */
@Component({
  selector: 'report-view-page',
  imports: [
    CashFlowChartComponent,
    CashFlowTableComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    RadioGroupComponent,
    ReadingNoteComponent,
    ReportChartComponent,
    ReportFilterComponent,
    ReportFinancesTableComponent,
    ReportTableComponent,
    ReportTotalsComponent,
    TransactionPeriodComponent,
    TranslatePipe,
  ],
  templateUrl: './report-view.page.html',
  styleUrl: './report-view.page.css',
  providers: [ReportCurrency, { provide: ParametersService, useExisting: ReportCurrency }],
  host: { '[class.visited]': '!user()' },
})
export class ReportViewPage {
  readonly report_id = input.required<RecordKey>();
  /**
   * Known before the outline has loaded if the opener passes them. Source and filters make a basis
   * only together; one alone is ignored.
   */
  readonly reportSource = input<string>();
  readonly reportFilters = input<readonly ReportFilter[]>();
  readonly reportTitle = input<string>();
  readonly token = input<string>();

  protected readonly user = inject(CurrentUserService).user;
  readonly #service = inject(ReportsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #print = inject(PrintService);

  protected readonly words = reportWords();
  /**
   * A missing token can arrive as the text "undefined", which would otherwise count as a public
   * link.
   */
  protected readonly shared = computed(() => !!this.token() && this.token() !== 'undefined');
  /**
   * Gets a computed value rather than fixed ones, so that it can follow a change of the report,
   * token or basis. Outside a public link the token is null.
   */
  protected readonly viewing = new ReportViewing(
    computed(() => {
      const [source, filters] = [this.reportSource(), this.reportFilters()];
      const basis = source && filters ? { source, filters } : undefined;
      return { reportId: String(this.report_id()), token: this.shared() ? this.token()! : null, basis };
    }),
  );
  protected readonly report = this.viewing.report;
  protected readonly source = computed(() => this.viewing.basis()?.source ?? '');
  protected readonly onMoney = computed(() => isFinanceSource(this.source()));
  protected readonly title = computed(() => {
    // The title of the result goes first, then that of the outline, then the one passed in.
    // Without a title or a source the page falls back to the general heading.
    const title = this.report()?.title ?? this.viewing.outline()?.title ?? this.reportTitle();
    const { text } = this.words();
    return title && this.source() ? `${text(`report_source_${this.source()}`)} - ${title}` : text('reports');
  });
  protected readonly periodTitle = computed(() =>
    this.onMoney() ? 'period' : periodTitle(this.viewing.basis()?.filters),
  );
  protected readonly range = computed(() => {
    const period = this.viewing.choices()?.period;
    return period && { start_at: period[0], end_at: period[1] };
  });
  protected readonly chart = computed(() => {
    // A report narrowed to one user is drawn differently, with one bar for each period, so chartOf
    // has to be told.
    const [view, ofUser] = [this.report(), !!this.viewing.choices()?.reportUser];
    return view ? chartOf(view, this.words(), ofUser) : undefined;
  });
  protected readonly showFilter = signal(false);
  /** The filters on money in the panel. They apply with the next request, unless the panel is closed before. */
  protected readonly erpFilters = linkedSignal({
    // isOpen isn't used in the computation. It is here so that opening or closing the panel runs
    // it again, which drops edits that were not applied and starts from the applied filters.
    source: () => ({ applied: this.viewing.choices()?.erpFilters, isOpen: this.showFilter() }),
    computation: ({ applied }) => applied,
  });
  /** Whoever chooses a category sees it with the landlords' bills. */
  protected readonly withManaged = computed(() => {
    const { show_category_third_administration: all, categories = [] } = this.viewing.choices()?.erpFilters ?? {};
    return !!all || categories.length > 0;
  });
  /** A line chart always has months or years. */
  protected readonly segment = computed(() => {
    // Turns the general segment of a line chart into months: the saved choices start as General,
    // which such a chart doesn't offer. Other charts keep it.
    const segment = this.viewing.choices()?.segment ?? ReportSegmentEnum.General;
    const isLine = this.report()?.graph_type === 'line';
    return isLine && segment === ReportSegmentEnum.General ? ReportSegmentEnum.Month : segment;
  });
  protected readonly segments = computed(() => {
    const isLine = this.report()?.graph_type === 'line';
    // Leaves out General for a line chart, in step with the segment above; otherwise the user
    // could pick a value that is shown as months.
    return Object.values(ReportSegmentEnum)
      .filter((value) => !isLine || value !== ReportSegmentEnum.General)
      .map((value) => ({ name: getSegmentStateValue(value), value }));
  });
  /** The group whose records are shown instead of the list of groups. It stays open while results contain it. */
  protected readonly group = signal<string | undefined>(undefined);
  protected readonly beside = hasRoom(BESIDE);
  /** The files that are being asked for: their format and choices as JSON. */
  protected readonly exporting = signal<readonly string[]>([]);
  protected readonly kinds = { isCashFlow, isFinance, isTable };

  constructor() {
    // Records may have been changed on another page in the meantime. Opening a record as a page
    // reports no change, so this reload is what brings the figures up to date.
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.viewing.reload());
    effect(() => {
      const { loading, failure } = this.viewing;
      // Null is a finished request without a result, unlike undefined. The filter then opens, so
      // that the user can choose something else. The effect doesn't read showFilter, so closing
      // the panel doesn't make it open again at once.
      if (this.report() === null && !loading() && !failure()) this.showFilter.set(true);
    });
  }

  protected choose(changes: Partial<ReportChoices>): void {
    const [segment, erpFilters] = [this.segment(), this.erpFilters()!];
    // Any change also stores the segment on screen and the money filters waiting in the panel.
    // Picking a new period for a line chart saved as General therefore stores months as well. The
    // changes are spread last, so that a segment or filters given by the caller win. While there
    // are no choices yet, nothing is stored.
    this.viewing.choices.update((choices) => choices && { ...choices, segment, erpFilters, ...changes });
  }

  protected async showMenu(event: Event): Promise<void> {
    // After a failure the old figures stay on screen, but prints and files would name the new period.
    const shown = !!this.report() && !this.viewing.failure();
    // Each item carries its own action, so the menu needs to know nothing about reports. Sharing
    // by link is offered just for an editable outline.
    const items = [
      ...(this.viewing.outline()?.editable
        ? [{ name: 'generate_link', icon: 'link', enabled: true, run: () => this.#generateLink() }]
        : []),
      {
        name: 'print',
        icon: 'print',
        enabled: shown,
        // Reports on money and shared reports print the page itself. Others ask for a PDF, which
        // arrives like an exported file.
        run: () => (this.onMoney() || this.shared() ? this.#printPage() : this.#export('pdf')),
      },
      // Exported files arrive as notifications, which readers of a public link don't get.
      ...(this.shared() ? [] : [{ name: 'export', icon: 'download', enabled: shown, run: () => this.#export('csv') }]),
    ];
    // The popover gives back the picked item, or nothing if it was closed, in which case nothing
    // runs.
    await (
      await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-default' })
    )?.run();
  }

  async #printPage(): Promise<void> {
    // A print that completes without emitting a value also lands in the catch, because
    // firstValueFrom rejects then.
    await firstValueFrom(this.#print.print()).catch(() => this.#notices.error('report_print_error'));
  }

  async #generateLink(): Promise<void> {
    const reportId = String(this.report_id());
    await this.#navigation.openModal('ReportLinkSharingComponent', { reportId }, SMALL);
    // Runs however the dialog was closed, since a link may have been made or changed in it.
    this.viewing.reload();
  }

  async #export(format: 'pdf' | 'csv'): Promise<void> {
    const group = this.group();
    // Uses the segment on screen instead of the stored one, so that the file of a line chart has
    // the same periods. The open group goes along too; the test against undefined keeps a group
    // whose name is empty.
    const question = {
      ...exportOf(this.source(), { ...this.viewing.choices()!, segment: this.segment() }),
      ...(group !== undefined && { group }),
    };
    // Serves as the identity of the request. Asking twice for the same format and choices does
    // nothing while the first is pending, but a PDF and a CSV, or two periods, can be on their way
    // together.
    const file = JSON.stringify({ format, ...question });
    if (this.exporting().includes(file)) return;
    this.exporting.update((files) => [...files, file]);
    // Success and failure are both handled here, so the method goes on to the cleanup below in
    // either case.
    await firstValueFrom(this.#service.exportReport(String(this.report_id()), format, question)).then(
      () => this.#notices.show('report_scheduled', EXPORT_NOTICE),
      () => this.#notices.error('report_scheduled_error', EXPORT_NOTICE),
    );
    // Without this the same file could not be asked for again while the page is open.
    this.exporting.update((files) => files.filter((one) => one !== file));
  }
}
