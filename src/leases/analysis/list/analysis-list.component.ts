/*
 * Binds a page of analyses to a data table and supplies the templates for its cells, its phone
 * rows and its empty state. It keeps no state: rows and filter come in from the parent, while
 * clicks and sort changes go back out. A new order therefore shows only once the parent passes new
 * inputs. Table cells and phone rows share one menu template, which receives the row through its
 * context.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import type { PagedList } from '#widgets/lists/paged-list';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective, TableRowDirective } from '#widgets/table/table-templates';
import type { AnalysisFilter, CfAnalysis } from '../../analysis';
import { AnalysisStatusComponent } from '../analysis-status.component';
import { AnalysisRights } from '../analysis-rights';
import { AnalysisUtilsService } from '../analysis-utils.service';
import { AnalysisItemComponent } from './analysis-item.component';
import { AnalysisItemMobileComponent } from './analysis-item-mobile.component';

/**
 * The names tie the columns to the cell templates: 'type', 'status' and 'button' must match the
 * `named` values in the template below. `created_at` and `name` have no template of their own
 * here. Only `name` isn't fixed, and the button column has an empty title.
 */
const COLUMNS: TableColumn<CfAnalysis>[] = [
  { name: 'created_at', title: 'date', width: 124, fixed: true, format: 'date', sortable: true },
  { name: 'type', width: 124, fixed: true, sortable: true },
  { name: 'status', width: 176, fixed: true, sortable: true },
  { name: 'name', width: 200, sortable: true },
  { name: 'button', title: '', width: 64, fixed: true },
];

/** A table of analyses; a list on phones. */
@Component({
  selector: 'analysis-list',
  imports: [
    AnalysisItemComponent,
    AnalysisItemMobileComponent,
    AnalysisStatusComponent,
    DataTableComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    NgTemplateOutlet,
    TableCellDirective,
    TableRowDirective,
    TranslatePipe,
  ],
  template: `
    <data-table
      opens
      failedText="analysis_list_error"
      [label]="'analysis_financing' | translate"
      [rows]="analysis()"
      [columns]="columns"
      [sort]="filterParams()"
      (sortChange)="sortAnalysis.emit({ ...filterParams(), ...$event })"
      (opened)="clickAnalysis.emit($event)"
    >
      <analysis-item *tableRow="let cells"><ng-container [ngTemplateOutlet]="cells" /></analysis-item>
      <span *tableCell="let row of analysis(); named: 'type'">{{ row.type | translate }}</span>
      <analysis-status *tableCell="let row of analysis(); named: 'status'" [status]="row.status" />
      <ng-container *tableCell="let row of analysis(); named: 'button'">
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </ng-container>
      <analysis-item-mobile *listRow="let row of analysis()" [analysisItem]="row">
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </analysis-item-mobile>
      <item-empty-message whenEmpty icon="fact_check" [message]="emptyMessage()" />
    </data-table>
    <ng-template #menu let-row="row">
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="('actions' | translate) + ': ' + row.name"
        (mousedown)="utils.showMenu($event, row)"
        (click)="$event.detail || utils.showMenu($event, row)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    </ng-template>
  `,
  styles: ':host { display: contents }',
})
export class AnalysisListComponent {
  readonly analysis = input.required<PagedList<CfAnalysis>>();
  /**
   * Serves as the table's current sort, and its status chooses the message for an empty list.
   */
  readonly filterParams = input.required<AnalysisFilter>();
  readonly clickAnalysis = output<CfAnalysis>();
  /**
   * Emits the whole filter with the new sort laid over it. The spread order matters: the keys of
   * the sort event win, and the others, such as `status`, are kept.
   */
  readonly sortAnalysis = output<AnalysisFilter>();

  /**
   * The menu button opens on mousedown. The click that follows a mouse press has a `detail` of 1
   * or more and is ignored, while a click from the keyboard has 0 and opens the menu. Without that
   * check one press would call `showMenu` twice.
   */
  protected readonly utils = inject(AnalysisUtilsService);
  readonly #rights = inject(AnalysisRights);
  protected readonly columns = COLUMNS;
  /**
   * The filter is checked before the rights, so under any status but 'all' even a user who may
   * write reads that the filter found nothing.
   */
  protected readonly emptyMessage = computed(() => {
    if (this.filterParams().status !== 'all') return 'analysis_filter_empty';
    return this.#rights.mayWrite() ? 'analysis_list_empty' : 'analysis_list_empty_readonly';
  });
}
