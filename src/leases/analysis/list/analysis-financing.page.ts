/*
 * Lists the analyses page by page and opens the form and the filter. The `filter` signal drives
 * the page: the list loads by it, the button shows it, and both the popover and the list's sorting
 * replace it. The list starts again after an update, when the screen is shown again, and after a
 * waiting analysis was opened.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map, merge } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { AnalysisFilter, CfAnalysis } from '../../analysis';
import { AnalysisService } from '../../analysis.service';
import { AnalysisRights } from '../analysis-rights';
import { AnalysisUtilsService } from '../analysis-utils.service';
import { AnalysisFinancingFilterComponent } from './analysis-financing-filter.component';
import { AnalysisListComponent } from './analysis-list.component';

@Component({
  selector: 'analysis-financing-page',
  imports: [AddButtonComponent, AnalysisListComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'analysis_financing' | translate" [count]="analyses.count()">
      <add-button [options]="additions()" (chosen)="utils.showFormAnalysis()" />
    </page-header>
    <div class="tools">
      <button type="button" class="button choice" aria-haspopup="dialog" (click)="showFilter($event)">
        <i class="icon" aria-hidden="true">filter_list</i>
        <span class="visually-hidden">{{ 'filter' | translate }}:</span>
        <span>{{ (filter().status === 'all' ? 'analysis_all' : filter().status) | translate }}</span>
        @if (filter().type !== 'all') {
          <span>· {{ filter().type | translate }}</span>
        }
        <i class="icon" aria-hidden="true">arrow_drop_down</i>
      </button>
    </div>
    <analysis-list
      [analysis]="analyses"
      [filterParams]="filter()"
      (sortAnalysis)="filter.set($event)"
      (clickAnalysis)="open($event)"
    />
  `,
  styleUrl: '../../../financial/inputs/book-page.css',
  styles: `
    .choice {
      gap: 6px;
    }
  `,
})
export class AnalysisFinancingPage {
  readonly #service = inject(AnalysisService);
  readonly #navigation = inject(Navigation);
  protected readonly utils = inject(AnalysisUtilsService);
  readonly #rights = inject(AnalysisRights);

  /**
   * Without the right to write there are no options to add. Being computed, the list follows a
   * change of rights that are held in signals.
   */
  protected readonly additions = computed(() =>
    this.#rights.mayWrite() ? [{ name: 'analysis_financing', icon: 'add' }] : [],
  );
  /**
   * The newest analyses come first. The popover returns the sort keys unchanged, so choosing a
   * status doesn't reset the order.
   */
  protected readonly filter = signal<AnalysisFilter>({
    type: 'all',
    status: 'all',
    order_by: 'created_at',
    sort_by: 'desc',
  });
  protected readonly analyses = pagedList({
    question: this.filter,
    // Renames `analyses` to the `rows` that the list works with, and passes the other fields of
    // the reply, which belong to the page, along unchanged.
    load: (cursor, filter) =>
      this.#service.getAnalysisList(filter, cursor).pipe(map(({ analyses: rows, ...page }) => ({ rows, ...page }))),
  });

  constructor() {
    fetchAhead((registry) => [registry.code('AnalysisFinancingFormComponent')]);
    // This has to run in the constructor, because `inject` and `takeUntilDestroyed` without an
    // argument need an injection context. The subscription ends with the page.
    merge(this.utils.updateEmit, inject(Screen).shownAgain)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.analyses.restart());
  }

  protected async showFilter(event: Event): Promise<void> {
    const params = { filterParams: this.filter() };
    const filter = await this.#navigation.openPopover(AnalysisFinancingFilterComponent, params, { event });
    // Dismissing the popover without applying gives no filter, and the current one stays.
    // Otherwise the returned copy is set as a new object, which makes the signal notify.
    if (filter) this.filter.set(filter);
  }

  protected async open(analysis: CfAnalysis): Promise<void> {
    // `analysis` is the row as the list read it, so the status checked below is the one from
    // before the form was opened. If the list is already loading, for example after an update, a
    // second restart is skipped.
    await this.utils.editAnalysis(analysis);
    // The form may have loaded a report that arrived since the list was read.
    if (analysis.status === 'waiting_analysis' && !this.analyses.loading()) this.analyses.restart();
  }
}
