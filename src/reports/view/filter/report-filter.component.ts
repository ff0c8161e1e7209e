/*
 * Frames the filter panel and picks its content by source: money filters for a finance source,
 * record filters for others. Changes to record filters pass straight through to the parent. Money
 * filters gather in the two-way erpFilters model and go out as one change when apply runs.
 * Clearing and closing are requests to the parent, which owns the choices and the state of the
 * panel.
 */
import { Component, computed, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PipelineGroup } from '#deals/pipelines/pipeline';
import { PanePanelComponent } from '#widgets/list-pane/pane-panel.component';
import { CASH_FLOW, isFinanceSource, type ReportOutline } from '../../report';
import type { ReportView } from '../../report-view';
import type { ReportBasis, ReportChoices, ReportErpFilters } from '../report-question';
import { FinanceFilterComponent } from './finance-filter.component';
import { RecordFilterComponent } from './record-filter.component';

/**
 * Filters the shown report, without changing the saved one. Filters on money apply together, with the search button or
 * a new tag, and other choices at once.
 */
@Component({
  selector: 'report-filter',
  imports: [FinanceFilterComponent, PanePanelComponent, RecordFilterComponent, TranslatePipe],
  template: `
    <pane-panel heading="filter" [beside]="!covers()" (closed)="closeFilter.emit()">
      <button panelAction type="button" class="reset" (click)="clear()">
        <i class="icon" aria-hidden="true" [class.turning]="clearing()" (animationiteration)="clearing.set(false)"
          >refresh</i
        >{{ 'clear' | translate }}
      </button>
      <div class="fields">
        @if (financeSource(); as source) {
          <finance-filter
            [source]="source"
            [groupedBy]="groupedBy()"
            [isCashFlow]="isCashFlow()"
            [sharedFields]="shared() ? fields() : undefined"
            [(erpFilters)]="erpFilters"
            (searchByTags)="apply()"
          />
        } @else {
          <record-filter
            [basis]="basis()"
            [fields]="fields()"
            [choices]="choices()"
            [pipelineGroups]="pipelineGroups()"
            [shared]="shared()"
            (changed)="changed.emit($event)"
          />
        }
      </div>
      @if (financeSource() || covers()) {
        <button type="button" class="button main" (click)="searchReports()">{{ 'search' | translate }}</button>
      }
    </pane-panel>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    .reset {
      display: flex;
      align-items: center;
      gap: 4px;
      min-block-size: var(--button);
      padding: 0 8px;
      font-weight: 550;
    }
    .fields {
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 12px;
      padding: 16px;
      overflow: auto;
    }
    .main {
      margin: 8px 16px max(16px, env(safe-area-inset-bottom));
    }
  `,
})
export class ReportFilterComponent {
  readonly basis = input.required<ReportBasis>();
  readonly outline = input<ReportOutline>();
  readonly report = input<ReportView | null>();
  readonly choices = input.required<ReportChoices>();
  readonly pipelineGroups = input.required<readonly PipelineGroup[]>();
  /** The chosen filters on money, also before they apply. */
  readonly erpFilters = model.required<ReportErpFilters>();
  readonly shared = input(false);
  /** The filter covers the result instead of standing beside it. */
  readonly covers = input(false);
  readonly changed = output<Partial<ReportChoices>>();
  readonly refresh = output();
  readonly closeFilter = output();

  /**
   * Searching a list of one with the type guard narrows the plain string: "invoices" stays as a
   * finance source, and "deal" becomes undefined. The template branches on this.
   */
  protected readonly financeSource = computed(() => [this.basis().source].find(isFinanceSource));
  protected readonly fields = computed(() => this.outline()?.fields ?? []);
  /**
   * The grouping of the loaded result goes before that of the outline, and is empty while neither
   * is there.
   */
  readonly #savedGroup = computed(() => this.report()?.group_by ?? this.outline()?.group_by ?? '');
  /**
   * Undefined falls back to the saved grouping, but an empty string doesn't: it means that the
   * user chose no grouping.
   */
  protected readonly groupedBy = computed(() => this.erpFilters().group_by ?? this.#savedGroup());
  /**
   * Looks at the saved grouping, not the chosen one. After clearing, group_by is empty, yet a cash
   * flow report still counts as one.
   */
  protected readonly isCashFlow = computed(() => this.#savedGroup() === CASH_FLOW);
  /**
   * Turns the icon of the clear button. The template resets it when a round of the animation ends,
   * so it says nothing about whether the request is done.
   */
  protected readonly clearing = signal(false);

  /**
   * Resets no choices itself; whoever handles refresh has to do it.
   */
  protected clear(): void {
    this.clearing.set(true);
    this.refresh.emit();
  }

  /**
   * Sends the whole set of money filters, including those that haven't applied yet.
   */
  protected apply(): void {
    this.changed.emit({ erpFilters: this.erpFilters() });
  }

  /**
   * Applying comes before closing, because the page puts its money filters back to the applied
   * ones when the panel's open state changes. Records have nothing left to apply, so for them the
   * button just closes a covering panel.
   */
  protected searchReports(): void {
    if (this.financeSource()) this.apply();
    if (this.covers()) this.closeFilter.emit();
  }
}
