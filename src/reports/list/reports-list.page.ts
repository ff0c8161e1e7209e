/*
 * Shows the saved reports in sections by source and starts what can be done with them: open,
 * write, share and delete. `reportGroups` holds the answer of the service, and `sections` is
 * computed from it, so a change reaches the screen by reading again rather than by editing the
 * list in place. Writing, deleting and a return to the screen therefore end in `again()`. The
 * wizard and the sharing run in modals, the result on a page of its own.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM_FORM, SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { KeptReading } from '#core/requests/reading';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Report } from '../report';
import { sourceKey } from '../report-keys';
import { ReportsService } from '../reports.service';

/** In the order of the side menu. Unknown sources follow. */
const SOURCES = ['deal', 'contact_and_lead', 'property', 'calendar', 'finances', 'invoices', 'leases', 'contracts'];
/**
 * Sections of these sources pass on their real number of reports; the others pass 1, whatever
 * their length.
 */
const COUNTED = ['contact_and_lead', 'property'];
/**
 * A known source gets its place from 1, so "deal" is 1 and "contracts" is 8. For an unknown one
 * `indexOf` gives -1, the sum is 0, and `||` turns that into 9, behind all known ones.
 */
const placeOf = (source: string): number => SOURCES.indexOf(source) + 1 || SOURCES.length + 1;

/** The agency's saved reports, grouped by source. */
@Component({
  selector: 'reports-list-page',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    PluralizePipe,
    ReadingNoteComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  templateUrl: './reports-list.page.html',
  styleUrl: './reports-list.page.css',
})
export class ReportsListPage {
  readonly #service = inject(ReportsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  protected readonly additions = [{ name: 'report', icon: 'add' }];
  protected readonly reportGroups = new KeptReading(() => this.#service.getReports(), 'reports_get_error');
  /**
   * Passes on a missing value as it is, so "not read yet" stays distinct from an empty list. The
   * sort is stable: unknown sources share one place and keep their order among themselves.
   */
  protected readonly sections = computed(() => {
    const groups = this.reportGroups.value();
    return (
      groups &&
      Object.entries(groups)
        .sort(([one], [other]) => placeOf(one) - placeOf(other))
        .map(([source, { reports }]) => ({
          heading: source === 'calendar' ? 'calendars' : sourceKey(source),
          count: COUNTED.includes(source) ? reports.length : 1,
          reports,
        }))
    );
  });

  /**
   * `takeUntilDestroyed()` without an argument needs an injection context, so the subscription has
   * to be made here and not in a later method.
   */
  constructor() {
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => void this.reportGroups.again());
  }

  protected open({ db_id, source, filters, title }: Report): void {
    void this.#navigation.push('ReportViewPage', {
      report_id: db_id!,
      reportSource: source,
      reportFilters: filters,
      reportTitle: title,
    });
  }

  /** After a new report is saved, its result opens. */
  protected async write(report?: Report): Promise<void> {
    // Closing the wizard without saving gives no report, and then neither notice nor reading
    // follows.
    const saved = await this.#navigation.openModal('ReportWizardComponent', { report }, MEDIUM_FORM);
    if (!saved) return;
    this.#notices.show('report_saved');
    void this.reportGroups.again();
    // After an edit the user stays on the list; `report` is missing just for a new one.
    if (!report) this.open(saved);
  }

  /**
   * A report that the user may not change gets a single entry, which also goes through `write`.
   * The popover gives back the chosen item, or nothing when it is dismissed, so the action starts
   * after the popover has closed.
   */
  protected async showOptions(event: Event, report: Report): Promise<void> {
    const share = (): Promise<unknown> =>
      this.#navigation.openModal('ReportLinkSharingComponent', { reportId: report.db_id! }, SMALL);
    const offered = report.editable
      ? [
          { name: 'edit', icon: 'edit', run: () => this.write(report) },
          { name: 'generate_link', icon: 'link', run: share },
          { name: 'delete', icon: 'delete', run: () => this.#delete(report) },
        ]
      : [{ name: 'report_definition', icon: 'visibility', run: () => this.write(report) }];
    const items = offered.map((item) => ({ ...item, enabled: true }));
    await (
      await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-default' })
    )?.run();
  }

  async #delete({ db_id, title }: Report): Promise<void> {
    const question = { title: 'report_delete', message: 'report_delete_text', params: { title } };
    if (!(await this.#dialogs.confirmDeletion(question))) return;
    // The `catch` turns a failure into a notice, so the list is read again either way.
    // `firstValueFrom` also rejects when the stream completes without a value.
    await this.#dialogs
      .during(firstValueFrom(this.#service.deleteReport(db_id!)))
      .catch(() => this.#notices.error('report_delete_error'));
    void this.reportGroups.again();
  }
}
